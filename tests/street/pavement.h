#pragma once

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/street/people/street_market_life.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"
#include "tools/walkable/bake.h"

/// A square that one may walk on, people for it, and somebody who writes down what they want to say.
class Pavement : public TestWorld {
public:
    using Walker = KelboGame::Street::StreetPedestrian;

    class Ears final : public Engine::Component, public KelboGame::Street::WalkerVoices {
    public:
        bool TrySpeak(Walker&, KelboGame::Street::StreetVoiceEvent kind) override { return heard.push_back({Clock().Now(), kind}), true; }
        bool PlayerOnFoot() const override { return true; }
        std::vector<std::pair<double, KelboGame::Street::StreetVoiceEvent>> heard;
        FIELDS(Ears)
    };

    Pavement() : TestWorld(std::make_shared<Engine::SceneFiles>(MADE))
    {
        Engine::Physics::Space::Of(*this);
        Solid({0, -0.5f, 0}, {80, 1, 80});
        Engine::Object& area = Create("Area");
        auto& floor = area.Add<Engine::Navigation::Marker>();
        floor.areas = Engine::Navigation::Pedestrians, floor.size = {60, 2, 60};
        Engine::Navigation::Map::Of(*this).Add(Engine::Replace("test/pavement", Engine::Navigation::Bake(*scenes.All().front(), {{0, 0, 0}, {30, 2, 30}}, {.cell = 0.25f})));
    }

    /// For tests that lead somebody themselves.
    Walker& Add(Engine::Vec3 at, Engine::Vec3 forward, int index = 0, float speed = 1.2f)
    {
        Walker& one = city.Make(std::size_t(index), index, city.object);
        one.Begin(at, forward, speed);
        return one;
    }
    void Open(bool withRoutes)
    {
        city.player = player;
        if (city.templates.empty()) city.templates = {"Street/teacher", "Street/grocer"};
        city.routes = {{{-25, 0, -20}, {25, 0, -20}}, {{25, 0, 20}, {-25, 0, 20}}};
        if (!withRoutes) city.groupLimit = 0;
        city.object.SetActive(true);
        Run(0.2);
    }

    Engine::Object& Solid(Engine::Vec3 middle, Engine::Vec3 size)
    {
        Engine::Object& box = Create("Solid");
        box.SetPosition(middle);
        box.Add<Engine::Physics::Collider>().SetBox(size);
        return box;
    }

private:
    KelboGame::Street::CityPedestrians& AddCity()
    {
        Engine::Object& object = Create("People");
        object.SetActive(false);
        return object.Add<KelboGame::Street::CityPedestrians>();
    }

public:
    Engine::Object& player = Create("Player");
    Ears& ears = TestWorld::Add<Ears>();
    KelboGame::Street::CityPedestrians& city = AddCity();
};
