#pragma once

#include "engine/physics/space.h"
#include "game/vehicles/lights/road_light.h"

namespace KelboGame::Vehicles {

/// What a vehicle's headlamps throw on the road before it. The ground there is felt now and then; in between the light
/// goes on over it with the vehicle.
class HeadlightPool {
public:
    struct Lamps {                           // of a vehicle
        float ahead = 1.8f, aside = 0.7f;    // metres to the foremost and the outermost one
        float strength = 1;                  // 0 to 1
        float reach = 6;                     // metres of road that they light
        float spreadsFrom = 6;               // metres ahead; below 0 their light begins wide
    };

    static constexpr float OwnReach = 26;    // of whom the player drives: his bonnet hides the rest from him

    /// False when there is no ground, or no place left for it.
    bool Feel(const Engine::Object& vehicle, const Lamps& lamps, float speed, bool traffic);
    void Lay(const Engine::Object& vehicle, const Lamps& lamps);    // in each frame
    void Hide(Engine::World& world);
    bool Shows() const { return place >= 0; }

private:
    static constexpr std::size_t Spots = 34;
    struct Spot {
        float height, tilt;    // metres, and metres that it rises for each one to the right
    };

    bool FindGround(const Engine::Physics::Space& space, Engine::Vec3 at, float& level, Spot& spot) const;
    float FindEnd(const Engine::Physics::Space& space, const Engine::Object& vehicle) const;
    float HeightAt(Engine::Vec3 point) const;

    int place = -1;
    Engine::Vec3 origin, ahead, right;    // of the spots, which lie a metre apart
    std::array<Spot, Spots> spots;
    std::size_t count = 0;
    float open = 0;    // metres
};

}
