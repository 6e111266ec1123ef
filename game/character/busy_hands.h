#pragma once

#include "engine/core/object.h"

#include <algorithm>

namespace KelboGame::Character {

/// A component beside somebody's figure that may need his hands: then he makes no gestures.
class BusyHands {
public:
    virtual ~BusyHands() = default;
    virtual bool Busy() const = 0;

    static bool Of(const Engine::Object& body)
    {
        return std::ranges::any_of(body.Components(), [](const auto& part) {
            const auto* hands = dynamic_cast<const BusyHands*>(part.get());
            return hands && hands->Busy();
        });
    }
};

}
