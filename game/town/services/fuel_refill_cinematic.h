#pragma once

#include "game/town/services/dispenser_hose.h"
#include "game/town/services/fuel_attendant_pose.h"
#include "game/town/services/stage_hold.h"
#include "game/town/work_zones.h"
#include "game/vehicles/services/fuel_station.h"

#include <optional>

namespace KelboGame::Vehicles {
class VehicleFuelPort;
}

namespace KelboGame::Town {

class PumpNozzle;

/// Twelve seconds at the pump: the attendant comes, opens the flap, fills up, puts everything back and goes. It only
/// shows that; coins and fuel are up to whoever begins it.
class FuelRefillCinematic final : public Engine::Component {
public:
    bool Ready() const;    // the attendant and his nozzle can come
    bool Running() const { return run.has_value(); }
    float Progress() const;       // 0 to 1
    std::string Stage() const;    // what he does, for the player
    int ShotIndex() const;
    int ShotSequence() const { return sequence; }

    /// False when he can't get there; then nothing has changed.
    bool Begin(Vehicles::CityVehicle& car, const Vehicles::FuelStation& station, Engine::Render::Camera& camera);
    bool Tick(float seconds);                // game time; true once it is over, and still shows
    void End();                              // everything is as before
    bool Passes(Engine::Vec3 feet) const;    // the attendant, somebody who stands there

    void Disabled() override { End(); }
    void Destroyed() override;

private:
    struct Run {
        Run(Vehicles::CityVehicle& car, const Vehicles::FuelStation& station, Engine::Render::Camera& camera);
        ~Run();

        Engine::Ref<Vehicles::CityVehicle> car;
        Engine::Ref<const Vehicles::FuelStation> station;
        Engine::Ref<Vehicles::VehicleFuelPort> filler;
        Engine::Ref<PumpNozzle> pump;    // whose own nozzle is gone meanwhile
        BorrowedView view;
        StoodStill still;
        bool wasHeld;
        WorkZone zone;

        std::vector<Engine::Vec3> route;    // from the pump to the filler
        Engine::Vec3 port;
        float length = 0, entry = 0, walked = 0;    // metres along it: all of it, where he appears, where he is
        bool fetches = false;                       // he takes the nozzle from the pump before one's eyes
        float elapsed = 0;                          // seconds

        float aspect = 0;    // that the shots are for
        BorrowedView::Shot shots[2];
    };
    struct Cast {    // made for the first car, and kept
        Engine::Ref<Engine::Object> worker, nozzle;
        Engine::Ref<FuelAttendantPose> pose;
        std::optional<DispenserHose> hose;
    };

    void Gather();
    void Show(bool on);
    void SetWay(std::vector<Engine::Vec3> route);

    // what one sees at a moment
    void Play(float seconds);
    Engine::Vec3 RoutePoint(float metres) const;
    Engine::Vec3 Facing() const;    // from where he stands to the filler
    Engine::Vec3 Heading() const;
    void MoveWorker(float seconds);
    Engine::Place NozzlePlace() const;
    Engine::Place Carried() const;
    Engine::Place Inserted() const;
    Engine::Place Docked() const;
    Engine::Vec3 InNozzle(std::string_view part, Engine::Vec3 otherwise) const;
    void MoveHands();
    void LayHose();
    void LetFlow();

    // fuel_refill_shots.cpp
    void ChooseShots();
    BorrowedView::Shot Framed(int shot) const;
    bool Sees(Engine::Vec3 from, Engine::Vec3 to) const;
    bool ShowsHands(Engine::Vec3 from) const;
    void ShowShot();

    Cast cast;
    std::optional<Run> run;
    int sequence = -1;    // of shots, in the last run
    std::vector<Engine::Vec3> trail;

public:
    FIELDS(FuelRefillCinematic, Running, Progress, Stage, ShotSequence)
};

}
