/*
 * Takes each car through one fixed course of checks and writes what was found as a row. CheckFleet
 * makes a new Life and EquipmentResult for every car, LiveOn awaits the stages, and these leave
 * their findings in the two records until Pass judges them together. Stages lean on those before
 * them: Brake stops the car that Accelerate brought to speed, Refill fills the tank that RunDry
 * emptied, and Restart shows that the car pulls again with the new fuel.
 */
#include "game/review/fleet_driving_validation.h"
#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/city_vehicle_state.h"
#include "game/vehicles/damage/vehicle_mesh_source.h"
#include "game/vehicles/vehicle_audio.h"

/// The life of a car: it starts, drives, brakes, drifts, is dented and repaired, runs dry and is filled up.
namespace KelboGame::Review {

using namespace Engine;

namespace {

constexpr const char* Header =
    "car,profile,grounded,pickup_3s_kmh,stop_m,brake,drift_input,peak_slip,heading_change_deg,fuel_used_units,dents,"
    "max_panel_change_mm,repair,empty_blocks_drive,flap_cap_cycle,refill_units,unit,payment,restart,pass,night_beam,"
    "brake_lamps,left_signal,right_signal,hazards,roof_type,roof_cycle,speed_interlock,starter,engine_pitch_change,"
    "collision_kmh,collision_deformed,engine_sound";
constexpr float FastMotion = 3;
constexpr float Order = 10;         // litres or kWh
constexpr float IntoWall = 12;      // m/s
constexpr float Still = 1;          // km/h
constexpr float LeastTorque = 1;    // N·m that count as driving
constexpr float Mended = 0.999f;    // of the condition

/// What tells its sound from others.
const Audio::Clip* Voice(const Vehicles::VehicleProfile& profile)
{
    // The first layer stands for the whole engine; the loop counts when a profile has no layers.
    return profile.engineLayers.empty() ? profile.engineLoop.Get() : profile.engineLayers[0].clip.Get();
}

}

struct FleetDrivingValidation::Life {
    int grounded = 0;
    float pickup = 0, used = 0, pitchChange = 0;    // km/h, units
    bool engine = false;

    float stop = 0;    // metres
    bool brakes = false;
    bool drifts = false;
    float slip = 0, turned = 0;    // degrees

    int dents = 0;
    float bent = 0, collision = 0;    // mm, km/h
    bool deformed = false, repaired = false;

    bool dry = false, capped = false, paid = false, restarts = false;
    float filled = 0;    // units

    // The fill is compared with the whole order because the tank was empty before: 9.995 units
    // pass, 9.98 don't. Slip is reported but not judged, and dents count by way of deformed.
    bool Pass(const EquipmentResult& equipment) const
    {
        return restarts && grounded == 4 && pickup > 10 && brakes && drifts && turned > 1 && used > 0.001f &&
               deformed && repaired && dry && capped && std::fabs(filled - Order) < 0.01f && paid &&
               equipment.Passed() && engine;
    }
};

Sequence FleetDrivingValidation::CheckFleet(int first, int last)
{
    Begin("fleet-physics.csv", Header);
    {
        const Takeover track(*this, FastMotion);
        for (int number = first; number <= last; number++) {
            Review().Select(number);
            life = std::make_shared<Life>();
            equipment = {};
            co_await LiveOn();
            const Life& its = *life;
            const EquipmentResult& all = equipment;
            const Vehicles::CityVehicle& car = Car();
            // The values must stand in the order of Header. Row doesn't check that, so a new
            // column has to be added in both places.
            row = Row(car.object.name, car.profile->displayName, its.grounded, its.pickup, its.stop, its.brakes,
                      its.drifts, its.slip, its.turned, its.used, its.dents, its.bent, its.repaired, its.dry,
                      its.capped, its.filled, car.FuelUnit(), its.paid, its.restarts, its.Pass(all), all.night,
                      all.brake, all.left, all.right, all.hazards, all.roofType, all.roof, all.interlock, all.starter,
                      its.pitchChange, its.collision, its.deformed, its.engine);
            report->Add(row);
            Log::Plain("FLEET_PHYSICS " + row);
            co_await NextFrame();
        }
    }
    Complete("Driving checks complete", "FLEET_PHYSICS_DONE ");
}

Sequence FleetDrivingValidation::LiveOn()
{
    Review().ParkForBenchmark();
    // Comes straight after parking, since it listens for no more than 15 frames and a wait in
    // between could miss the ignition.
    co_await ListenToStart();
    // The car needs time to settle on its wheels before they are counted.
    co_await WaitPhysics(0.95f);
    life->grounded = Car().GroundedWheels();
    co_await CheckEquipment();
    co_await Accelerate();
    co_await Brake();
    co_await Drift();
    co_await MeetWall();
    co_await RunDry();
    Refill();
    co_await Restart();
}

Sequence FleetDrivingValidation::ListenToStart()
{
    constexpr int Frames = 15;
    const auto* sound = Car().object.Get<Vehicles::VehicleAudio>();
    bool ignites = false, runs = false;
    for (int i = 0; i < Frames && !(ignites && runs); i++) {
        co_await NextFrame();
        // Each sound is remembered by itself, as the two need not be heard in the same frame.
        ignites |= sound->Ignites(), runs |= sound->EngineRuns();
    }
    equipment.starter = ignites && runs;
}

// Counts the cars of the fleet that have this car's clip. The car itself is one of them, so
// exactly 1 means that no other shares it. Clips are compared by address, not by what they
// contain.
bool FleetDrivingValidation::OwnEngine() const
{
    const Audio::Clip* own = Voice(*Car().profile);
    return std::ranges::count_if(Review().cars, [own](const std::string& id) {
               const auto profile = Vehicles::VehicleProfile::Of(id);
               return profile && Voice(*profile) == own;
           }) == 1;
}

Sequence FleetDrivingValidation::Accelerate()
{
    constexpr float Heard = 0.015f;
    const float fuel = Car().FuelAmount();
    co_await DriveFor(3);
    life->pickup = Car().SpeedKph();
    // What was in the tank before less what is left, so it is positive when driving uses fuel.
    life->used = fuel - Car().FuelAmount();
    const auto& sound = *Car().object.Get<Vehicles::VehicleAudio>();
    // Measured against the idle pitch in the equipment record, which must be there before the car
    // accelerates.
    life->pitchChange = std::fabs(sound.EnginePitch() - equipment.idlePitch);
    // A running engine is not enough: its pitch must have moved with the speed, and its clip must
    // be the car's own.
    life->engine = sound.EngineRuns() && life->pitchChange > Heard && OwnEngine();
}

Sequence FleetDrivingValidation::Brake()
{
    const Vec3 from = Car().object.Position();
    // The throttle is let go first, or the engine would pull against the brake and lengthen the
    // stop.
    Review().Controls->TouchMove = {};
    Review().SetServiceBrake(true);
    bool held = false;
    for (int left = Steps(5); left > 0; left--) {
        co_await StepEnd();
        // One step in which the car reports braking and its first wheel has brake force is enough.
        // Without this a car that just rolled to a halt would pass.
        held |= Car().Braking() && Car().wheels[0]->brake > 0;
        if (Car().SpeedKph() < Still) break;
    }
    life->brakes = held && Car().SpeedKph() < Still + 0.1f;
    life->stop = Distance(Car().object.Position(), from);
    // Drift drives off next and needs the brake released.
    Review().SetServiceBrake(false);
}

Sequence FleetDrivingValidation::Drift()
{
    constexpr float Steers = 4;    // degrees
    co_await DriveFor(2.6f);
    const Vec3 heading = Ahead();
    for (int left = Steps(0.9f); left > 0; left--) {
        Review().Controls->TouchMove = {0.74f, 0.3f};
        Review().Controls->TouchVehicleHandbrake = true;
        co_await StepEnd();
        const Vehicles::CityVehicle& car = Car();
        life->slip = std::max(life->slip, car.TyreSlip());
        // All of it must be true in the same step: handbrake on, wheels turned by more than 4
        // degrees, and less sideways grip at wheel 2 than at wheel 0.
        life->drifts |= car.Handbraking() && std::fabs(car.SteeringAngle()) > Steers &&
                        car.wheels[2]->sideways.stiffness < car.wheels[0]->sideways.stiffness;
    }
    // Compares the heading before the handbrake with the one after, so the run-up has no part in
    // it.
    life->turned = Angle(heading, Ahead());
    Review().Controls->ResetInput();
}

// Finds the corner of any bent mesh that lies farthest from its place in the unbent one, in
// millimetres: 0.0042 m gives 4.2. A node without a bent mesh, or without a readable original,
// adds nothing, so an undamaged car gives exactly 0.
float FleetDrivingValidation::PanelChange() const
{
    auto& whole = Vehicles::VehicleMeshSource::Of(world);
    float most = 0;
    for (const auto* model : Car().object.AllBelow<Render::Model>(true))
        for (const Render::NodeChange& change : model->changes) {
            const Render::MeshRef before = change.bent ? whole.Readable(*model, change.node) : nullptr;
            // The shorter of the two lists sets the limit, so neither is read past its end.
            const std::size_t corners = before ? std::min(before->positions.size(), change.bent->positions.size()) : 0;
            for (std::size_t i = 0; i < corners; i++)
                most = std::max(most, Distance(before->positions[i], change.bent->positions[i]));
        }
    return most * 1000;
}

Sequence FleetDrivingValidation::MeetWall()
{
    constexpr float Gap = 0.82f;    // metres
    // Selects the car that is already out, as the panel's Reset key does, so that the crash
    // doesn't start from what the drift left behind.
    Review().Select(Review().Selected);
    Review().PlaceOnCrashLane(BeforeWall(Gap));
    co_await WaitPhysics(0.55f);
    // 12 m/s are 43.2 km/h, well above the 22 km/h that the impact must show below.
    Push(IntoWall);
    co_await WaitPhysics(1.28f);
    co_await BendOut();
    Vehicles::VehicleDamage& damage = *Review().damage;
    // All findings are copied before Repair, which is expected to clear them.
    life->dents = damage.DentCount();
    life->collision = damage.LastImpactSpeedKph();
    life->bent = PanelChange();
    // Four signs must agree: a hard enough impact, lost condition, metal moved by more than 1 mm,
    // and a dent on record.
    life->deformed = life->collision > 22 && Car().condition < 0.995f && life->bent > 1 && life->dents > 0;
    damage.Repair();
    // The exact zero is meant: after a repair no node may keep a bent mesh that differs from its
    // original.
    life->repaired = Car().condition > Mended && damage.DentCount() == 0 && PanelChange() == 0;
}

Sequence FleetDrivingValidation::RunDry()
{
    constexpr float NoTorque = 0.01f;    // N·m
    Review().ParkForFuel();
    // The tank is emptied by loading a state with no fuel, which spares driving until it runs out.
    Vehicles::CityVehicleState empty;
    empty.hasFuelState = true, empty.fuelLevel = 0;
    Car().LoadFuel(&empty);
    // With the brake off and the throttle full, wheels without torque point to the empty tank and
    // not to missing input.
    Review().SetServiceBrake(false);
    Review().Controls->TouchMove = {0, 1};
    co_await WaitPhysics(0.6f);
    const auto idle = [](const auto& wheel) { return std::fabs(wheel->motor) < NoTorque; };
    life->dry = Car().FuelEmpty() && std::ranges::all_of(Car().wheels, idle);
    Review().Controls->ResetInput();
    // Back to the pump with the controls at rest, because Refill starts the service from there.
    Review().ParkForFuel();
    co_await WaitPhysics(0.5f);
}

/// The attendant's work in one go.
void FleetDrivingValidation::Refill()
{
    constexpr float Tick = 0.1f;    // seconds
    constexpr int Longest = 130;
    // Taken before the service starts, so that the difference afterwards is the price paid.
    const std::int32_t coins = Review().Wallet->data.coins;
    const auto* filler = Car().object.Get<Vehicles::VehicleFuelPort>();
    Town::FuelRefillCinematic& service = *Review().Service;
    float open = 0, removed = 0;
    bool done = false;
    const bool begun = Review().StartFuel();
    // Drives the service by hand in steps of 0.1 s, at most 130 of them or 13 s, without waiting
    // for a frame. If it could not begin, the loop is skipped and the checks below fail.
    for (int i = 0; begun && !done && i < Longest; i++) {
        done = service.Tick(Tick);
        // The greatest values are kept because flap and cap are shut again by the end, when only
        // the closing could still be seen.
        open = std::max(open, filler->OpenAmount()), removed = std::max(removed, filler->CapRemoved());
    }
    const bool paid = done && Review().FinishFuel();
    // Ended in every case, also when it did not begin or ran out of steps.
    service.End();
    life->capped =
        done && open > 0.95f && removed > 0.95f && filler->OpenAmount() < 0.01f && filler->CapRemoved() < 0.01f;
    life->filled = Car().FuelAmount();
    // The coins must match to the last one: at a price of 3 a unit, ten units have to cost 30.
    life->paid = paid && coins - Review().Wallet->data.coins == Car().FuelUnitPrice() * std::int32_t(Order);
}

Sequence FleetDrivingValidation::Restart()
{
    Review().SetServiceBrake(false);
    bool pulls = false;
    for (int left = Steps(1); left > 0; left--) {
        Review().Controls->TouchMove = {0, 1};
        co_await StepEnd();
        // Any wheel will do, since a car with front or rear drive has no torque on the others. One
        // step is enough, but the car must also be moving at the end.
        pulls |= std::ranges::any_of(Car().wheels, [](const auto& wheel) { return wheel->motor > LeastTorque; });
    }
    life->restarts = pulls && Car().SpeedKph() > Still;
}

}
