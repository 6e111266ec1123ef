#pragma once

#include "engine/core/world.h"
#include "engine/maths/random.h"
#include "engine/maths/rotation.h"
#include "tools/talk_sheet/sheet.h"

#include <optional>

namespace Engine::Ui {
class Label;
}
namespace KelboGame::Character {
class ThirdPersonMotor;
}
namespace KelboGame::Family {
class FamilyLife;
}
namespace KelboGame::Shell {
class MobileGameSettings;
}
namespace KelboGame::Streaming {
class WorldStreamController;
}
namespace KelboGame::Town {
class CityCommerce;
class CityNavigation;
}
namespace KelboGame::Vehicles {
class CityVehicle;
}

/// What the lot says of one picture. The same seed and number always give the same.
struct Ticket {
    Ticket(std::uint64_t seed, int number);

    enum class Where { House, Street, Place, Vehicle };    // Place: one that the town's map names, or beside it

    int number;
    Where where;
    float hour;
    int graphics;           // 0 low, 1 balanced, 2 high
    bool company;           // somebody of the family is with him
    Engine::Random dice;    // for the rest
};

/// The game, in which Tavren stands or drives wherever the lot has put him.
class Outing {
public:
    Outing();
    Shot Take(Ticket ticket);
    const std::string& Said() const { return said; }    // where that was

private:
    void Run(double seconds);
    void Arrive(Engine::Vec3 at);    // all that one sees from there is loaded
    void GoHome();
    std::optional<Engine::Vec3> Standing(Ticket& ticket);
    std::optional<Engine::Vec3> Ground(Engine::Vec3 at);    // with room for him
    Engine::Vec3 Wish(Ticket& ticket) const;
    void Drive(Ticket& ticket);
    void Invite(Ticket& ticket);
    Shot Look();

    Engine::World world;
    KelboGame::Family::FamilyLife* life = nullptr;
    KelboGame::Character::ThirdPersonMotor* player = nullptr;
    KelboGame::Shell::MobileGameSettings* settings = nullptr;
    KelboGame::Streaming::WorldStreamController* streaming = nullptr;
    KelboGame::Town::CityCommerce* town = nullptr;
    KelboGame::Town::CityNavigation* map = nullptr;
    Engine::Ref<KelboGame::Vehicles::CityVehicle> car;
    Engine::Ref<Engine::Ui::Label> number;
    std::string said;
};
