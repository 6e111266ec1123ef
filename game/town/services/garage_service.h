#pragma once

#include "game/character/moment.h"
#include "game/town/city_wallet.h"
#include "game/town/services/garage_service_view.h"
#include "game/vehicles/brake_hold.h"

#include <optional>

namespace Engine::Physics {
class Walker;
}
namespace KelboGame::Family {
class FamilyNpc;
}

namespace KelboGame::Town {

class CityCommerce;
class CityPoint;

/// Garage and wash. While his car is repaired, the player watches from beside it, with whoever came along.
class GarageService final : public Engine::Component {
public:
    void Open(CityPoint& point);    // where he stands, or his car
    bool Serve();                   // the button of its window
    void Close();
    bool MenuOpen() const { return visit.has_value(); }
    bool RepairInProgress() const { return repair.has_value(); }

    static constexpr int Order = -1;    // whatever it holds is free before the town saves
    static constexpr bool OnePerObject = true;
    void Started() override;
    void Frame() override;
    void Disabled() override { Close(); }
    void Paused(bool on) override;

private:
    using Vehicle = Vehicles::CityVehicle;

    struct Visit {    // and what its end gives back
        Visit(CityPoint& point, Character::PlayerControls& controls)
            : point(point), player(controls, What::Input | What::Camera)
        {}
        using What = Character::TakenOver;

        Engine::Ref<CityPoint> point;
        std::string message;    // what came of the last order
        Character::TakenOver player;
        std::optional<Vehicles::BrakeHold> brake;    // of the car that he came with
    };
    struct Repair {
        Engine::Ref<Vehicle> car;
        Engine::Ref<CityPoint> point;
        std::int32_t quote = 0;
        Engine::Ref<Family::FamilyNpc> companion;    // who waits with the player
    };
    void Refresh();
    void WithoutPlayer(const std::function<void()>& shot);
    BankAnswer TryRepair();
    bool PrepareOccupants(Vehicle& car);
    std::optional<Engine::Vec3> StandingSpot(const Vehicle& car, const Engine::Physics::Walker& who,
                                             const Family::FamilyNpc* companion,
                                             std::optional<Engine::Vec3> reserved) const;
    void KeepRepairing();
    void FinishRepair();
    void CancelRepair();
    BankAnswer TryWash();

    Engine::Ref<CityCommerce> town;
    std::optional<Visit> visit;
    std::optional<Repair> repair;
    GarageServiceView view;

public:
    FIELDS(GarageService, MenuOpen, RepairInProgress)
};

}
