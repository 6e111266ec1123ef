#pragma once

#include "engine/core/ref.h"
#include "engine/maths/vector.h"

namespace Engine {
class Object;
}
namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Family {

/// The way past cars that stand between, which no path knows: round the end that makes it shorter.
class WayRoundCar {
public:
    WayRoundCar();
    ~WayRoundCar();

    /// Where to go next; the goal itself when nothing parks before it. He keeps `radius` metres for himself and looks out
    /// for cars from `eyes` metres above his feet.
    Engine::Vec3 Next(const Engine::Object& walker, Engine::Vec3 goal, float radius, float eyes);
    bool Leads() const;    // round one, at the moment
    /// One parks where he would stand.
    static bool Covers(const Engine::Object& walker, Engine::Vec3 place, float radius, float eyes);
    void Forget();

private:
    Vehicles::CityVehicle* Before(const Engine::Object& walker, Engine::Vec3 goal, float radius, float eyes) const;
    void Plan(Vehicles::CityVehicle& parked, Engine::Vec3 here, Engine::Vec3 goal, float radius);

    Engine::Ref<Vehicles::CityVehicle> car;
    Engine::Vec3 near, far, planned;    // corners round it, and the goal that they are for
    bool passing = false;               // he has been at the first one
};

}
