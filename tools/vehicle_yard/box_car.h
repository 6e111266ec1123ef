#pragma once

#include "engine/physics/wheel.h"

/// A box on four wheels to try them with: 1250 kg, driven behind. It has no gears, its power comes at any speed.
class BoxCar {
public:
    BoxCar(Engine::World& world, const Engine::Place& place)
        : body(world.Create("Box car").Add<Engine::Physics::Body>())
    {
        Engine::Object& car = body.object;
        car.SetPlace(place);
        car.Add<Engine::Physics::Collider>().SetBox(Size, Middle);
        body.SetMass(1250);
        body.SetCentre({0, 0.45f, 0});
        for (std::size_t i = 0; i < 4; i++) {
            Engine::Object& hub = world.Create("Wheel", &car);
            hub.SetLocalPosition({i % 2 ? 0.8f : -0.8f, 0.42f, i < 2 ? 1.25f : -1.25f});
            wheels[i] = &hub.Add<Engine::Physics::Wheel>();
            wheels[i]->forward.stiffness = wheels[i]->sideways.stiffness = i < 2 ? 1.25f : 1.5f;
        }
    }

    void Drive(float throttle, float steer, float brake = 0, float handbrake = 0)    // 0..1, degrees, N·m a wheel
    {
        constexpr float Power = 43000, Torque = 1150;    // W, N·m for each driven wheel
        for (std::size_t i = 0; i < 4; i++) {
            const float spin = std::fabs(wheels[i]->Rpm()) / 9.549f;
            wheels[i]->steer = i < 2 ? steer : 0;
            wheels[i]->motor = i < 2 ? 0 : throttle * std::min(Torque, Power / std::max(spin, 1.f));
            wheels[i]->brake = i < 2 ? brake : std::max(brake, handbrake);
        }
    }

    Engine::Vec3 Ahead() const { return body.object.Rotation() * Engine::Forward; }
    float Speed() const { return Engine::Dot(body.Velocity(), Ahead()); }
    float Slide() const    // degrees from where it looks to where it goes
    {
        return Engine::Wrap(Engine::Heading(body.Velocity()) - Engine::Heading(Ahead()));
    }

    static constexpr Engine::Vec3 Size{1.5f, 1.1f, 3.9f}, Middle{0, 0.78f, 0};
    Engine::Physics::Body& body;
    Engine::Physics::Wheel* wheels[4];
};
