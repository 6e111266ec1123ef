#pragma once

#include "game/character/veil.h"
#include "game/town/services/stage_hold.h"
#include "game/town/work_zones.h"
#include "game/vehicles/brake_hold.h"

#include <optional>

namespace KelboGame::Town {

/// Two mechanics work on a car while one watches. It only shows that; coins and repair are up to whoever begins it.
class GarageRepairCinematic final : public Engine::Component {
public:
    // set in the scene
    std::vector<std::string> technicians;    // two scenes
    float duration = 2.8f;                   // seconds

    bool Ready() const;
    bool Running() const { return run.has_value(); }
    float Progress() const;    // 0 to 1
    int VisibleTechnicians() const { return run ? int(crew.size()) : 0; }

    /// The observers are in the picture, too, and somebody may be hidden meanwhile.
    bool Begin(Vehicles::CityVehicle& car, Engine::Render::Camera& camera,
               std::span<const Engine::Ref<Engine::Object>> observers, const Engine::Object* hidden = nullptr);
    bool Tick(float seconds);    // real time; true once it is over, and still shows
    void End();                  // everything is as before

    void Disabled() override { End(); }
    void Destroyed() override;

private:
    struct Run {
        Run(Vehicles::CityVehicle& car, Engine::Render::Camera& camera);

        Engine::Ref<Vehicles::CityVehicle> car;
        BorrowedView view;
        StoodStill still;
        Vehicles::BrakeHold brake;
        WorkZone zone;
        Character::Veil actor;
        BorrowedView::Shot first, last;    // it glides from one to the other
        float elapsed = 0;
    };

    void Place(std::size_t technician);
    void ChooseShots(std::span<const Engine::Ref<Engine::Object>> observers);
    void ShowShot();

    std::vector<Engine::Ref<Engine::Object>> crew;    // made for the first car, and kept
    std::optional<Run> run;

public:
    FIELDS(GarageRepairCinematic, technicians, duration, Running, Progress, VisibleTechnicians)
};

}
