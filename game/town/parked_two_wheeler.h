#pragma once

#include "engine/physics/collider.h"
#include "engine/render/model.h"

namespace KelboGame::Town {

class CityCommerce;

/// A scooter or bicycle at the roadside: solid as a wall, and part of its row's picture, until a vehicle comes. Then it
/// falls over or is pushed aside, and stands in its place again once nobody looks.
class ParkedTwoWheeler final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Render::Model> row;
    std::string one;     // its node in that
    std::string look;    // the same by itself
    float yaw = 0;
    float mass = 100;    // kg

    void GiveWay();

    static constexpr bool OnePerObject = true;
    void Started() override;

private:
    Engine::Vec3 Size() const;
    void Leave();
    Engine::Sequence StandUp();
    bool Seen(const Engine::Box& where) const;

    Engine::Ref<Engine::Object> loose;    // what one can push

public:
    FIELDS(ParkedTwoWheeler, row, one, look, yaw, mass)
};

/// Loosens those that the player is about to drive into, since a blow that hits a wall first is over before it gives way.
class ParkedInTheWay final : public Engine::Component {
public:
    static constexpr int Order = -50;    // before the vehicles drive
    void Started() override;
    void PhysicsStep() override;

private:
    Engine::Ref<CityCommerce> town;

public:
    FIELDS(ParkedInTheWay)
};

}
