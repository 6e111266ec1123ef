#pragma once

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Town {

/// What the edge of the map and the neighbour ask about the player's errands. A component.
class Errands {
public:
    virtual ~Errands() = default;
    virtual Vehicles::CityVehicle* DrivingVehicle() const = 0;
    virtual void ClearRoadsideSuggestion() = 0;                 // to call for help: he was moved; all keys are let go
    virtual bool RecoverySuggested() const { return false; }    // that is: he is stuck
};

}
