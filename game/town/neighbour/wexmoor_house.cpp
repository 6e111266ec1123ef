#include "game/town/neighbour/wexmoor_house.h"

#include "engine/data/scene_file.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::Environment {

using namespace Engine;

COMPONENT(WexmoorHouse)

namespace {

constexpr double BetweenChecks = 0.35;
constexpr float Opens = 0.65f;                     // share of the way in a second
constexpr float Storey = 3.6f, EyeLevel = 1.6f;    // metres

// From the middle of the house; its front looks along -z.
constexpr Box BeforeGate{{7, 0, -4.5f}, {7, 3, 9.5f}};
Box Around(std::size_t floor) { return {{0, Storey * float(floor) + EyeLevel, 6}, {16, 5.2f, 16}}; }

}

void WexmoorHouse::Created()
{
    if (gate) closedGate = gate->LocalPosition();
    for (auto* someone : world.All<Character::ThirdPersonMotor>())
        if (!observer && !someone->automated && someone->orbit) observer = someone->object;
}

void WexmoorHouse::Frame()
{
    if (exteriorOnly) {
        open = 0, targetOpen = false;
        if (gate && gate->LocalPosition() != closedGate) gate->SetLocalPosition(closedGate);
        for (std::size_t i = 0; i < furnishedFloors.size(); i++) Furnish(i, false);
        return;
    }
    if (observer && Clock().Unscaled() >= nextCheck) LookWhoComes();
    if (gate) MoveGate();
}

void WexmoorHouse::LookWhoComes()
{
    nextCheck = Clock().Unscaled() + BetweenChecks;
    const Vec3 at = object.PointToLocal(observer->Position());
    targetOpen = BeforeGate.Contains(at);
    for (std::size_t i = 0; i < furnishedFloors.size(); i++) Furnish(i, Around(i).Contains(at));
}

void WexmoorHouse::Furnish(std::size_t floor, bool on)
{
    const auto show = [](Object* what, bool shows) {
        if (what && what->IsActive() != shows) what->SetActive(shows);
    };
    show(furnishedFloors[floor].Get(), on);
    if (floor < curtains.size()) show(curtains[floor].Get(), !on);
}

void WexmoorHouse::MoveGate()
{
    const float goal = targetOpen ? 1.f : 0.f;
    if (std::fabs(open - goal) < 0.001f) return;
    open = Towards(open, goal, Opens * Clock().Delta());
    gate->SetLocalPosition(closedGate - Right * (gateTravelDistance * Smooth(open)));
}

void WexmoorHouse::Disabled()
{
    open = 0;
    if (gate) gate->SetLocalPosition(closedGate);
}

}
