#pragma once

#include "game/character/player_controls.h"
#include "game/character/veil.h"

namespace Engine::Render {
class Camera;
}

namespace KelboGame::Character {

class DriverPlace;
class RoadVehicle;
class ThirdPersonMotor;

/// The game's camera: it orbits its target, comes back behind him when he moves, and never shows the inside of things.
/// Whoever needs the view remembers whether this component is enabled, disables it, and later sets back what he found.
class OrbitCamera final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> target;
    Engine::Ref<PlayerControls> input;
    float distance = 1.75f;    // metres
    bool disableMovementRecentering = false;
    float avatarHideDistance = 0.85f;    // metres; nearer than this the body vanishes
    float avatarRevealDistance = 1.05f;

    static constexpr int LeafLayer = 7;    // of triggers that only it keeps off: open doors
    static constexpr float MinimumPitch = -85, MaximumPitch = 65;
    float Yaw() const { return yaw; }        // degrees, 0 to 360
    float Pitch() const { return pitch; }    // positive looks down
    float OwnTurns() const
    {
        return ownTurns;
    }    // the part of all its turning that nobody asked for; only grows or falls
    void SetHeading(float yaw, float pitch);
    bool Moving() const;    // he, or his vehicle

    // orbit_camera_sight.cpp
    /// A view of what he will want to see. The camera turns there gently and stays until he looks round or walks.
    struct Sight {
        float yaw = 0, pitch = 0;        // degrees
        float farther = 0, wider = 0;    // than usual: metres behind him; degrees of the picture
        bool operator==(const Sight&) const = default;
    };
    void Show(const Sight& sight);
    bool Shows() const { return shown.has_value(); }
    Engine::Place PlaceFor(const Sight& sight) const;                           // of the camera, while he stands
    bool HasPlayersView() const { return Clock().Unscaled() < manualUntil; }    // he has just looked round himself

    void CycleVehicleView();    // chase, far, cabin
    int VehicleView() const { return vehicleView; }
    bool InCabin() const { return vehicle && vehicleView == Cabin; }
    bool IsTargetHidden() const { return own.Covers(); }
    const Veil& HiddenOthers() const { return others; }    // who stand where it passes

    static constexpr int Order = 100;
    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    enum { Chase, Far, Cabin };
    static constexpr float NearestView = 0.12f;    // metres between pivot and camera, however narrow it is
    static constexpr float PivotHeight = 1.33f;    // metres above the feet
    static float Wrapped(float degrees) { return degrees - 360 * std::floor(degrees / 360); }

    struct Turning {
        Sight from, to;
        float passed = 0, lasts = 0;    // seconds
    };
    void FollowSight();

    // orbit_camera.cpp: where it looks
    void Follow(Engine::Object& next);
    void LeaveWith();
    void Look();
    void Recentre();
    float WithRoom(float heading) const;
    bool Lies() const;
    void ShowCabin();
    void ShowOrbit();
    Engine::Vec3 FindPivot(float speed) const;
    void MovePivot(Engine::Vec3 to);
    Engine::Vec3 Back(float heading) const;

    // orbit_camera_close.cpp: over his head and past his shoulder
    float MissingAbove(Engine::Vec3 eye) const;
    Engine::Vec3 StepAside(Engine::Vec3 eye);
    float LookOver(Engine::Vec3 eye);
    Engine::Quat KeepHimIn(Engine::Vec3 eye, float down);

    // orbit_camera_room.cpp: what is in its way
    Engine::Vec3 PivotIn(float seconds) const;
    void KeepClear();
    float Room(Engine::Vec3 pivot, Engine::Vec3 back, bool people = false) const;
    float ClearWay(Engine::Vec3 from, Engine::Vec3 direction, float length, bool people = false) const;
    float BelowLintel(Engine::Vec3 eye, float rise) const;
    bool IsOwn(const Engine::Object& other) const;
    void UpdateTargetVisibility();
    void HideWhoHoldsTheCamera();
    void HideHead();

    float yaw = 0, pitch = 8;
    std::optional<Turning> shown;                      // to a sight, and from then on
    float turning = 0, ownTurns = 0;                   // degrees a second now, and degrees so far, by itself
    float currentDistance = 0, framingDistance = 0;    // after collisions; wanted, smoothed
    bool framingReady = false, pivotReady = false;     // off: the next frame jumps there
    Engine::Vec3 followPivot, pivotSpeed;
    Engine::Vec3 pivotGoal;    // a frame ago
    float yawBefore = 0, yawSpeed = 0;
    float aside = 0, shoulder = 1;                     // metres to the right; which one it looks past
    float rising = 0;                                  // metres a second
    float above = 0;                                   // metres, where a wall presses it into a vehicle or his back
    float radius = 0;                                  // of a ball that holds the corners of the near plane
    double manualUntil = 0, nextVisibilityScan = 0;    // unscaled time
    float baseFov = 60, baseNear = 0.1f;
    int vehicleView = Chase;

    Engine::Ref<Engine::Render::Camera> view;
    Engine::Ref<Engine::Object> followed, head;
    Engine::Ref<ThirdPersonMotor> motor;
    Engine::Ref<RoadVehicle> vehicle;
    Engine::Ref<DriverPlace> cabin;

    Veil own, others;    // bodies that must not be seen from so near

    float turned = 0, bowed = 0;    // degrees that the view leaves the player's own to keep him in

public:
    FIELDS(OrbitCamera, target, input, distance, disableMovementRecentering, avatarHideDistance, avatarRevealDistance,
           Yaw, Pitch, IsTargetHidden)
};

}
