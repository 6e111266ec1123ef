#include "game/family/house/house_lift.h"

#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/character/phone_performance.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_arm_ik.h"

#include <stdexcept>

namespace KelboGame::House {

using namespace Engine;

COMPONENT(HouseLiftV7)

namespace {

constexpr float LongestFrame = 0.1f;                                // seconds
constexpr float DoorSpeed = 1.5f;                                   // strokes a second
constexpr float DwellAfterArrival = 0.8f, DwellAfterCall = 0.6f;    // seconds
constexpr float AtLevel = 0.001f;                                   // metres
constexpr float Ajar = 0.999f;                                      // of the doors: nobody fits through yet

// Where it stands in the house, in metres.
constexpr Vec2 CallPoint{6.9f, 20.7f}, Doorway{6.9f, 21.35f};    // x and z
constexpr Vec2 CabinLow{5.7f, 21.48f}, CabinHigh{7.65f, 23.5f};
constexpr float CallReach = 2.15f, OnCabinFloor = 0.3f, OnLanding = 0.35f;
constexpr Vec2 DoorwayHalf{0.6f, 0.3f};

// Buttons: beside each door in the house, and in the cabin, where each floor's is a little higher than the last.
constexpr Vec3 CallButton{7.68f, 1.17f, 21.254f}, FloorButton{0.94f, 1.085f, -0.8f};
constexpr float NextButton = 0.1f;
constexpr Vec3 IndexTip{0, 0.021f, 0.176f};    // from the wrist of a hand that points

constexpr Colour PanelColour{0.07f, 0.085f, 0.1f, 0.95f};
constexpr float PanelWidth = 208, CallHeight = 110, FloorStep = 54, FloorsHeight = 52;

}

void HouseLiftV7::Created()
{
    const auto remember = [](DoorSet& set) {
        set.closedPositions.clear();
        for (const auto& panel : set.panels) set.closedPositions.push_back(panel->LocalPosition());
    };
    remember(cabinDoor);
    std::for_each(landingDoors.begin(), landingDoors.end(), remember);
    ResetToFloor(currentFloor);
}

void HouseLiftV7::Started()
{
    if (!rider) FindRider();
    BuildControls();
}

/// The members of the family have motors too, but others drive them.
void HouseLiftV7::FindRider()
{
    for (const Character::ThirdPersonMotor* motor : world.All<Character::ThirdPersonMotor>()) {
        const auto* controls = motor->object.Get<Character::PlayerControls>();
        if (motor->automated || !controls || !controls->Live() || !controls->readDevices) continue;
        rider = motor->object.Get<Physics::Walker>();
        return;
    }
}

void HouseLiftV7::Enabled() { ApplyDoors(); }

void HouseLiftV7::Disabled()
{
    if (canvas) canvas->object.SetActive(false);
    if (cabinDoor.barrier) cabinDoor.barrier->SetEnabled(true);
    for (const DoorSet& set : landingDoors)
        if (set.barrier) set.barrier->SetEnabled(true);
}

void HouseLiftV7::ResetToFloor(int floor)
{
    if (floor < 0 || floor >= int(levels.size())) throw std::out_of_range("floor");
    requests.clear();
    MoveCabin(levels[std::size_t(floor)]);
    currentFloor = destination = floor;
    state = Phase::Open;
    doorOpening = 1;
    dwell = DwellAfterArrival;
    ApplyDoors();
}

bool HouseLiftV7::RequestFloor(int floor)
{
    if (floor < 0 || floor >= int(levels.size())) return false;
    if (floor == currentFloor && state == Phase::Open) {
        dwell = DwellAfterCall;
        return true;
    }
    const bool onItsWay = state == Phase::Moving && floor == destination;
    if (!onItsWay && std::find(requests.begin(), requests.end(), floor) == requests.end()) requests.push_back(floor);
    return true;
}

void HouseLiftV7::Frame()
{
    if (!automated) Tick(std::min(Clock().Delta(), LongestFrame));
    UpdateControls();
}

void HouseLiftV7::Tick(float dt)
{
    if (!cabin || dt <= 0) return;
    switch (state) {
    case Phase::Moving:
        MoveCabin(Towards(cabin->Position().y, levels[std::size_t(destination)], speed * dt));
        if (!StandsAt(destination)) break;
        currentFloor = destination;
        state = Phase::Opening;
        break;
    case Phase::Closing:
        if (DoorwayOccupied()) {
            state = Phase::Opening;
            break;
        }
        doorOpening = Towards(doorOpening, 0.f, DoorSpeed * dt);
        if (doorOpening > 0) break;
        state = requests.empty() ? Phase::Opening : Phase::Moving;
        if (requests.empty()) break;
        destination = requests.front();
        requests.pop_front();
        break;
    case Phase::Opening:
        doorOpening = Towards(doorOpening, 1.f, DoorSpeed * dt);
        if (doorOpening < 1) break;
        state = Phase::Open;
        dwell = DwellAfterArrival;
        break;
    case Phase::Open:
        dwell = std::max(dwell - dt, 0.f);
        while (!requests.empty() && requests.front() == currentFloor) requests.pop_front();
        if (!requests.empty() && dwell <= 0 && !DoorwayOccupied()) state = Phase::Closing;
        break;
    }
    ApplyDoors();
}

/// Whoever rides goes along in the same step, so he never falls or sinks in.
void HouseLiftV7::MoveCabin(float height)
{
    if (!cabin) return;
    const bool riding = IsRiding();
    Vec3 at = cabin->Position();
    const float change = height - at.y;
    at.y = height;
    cabin->SetPosition(at);
    if (riding) rider->object.SetPosition(rider->object.Position() + Up * change);
}

bool HouseLiftV7::StandsAt(int floor) const
{
    return cabin && std::fabs(cabin->Position().y - levels[std::size_t(floor)]) < AtLevel;
}

void HouseLiftV7::ApplyDoors()
{
    const bool arrived = state != Phase::Moving && StandsAt(currentFloor);
    SetDoor(cabinDoor, arrived ? doorOpening : 0);
    for (int floor = 0; floor < int(landingDoors.size()); floor++)
        SetDoor(landingDoors[std::size_t(floor)], arrived && floor == currentFloor ? doorOpening : 0);
}

void HouseLiftV7::SetDoor(const DoorSet& set, float fraction)
{
    for (std::size_t i = 0; i < std::min(set.closedPositions.size(), set.travel.size()); i++)
        if (set.panels[i]) set.panels[i]->SetLocalPosition(set.closedPositions[i] + Right * (set.travel[i] * fraction));
    if (set.barrier) set.barrier->SetEnabled(fraction < Ajar);
}

bool HouseLiftV7::IsRiding() const
{
    if (!rider || !rider->Live() || !cabin) return false;
    const Vec3 at = rider->object.Position();
    return at.x > CabinLow.x && at.x < CabinHigh.x && at.z > CabinLow.y && at.z < CabinHigh.y &&
           std::fabs(at.y - cabin->Position().y) < OnCabinFloor;
}

int HouseLiftV7::NearbyFloor() const
{
    if (!rider) return -1;
    for (std::size_t i = 0; i < levels.size(); i++)
        if (Distance(rider->object.Position(), {CallPoint.x, levels[i], CallPoint.y}) < CallReach) return int(i);
    return -1;
}

bool HouseLiftV7::DoorwayOccupied() const
{
    if (!rider || !rider->Live()) return false;
    const Vec3 at = rider->object.Position();
    return std::fabs(at.y - levels[std::size_t(currentFloor)]) < OnLanding &&
           std::fabs(at.x - Doorway.x) < rider->Radius() + DoorwayHalf.x &&
           std::fabs(at.z - Doorway.y) < rider->Radius() + DoorwayHalf.y;
}

bool HouseLiftV7::ControlsAvailable() const { return !automated && rider && rider->Live() && HandsFree(world); }

bool HouseLiftV7::SafetyInterlocksHold() const
{
    const auto open = [](const DoorSet& set) { return set.barrier && !set.barrier->IsEnabled(); };
    if (state == Phase::Moving && (open(cabinDoor) || doorOpening > 0)) return false;
    for (int floor = 0; floor < int(landingDoors.size()); floor++) {
        const bool cabinBehind = floor == currentFloor && state != Phase::Moving && StandsAt(floor);
        if (open(landingDoors[std::size_t(floor)]) && !cabinBehind) return false;
    }
    return true;
}

void HouseLiftV7::Call()
{
    const int floor = NearbyFloor();
    if (!ControlsAvailable() || IsRiding() || !RequestFloor(floor)) return;
    Start(Press(object, object.PointToLocal(CallButton + Up * levels[std::size_t(floor)]), Forward));
}

void HouseLiftV7::Choose(int floor)
{
    if (!ControlsAvailable() || !IsRiding() || !RequestFloor(floor)) return;
    Start(Press(cabin, FloorButton + Up * (NextButton * float(floor)), Right));
}

/// Who stands near enough does it with a finger of the nearer hand.
Sequence HouseLiftV7::Press(Ref<Object> on, Vec3 button, Vec3 into)
{
    using Arms = Family::Actions::FamilyArmIK;
    const auto* phone = rider->object.Below<Character::PhonePerformance>();
    const Vec3 way = rider->object.PointToLocal(on->ToWorld().Point(button));
    if ((phone && phone->Busy()) || way.z < -0.2f) co_return;
    const Ref<Arms> arms = Arms::On(rider->object);
    const Arms::Side side = way.x < 0 ? Arms::Left : Arms::Right;
    const auto hand = [=] { return arms->PalmFrame(side, on->Rotation() * into, -Up); };
    const auto wrist = [=] { return on->ToWorld().Point(button) - hand() * IndexTip; };
    if (Distance(arms->ShoulderPoint(side), wrist()) > arms->ArmLength(side)) co_return;
    arms->SetHand(side, Family::Actions::HandPose::Point, hand);
    arms->Reach(side, wrist, 0.25f);
    co_await Seconds(0.5);
    arms->Release(side, 0.3f);
}

void HouseLiftV7::BuildControls()
{
    const Ref<DeviceArt> art = world.First<DeviceArt>();
    if (!art) return;
    ui.emplace(art);
    ui->Theme(true);
    canvas = AddFittingSheet(*this, "Lift controls");
    auto& back = ui->Panel(*canvas->object.Children()[0]->Get<Ui::Box>(), "Lift panel", {0, 0, PanelWidth, CallHeight},
                           PanelColour, DeviceUI::Rounded);
    back.touchable = true;
    panel = back.box.Pin({1, 0.5f}, {-18, 0}, {PanelWidth, CallHeight});
    floorLabel = ui->Text(*panel, "Lift", {12, 8, 184, 30}, {.size = 19, .colour = Colour{}, .bold = true});
    callButton = ui->Button(*panel, "Call Lift", {12, 46, 184, 48}, [this] { Call(); });
    callLabel = callButton->object.Below<Ui::Label>(true);
    for (int floor = 0; floor < int(levels.size()); floor++)
        floorButtons.push_back(ui->Button(*panel, floorNames[std::size_t(floor)],
                                          {12, 44 + FloorStep * float(floor), 184, 46},
                                          [this, floor] { Choose(floor); }));
    callButton->offered = true;
    for (const auto& button : floorButtons) button->offered = true;
}

void HouseLiftV7::UpdateControls()
{
    if (!canvas) return;
    const bool riding = IsRiding(), shows = ControlsAvailable() && (riding || NearbyFloor() >= 0);
    canvas->object.SetActive(shows);
    if (!shows) return;
    panel->extra = Vec2{PanelWidth, riding ? float(levels.size()) * FloorStep + FloorsHeight : CallHeight};
    callButton->object.SetActive(!riding);
    for (const auto& button : floorButtons) button->object.SetActive(riding);
    floorLabel->text = "Lift / " + floorNames[std::size_t(currentFloor)];
    callLabel->text = state == Phase::Moving ? "Call / Moving" : "Call Lift";
}

}
