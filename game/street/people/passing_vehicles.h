#pragma once

#include "engine/core/component.h"

#include <span>

namespace Engine::Physics {
class Body;
}
namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Street {

/// A vehicle as those see it who walk beside the road; flat on the ground.
struct PassingVehicle {
    Engine::Ref<Vehicles::CityVehicle> vehicle;
    Engine::Ref<Engine::Physics::Body> body;
    std::uint32_t name = 0;    // as an obstacle
    Engine::Vec3 half;         // of its size
    Engine::Vec3 centre, velocity, forward, right;
    float speed = 0;           // m/s
    double standsSince = 0;    // game time; infinite while it moves
    bool counts = false;       // it is on the road and moves by itself
    bool roundIt = false;      // it has stood for a while, so people walk round it

    /// Metres from its front to somebody, along its way; infinite when it passes him by.
    float Approaches(Engine::Vec3 whom) const;
    Engine::Vec3 WayOut(Engine::Vec3 place, float room) const;    // to so many metres beside it; none: he is there
    bool Threatens(Engine::Vec3 place) const;    // whoever appeared there now would be in it, or before it
};

/// All vehicles of the town, measured once a frame for all who mind them.
class PassingVehicles {
public:
    explicit PassingVehicles(Engine::World& world) : world(world) {}
    ~PassingVehicles();

    std::span<const PassingVehicle> Now();

private:
    void Find();
    void Measure(PassingVehicle& one);
    void NameObstacle(PassingVehicle& one, bool on);

    Engine::World& world;
    std::vector<PassingVehicle> all;
    std::uint64_t measured = 0;    // in that frame
    double nextSearch = 0;         // game time
};

}
