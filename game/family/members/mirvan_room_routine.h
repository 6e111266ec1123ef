#pragma once

#include "engine/core/component.h"
#include "engine/maths/rotation.h"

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

/// The brother at his gaming desk: hands on keyboard and mouse, leaning in and out. Alone it also runs his day; as a
/// member of the family he decides that himself, and this only poses him.
class MirvanRoomRoutine final : public Engine::Component {
public:
    enum class Activity { Gaming, StandingUp, Walking, SittingDown, BathroomBreak };

    // set in the scene
    Engine::Ref<Engine::Object> seat, keyboard, mouse, screen;
    std::vector<Engine::Ref<Engine::Object>> route;            // of a break, ending at the desk
    std::vector<Engine::Ref<Engine::Object>> bathroomRoute;    // through the bathroom and back
    int bathroomStopIndex = 0;
    Engine::Ref<Engine::Object> bathroomLook;
    Engine::Vec2 bathroomDuration{20, 35}, gamingDuration{90, 150};    // seconds, from and to
    Engine::Ref<MirvanHeadphones> headphones;
    float walkSpeed = 0.85f;           // m/s
    float transitionSeconds = 1.6f;    // to stand up or sit down
    float gamingMotionSpeed = 1.4f;    // of leaning and breathing
    bool automaticBreaks = true;
    bool externallyControlled = false;    // by his FamilyNpc

    void RequestRoomBreak();
    bool RequestBathroomBreak();
    /// 0 standing to 1 seated; only under external control. Who listens to somebody takes the headphones off.
    void SetFamilySeat(float weight, bool listening = false);

    Activity Current() const { return current; }
    int CompletedBreaks() const { return completedBreaks; }
    const std::string& LastObstacle() const { return lastObstacle; }    // what blocks his way, or empty
    float SeatedWeight() const { return seatedWeight; }

    void Started() override;
    void Frame() override;
    void Pose(int layer) override;

private:
    void Enter(Activity activity);
    bool StartBreak(bool toBathroom);
    void TakeTurn(float dt);
    void Walk(float dt);
    void TurnTo(Engine::Vec3 direction, float degrees);
    void Wear(bool on);
    const std::vector<Engine::Ref<Engine::Object>>& ActiveRoute() const { return bathroomTrip ? bathroomRoute : route; }

    Engine::Ref<Engine::Animation::Figure> animator;
    Activity current = Activity::Gaming;
    int completedBreaks = 0;
    std::string lastObstacle;
    float seatedWeight = 0;
    float listens = 0;                                                     // 0 to 1: sits back and looks at who speaks
    float elapsed = 0, nextBreak = 0, gamingTime = 0, bathroomWait = 0;    // seconds
    std::size_t waypoint = 0;
    bool bathroomTrip = false, returning = false;
    Engine::Vec3 standingPosition;
    Engine::Quat seatedRotation;

public:
    FIELDS(MirvanRoomRoutine, seat, keyboard, mouse, screen, route, bathroomRoute, bathroomStopIndex, bathroomLook,
           bathroomDuration, gamingDuration, headphones, walkSpeed, transitionSeconds, gamingMotionSpeed,
           automaticBreaks, Current, SeatedWeight)
};

}
