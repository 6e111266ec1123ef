#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Challenges {

/// A pose that a figure has for as long as this stands. It ends at once: he may walk in the same frame.
template<class Pose> class LentPose {
public:
    explicit LentPose(Engine::Animation::Figure& figure) : pose(figure.object.Add<Pose>()) {}
    ~LentPose()
    {
        if (pose) pose->SetEnabled(false);
        Destroy(pose);
    }
    LentPose(const LentPose&) = delete;

    Pose& operator*() const { return *pose; }
    Pose* operator->() const { return pose.Get(); }

private:
    Engine::Ref<Pose> pose;
};

}
