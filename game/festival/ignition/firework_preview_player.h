#pragma once

#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/festival/ignition/carried_firework.h"

#include <optional>

namespace KelboGame::Festival {

/// What the fireworks ask of the player's body: stand still, set something down, walk up to a fuse. It stands beside his
/// motor, and gives him back whatever it has taken when it is disabled.
class FireworkPreviewPlayer final : public Engine::Component {
public:
    static constexpr float PlacementSeconds = CarriedFirework::Seconds;

    void SetInputLocked(bool on);
    bool InputLocked() const { return taken.has_value(); }
    void AllowCameraLook(bool on);    // while his input is locked

    /// He bends down and sets a thing on the ground, where it stands already; `spot` is below its middle.
    void BeginPlacementPose(Engine::Object& thing, Engine::Vec3 spot, Engine::Vec3 size);
    void EndPlacementPose();

    // Walking somewhere by himself: Begin, Step in each frame, End.
    void BeginScriptedWalk();
    float StepScriptedWalk(Engine::Vec3 target, Engine::Vec3 faceTarget, float speed);    // metres that he came
    void EndScriptedWalk();

    void Teleport(const Engine::Place& to);
    Character::OrbitCamera* Eyes() const { return motor->orbit.Get(); }

    using Needs = Engine::Types<Character::ThirdPersonMotor>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Disabled() override;

private:
    Engine::Animation::Figure* Figure() const { return motor->animator.Get(); }

    Engine::Ref<Character::ThirdPersonMotor> motor;
    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<Engine::Physics::Walker> body;

    std::optional<Character::TakenOver> taken;
    bool listened = false;    // to the player, before his input was locked
    std::optional<Engine::Restore<bool>> driven;
    bool placing = false;

public:
    FIELDS(FireworkPreviewPlayer, InputLocked)
};

}
