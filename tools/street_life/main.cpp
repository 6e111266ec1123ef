#include "engine/animation/figures.h"
#include "engine/core/job.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "game/family/household/family_life.h"
#include "tests/temp_folder.h"
#include "tools/street_life/diaries.h"

#include <cstdio>

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Street;

namespace {

constexpr const char* Help =
    R"(The street round one who stands there, as fast as it goes. Fails when somebody froze, floated, turned on the
spot, stood in a wall, a car or others, was run over or waited too long at a crossing, and when a child was out at night.
On the way to the market he runs there and back from the gate; fails when he seldom meets anybody.
    street-life PLACE MINUTES [HOUR [VEHICLES [GROUPS]]]
    PLACE     crossing, market, gate, way, or "X Z"
    HOUR      of the day, 12 without it; it doesn't pass
    GROUPS    of people on foot; with none of them nobody sells either
)";

struct Spot {
    const char* name;
    Vec3 at;
};
constexpr Spot Spots[] = {
    {"crossing", {150, 0.05f, 124}}, {"market", {306.3f, 0.05f, 113.6f}}, {"gate", {2, 0.05f, -14.2f}}};
constexpr const char* Cells[] = {"Neighbourhood", "Front", "West", "Centre", "Market", "North", "South", "East"};
constexpr double Step = 1 / 60., BetweenLooks = 0.25, Settles = 1;    // seconds

constexpr Vec3 Way[] = {{2, 0.05f, -14.2f}, {144, 0.05f, -14}, {156, 0.05f, 100}, {250, 0.05f, 137}, {306, 0.05f, 113}};
constexpr float Runs = 4.2f, Near = 20, Body = 0.3f;    // metres a second; metres; half of what shows of him
constexpr double BetweenMeetings = 2.5, Meets = 30;     // seconds; percent of the looks at least

std::optional<Vec3> Find(const std::string& word)
{
    for (const Spot& spot : Spots)
        if (word == spot.name) return spot.at;
    Vec3 at{0, 0.05f, 0};
    if (word == "way") return Way[0];
    if (std::sscanf(word.c_str(), "%f %f", &at.x, &at.z) == 2) return at;
    return {};
}

/// Somebody who runs to the market and back and looks where he goes, and whom he meets.
class Runner {
public:
    Runner(World& world, CityPedestrians& street, Render::Camera& camera) : people(street), eye(camera)
    {
        Navigation::Path part;
        for (std::size_t i = 1; i < std::size(Way); i++) {
            Navigation::Map::Of(world).FindPath(Way[i - 1], Way[i], Navigation::Pedestrians, part);
            corners.insert(corners.end(), part.corners.begin(), part.corners.end());
        }
    }

    void Run(double time)
    {
        float left = float(Step) * Runs;
        Vec3 at = people.player->Position();
        while (left > 0) {
            const Vec3 way = corners[next] - at;
            at = at + Normal(way) * std::min(left, Length(way));
            if ((left -= Length(way)) <= 0) break;
            if (next + 1 == corners.size()) std::ranges::reverse(corners), next = 0;
            next++;
        }
        const Vec3 ahead = Normal(Flat(corners[next] - at));
        people.player->SetPosition(at);
        if (Length(ahead) > 0) looks = Normal(Lerp(looks, ahead, Turns));
        eye.object.SetPlace({at + Up * 1.6f - looks * 2, Engine::Look(looks)});
        if (time < nextLook) return;
        nextLook += BetweenMeetings, all++;
        sight.Look(eye.world);
        met += std::ranges::any_of(people.Out(), [&](const StreetPedestrian* one) {
            const Vec3 body = one->object.Position() + Up;
            return Distance(body, eye.object.Position()) < Near && sight.SeePast(eye.world, body, Body);
        });
    }

    bool Tell() const
    {
        std::printf("somebody was near in %d of %d looks on the way\n", met, all);
        return met * 100 >= Meets * all;
    }

private:
    static constexpr float Turns = 0.1f;    // of the way to where he goes, in a frame
    CityPedestrians& people;
    Render::Camera& eye;
    Onlookers sight;
    std::vector<Vec3> corners;
    Vec3 looks = Right;
    std::size_t next = 1;
    double nextLook = 0;
    int met = 0, all = 0;
};

/// The household sleeps; only its clock is asked.
void Open(World& world, float hour)
{
    const auto open = [&](const SceneTask& scene) {
        while (!scene.Done()) world.Step(0);
    };
    open(world.scenes.Open("HouseRefinementV9"));
    if (auto* household = world.First<Family::FamilyLife>()) {    // before anybody goes out
        for (const auto& component : household->object.Components()) component->SetEnabled(false);
        household->gameMinutes = double(hour) * 60;
    }
    for (const char* cell : Cells) open(world.scenes.OpenBeside(std::string("Town/") + cell));
}

}

int main(int count, char** words)
{
    const auto there = count > 2 ? Find(words[1]) : std::nullopt;
    if (!there) return std::fputs(Help, stderr), 2;
    const double seconds = std::stod(words[2]) * 60;
    const TempFolder saves;
    Platform::Device::given.dataFolder = saves / "";
    Jobs::atOnce = true;    // or the same street would live another day
    const auto files = std::make_shared<SceneFiles>();
    files->onlyKnown = true;
    World world(files);
    Physics::Space::Of(world);
    Open(world, count > 3 ? std::stof(words[3]) : 12);
    auto* people = world.First<CityPedestrians>();
    auto* market = world.First<StreetMarketLife>();
    auto* traffic = world.First<CityTraffic>();
    if (!people || !market || !traffic) return std::fputs("the scene has no street\n", stderr), 1;
    if (count > 4) traffic->population = std::stoi(words[4]);
    if (count > 5) people->groupLimit = std::stoi(words[5]), market->activeStallLimit = people->groupLimit ? 6 : 0;
    for (auto* camera : world.All<Render::Camera>()) camera->SetEnabled(false);
    auto& eye = world.Create("Eye").Add<Render::Camera>();
    eye.object.SetPlace({Up * 1000, Look(Up)});    // sees nobody: few poses do
    people->player->SetActive(false);
    people->player->SetPosition(*there);

    for (double time = 0; time < Settles; time += Step) world.Step(Step);
    std::optional<Runner> runner;
    if (words[1] == std::string_view("way")) runner.emplace(world, *people, eye);
    WalkerDiaries walkers(world);
    DriverDiaries drivers(*traffic);
    double took = 0, next = 0;
    int frames = 0;
    Marker::all.clear();
    Marker::onlyWork = true;
    for (double time = 0; time < seconds; time += Step) {
        if (runner) runner->Run(time);
        const double before = Marker::Now();
        world.Step(Step);
        took += Marker::Now() - before, frames++;
        walkers.Turn();
        if (time < next) continue;
        next += BetweenLooks;
        walkers.Look(*people, time, float(BetweenLooks));
        drivers.Look(float(BetweenLooks));
    }
    const bool fine = walkers.Tell() & drivers.Tell() & (!runner || runner->Tell());
    std::printf("%d sales at %d stalls\n", market->CompletedSales(), market->ActiveStalls());
    for (const auto& [name, times] : Marker::all)
        std::printf("%-24s %.3f ms a frame, at most %.2f\n", std::string(name).c_str(), times.total / frames,
                    times.worst);
    std::printf("a frame took %.2f ms\n", took / frames);
    return fine ? 0 : 1;
}
