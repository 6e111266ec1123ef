/*
 * Opens a scene in a hidden picture, looks at it through a camera of its own and tells how many
 * triangles and draws a view takes. Read turns the arguments into Options, the constructor of
 * Viewer loads and settles the world, and Run picks places and hours. Look then handles one
 * viewpoint and writes a picture or a list of contents, while Survey goes over a grid in rooms and
 * open places and sums up in a Tally. Both keep one order: Stand places camera and player, Prepare
 * steps the world until what is visible has loaded, picture.Read draws, and picture.Last has the
 * figures.
 */
#include "engine/animation/figures.h"
#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/navigation/navigation.h"
#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/interior.h"
#include "engine/render/model.h"
#include "engine/render/picture.h"
#include "engine/render/picture_file.h"
#include "engine/ui/screens.h"
#include "game/character/third_person_motor.h"
#include "game/shell/settings/mobile_game_settings.h"
#include "game/shell/streaming/world_stream_controller.h"
#include "tools/scene_view/contents.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <sstream>
#include <thread>

using namespace Engine;
using namespace Engine::Render;

namespace {

struct Viewpoint {
    std::string name;
    Vec3 eye;
    float yaw, pitch = 6;    // degrees; 0 looks north, down is positive
};

const Viewpoint Viewpoints[] = {
    {"hall", {8.0f, 2.2f, 1.9f}, 48},        {"entrance", {7.1f, 2.1f, 0.9f}, 2},
    {"living", {9.6f, 2.2f, 8.0f}, 160},     {"kitchen", {3.5f, 2.2f, 7.7f}, 4},
    {"stairs", {6.6f, 2.2f, 9.2f}, 66, 0},   {"upstairs", {9.6f, 5.4f, 12.9f}, 200, 8},
    {"dadi", {5.6f, 2.2f, 3.6f}, 262},       {"pooja", {2.3f, 2.1f, 6.0f}, 270},
    {"tavren", {9.0f, 5.7f, 7.9f}, 140},     {"lounge", {5.2f, 5.7f, 8.1f}, 215},
    {"mirvan", {5.4f, 5.7f, 14.0f}, 310},    {"gallery", {7.2f, 5.7f, 18.0f}, 182},
    {"studio", {2.4f, 9.2f, 13.1f}, 8},      {"terrace", {9.9f, 9.2f, 7.4f}, 205},
    {"balcony", {7.1f, 5.7f, -0.6f}, 178},   {"yard", {4.6f, 1.75f, -13.0f}, 12, -2},
    {"porch", {5.2f, 1.75f, -9.6f}, 14, -2}, {"door", {6.8f, 1.75f, -6.6f}, 4, -4},
    {"garden", {2.6f, 1.75f, -2.6f}, 235},   {"lane", {-6.6f, 1.75f, -25.4f}, 50, 0},
    {"lawn", {6, 1.75f, -34}, 2, -1},        {"basement", {13.0f, -1.1f, 4.5f}, 280},
};
struct Time {
    // Not owned: whoever makes a Time has to keep the text alive, as Run does for hours given as
    // numbers.
    const char* name;
    float hour;
};
constexpr Time Times[] = {{"morning", 8}, {"noon", 12.5f}, {"afternoon", 16.25f}, {"dusk", 18}, {"night", 21.5f}};

/// Where people walk out of doors; the rooms say the rest.
struct OpenGround {
    const char* name;
    // Opposite corners. Survey takes the height of the floor from low.
    Vec3 low, high;
};
constexpr OpenGround OpenGrounds[] = {
    {"terrace", {0.3f, 7.5f, 0.5f}, {13.8f, 7.5f, 24}},    {"balcony", {5.6f, 4, -1.3f}, {8.6f, 4, -0.1f}},
    {"yard", {-2.8f, 0.05f, -14}, {14.2f, 0.05f, -0.3f}},  {"lane", {-21, 0.05f, -25.5f}, {25, 0.05f, -14.6f}},
    {"front plot", {-21, 0.05f, -47}, {25, 0.05f, -26}},   {"park", {-58, 0.05f, 42}, {18, 0.05f, 110}},
    {"market square", {286, 0.05f, 94}, {370, 0.05f, 121}}};

constexpr const char* Help = R"(Looks at a scene from its viewpoints and writes what it sees.
    scene-view [options]
    --scene NAME      HouseRefinementV9
    --beside A,B      scenes that are open too, such as Town/Market
    --places A,B      some viewpoints, or "x,y,z,yaw,pitch;x,y,z,yaw"; all without it
    --hours A,B       morning, noon, afternoon, dusk, night, or 6,17.5; all without it
    --face PERSON     stands before that object instead
    --size WxH        1280x720
    --scale S         of the world's picture
    --packed 1        the models' pictures as phones keep them
    --graphics 0..2   low, balanced, high: 2
    --out FOLDER      where pictures go; none: only figures, and what each consists of
    --survey METRES   instead: a grid so wide over all buildings and open places, eight ways from each spot with the player in
                      view, or of some rooms with --places; tells for each room the mean, the worst, and what that consists of
    --measure N       draws N pictures of each and tells what one costs all cores
    --settle S        seconds that the scene runs first: 0.5
)";

// Empty or zero means no restriction, or that a part is left out: without hours all of Times are
// taken, without out no files are written, and with a survey of 0 the viewpoints have their turn.
struct Options {
    std::string scene = "HouseRefinementV9", beside, places, hours, face, out;
    int width = 1280, height = 720, measure = 0, graphics = 2, packed = 0;
    float scale = 1, settle = 0.5f, survey = 0;
};

// Takes the words in pairs of option and value. False, and so the help, for an unknown option, a
// value that is missing or empty, or a size that doesn't give two numbers as 1280x720 does.
// --content goes straight to Assets::folder and not into Options, so this has to run before a
// Viewer opens scenes.
bool Read(int count, char** words, Options& o)
{
    for (int i = 1; i < count; i += 2) {
        const std::string word = words[i], value = i + 1 < count ? words[i + 1] : "";
        if (value.empty()) return false;
        if (word == "--scene") o.scene = value;
        else if (word == "--beside") o.beside = value;
        else if (word == "--places") o.places = value;
        else if (word == "--hours") o.hours = value;
        else if (word == "--graphics") o.graphics = std::atoi(value.c_str());
        else if (word == "--face") o.face = value;
        else if (word == "--out") o.out = value;
        else if (word == "--content") Assets::folder = value;
        else if (word == "--measure") o.measure = std::atoi(value.c_str());
        else if (word == "--packed") o.packed = std::atoi(value.c_str());
        else if (word == "--scale") o.scale = float(std::atof(value.c_str()));
        else if (word == "--survey") o.survey = float(std::atof(value.c_str()));
        else if (word == "--settle") o.settle = float(std::atof(value.c_str()));
        else if (word != "--size" || std::sscanf(value.c_str(), "%dx%d", &o.width, &o.height) != 2) return false;
    }
    return true;
}

// Whether a list with commas holds the name as a whole word; an empty list holds all names. The
// added commas keep "all" from being found in "hall", and let the first and last word match as
// well.
bool Named(const std::string& list, const std::string& name)
{
    return list.empty() || ("," + list + ",").find("," + name + ",") != std::string::npos;
}

// Owns the world, with the picture and the camera that belong to it. It keeps just a reference to
// the options, which have to outlive it.
class Viewer {
public:
    // Profile and size of the picture come before the scenes, the graphics settings after them,
    // because their object is looked up in the loaded world. A scene may lack settings, player or
    // streaming: these then stay empty, and later steps ask before they use them.
    Viewer(const Options& options) : options(options), world(std::make_shared<SceneFiles>())
    {
        Animation::Figures::Of(world);
        RenderProfile profile = picture.Profile();
        profile.packed = options.packed;
        picture.SetProfile(profile);
        if (!picture.OpenHidden(options.width, options.height)) std::exit(1);
        Finish(world.scenes.Open(options.scene));
        // The name after --beside gets a folder before it, so Town/Market opens
        // scenes/Town/Market; the one after --scene is taken as typed.
        std::istringstream names(options.beside);
        for (std::string name; std::getline(names, name, ',');) Finish(world.scenes.OpenBeside("scenes/" + name));
        for (float t = 0; t < options.settle; t += Step) world.Step(Step);
        if (auto* settings = world.First<KelboGame::Shell::MobileGameSettings>()) {
            auto& chosen = KelboGame::MobilePreferences::Current();
            chosen.autoGraphics = chosen.msaa2x = false;
            chosen.graphics = options.graphics;
            settings->Apply();
            player = settings->player;
        }
        // The player has to stay where Stand puts him, and his motor could move him on during the
        // steps of Prepare.
        if (player) player->object.Get<KelboGame::Character::ThirdPersonMotor>()->SetEnabled(false);
        picture.SetScale(options.scale);
        Ui::Screens::Of(world).Resize({float(options.width), float(options.height)});
        // Asked for before the viewpoint's camera exists, so this is the scene's own. Its range is
        // taken over below, so that views reach as far as in the game.
        const Camera* players = Camera::Main(world);
        camera = &world.Create("Viewpoint").Add<Camera>();
        if (players) camera->farthest = players->farthest;
        camera->depth = 1000;
        streaming = world.First<KelboGame::Streaming::WorldStreamController>();
        // From here on the streaming goes by this camera and no longer by the player's.
        if (streaming) streaming->view = *camera;
    }

    void Run()
    {
        std::vector<Viewpoint> places;
        std::istringstream own(options.places);
        for (std::string spot; std::getline(own, spot, ';');) {
            Viewpoint v{"place" + std::to_string(places.size() + 1), {}, 0};
            // Four numbers are enough, the pitch then stays at 6: "9.6,2.2,8,160" looks along 160
            // degrees. Names such as "hall,yard" give no number at all, so places stays empty and
            // they are looked up in Viewpoints below.
            if (std::sscanf(spot.c_str(), "%f,%f,%f,%f,%f", &v.eye.x, &v.eye.y, &v.eye.z, &v.yaw, &v.pitch) >= 4)
                places.push_back(v);
        }
        // Spots given in numbers win over a face, and a face wins over names.
        if (places.empty() && !options.face.empty()) places.push_back(Before(options.face));
        if (places.empty())
            for (const Viewpoint& v : Viewpoints)
                if (Named(options.places, v.name)) places.push_back(v);
        std::vector<Time> times;
        for (const Time& t : Times)
            if (Named(options.hours, t.name)) times.push_back(t);
        std::vector<std::string> numbers;
        // Numbers are read if no name matched, so "6,17.5" gives two hours, but "noon,17.5" just
        // noon.
        if (times.empty()) {
            std::istringstream words(options.hours);
            for (std::string word; std::getline(words, word, ',');) numbers.push_back(word);
        }
        // A loop of its own, after numbers is complete: each Time points into a string there, and
        // a later push_back could move the strings and leave the pointers dangling.
        for (const std::string& number : numbers) times.push_back({number.c_str(), std::stof(number)});
        for (const Time& time : times) {
            if (options.survey > 0) Survey(time);
            else
                for (const Viewpoint& place : places) Look(place, time);
        }
    }

private:
    static constexpr float Step = 1 / 30.f, Noticed = 0.3f;    // seconds
    static constexpr float EyeHeight = 1.6f, Beside = 0.4f;    // metres
    static constexpr float MostTriangles = 150000, MostDraws = 150;
    static constexpr float Ahead = 1.75f, Behind = -1;    // that the player stands; ahead as in the game

    // Loading goes on while the world steps, so this steps until the scene is there. If it fails,
    // the error is printed and the program ends with 1.
    void Finish(const SceneTask& opening)
    {
        while (!opening.Done()) world.Step(Step);
        if (!opening.Error().empty()) std::exit((std::fprintf(stderr, "%s\n", opening.Error().c_str()), 1));
    }

    // A viewpoint 1.1 metres in front of the object and 1.5 above its origin, looking back against
    // its own direction. Ends the program with 1 if there is no such object.
    Viewpoint Before(const std::string& person)
    {
        const Object* object = world.Find(person);
        if (!object) std::exit((std::fprintf(stderr, "there is no %s\n", person.c_str()), 1));
        const Vec3 ahead = object->Rotation() * Forward;
        const float yaw = Heading(-ahead);
        return {"face", object->Position() + ahead * 1.1f + Up * 1.5f, yaw, 4};
    }

    void Survey(const Time& time)
    {
        if (streaming) {    // buildings come with their cells
            // Holds until the end of this block, so the views below are drawn with the usual
            // streaming again. The step comes before the first question, since Ready may still
            // answer for the time before the switch.
            const Restore all(streaming->keepAllLoaded, true);
            do world.Step(Step);
            while (!streaming->Ready());
        }
        // Copies of names and spaces, not pointers to the interiors: the steps below may unload
        // the cells these came with.
        std::vector<std::pair<std::string, Rooms::Space>> all;
        for (const Interior* interior : world.All<Interior>())
            for (const Rooms::Room& room : interior->rooms->rooms)
                for (const Rooms::Space& space : room.spaces) all.push_back({room.name, space});
        for (const OpenGround& ground : OpenGrounds) all.push_back({ground.name, {ground.low, ground.high}});
        // Neighbours in the list with the same name are told as one, so a room of several spaces
        // gets one line. name stays bound to the first of them while i moves on to the next group.
        for (std::size_t i = 0; i < all.size();) {
            const std::string& name = all[i].first;
            const std::size_t first = i;
            while (i < all.size() && all[i].first == name) i++;
            Tally tally;
            for (const bool anywhere : {false, true})    // where nobody has a way to walk, any place will do
                for (std::size_t k = first; k < i && Named(options.places, name) && (!anywhere || !tally.views); k++)
                    Survey(all[k].second, time, tally, anywhere);
            // Rooms that --places leaves out end here as well, which keeps the means below from
            // dividing by zero.
            if (!tally.views) continue;
            std::printf("%-20s %4u views   mean %6u triangles %3u draws   most %6u and %3u at %s\n", name.c_str(),
                        tally.views, unsigned(tally.triangles / tally.views), unsigned(tally.draws / tally.views),
                        tally.mostTriangles, tally.mostDraws, tally.worst.c_str());
            std::fflush(stdout);
        }
    }

    // The two maxima may come from different views; worst is the one with the greatest load. The
    // sums have 64 bits because 32 would overflow after some 28600 views of 150000 triangles.
    struct Tally {
        unsigned views = 0, mostTriangles = 0, mostDraws = 0;
        std::uint64_t triangles = 0, draws = 0;
        float load = 0;       // of the heaviest, by what a view may hold
        std::string worst;    // where it is, and what it consists of: triangles/draws
    };

    void Survey(const Rooms::Space& space, const Time& time, Tally& tally, bool anywhere)
    {
        const Vec3 size = space.high - space.low;
        // At least one cell, however small the room. The terrace of 13.5 by 23.5 metres with a
        // survey of 4 gets 3 by 6 cells, so 18 spots and up to 144 views.
        const auto cells = [&](float length) { return std::max(int(std::lround(length / options.survey)), 1); };
        for (int place = 0; place < cells(size.x) * cells(size.z); place++) {
            // The middle of a cell, counted along x first. On that terrace, place 4 has column 1.5
            // and row 1.5, which is x 7.05 and z 6.375.
            const float column = float(place % cells(size.x)) + 0.5f, row = float(place / cells(size.x)) + 0.5f;
            const Vec3 wanted =
                space.low + Vec3{size.x * column / float(cells(size.x)), 0, size.z * row / float(cells(size.z))};
            // Moves the spot to where one can walk. Without such a place nearby floor stays empty
            // and the loop below makes no views, unless anywhere allows the spot as it is.
            auto floor = Navigation::Map::Of(world).Nearest(wanted, Beside, Navigation::Ways);
            if (!floor && anywhere) floor = wanted;
            for (float yaw = 0; floor && yaw < 360; yaw += 45) {
                const Viewpoint view{"", *floor + Up * EyeHeight, yaw};
                Stand(view, Ahead);
                Prepare(time);
                picture.Read();
                const Picture::Figures& now = picture.Last();
                tally.views++, tally.triangles += now.triangles, tally.draws += now.draws;
                const float load = std::max(float(now.triangles) / MostTriangles, float(now.draws) / MostDraws);
                // The larger of the two shares decides, so few triangles in many draws can be
                // worst too. Described at once, because Contents tells of the last picture and the
                // next direction replaces that.
                if (load > tally.load) tally.load = load, tally.worst = Describe(view);
                tally.mostTriangles = std::max(tally.mostTriangles, now.triangles);
                tally.mostDraws = std::max(tally.mostDraws, now.draws);
            }
        }
    }

    // The place is written as --places takes it, so it can be copied from the output to look there
    // again. The pitch is left out: views of a survey have the default of 6, which Run fills in as
    // well.
    std::string Describe(const Viewpoint& view)
    {
        char text[64];
        std::snprintf(text, sizeof text, "%.2f,%.2f,%.2f,%.0f:", double(view.eye.x), double(view.eye.y),
                      double(view.eye.z), double(view.yaw));
        return text + Contents(world, 12);
    }

    /// The player somewhere before or behind the viewer: the game draws what suits where he stands.
    void Stand(const Viewpoint& place, float ahead)
    {
        camera->object.SetPlace({place.eye, Euler(place.pitch, place.yaw, 0)});
        // Laid flat, so that looking up or down doesn't lift or sink the player. A negative ahead
        // puts him behind the camera and out of the picture.
        const Vec3 way = OnPlane(camera->object.Rotation() * Forward, Up);
        if (player) player->object.SetPosition(place.eye + way * ahead - Up * EyeHeight);
    }

    // Call it after Stand, since what has to load depends on where the camera is. A controller
    // that is switched off isn't waited for, as it might not get ready.
    void Prepare(const Time& time)
    {
        for (float t = 0; t < Noticed; t += Step) world.Step(Step);
        while (streaming && streaming->IsEnabled() && !streaming->VisibleReady()) world.Step(Step);
        for (int i = 0; i < 2 && streaming; i++)
            picture.Read(), world.Step(Step);    // coarse looks give way to what has been seen
        // Set last: no step comes between this and the caller's Read, so a clock that runs on
        // can't shift the hour.
        if (Daylight* daylight = world.First<Daylight>()) daylight->hour = time.hour;
    }

    // One view at one hour, with a line of figures. The name joins both, as in "hall-noon", and is
    // the file's name too.
    void Look(const Viewpoint& place, const Time& time)
    {
        Stand(place, Behind);
        Prepare(time);
        // Kept before Measure draws more pictures, so what is saved is the view as Prepare left
        // it.
        const std::vector<std::uint8_t> pixels = picture.Read();
        const std::string name = place.name + "-" + time.name;
        std::printf("%-20s %7u triangles %4u draws", name.c_str(), picture.Last().triangles, picture.Last().draws);
        const Picture::Memory memory = picture.OnGpu();
        std::printf("   textures %5.1f MB   meshes %5.1f MB", double(memory.textures) / 1e6,
                    double(memory.meshes) / 1e6);
        if (options.measure) Measure();
        std::printf("%s\n", options.out.empty() ? Contents(world, 12).c_str() : "");
        std::fflush(stdout);
        if (options.out.empty()) return;
        std::filesystem::create_directories(options.out);
        SavePicture(options.out + "/" + name + ".jpg", options.width, options.height, pixels);
    }

    /// Work of all cores together is the steadiest measure on a machine that is shared with others.
    void Measure()
    {
        // Processor time of the whole process in milliseconds, all threads added up, so waiting
        // costs nothing.
        const auto now = [] { return double(std::clock()) / CLOCKS_PER_SEC * 1000; };
        // The same for the calling thread alone.
        const auto own = [] {
            timespec t;
            clock_gettime(CLOCK_THREAD_CPUTIME_ID, &t);
            return double(t.tv_sec) * 1000 + double(t.tv_nsec) / 1e6;
        };
        const double before = now();
        double mine = 0;
        const std::uint64_t first = picture.Last().pictures;
        // Goes by the counter of pictures and not by calls, since Show may return without a new
        // one; only the calls that brought one add to mine. With 7 pictures before and a measure
        // of 100 it runs until there are 107. The sleep uses no processor time and so doesn't
        // enter the result.
        while (picture.Last().pictures < first + std::uint64_t(options.measure)) {
            const std::uint64_t drawn = picture.Last().pictures;
            const double began = own();
            picture.Show();
            if (picture.Last().pictures > drawn) mine += own() - began;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Before the final count, so that the work this causes and a picture it may add both enter
        // the mean.
        picture.Read();
        const double pictures = double(picture.Last().pictures - first);
        std::printf("   all cores %6.1f ms   own thread %5.2f ms", (now() - before) / pictures, mine / pictures);
    }

    const Options& options;
    World world;
    Picture& picture = Picture::Of(world);
    Camera* camera;
    Ref<KelboGame::Character::PlayerControls> player;
    // Stays null in a scene without streaming; then nothing is waited for.
    KelboGame::Streaming::WorldStreamController* streaming = nullptr;
};

}

int main(int count, char** words)
{
    Options options;
    if (!Read(count, words, options)) return std::fputs(Help, stderr), 2;
    // The Viewer lives for this line alone, well within the life of options.
    Viewer(options).Run();
}
