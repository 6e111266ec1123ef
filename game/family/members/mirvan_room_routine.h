#pragma once

#include "engine/core/component.h"

namespace Engine::Animation {
class Figure;
}

namespace KelboGame::Character {

/// The headphones hang on his head or lie on the desk.
class MirvanHeadphones final : public Engine::Component {
public:
    Engine::Ref<Engine::Object> wornHeadphones;    // made to hang at the joint of a head
    Engine::Ref<Engine::Object> deskHeadphones;

    void SetWearing(bool wearing);
    void Wear() { SetWearing(true); }
    void Remove() { SetWearing(false); }
    bool IsWearing() const { return wornHeadphones && wornHeadphones->InPlay(); }

    void Started() override;

    FIELDS(MirvanHeadphones, wornHeadphones, deskHeadphones, IsWearing)
};

/// The brother at his gaming desk: hands on keyboard and mouse, leaning in and out. When he sits there is up to his
/// FamilyNpc.
class MirvanRoomRoutine final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> seat, keyboard, mouse;
    float seatHeight = 0.5f;    // metres above the floor
    Engine::Ref<MirvanHeadphones> headphones;
    float gamingMotionSpeed = 1.4f;    // of leaning and breathing

    /// 0 standing to 1 seated. Who listens to somebody takes the headphones off.
    void SetFamilySeat(float weight, bool listening = false);
    float SeatedWeight() const { return seatedWeight; }

    void Started() override;
    void Frame() override;
    void Pose(int layer) override;

private:
    Engine::Ref<Engine::Animation::Figure> animator;
    float seatedWeight = 0;
    float listens = 0;       // 0 to 1: sits back and looks at who speaks
    float gamingTime = 0;    // seconds

public:
    FIELDS(MirvanRoomRoutine, seat, keyboard, mouse, seatHeight, headphones, gamingMotionSpeed, SeatedWeight)
};

}
