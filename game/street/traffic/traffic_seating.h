#pragma once

#include "engine/core/component.h"

namespace KelboGame::Street {

/// Where passengers sit in a vehicle of the traffic, how many ride along, and from how far one sees them.
class TrafficSeating final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<Engine::Object>> passengers;
    bool scooter = false;       // on which whole families ride
    bool helmets = true;        // that riders may wear
    float seenTo = INFINITY;    // metres; from there on panes are dark

    int PassengerCount(int variation, bool twoWheeled) const;

    FIELDS(TrafficSeating, passengers, scooter, helmets, seenTo)
};

}
