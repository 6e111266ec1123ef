#pragma once

#include "engine/navigation/navigation.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::Character {

/// Walks its person after somebody, round furniture and walls, and stops at a polite distance.
class CompanionFollow final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> target;
    float stopDistance = 1.6f, resumeMargin = 0.5f;    // metres; he sets off again beyond both together
    float runDistance = 4.5f;

    bool Following() const { return following; }

    using Needs = Engine::Types<ThirdPersonMotor>;
    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    Engine::Vec3 Steer(float distance);
    void FindPath();

    Engine::Ref<ThirdPersonMotor> motor;
    Engine::Navigation::Path path;
    std::size_t corner = 0;
    double nextPath = 0;
    bool following = false, running = false;

public:
    FIELDS(CompanionFollow, target, stopDistance, resumeMargin, runDistance, Following)
};

}
