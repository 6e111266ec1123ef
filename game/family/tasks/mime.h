#pragma once

#include "game/family/actions/family_arm_ik.h"
#include "game/family/tasks/posture.h"

#include <memory>

namespace KelboGame::Family {

/// Has arms and upper body follow a posture that changes from frame to frame. Each step of a task has its own: what that
/// shows first is a new way for the hands.
class Mime {
public:
    using Arms = Actions::FamilyArmIK;

    void Show(Arms& arms, const Posture& posture);    // in every frame

private:
    void Follow(Arms& arms, Arms::Side side, const Posture::Hand& hand, bool anew);

    /// What arms read whenever they move, and that may be after the step has ended. None: that arm hangs.
    std::shared_ptr<Posture::Hand> shown[2];
    int way = 0;
};

}
