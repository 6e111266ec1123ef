#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/character/player_controls.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/vehicles/city_vehicle.h"

#include <cstdio>

using namespace Engine;
using namespace KelboGame::Street;

/// Lets the traffic drive round a place on a flat floor and says twice a second where everybody is; `draw` shows it.
int main(int count, char** words)
{
    if (count < 5) {
        std::puts("traffic-tracks X Z MINUTES VEHICLES [SEED] > tracks.csv: round that place; "
                  "tools/traffic_tracks/draw tracks.csv "
                  "tracks.png draws them");
        return 2;
    }
    const float x = std::stof(words[1]), z = std::stof(words[2]), minutes = std::stof(words[3]);
    World world(std::make_shared<SceneFiles>(Assets::made));
    Physics::Space::Of(world);
    Object& floor = world.Create("Asphalt");
    floor.SetPosition({0, -1, 0});
    floor.Add<Physics::Collider>().SetBox({2000, 2, 2000});
    Object& player = world.Create("Player");
    player.SetPosition({x, 0, z});

    Object& town = world.Create("Traffic");
    town.SetActive(false);
    auto& traffic = town.Add<CityTraffic>();
    traffic.player = player, traffic.population = std::stoi(words[4]);
    traffic.carTemplates = {"Traffic/saloon", "Traffic/minivan", "Traffic/rickshaw"};
    traffic.bikeTemplates = {"Traffic/scooter", "Traffic/cycle"};
    if (count > 5) traffic.seed = std::stoi(words[5]);
    town.SetActive(true);

    std::puts("time,vehicle,x,y,z,heading,lean,speed,state,lane,progress,clearance,waits,junctions,repositions,"
              "collisions,stranded,wheelbase");
    double next = 0;
    for (double time = 0; time < minutes * 60; time += 1 / 50.) {
        world.Step(1 / 50.);
        if (time < next) continue;
        next += 0.5;
        for (const auto& agent : traffic.Agents()) {
            if (!agent->object.InPlay()) continue;
            const Vec3 at = agent->object.Position(), turn = EulerOf(agent->object.Rotation());
            const double waited = agent->JunctionWaitSince() < 1e9 ? world.clock.Now() - agent->JunctionWaitSince() : 0;
            std::printf("%.1f,%s,%.2f,%.2f,%.2f,%.1f,%.1f,%.2f,%d,%d,%.1f,%.1f,%.1f,%d,%d,%d,%d,%.2f\n", time,
                        agent->object.name.c_str(), double(at.x), double(at.y), double(at.z), double(turn.y),
                        double(turn.z), double(agent->Vehicle().SpeedKph() / 3.6f), int(agent->State()),
                        agent->LaneIndex(), double(agent->Progress()), double(agent->Clearance()), waited,
                        agent->JunctionsCrossed(), agent->Repositions(), agent->Collisions(), agent->Stranded(),
                        double(agent->wheelbase));
        }
    }
}
