/*
 * Fills the town with traffic and people and measures what a frame costs the main thread, either
 * at chosen spots or while a scripted tour plays. main turns the arguments into one Rush, which
 * opens the scene, sets graphics and crowd sizes and looks through a camera of its own. Visit
 * finds the heaviest of eight views, then times it with warm and cold caches or saves its picture.
 * Live gives that camera up for the player's, so the spots have to come before Drive or Play.
 * Costs gather in Marker::all, which is cleared before a measurement and printed by Tell.
 */
#include "engine/animation/figures.h"
#include "engine/core/frame_times.h"
#include "engine/core/marker.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/ui/screens.h"
#include "game/character/third_person_motor.h"
#include "game/program/tour.h"
#include "game/shell/budget/mobile_frame_budget.h"
#include "game/shell/settings/mobile_game_settings.h"
#include "game/shell/streaming/world_stream_controller.h"
#include "game/street/people/street_market_life.h"
#include "tests/temp_folder.h"
#include "tools/scene_view/contents.h"
#include "tools/yardstick.h"

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <thread>

using namespace Engine;
using namespace KelboGame;

namespace {

constexpr const char* Help = R"(The town at its fullest: what it costs the main thread, and what one sees at once.
    rush [PLACES [TIMES [GRAPHICS [PICTURES]]]], or rush FILE.tour: a tour's worst frames, and why
    PLACES    lane,gate,market,crossing,street,cars,motorcycles,living or some of them; drive: by car to the market
    TIMES     1 to 4 times as many vehicles and people on the street; the family at home stays as it is
    GRAPHICS  0 to 2: low, balanced, high; 2 without it
    PICTURES  a folder for one of each heaviest view, instead of what it costs
Caches are warm right after another frame, and cold when others had the processor meanwhile: phones are in between.
)";

struct Spot {
    const char* name;
    Vec3 at;    // where one stands
};
constexpr Spot Spots[] = {{"lane", {64, 0.05f, -14.4f}},       {"gate", {4, 0.05f, -16}},
                          {"market", {306.3f, 0.05f, 113.6f}}, {"crossing", {152, 0.05f, 124}},
                          {"street", {262, 0.05f, 124}},       {"cars", {214, 0.05f, 156}},
                          {"motorcycles", {-180, 0.05f, 296}},    // in the showrooms
                          {"living", {11, 0.5f, 4.4f}}};          // room of the family, with curtains and doors between

// Multiplied by TIMES: 4 gives 120 vehicles, 68 groups and 24 stalls.
constexpr int Vehicles = 30, Groups = 17, Stalls = 6;    // on the best phones
constexpr float Fills = 60;                              // seconds
constexpr float EyeHeight = 1.6f, Ahead = 1.75f;         // metres; the player stands before the camera
constexpr int Directions = 8, Frames = 500;
// Worth is for one frame: over 500 frames, a marker below 15 ms in all isn't listed.
constexpr double Step = 1 / 60., Worth = 0.03;    // seconds; milliseconds
constexpr std::size_t Caches = 64 << 20;          // bytes: more than any processor has
constexpr float Noon = 12.5f;

constexpr const char* ToTheCar = R"(
    go 9.6 0.05 -10.4 running
    hold E 0.1
    at 0.5 expect "Town commerce" VehicleHud.Shows = true
    drive 11.9 -19 10
)";
constexpr const char* ToTheMarket = R"(
    drive 28 -18.8 15
    drive 118 -18.3 45
    drive 144 -18.3 12
    drive 147.75 -6 12
    drive 147.75 101 45
    drive 147.75 126 12
    drive 160 132.25 12
    drive 285 132.25 45 stop
)";

class Rush {
public:
    // The parameter folder is moved into the member of the same name and hides it in here, hence
    // this->folder below. Ends the program with 1 if the picture or the scene doesn't open.
    Rush(int graphics, int times, std::string folder)
        : folder(std::move(folder)), world(std::make_shared<SceneFiles>()), picture(Render::Picture::Of(world))
    {
        world.Use<Preferences>(Platform::Device::given.dataFolder + "/preferences");    // or there is no phone
        Ui::Screens::Of(world).Resize({1280, 720});
        Animation::Figures::Of(world);
        const bool seen = !this->folder.empty();    // levels of detail are those of a phone in any case
        Render::RenderProfile profile = picture.Profile();
        profile.packed = true;
        picture.SetProfile(profile);
        if (seen ? !picture.OpenHidden(1280, 720) : !picture.OpenBlind(1280, 720)) std::exit(1);
        const SceneTask& opening = world.scenes.Open("HouseRefinementV9");
        while (!opening.Done()) world.Step(Step);
        if (!opening.Error().empty()) std::exit((std::fprintf(stderr, "%s\n", opening.Error().c_str()), 1));
        world.Step(Step);
        auto& settings = *world.First<Shell::MobileGameSettings>();
        auto& chosen = MobilePreferences::Current();
        // The automatic choice goes off, so that the quality asked for is the one measured. Apply
        // passes the changes on, and the scale is set after it, so that 1 is the last word.
        chosen.autoGraphics = chosen.msaa2x = false, chosen.graphics = graphics;
        settings.Apply();
        picture.SetScale(1);
        // Steps that fill the streets need no picture. Frame turns this on for its one step.
        picture.draws = false;
        player = settings.player->object;
        // The player is to stay where Stand puts him; Live turns this on again.
        player->Get<Character::ThirdPersonMotor>()->SetEnabled(false);
        if (auto* budget = world.First<Shell::MobileFrameBudget>())
            budget->SetEnabled(false);    // it would hold them back
        world.First<Street::CityTraffic>()->population = Vehicles * times;
        world.First<Street::CityPedestrians>()->groupLimit = Groups * times;
        world.First<Street::StreetMarketLife>()->activeStallLimit = Stalls * times;

        // Asked for before Eye exists, so this is the scene's own camera. Eye takes over its range
        // and sees as far.
        players = Render::Camera::Main(world);
        eye = world.Create("Eye").Add<Render::Camera>();
        if (players) eye->farthest = players->farthest;
        eye->depth = 1000;
        world.First<Streaming::WorldStreamController>()->view = *eye;
    }

    void Visit(const Spot& spot)
    {
        Stand(spot.at, 0);
        // Steps twice as long as those measured: about 1800 for the minute instead of 3600.
        for (float time = 0; time < Fills; time += 2 * float(Step)) world.Step(2 * Step);
        const auto* traffic = world.First<Street::CityTraffic>();
        const auto* people = world.First<Street::CityPedestrians>();
        std::printf("%s: %d vehicles on the road, %zu people on foot\n", spot.name, traffic->ActiveCount(),
                    people->Out().size());
        float heaviest = 0, load = 0;
        std::string contents;
        for (int i = 0; i < Directions; i++) {
            const float yaw = 360.f / Directions * float(i);
            Stand(spot.at, yaw);
            for (int k = 0; k < 2; k++) world.Step(Step), picture.Read();    // coarse looks give way to what is seen
            const Render::Picture::Figures& now = picture.Last();
            std::printf("    towards %3.0f: %6u triangles %3u draws\n", double(yaw), now.triangles, now.draws);
            // The larger share of what a view may hold: 120000 triangles and 90 draws are 0.8 and
            // 0.6, so 0.8 counts. A later direction has to exceed the best so far, and its
            // contents are taken at once, while it is still the last picture.
            const float holds = std::max(float(now.triangles) / 150000, float(now.draws) / 150);
            if (holds > load) load = holds, heaviest = yaw, contents = Contents(world, 40);
        }
        std::printf("    most:%s\n", contents.c_str());
        const Render::Picture::Memory memory = picture.OnGpu();
        std::printf("    textures take %.0f MB, meshes %.0f MB\n", double(memory.textures) / 1e6,
                    double(memory.meshes) / 1e6);
        // The loop ended at the eighth direction, so the camera goes back to the heaviest.
        Stand(spot.at, heaviest);
        world.Step(Step);
        if (folder.empty()) return Measure();
        std::filesystem::create_directories(folder);
        Render::SavePicture(folder + "/" + spot.name + ".png", int(picture.Size().x), int(picture.Size().y),
                            picture.Read());
    }

    void Drive()
    {
        player->SetPosition({9, 0.05f, -8});
        // The way to the car runs in plain steps and isn't measured; the figures start with Play.
        for (Tour walk(world, ToTheCar, "to the car"); !walk.Over(); world.Step(Step)) walk.Play();
        Play(ToTheMarket, "drive to the market");
    }

    /// As a player does, with his camera.
    void Live()
    {
        // The streaming has to let go of eye before that is destroyed in the next line.
        if (players) world.First<Streaming::WorldStreamController>()->view = players;
        Engine::Destroy(eye->object);
        player->Get<Character::ThirdPersonMotor>()->SetEnabled(true);
    }

    // Plays a tour with cold caches and tells its mean and worst frames. If a step of the tour
    // fails, the message goes to stderr and what was gathered until then is still printed, since
    // frames and the sums live outside the try.
    void Play(const std::string& text, const std::string& name)
    {
        const Restore work(Marker::onlyWork, true);
        Marker::all.clear();
        FrameTimes times;
        int frames = 0;
        double heaviest = 0, triangles = 0;
        try {
            for (Tour tour(world, text, name); !tour.Over(); frames++) {
                tour.Play();
                times.Begin();
                Frame(true);
                times.Add();
                tour.TakeShot();    // it goes on once somebody has its picture
                triangles += picture.Last().triangles;
                // The peak on the way; the last number printed below is what is there at the end.
                heaviest = std::max(heaviest, double(picture.OnGpu().meshes));
            }
        } catch (const Tour::Failed& failed) {
            std::fprintf(stderr, "%s\n", failed.what());
        }
        std::printf("%s: %.0f triangles a picture, meshes take at most %.0f MB, %.0f MB there\n", name.c_str(),
                    triangles / frames, heaviest / 1e6, double(picture.OnGpu().meshes) / 1e6);
        Tell(frames, true);
        std::fputs(times.Worst().c_str(), stdout);
    }

private:
    // Places the camera at eye height, two degrees downwards, and the player before it. The
    // direction is laid flat first, or the tilt would sink him into the ground. The hour is set on
    // each call, so that all spots start from the same light.
    void Stand(Vec3 at, float yaw)
    {
        const Quat turn = Euler(2, yaw, 0);
        eye->object.SetPlace({at + Up * EyeHeight, turn});
        player->SetPosition(at + OnPlane(turn * Forward, Up) * Ahead);
        if (auto* daylight = world.First<Render::Daylight>()) daylight->hour = Noon;
    }

    void Measure()
    {
        const Restore work(Marker::onlyWork, true);
        for (const bool cold : {false, true}) {
            // One frame that doesn't count: it takes what still changes after the view or the
            // caches did. Then the markers start from nothing.
            Frame(cold);
            Marker::all.clear();
            for (int i = 0; i < Frames; i++) Frame(cold);
            Tell(Frames, cold);
        }
    }

    /// It comes after a rest, as on a phone. Cold: meanwhile others had the processor, and nothing is left in its caches.
    void Frame(bool cold)
    {
        // At least a millisecond, and longer until the picture is idle, so that the step doesn't
        // begin amid work on the last one.
        do std::this_thread::sleep_for(std::chrono::milliseconds(1));
        while (picture.IsBusy());
        // One read for each 64 bytes, a usual cache line: 1048576 reads push out what the last
        // frame left. volatile keeps the compiler from dropping reads whose result nobody uses.
        for (std::size_t i = 0; cold && i < others.size(); i += 64)
            [[maybe_unused]] volatile const char read = others[i];
        const Restore draws(picture.draws, true);
        world.Step(Step);
    }

    /// What the main thread did. The fixed loop tells how fast it was just now.
    static void Tell(int frames, bool cold)
    {
        // The fixed loop makes runs comparable: 4000 ms for 500 frames are 8 ms each, and with a
        // loop of 2 ms that is 4 loops. A slower clock lengthens both.
        const double whole = Marker::all["Frame"].total, yardstick = Yardstick();
        std::printf("    main thread, caches %s: %.2f ms a frame, %.2f fixed loops of %.2f ms\n",
                    cold ? "cold" : "warm", whole / frames, whole / frames / yardstick, yardstick);
        // The time comes first in the pair, so sorting backwards puts the dearest marker on top.
        std::vector<std::pair<double, std::string_view>> sorted;
        for (const auto& [name, times] : Marker::all) sorted.emplace_back(times.total / frames, name);
        std::sort(sorted.rbegin(), sorted.rend());
        for (const auto& [took, name] : sorted)
            if (took >= Worth) std::printf("        %-28s %.2f\n", std::string(name).c_str(), took);
        std::fflush(stdout);
    }

    const std::string folder;
    const std::vector<char> others = std::vector<char>(Caches, 1);
    // Declared before picture, which is taken from it: members are initialised in this order.
    World world;
    Render::Picture& picture;
    Ref<Render::Camera> players, eye;
    Ref<Object> player;
};

}

int main(int count, char** words)
{
    const auto word = [&](int i, const char* without) { return std::string(count > i ? words[i] : without); };
    // Commas at both ends let main look for whole words: ",lane," is in ",lane,gate,market,", but
    // not in ",lanes,".
    const std::string first = word(1, ""), places = "," + word(1, "lane,gate,market") + ",";
    // atoi gives 0 for text that is no number, so such TIMES end in the help.
    const int times = std::atoi(word(2, "1").c_str()), graphics = std::atoi(word(3, "2").c_str());
    if (times < 1 || times > 4 || graphics < 0 || graphics > 2) return std::fputs(Help, stderr), 2;
    // Made before rush and so destroyed after it. dataFolder has to be set by then too, as the
    // constructor of Rush reads it for the preferences.
    const TempFolder saves;
    Platform::Device::given.dataFolder = saves / "";
    Platform::Device::given.appVersion.clear();    // nobody is there to read what's new
    Rush rush(graphics, times, word(4, ""));
    bool any = false;
    for (const Spot& spot : Spots)
        if (places.find("," + std::string(spot.name) + ",") != places.npos) rush.Visit(spot), any = true;
    // The name of a tour matches no spot, so the loop above leaves it alone. With drive in the
    // list, the drive comes after the spots.
    if (const bool drives = places.find(",drive,") != places.npos; drives || first.ends_with(".tour")) {
        rush.Live();
        drives ? rush.Drive() : rush.Play(Files::Read(first).value_or(""), first);
        any = true;
    }
    if (!any) return std::fputs(Help, stderr), 2;
}
