#pragma once

#include "engine/physics/listener.h"
#include "engine/physics/wheel.h"
#include "game/character/road_vehicle.h"
#include "game/vehicles/mud_contact_rules.h"
#include "game/vehicles/tyre_surface.h"
#include "game/vehicles/vehicle_profile.h"

namespace Engine::Render {
class Model;
}
namespace KelboGame::Character {
class PlayerControls;
}

namespace KelboGame::Vehicles {

class BikeRide;
class BrakeHold;
class CityVehicle;
class VehicleDamage;
class VehicleLift;
struct CityVehicleState;

/// A new one, ready to drive, of any model in content/vehicles: Make(world, "tavren-velano", place). Its origin is on the
/// ground, in the middle. Throws when there is no such model: `world.scenes.CanOpen("Vehicles/" + id)` asks first.
CityVehicle& Make(Engine::World& world, const std::string& id, const Engine::Place& place);

/// A vehicle on wheels, whoever drives it: the player, the traffic or nobody. Its object carries the body and its only
/// box; wheels hang below it.
class CityVehicle final : public Character::RoadVehicle, public Engine::Physics::Listener {
public:
    // set in the scene
    Engine::Asset<VehicleProfile> profile;
    bool bike = false;    // on two wheels
    bool open = false;    // never has a roof or side windows
    bool familyOwned = false;
    std::vector<Engine::Ref<Engine::Physics::Wheel>> wheels;    // front left, front right, then the rear ones
    std::vector<Engine::Ref<Engine::Object>> wheelVisuals;      // what one sees of them
    std::vector<std::int32_t> visualWheelIndices;               // the wheel of each

    // kept from one drive to the next: see CityVehicleState
    std::string offerId;              // in the shops and in the city's save
    float condition = 1, dirt = 0;    // 0 to 1
    float fuelLevel = 1;              // share of the tank

    // who drives
    Engine::Ref<Character::PlayerControls> driver;    // the player, from getting in to getting out
    void SetTrafficInput(Engine::Vec2 input);    // in each physics step; x steers, y accelerates, brakes and reverses
    bool TrafficControlled() const { return trafficControlled; }
    void LeaveTraffic();
    bool HasDriver() const { return driver || trafficControlled; }
    Engine::Vec2 DriveInput() const;

    // who holds it: see BrakeHold
    bool ServiceBrake() const { return !holds.empty(); }
    bool recoveryHeld = false;    // on the hook of the tow truck, which moves it; whoever sets this clears it again

    // how it drives, after the last physics step
    float SpeedKph() const override;
    float StopsWithin() const;      // metres, for what its driver sees only now
    float SteeringAngle() const;    // degrees of the front wheels to the right, as one sees them in this frame
    float EngineRpm() const { return engineRpm; }
    std::string GearLabel() const;    // "P", "R", "D" or "1" to "6"
    bool Reversing() const { return reverse; }
    const std::string& DisplayName() const;
    float TyreSlip() const { return tyreSlip; }
    int GroundedWheels() const { return groundedWheels; }
    bool Tipped() const;    // on its side or its roof: it needs a crane before anything else
    bool Braking() const { return braking; }
    bool Handbraking() const { return handbraking; }
    bool BurningOut() const { return burningOut; }
    bool IsDrifting() const { return groundedWheels > 0 && SpeedKph() > 12 && tyreSlip > 0.25f; }
    bool Driven(std::size_t wheel) const;
    bool TwoWheeled() const override { return bike; }
    bool InTheOpen() const;    // one rides in the wind, without roof and side windows
    bool Strikes() const override { return !recoveryHeld; }

    // A motorcycle that the player rides has no wheels of the physics: its BikeRide tells how it goes.
    struct Ridden {
        float steer = 0, rpm = 0;    // degrees
        int gear = 0;                // from 0
        bool reverse = false;
        int grounded = 0;    // wheels
        float slip = 0;
        bool braking = false, handbrake = false, burnout = false;
    };
    BikeRide* Ride() const { return ride.Get(); }
    void RideState(const Ridden& now);
    static bool CanBurnout(bool controlled, bool handbrake, bool blocked, Engine::Vec2 input, float kph, bool active);
    std::vector<Engine::Vec3> Feet() const;    // its axles, in its own space; templates have them, too
    // what few can: see VehicleLift, and city_vehicle_spot_turn.cpp
    bool InPoweredFlight() const;
    bool NeedsGroundForExit() const;
    bool SupportsSpotTurn() const { return !bike && profile && profile->spotTurn; }
    bool SpotTurning() const { return spot.turning; }
    const char* SpotTurnHint() const { return spot.hint; }    // for who holds the button

    // the mud before the house, while the player drives
    float MudSoftness() const { return driver ? mudSoftness : 0; }    // the deepest of all wheels, 0 to 1
    float MudSpray() const { return driver ? mudSpray : 0; }
    bool MudBogged() const { return driver && mudStuck.Suggested(); }
    float WheelMudSoftness(std::size_t wheel) const;

    // fuel or charge
    float fuelDistanceScale = 12;    // each kilometre counts as so many
    bool Electric() const { return profile && profile->electric; }
    float FuelCapacity() const;    // in litres or kWh, like all amounts
    const char* FuelUnit() const { return Electric() ? "kWh" : "L"; }
    float FuelAmount() const { return fuelLevel * FuelCapacity(); }
    float FuelMissing() const { return FuelCapacity() - FuelAmount(); }
    std::int32_t FuelUnitPrice() const { return Electric() ? 20 : 100; }
    bool FuelEmpty() const { return !bike && fuelLevel <= 0.000001f; }
    void ConsumeFuel(float seconds, float metresPerSecond, float throttle);
    void LoadFuel(const CityVehicleState* state);    // full without one
    void SaveFuel(CityVehicleState& state) const;

    void ApplyAppearance();    // at once, after its dirt was washed off

    using Needs = Engine::Types<Engine::Physics::Body>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Enabled() override;
    void PhysicsStep() override;
    void LateFrame() override;
    void Disabled() override;
    void Destroyed() override;
    void Paused(bool) override { LeaveMud(); }
    void Touched(const Engine::Physics::Contact& contact) override;

private:
    friend BrakeHold;
    struct Corner {    // of a wheel, in the last step
        Engine::Ref<Engine::Physics::Collider> ground;
        TyreSurfaceKind surface = TyreSurfaceKind::Unknown;    // of that ground
        Engine::Vec3 hub, point;                               // of the ground, where the wheel stands
        float hangs = 1;                                       // share of its way
        bool grounded = false;
        float softness = 0, mudGrip = 1;
    };

    void HangWheels();
    void ShadeGround();
    void ApplyWheelInput(std::size_t index, float steer, float motor, float brake);

    // city_vehicle_drive.cpp
    void StepPhysics(Engine::Vec2 input, bool handbrake, float dt);
    void ProfilePhysics(Engine::Vec2 input, float dt);
    void PlainPhysics(Engine::Vec2 input);
    void Direct(Engine::Vec2 input, float forward);
    void TurnEngine(float throttle, float dt);
    void Shift();
    float Ratio() const { return reverse ? profile->reverseRatio : profile->gears[gear]; }
    float WheelTorque(float throttle, float forward) const;
    Engine::Physics::Footing FeelGround(std::size_t index);
    void DriveWheel(std::size_t index, float throttle, float torque, float dt);
    bool Spins(std::size_t wheel) const;
    void Burn(std::size_t index, float torque, float& motor, float& brake);
    bool Rests(float throttle, float dt);
    void AntiRoll(std::size_t left, std::size_t right);

    // city_vehicle_spot_turn.cpp
    bool StepSpotTurn(float dt);    // false: it drives
    void TurnOnSpot(float dt);
    bool StopSpotTurn();
    bool SpotTurnSpaceClear() const;

    // city_vehicle_mud.cpp
    bool InMud() const;
    void Wade(std::size_t index, const Engine::Physics::Footing& ground, float dt);
    void LeaveMud();

    bool Heavy() const { return profile && profile->massKg > 2200; }

    Engine::Ref<Engine::Physics::Body> body;
    Engine::Ref<VehicleDamage> damage;
    Engine::Ref<BikeRide> ride;
    Engine::Ref<VehicleLift> flight;
    std::vector<const BrakeHold*> holds;
    std::vector<Corner> corners;

    Engine::Vec2 trafficInput;
    bool trafficControlled = false;
    float resting = 0;    // seconds that it has held itself where it is

    float steering = 0, steeringBefore = 0;    // degrees, after the last two steps
    float engineRpm = 800;
    std::size_t gear = 0;
    bool reverse = false;
    double nextShift = 0;
    float tyreSlip = 0;
    int groundedWheels = 0;
    bool braking = false, handbraking = false, burningOut = false;

    struct {
        bool turning = false;
        float rate = 0;         // degrees a second
        Engine::Vec3 anchor;    // where it stays
        double looksAt = 0;
        const char* hint = "Stop on clear ground, then hold Spot Turn";
    } spot;

    float mudSoftness = 0, mudSpray = 0;
    MudStuckDetector mudStuck;
    MudStuckDetector::Wheels mudTrial;    // of this step

    double appearanceAt = 0;
    float previousDirt = -1;    // that its paint shows
    std::vector<std::pair<Engine::Ref<Engine::Render::Model>, float>>
        shading;                                // what darkens the ground, and how much
    float shade = 1;                            // of that now
    std::vector<Engine::Quat> visualOffsets;    // from a wheel to what one sees of it

public:
    FIELDS(CityVehicle, profile, bike, open, familyOwned, wheels, wheelVisuals, visualWheelIndices, offerId, condition,
           dirt, fuelLevel, fuelDistanceScale, driver, recoveryHeld, SpeedKph, SteeringAngle, EngineRpm, GearLabel,
           TyreSlip, GroundedWheels, ServiceBrake, Braking, SpotTurning, MudSoftness, MudBogged)
};

}
