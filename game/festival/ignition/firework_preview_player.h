#pragma once

#include "game/character/moment.h"
#include "game/character/third_person_motor.h"

#include <optional>

namespace KelboGame::Character {
class PhonePerformance;
}

namespace KelboGame::Festival {

/// What the fireworks ask of the player's body: stand still, set something down, walk up to a fuse. It stands beside his
/// motor, and gives him back whatever it has taken when it is disabled.
class FireworkPreviewPlayer final : public Engine::Component {
public:
    static constexpr float PlacementSeconds = 1.45f;

    void SetInputLocked(bool on);
    bool InputLocked() const { return taken.has_value(); }
    void AllowCameraLook(bool on);    // while his input is locked

    // Setting something down: Begin, Carry, in each frame what his hand reaches for, then End.
    void BeginPlacementPose();
    void Carry(Engine::Object& thing, Engine::Vec3 there, float height);    // in his hand, until it stands there
    Engine::Vec3 PlacementHandPosition() const;
    void SetPlacementReach(Engine::Vec3 target, float weight);    // 0 lets go
    void EndPlacementPose();

    // Walking somewhere by himself: Begin, Step in each frame, End.
    void BeginScriptedWalk();
    float StepScriptedWalk(Engine::Vec3 target, Engine::Vec3 faceTarget, float speed);    // metres that he came
    void EndScriptedWalk();

    void Teleport(const Engine::Place& to);

    using Needs = Engine::Types<Character::ThirdPersonMotor>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = 50;    // after hands and fingers
    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    Engine::Animation::Figure* Figure() const { return motor->animator.Get(); }

    Engine::Ref<Character::ThirdPersonMotor> motor;
    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<Engine::Physics::Walker> body;

    std::optional<Character::TakenOver> taken;
    bool listened = false;    // to the player, before his input was locked
    std::optional<Engine::Restore<bool>> driven;

    struct Carried {
        Engine::Ref<Engine::Object> thing;
        Engine::Vec3 there;
        float height = 0, seconds = 0;
    };
    bool placing = false;
    Carried carried;

public:
    FIELDS(FireworkPreviewPlayer, InputLocked)
};

}
