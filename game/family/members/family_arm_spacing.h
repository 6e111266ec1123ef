#pragma once

#include "engine/core/component.h"

namespace Engine::Animation {
class Figure;
}

namespace KelboGame::Character {

/// Keeps the arms of a standing or walking person off the body.
class FamilyArmSpacing final : public Engine::Component {
public:
    // set in the scene
    float abduction = 6, forward = 4, elbowFlex = 10;    // degrees at full weight
    float walkFactor = 0.8f;                             // of the strength while moving
    float blendSpeed = 4;                                // a second

    void Apply(float weight);
    static bool IsStanding(std::string_view state);

    static constexpr int Order = 200;
    static constexpr bool OnePerObject = true;
    void LateFrame() override;

private:
    Engine::Ref<Engine::Animation::Figure> animator;
    float weight = 0, moving = 0;

public:
    FIELDS(FamilyArmSpacing, abduction, forward, elbowFlex, walkFactor, blendSpeed)
};

}
