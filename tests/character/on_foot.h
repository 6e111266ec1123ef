#pragma once

#include "engine/physics/collider.h"
#include "engine/physics/walker.h"
#include "engine/render/camera.h"
#include "engine/ui/screens.h"
#include "game/character/third_person_motor.h"
#include "tests/test_world.h"

/// The player in a world of boxes: a floor whose top is at 0, and whatever a test puts on it.
class OnFoot : public TestWorld {
public:
    explicit OnFoot(std::shared_ptr<const Engine::SceneSource> source = nullptr) : TestWorld(std::move(source))
    {
        Engine::Ui::Screens::Of(*this);
        Solid({0, -0.5f, 0}, {200, 1, 200});
        motor.orbit = camera;
        camera.target = man;
        camera.input = input;
        auto& walker = *man.Get<Engine::Physics::Walker>();
        walker.SetCapsule(0.28f, 1.75f, {0, 0.875f, 0});
        walker.slopeLimit = 50;
    }

    Engine::Physics::Collider& Solid(Engine::Vec3 centre, Engine::Vec3 size, float pitch = 0)
    {
        Engine::Object& box = Create("Solid");
        box.SetPlace({centre, Engine::Turn(pitch, Engine::Right)});
        auto& collider = box.Add<Engine::Physics::Collider>();
        collider.SetBox(size);
        return collider;
    }
    void Hold(std::initializer_list<Engine::Key> keys, bool down = true)
    {
        for (const Engine::Key key : keys) Use<Engine::Input>().Feed(key, down);
    }

    Engine::Object& man = Create("Tavren");
    KelboGame::Character::ThirdPersonMotor& motor = man.Add<KelboGame::Character::ThirdPersonMotor>();
    KelboGame::Character::PlayerControls& input = *man.Get<KelboGame::Character::PlayerControls>();
    Engine::Object& eye = Create("Main camera");
    Engine::Render::Camera& lens = eye.Add<Engine::Render::Camera>();
    KelboGame::Character::OrbitCamera& camera = eye.Add<KelboGame::Character::OrbitCamera>();
};
