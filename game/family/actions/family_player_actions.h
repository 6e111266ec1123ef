#pragma once

#include "engine/core/component.h"

#include <functional>

namespace KelboGame::Family {

/// What the player can do here and now: sit down, eat, make coffee.
class FamilyPlayerActions : public Engine::Component {
public:
    struct Prompt {
        std::string label;
        std::function<void()> act;
        bool primary = false;
    };

    virtual const std::vector<Prompt>& Prompts() const = 0;
    virtual int Version() const = 0;    // another one whenever the labels change
};

}
