#pragma once

#include "engine/physics/walker.h"
#include "game/family/house/fitting_controls.h"

#include <array>
#include <deque>

namespace KelboGame::House {

/// The lift between four floors. It carries the player and serves requests in their order.
class HouseLiftV7 final : public Engine::Component {
public:
    enum class Phase { Open, Closing, Moving, Opening };

    /// Leaves that slide apart, and what blocks the way between them until they stand open.
    struct DoorSet {
        std::vector<Engine::Ref<Engine::Object>> panels;    // closed, as the scene has them
        std::vector<float> travel;                          // metres along x of each leaf
        Engine::Ref<Engine::Physics::Collider> barrier;
        std::vector<Engine::Vec3> closedPositions;

        FIELDS(DoorSet, panels, travel, barrier)
    };

    // set in the scene
    Engine::Ref<Engine::Object> cabin;
    DoorSet cabinDoor;
    std::vector<DoorSet> landingDoors;             // one for each floor
    Engine::Ref<Engine::Physics::Walker> rider;    // none: whoever plays
    float speed = 1.4f;                            // m/s
    bool automated = false;                        // somebody else moves it

    std::vector<float> levels{-2.8f, 0.5f, 4, 7.5f};
    std::vector<std::string> floorNames{"Basement", "Main", "Upper", "Studio"};

    bool RequestFloor(int floor);    // false: there is no such floor
    void ResetToFloor(int floor);    // at once, doors open

    int CurrentFloor() const { return currentFloor; }
    Phase State() const { return state; }
    float DoorOpening() const { return doorOpening; }    // 0 closed to 1 open
    int PendingRequests() const { return int(requests.size()); }

    bool ControlsAvailable() const;
    bool IsRiding() const;
    int NearbyFloor() const;    // on whose landing the player stands, or -1
    bool DoorwayOccupied() const;
    bool SafetyInterlocksHold() const;    // no open door without the cabin behind it

    static constexpr int Order = -100;    // it has moved before the rider walks
    void Created() override;
    void Started() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    void FindRider();
    void Tick(float dt);
    void MoveCabin(float height);
    bool StandsAt(int floor) const;
    void ApplyDoors();
    static void SetDoor(const DoorSet& set, float fraction);
    Engine::Sequence Press(Engine::Ref<Engine::Object> on, Engine::Vec3 button, Engine::Vec3 into);
    void Call();
    void Choose(int floor);
    void BuildControls();
    void UpdateControls();

    int currentFloor = 1, destination = 1;
    Phase state = Phase::Open;
    float doorOpening = 1;
    float dwell = 0;    // seconds that the doors stay open
    std::deque<int> requests;

    std::optional<DeviceUI> ui;
    Engine::Ref<Engine::Ui::Canvas> canvas;
    Engine::Ref<Engine::Ui::Box> panel;
    Engine::Ref<Engine::Ui::Label> floorLabel, callLabel;
    Engine::Ref<Engine::Ui::Button> callButton;
    std::vector<Engine::Ref<Engine::Ui::Button>> floorButtons;

public:
    FIELDS(HouseLiftV7, cabin, cabinDoor, landingDoors, rider, speed, automated, levels, floorNames, CurrentFloor,
           State, DoorOpening, PendingRequests, IsRiding)
};

}
