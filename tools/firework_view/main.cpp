/*
 * Sets fireworks on the lawn of a game scene, lights them together and writes pictures at a steady
 * rate of simulated time, then prints what it cost. The order in main matters: the scene and its
 * streamed surroundings must be there before rays look for the ground, and all fireworks must be
 * prepared before the first is lit, so that they share one start. The measurements are cleared
 * only then, which keeps loading out of the averages.
 */
#include "engine/animation/figures.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/particles/emitter.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screens.h"
#include "game/festival/cracker_catalog.h"
#include "game/festival/fireworks/imported_firework_library.h"
#include "game/festival/fireworks/purchased_firework_handle.h"
#include "game/shell/streaming/world_stream_controller.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>

using namespace Engine;
using namespace KelboGame::Festival;

namespace {

constexpr const char* Help = R"(Burns firecrackers on the lawn before the house, side by side, and takes pictures.
    firework-view FOLDER [options] [products]    "all" and "none" are products, too; without any it lists them
    --hour H                  21
    --eye X,Y,Z,YAW,PITCH     4,1.7,-24.5,180,-4: from the lane
    --rate N                  pictures a second: 1
    --from S --to S           seconds after the fuse was lit: 0 to 12
    --size WxH                1280x720
What they cost shows with --rate 60 --size 64x36, beside "none".
)";

constexpr float Step = 1 / 60.f, Apart = 1.1f;    // seconds; metres
// The middle of the first row. The default eye has the same x and stands 6.5 m away in z.
constexpr Vec3 Lawn{4, 0, -31};

struct Options {
    float hour = 21, rate = 1, from = 0, to = 12;
    int width = 1280, height = 720;
    Vec3 eye{4, 1.7f, -24.5f};
    float yaw = 180, pitch = -4;
    std::vector<std::string> products;

    // The folder is words[1], so reading begins at 2. False means an unknown option or one without
    // its value, and main then prints the help.
    bool Read(int count, char** words)
    {
        for (int i = 2; i < count; i++) {
            const std::string word = words[i];
            if (!word.starts_with("--")) {
                products.push_back(word);
                continue;
            }
            if (++i == count) return false;
            const char* value = words[i];
            // atof turns text that isn't a number into 0, while sscanf leaves alone what it
            // doesn't reach: "--eye 5,2" changes x and y and keeps z, yaw and pitch.
            if (word == "--hour") hour = float(std::atof(value));
            else if (word == "--rate") rate = float(std::atof(value));
            else if (word == "--from") from = float(std::atof(value));
            else if (word == "--to") to = float(std::atof(value));
            else if (word == "--size") std::sscanf(value, "%dx%d", &width, &height);
            else if (word == "--eye") std::sscanf(value, "%f,%f,%f,%f,%f", &eye.x, &eye.y, &eye.z, &yaw, &pitch);
            else return false;
        }
        // Only a lone "none" has this meaning; beside other products it is looked up like any id.
        // The empty list still counts as success, so the same scene runs with nothing burning, as
        // a measure to compare with.
        if (products == std::vector<std::string>{"none"}) return products.clear(), true;
        if (products == std::vector<std::string>{"all"}) {
            products.clear();
            for (const CrackerProduct* product : CrackerCatalog::SaleProducts()) products.push_back(product->Id);
        }
        return true;
    }
};

std::vector<PurchasedFireworkHandle*> SetDown(World& world, const std::vector<std::string>& products)
{
    const auto library = Load<ImportedFireworkLibrary>("Festival/FireworkLibrary");
    Object& lawn = world.Create("Crackers");
    std::vector<PurchasedFireworkHandle*> all;
    for (std::size_t i = 0; i < products.size(); i++) {
        const auto* item = library->Find(products[i]);
        if (!item) std::exit((std::fprintf(stderr, "there is no %s\n", products[i].c_str()), 1));
        // Eleven stand in a row, and a shorter last row is centred by itself: of 13 products the
        // last two stand at -0.55 and +0.55 m from the middle.
        const std::size_t row = i / 11, rows = std::min<std::size_t>(products.size() - row * 11, 11);
        const Vec3 spot = Lawn + Vec3{(float(i % 11) - float(rows - 1) / 2) * Apart, 3, float(row) * Apart};
        // The ray starts 3 m above the lawn's height and ends 3 m below it. Where it hits nothing,
        // the firework is placed at that height itself.
        const auto ground = Physics::Space::Of(world).Ray(spot, -Up, 6, {Physics::AllLayers});
        const Place place{(ground ? ground.point : spot - Up * 3) + item->effectOffset, {}};
        // Only fountains get a height, half as much again as their footprint's y plus 2: 0.4 gives
        // 2.6. All others pass 0.
        const bool fountain = CrackerCatalog::Find(products[i])->Category == CrackerCategory::Fountains;
        all.push_back(&PurchasedFireworkHandle::Prepare(
            item->LoadEffect(world), lawn, place,
            {.worldScale = item->worldScale, .fountainHeight = fountain ? item->footprint.y * 1.5f + 2 : 0}));
    }
    return all;
}

}

int main(int count, char** words)
{
    Options o;
    if (count < 2 || !o.Read(count, words)) return std::fputs(Help, stderr), 2;
    // A folder alone lists the ids and ends before any world is made, so nothing is written.
    if (count == 2) {
        for (const CrackerProduct* product : CrackerCatalog::SaleProducts()) std::printf("%s\n", product->Id.c_str());
        return 0;
    }
    World world(std::make_shared<SceneFiles>());
    Animation::Figures::Of(world);
    Ui::Screens::Of(world).Resize({float(o.width), float(o.height)});
    auto& picture = Render::Picture::Of(world);
    // Without even a hidden picture there is nothing to save, so the tool gives up here.
    if (!picture.OpenHidden(o.width, o.height)) return 1;
    const SceneTask opening = world.scenes.Open("HouseRefinementV9");
    while (!opening.Done()) world.Step(Step);
    auto& camera = world.Create("Viewer").Add<Render::Camera>();
    camera.depth = 1000;
    camera.object.SetPlace({o.eye, Euler(o.pitch, o.yaw, 0)});
    picture.draws = false;
    // Done again before each step and not just once, so that an hour that has moved on, or a
    // canvas that came with a later part of the scene, is caught as well.
    const auto step = [&] {
        if (auto* daylight = world.First<Render::Daylight>()) daylight->hour = o.hour;
        for (Ui::Canvas* canvas : world.All<Ui::Canvas>()) canvas->object.SetActive(false);
        world.Step(Step);
    };
    if (auto* streaming = world.First<KelboGame::Streaming::WorldStreamController>()) {
        // The surroundings are streamed for this camera. The loop steps before it asks, so the
        // controller has had a step with the new view before its answer counts.
        streaming->view = camera;
        do step();
        while (!streaming->Ready());
    }
    const auto crackers = SetDown(world, o.products);
    const auto ready = [](const PurchasedFireworkHandle* cracker) { return cracker->IsPrepared(); };
    // Preparing goes on over several steps. With no products the condition holds at once, after a
    // single step.
    do step();
    while (!std::ranges::all_of(crackers, ready));
    for (PurchasedFireworkHandle* cracker : crackers) cracker->Ignite();

    std::filesystem::create_directories(words[1]);
    int taken = 0, most = 0;
    // From here on the markers gather only the steps in which something burns, and the pictures
    // taken meanwhile.
    Marker::onlyWork = true;
    Marker::all.clear();
    for (float t = 0; t < o.to; t += Step) {
        step();
        int now = 0;
        // Counted in each step since lighting, also before --from, so the peak may belong to a
        // moment without a picture.
        for (const auto* emitter : world.All<Particles::Emitter>()) now += emitter->Count();
        most = std::max(most, now);
        // Picture number n is due at from + n / rate. Counting pictures instead of adding up
        // intervals keeps rounding to whole steps from piling up: at rate 25 the second is due at
        // 0.04 s and taken at 0.05, the third is due at 0.08 and taken at 0.083. One step gives at
        // most one picture, so rates above 60 gain nothing.
        if (t < o.from || (t - o.from) * o.rate < float(taken)) continue;
        char name[32];
        std::snprintf(name, sizeof name, "/%03d.jpg", taken++);
        Render::SavePicture(words[1] + std::string(name), o.width, o.height, picture.Read());
    }
    std::printf("%d pictures, at most %d particles; milliseconds of the main thread on average:", taken, most);
    for (const char* part : {"Frame", "Picture.Choose", "Picture.Films"})
        std::printf(" %s %.2f", part, Marker::all[part].Mean());
    std::printf("; the last one: %u triangles in %u draws\n", picture.Last().triangles, picture.Last().draws);
}
