#pragma once

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "tests/test_world.h"

/// The household's own scene, as far as this program has its components, and without its people.
class House : public TestWorld {
public:
    static constexpr float Frame = 1 / 60.f;

    House() : TestWorld(Source())
    {
        Engine::Physics::Space::Of(*this);
        scenes.Open("HouseRefinementV9");
        Step(0);
        for (Engine::Physics::Walker* person : All<Engine::Physics::Walker>()) person->object.SetActive(false);
    }

    Engine::Physics::Walker& AddWalker(Engine::Vec3 feet, float radius = 0.28f)
    {
        Engine::Object& object = Create("Somebody");
        object.SetPosition(feet);
        auto& walker = object.Add<Engine::Physics::Walker>();
        walker.SetCapsule(radius, 1.75f, {0, 0.875f, 0});
        return walker;
    }

private:
    static std::shared_ptr<Engine::SceneFiles> Source()
    {
        auto files = std::make_shared<Engine::SceneFiles>(MADE);
        files->onlyKnown = true;
        return files;
    }
};
