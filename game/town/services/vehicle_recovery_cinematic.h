#pragma once

#include "game/character/veil.h"
#include "game/town/services/recovery_crane.h"
#include "game/town/services/recovery_overlay.h"
#include "game/town/services/tow_truck.h"
#include "game/town/services/towed_vehicle.h"
#include "game/town/work_zones.h"
#include "game/vehicles/services/vehicle_recovery_plan.h"

namespace KelboGame {
class Preparing;
}

namespace KelboGame::Town {

/// A truck comes, winches or lifts a vehicle as planned, and leaves it nearby or takes it to a garage or a pump. It only
/// shows that: whoever begins it says whether the vehicle stays there in the end.
class VehicleRecoveryCinematic final : public Engine::Component {
public:
    using VehicleRecoveryPlan = Vehicles::VehicleRecoveryPlan;

    bool Ready() const;    // the truck can come
    bool Running() const { return run.has_value(); }
    float Progress() const { return run ? Engine::Hold01(run->elapsed / Duration()) : 0; }
    float Duration() const;       // seconds
    std::string Stage() const;    // what happens, for the player

    /// False when it can't; then nothing has changed. `hidden` isn't seen meanwhile.
    bool Begin(Vehicles::CityVehicle& vehicle, Engine::Render::Camera& camera,
               const std::vector<Engine::Render::Drawable*>& hidden, const VehicleRecoveryPlan& plan);
    bool Tick(float seconds);    // real time; true once it is over, and still shows
    void End(bool commit);       // the vehicle stays at the plan's destination, or is back where it was

    void Started() override;
    void Disabled() override { End(false); }
    void Destroyed() override;

private:
    struct Run {
        Run(Vehicles::CityVehicle& vehicle, Engine::Render::Camera& camera, const VehicleRecoveryPlan& plan,
            const Vehicles::VehicleRecoveryPlanner& planner);
        ~Run() { hidden.Lift(); }

        Engine::Ref<Vehicles::CityVehicle> vehicle;
        Engine::Ref<const Vehicles::VehicleRecoveryPlanner> planner;
        const VehicleRecoveryPlan plan;
        BorrowedView view;
        TowedVehicle towed;
        WorkZone zone;
        Character::Veil hidden;

        Engine::Place approach, stand, bay;    // of the truck, on the road
        Engine::Vec3 hook;                     // where the cable holds the vehicle, in its space
        float elapsed = 0;                     // seconds
        float nextFooting = 0;
        bool arrived = false;           // at the bay
        std::uint64_t cameThere = 0;    // frame, or the last one in which something was missing

        // vehicle_recovery_shots.cpp
        Engine::Vec3 offset, eye, focus;    // of the camera from what it looks at; both glide
        float nextChoice = 0, lastChange = 0;
        bool chosen = false;
    };

    Engine::Sequence Prepare();
    void Gather();
    void Show(bool on);

    // what one sees at a moment
    float Phase() const;    // seconds without those in which the vehicle is aligned
    float Black() const;
    void Play(float seconds);
    bool BayThere();
    void MoveTruck();
    void MoveVehicle(float seconds);
    Engine::Place VehiclePlace() const;
    Engine::Place OnTruck(Engine::Place place) const;
    float Surface(float along, float aside) const;
    float OverRoad(const Engine::Place& place) const;
    void MoveTackle();
    void Sound() const;
    RecoveryCrane::Job Lift() const;

    // vehicle_recovery_shots.cpp
    std::vector<Engine::Vec3> Corners() const;    // of all that should be in the picture
    Engine::Vec3 Fitted(std::span<const Engine::Vec3> corners, Engine::Vec3 middle, Engine::Vec3 offset) const;
    int Hidden(Engine::Vec3 from) const;
    int Between(Engine::Vec3 from, Engine::Vec3 to) const;
    void ChooseShot(std::span<const Engine::Vec3> corners, Engine::Vec3 middle);
    void ShowShot(float seconds);

    Engine::Ref<TowTruck> truck;    // made for the first vehicle, and kept
    Engine::Ref<RecoveryCrane> crane;
    RecoveryOverlay overlay;
    Engine::Ref<Preparing> ground;    // none: all of it is always there
    std::optional<Run> run;

public:
    FIELDS(VehicleRecoveryCinematic, Running, Progress, Stage)
};

}
