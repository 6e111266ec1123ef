#pragma once

#include "engine/core/component.h"

namespace KelboGame::Family::Actions {

/// What somebody has left behind and nobody needs any more, such as a pot on the hob. It goes when nobody looks.
class Leftover final : public Engine::Component {
public:
    static void Leave(Engine::Object& thing, double seconds);    // that it stays in any case

    static constexpr bool OnePerObject = true;
    void Frame() override;

private:
    double until = 0;

public:
    FIELDS(Leftover)
};

}
