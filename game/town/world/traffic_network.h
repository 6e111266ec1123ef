#pragma once

#include "engine/data/asset.h"
#include "engine/maths/vector.h"

namespace KelboGame::Town {

/// One way for vehicles, from junction to junction.
class TrafficLane {
public:
    std::int32_t start = 0, end = 0;    // junctions
    std::string name;                   // words in it say how dense its traffic is
    float width = 0;                    // metres of the road
    float speed = 0;                    // metres a second
    std::vector<Engine::Vec3> points;
    std::vector<std::int32_t> next;    // lanes that go on from its end

    struct Spot {
        Engine::Vec3 point, forward;
    };
    float Length() const { return distance.back(); }
    Spot Sample(float metres) const;    // held at both ends

    /// How far along the lane the position is. It looks only around the previous answer, so that nobody jumps to
    /// another part of a lane that comes back near itself.
    float Closest(Engine::Vec3 position, float previous) const;

    FIELDS(TrafficLane, start, end, name, width, speed, points, next)

private:
    friend class TrafficNetwork;
    void Initialize();

    std::vector<float> distance;    // from the first point to each one
};

/// All lanes of the town. They are called by their number.
class TrafficNetwork {
public:
    std::vector<TrafficLane> lanes;
    std::int32_t junctionCount = 0;

    void Check();    // and measures the lanes

    FIELDS(TrafficNetwork, lanes, junctionCount)
};

}
