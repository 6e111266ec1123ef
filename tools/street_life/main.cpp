#include "engine/animation/figures.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "game/street/people/street_market_life.h"

#include <cstdio>
#include <filesystem>

using namespace Engine;
using namespace KelboGame::Street;

namespace {

constexpr const char* Cells[] = {"Neighbourhood", "Front", "West", "Centre", "Market", "North", "South", "East"};
constexpr double Frozen = 25;                                                  // seconds
constexpr float Steps = 0.3f, Chest = 0.95f, Body = 0.16f, TooNear = 0.38f;    // metres

/// What one sees who watches somebody.
struct Diary {
    Vec3 place;
    double since = 0, frozen = 0, inWalls = 0, inOthers = 0;    // seconds
    Vec3 frozenAt, wallAt;
    float way = 0;
};

bool InWall(World& world, const StreetPedestrian& one)
{
    const Vec3 chest = one.object.Position() + Up * Chest;
    const auto stands = [](const Physics::Collider& c) {
        return !c.Trigger() && !c.Body() && c.Form() != Physics::Shape::Walker;
    };
    return !Physics::Space::Of(world).Free(Physics::Volume::Capsule(chest - Up * 0.3f, chest + Up * 0.4f, Body),
                                           {Physics::AllLayers, false, stands});
}

}

/// Half an hour of the street, as fast as it goes: who stands frozen, and who walks through walls or others?
int main(int count, char** words)
{
    if (count < 4)
        return std::puts("street-life X Z MINUTES [VEHICLES [GROUPS]]: the people round that place; without groups "
                         "nobody sells either"),
               2;
    const Vec3 there{std::stof(words[1]), 0.05f, std::stof(words[2])};
    const double seconds = std::stod(words[3]) * 60;
    Platform::Device::given.dataFolder = std::filesystem::temp_directory_path() / "street-life";
    const auto files = std::make_shared<SceneFiles>();
    files->onlyKnown = true;
    World world(files);
    Physics::Space::Of(world);
    const auto open = [&](const SceneTask& scene) {
        while (!scene.Done()) world.Step(0);
    };
    open(world.scenes.Open("HouseRefinementV9"));
    for (const char* cell : Cells) open(world.scenes.OpenBeside(std::string("Town/") + cell));
    if (Object* household = world.Find("Household")) household->SetActive(false);
    auto* people = world.First<CityPedestrians>();
    auto* market = world.First<StreetMarketLife>();
    if (!people || !market) return std::puts("the scene has no street"), 1;
    if (auto* traffic = world.First<CityTraffic>(); traffic && count > 4) traffic->population = std::stoi(words[4]);
    if (count > 5) people->groupLimit = std::stoi(words[5]), market->activeStallLimit = people->groupLimit ? 6 : 0;
    for (auto* camera : world.All<Render::Camera>()) camera->SetEnabled(false);
    people->player->SetActive(false);
    people->player->SetPosition(there);

    std::map<const StreetPedestrian*, Diary> diaries;
    std::map<std::string, int> stuck;
    double next = 0, took = 0;
    int frames = 0, dodges = 0, out = 0, looks = 0;
    Marker::all.clear();
    Marker::onlyWork = true;
    for (double time = 0; time < seconds; time += 1 / 60.) {
        const double before = Marker::Now();
        world.Step(1 / 60.);
        took += Marker::Now() - before, frames++;
        if (time < next) continue;
        next += 0.25;
        looks++, out += int(people->Out().size());
        for (const StreetPedestrian* one : people->Out()) {
            Diary& d = diaries[one];
            const Vec3 at = one->object.Position();
            if (Distance(at, d.place) > 30) d.place = at, d.since = time;    // he comes anew
            if (Distance(at, d.place) > Steps || one->Rest)
                d.way += Distance(at, d.place), d.place = at, d.since = time;
            if (time - d.since > Frozen) {
                if (d.frozen == 0) d.frozenAt = at;
                d.frozen += 0.25;
                char where[99];
                std::snprintf(where, sizeof where, "%.0f %.0f %s%s", double(at.x), double(at.z),
                              one->Yielding() ? "yields " : "", one->NavigationAvailable() ? "" : "off the mesh");
                stuck[where]++;
            }
            if (InWall(world, *one)) d.inWalls += 0.25, d.wallAt = at;
            for (const StreetPedestrian* other : people->Out())
                if (other != one && GroundDistance(other->object.Position(), at) < TooNear) d.inOthers += 0.25;
        }
    }
    if (const auto* traffic = world.First<CityTraffic>()) std::printf("%d vehicles\n", traffic->ActiveCount());
    double frozen = 0, walls = 0, others = 0, way = 0;
    for (const auto& [one, d] : diaries) {
        frozen += d.frozen, walls += d.inWalls, others += d.inOthers, dodges += one->Dodges(), way += double(d.way);
        if (d.frozen + d.inWalls + d.inOthers == 0) continue;
        std::printf("%-14s frozen %.0f s at %.1f %.1f, in walls %.1f s at %.1f %.1f, in others %.1f s\n",
                    one->object.name.c_str(), d.frozen, double(d.frozenAt.x), double(d.frozenAt.z), d.inWalls,
                    double(d.wallAt.x), double(d.wallAt.z), d.inOthers);
    }
    for (const auto& [where, times] : stuck) std::printf("stuck at %s: %.0f s\n", where.c_str(), times * 0.25);
    std::printf(
        "%.1f about, %.0f m each, %d dodges, %d sales at %d stalls; frozen %.0f s, in walls %.1f s, in others %.1f s\n",
        double(out) / looks, way / double(std::max<std::size_t>(diaries.size(), 1)), dodges, market->CompletedSales(),
        market->ActiveStalls(), frozen, walls, others);
    for (const auto& [name, times] : Marker::all)
        std::printf("%-24s %.3f ms a frame, at most %.2f\n", std::string(name).c_str(), times.total / frames,
                    times.worst);
    std::printf("a frame took %.2f ms\n", took / frames);
}
