#pragma once

#include "game/family/actions/family_arm_ik.h"

namespace KelboGame::Family::Actions {

/// A thing that goes from hand to hand, or from a hand onto a table: hands rarely meet exactly, and it must not jump.
class PassedOn final : public Engine::Component {
public:
    /// To call before somebody holds it or sets it down: from where it is now it glides to wherever that puts it.
    static void From(Engine::Object& thing);

    static constexpr int Order = FamilyArmIK::Order + 1;    // arms have put it where they want it
    static constexpr bool OnePerObject = true;
    void LateFrame() override;

private:
    Engine::Place start, shown, wanted;
    Engine::Vec3 off;       // from where it is wanted to where it is seen, when it was passed on
    Engine::Quat turned;    // the same of its rotation
    float left = 0;         // share of both
    bool fresh = false;

public:
    FIELDS(PassedOn)
};

}
