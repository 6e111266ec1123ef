#pragma once

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "game/character/player_controls.h"
#include "game/review/review_light.h"
#include "game/review/review_panel.h"
#include "game/town/city_wallet.h"
#include "game/town/services/fuel_refill_cinematic.h"
#include "game/vehicles/bodywork/vehicle_convertible_roof.h"
#include "game/vehicles/bodywork/vehicle_removable_roof.h"
#include "game/vehicles/bodywork/vehicle_sunroof.h"
#include "game/vehicles/brake_hold.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/lights/vehicle_lights.h"

#include <map>

namespace KelboGame::Review {

/// The test track. One car of the fleet is out at a time; a reviewer drives it in any light, into a wall and to the pump.
/// FleetDrivingValidation beside it does the same by itself.
class FleetDrivingReview final : public Engine::Component {
public:
    // set in the scene
    std::vector<std::string> cars;         // of content/vehicles, in an order that stays
    Engine::Ref<Engine::Object> lineup;    // below it stands one of each; their names begin with the car's
    Engine::Ref<Vehicles::FuelStation> station;
    Engine::Ref<Engine::Render::Camera> view;
    Engine::Ref<Engine::Object> impactWall;    // a box that looks the way cars drive into it
    Engine::Ref<Engine::Render::Daylight> daylight;

    static constexpr Engine::Vec3 StartPosition{-58, 0.17f, -12};
    static Engine::Quat LaneRotation() { return Engine::Turn(90, Engine::Up); }

    // who is out, and how it is
    Engine::Ref<Vehicles::CityVehicle> Car;
    int Selected = 0;
    Engine::Ref<Vehicles::VehicleLights> Lights;
    Engine::Ref<Vehicles::VehicleDamage> damage;
    Engine::Ref<Vehicles::VehicleSunroof> GlassRoof;
    Engine::Ref<Vehicles::VehicleConvertibleRoof> FoldingRoof;
    Engine::Ref<Vehicles::VehicleRemovableRoof> RemovableTop;
    Vehicles::VehicleImpactPart* Bonnet() const;
    Vehicles::VehicleImpactPart* Windscreen() const;

    bool Testing = false;    // a run owns the car
    std::string Status;      // for the reviewer
    bool Night = false;

    Engine::Ref<Character::PlayerControls> Controls;
    Engine::Ref<Town::FuelRefillCinematic> Service;
    std::optional<Town::CityWallet> Wallet;    // of its own: no save of the game has a part in it

    // fleet_driving_review.cpp
    void Select(int index);    // a new one; those beyond the ends go round
    void SetNight(bool night);
    void SetServiceBrake(bool on);
    Vehicles::IVehicleRoof* Roof() const;    // whichever of the three kinds it has
    bool HasRoof() const { return Roof(); }
    float RoofProgress() const { return HasRoof() ? Roof()->Progress() : 0; }
    bool ToggleRoof() { return HasRoof() && Roof()->Toggle(); }

    // fleet_driving_review_places.cpp
    void Park(const Engine::Place& place);    // at rest, with all that hangs loose on it
    void PlaceOnCrashLane(float distance);    // metres before the middle of the wall
    void ParkForBenchmark();
    void ParkForFuel();
    bool StartFuel();    // up to ten litres or kWh
    bool FinishFuel();
    Engine::Vec3 WallAhead() const;    // where cars drive into it
    const Engine::Physics::Collider* Wall() const { return wallCollider.Get(); }

    // fleet_driving_review_view.cpp
    enum View { Chase, FrontQuarter, Top, Inspection };
    void SetCameraView(int mode);
    int CameraView() const { return cameraView; }
    Engine::Vec3 InspectionTarget() const;
    float UiScale() const;     // pixels a unit of the panel
    float UiHeight() const;    // in those units
    enum { Left, Right, Gas, Reverse, Drift, Pedals };
    Engine::Area Pedal(int id) const;    // from the panel's upper left corner, y downwards

    void Started() override { Start(Begin()); }
    void Frame() override;
    void LateFrame() override;
    void Destroyed() override;

private:
    Engine::Sequence Begin();
    void PrepareDevice();
    void StartRun();    // that whoever started the program wants
    void ReadTouch();
    void SetCamera(bool snap);
    bool BehindWall(Engine::Vec3 aim, Engine::Vec3 position) const;

    Engine::Ref<Engine::Physics::Collider> wallCollider;
    Engine::Ref<Engine::Object> parked;    // the one in the line whose twin is out
    std::optional<Vehicles::BrakeHold> serviceBrake;
    float serviceAmount = 0;
    int cameraView = Chase;
    Engine::Asset<Engine::Render::Hours> day, night;
    std::map<int, Engine::Vec2> touches;    // pixels, by finger
    ReviewPanel panel;

public:
    FIELDS(FleetDrivingReview, cars, lineup, station, view, impactWall, daylight, Car, Selected, Testing, Status, Night,
           RoofProgress, CameraView)
};

}
