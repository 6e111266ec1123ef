#pragma once

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/player_controls.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/vehicles/interior_audio.h"
#include "tests/test_world.h"

/// Some lanes on an endless floor, and vehicles that start where a test puts them.
class Road : public TestWorld {
public:
    using Lane = KelboGame::Town::TrafficLane;
    using Agent = KelboGame::Street::TrafficAgent;

    /// Writes down what drivers want to say.
    class Ears final : public Engine::Component, public KelboGame::Street::DriverVoices {
    public:
        bool TrySpeak(Agent&, KelboGame::Street::StreetVoiceEvent kind) override { return heard.push_back({Clock().Now(), kind}), true; }
        std::vector<std::pair<double, KelboGame::Street::StreetVoiceEvent>> heard;
        FIELDS(Ears)
    };

    /// Of the house that somebody may be in.
    class Walls final : public Engine::Component, public KelboGame::Vehicles::InteriorAudio {
    public:
        float ExteriorGain() const override { return gain; }
        float ExteriorCutoff() const override { return 22'000; }
        void Filter(Engine::Audio::Sound&) const override {}
        float gain = 1;
        FIELDS(Walls)
    };

    explicit Road(std::vector<Lane> lanes, std::vector<std::string> vehicles, int count = 1)
        : TestWorld(std::make_shared<Engine::SceneFiles>(MADE)), network(Publish(std::move(lanes)))
    {
        Engine::Physics::Space::Of(*this);
        Solid({0, -1, 0}, {4000, 2, 4000});
        player.SetPosition({0, 0, -30});
        traffic.network = "town/test", traffic.player = player, traffic.population = count;
        traffic.carTemplates = std::move(vehicles), traffic.driverTemplates = {"Traffic/People/teacher"}, traffic.spawnEnabled = false, traffic.retireRadius = 5000;
        traffic.object.SetActive(true);
        Run(0.1 + count * Frame);
    }

    static Lane Way(int from, int to, std::vector<Engine::Vec3> points, std::vector<std::int32_t> next = {}, const char* name = "Road")
    {
        Lane lane;
        lane.start = from, lane.end = to, lane.name = name, lane.width = 6, lane.speed = 9;
        lane.points = std::move(points), lane.next = std::move(next);
        return lane;
    }

    static Engine::Asset<KelboGame::Town::TrafficNetwork> Publish(std::vector<Lane> lanes)
    {
        KelboGame::Town::TrafficNetwork made;
        made.lanes = std::move(lanes), made.junctionCount = 8;
        made.Check();
        return Engine::Replace("town/test", std::move(made));
    }

    Agent& Start(int number, int lane, float metres) { return Start(traffic, number, lane, metres); }
    static Agent& Start(const KelboGame::Street::CityTraffic& traffic, int number, int lane, float metres)
    {
        Agent& agent = *traffic.Agents()[std::size_t(number)];
        const auto spot = traffic.Lane(lane).Sample(metres);
        agent.object.SetPlace({spot.point + Engine::Up * 0.09f, Engine::Look(spot.forward)});
        agent.object.SetActive(true);
        agent.Begin(lane, metres);
        return agent;
    }

    Engine::Object& Solid(Engine::Vec3 middle, Engine::Vec3 size, Engine::Object* below = nullptr)
    {
        Engine::Object& box = Create("Solid", below);
        box.SetPosition(middle);
        box.Add<Engine::Physics::Collider>().SetBox(size);
        return box;
    }

private:
    KelboGame::Street::CityTraffic& AddTraffic()
    {
        Engine::Object& object = Create("Traffic");
        object.SetActive(false);
        return object.Add<KelboGame::Street::CityTraffic>();
    }

    const Engine::Asset<KelboGame::Town::TrafficNetwork> network;

public:
    Engine::Object& player = Create("Player");
    Ears& ears = Add<Ears>();
    Walls& walls = Add<Walls>();
    KelboGame::Street::CityTraffic& traffic = AddTraffic();
};
