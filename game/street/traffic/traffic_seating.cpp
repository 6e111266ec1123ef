#include "game/street/traffic/traffic_seating.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Street {

COMPONENT(TrafficSeating)

int TrafficSeating::PassengerCount(int variation, bool twoWheeled) const
{
    static constexpr int onScooter[] = {0, 0, 0, 0, 1, 1, 1, 1, 1, 2}, onBike[] = {0, 0, 0, 0, 0, 1, 1, 1, 1, 1},
                         inCar[] = {0, 0, 0, 1, 1, 1, 1, 2, 2, 3};
    const int* counts = scooter ? onScooter : twoWheeled ? onBike : inCar;
    return std::min(counts[variation % 10], int(passengers.size()));
}

}
