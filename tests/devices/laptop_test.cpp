#include "engine/ui/field.h"
#include "game/character/laptop_station.h"
#include "game/devices/shell/device_shell.h"
#include "game/devices/shell/folders.h"
#include "tests/devices/film_set.h"

#include <set>

using namespace KelboGame;
using namespace KelboGame::Devices;
using Engine::PointerStep;
using Engine::Vec2;

namespace {

/// He sits at the desk from the house, which stands on the floor here.
class AtLaptop : public FilmSet {
public:
    AtLaptop()
    {
        motor.orbit = eye.Add<Character::OrbitCamera>();
        motor.orbit->target = man;
        const auto place = [this](const char* name, Engine::Place at) -> Engine::Object& {
            Engine::Object& made = Create(name);
            made.SetPlace(at);
            return made;
        };
        station.seat = place("Seat", {{10.4f, 0, 1.45f}, Engine::Turn(180, Engine::Up)});
        station.view = place("View", {{10.4f, 0.98f, 1.11f}, Engine::Euler(7, 180, 0)});
        station.screen = place("Screen", {{0, -4, 0}, {}}).Add<Engine::Render::Model>();
        station.screen->model = "models/house/fitting-laptop";
        station.screen->part = "Laptop screen";
        life.laptop = station;
        man.SetPosition({10.4f, 0, 2.4f});
        Run(0.2);
        SitDown();
    }
    void SitDown()
    {
        life.UseLaptop();
        Run(1);
    }

    Engine::Ui::Box& Named(const char* name)
    {
        for (auto* box : All<Engine::Ui::Box>())
            if (box->object.name == name) return *box;
        throw std::runtime_error(std::string("nothing is called ") + name);
    }
    static Vec2 Seen(Engine::Ui::Box& box)
    {
        const auto corners = box.Corners();
        return box.OnCanvas()->ToScreen((corners[0] + corners[2]) * 0.5f);
    }
    void Touch(PointerStep::Kind kind, Vec2 at)
    {
        Use<Engine::Input>().FeedTouch(1, kind, at);
        Step(Frame);
    }
    void Tap(const char* name)
    {
        const Vec2 at = Seen(Named(name));
        Touch(PointerStep::Kind::Pressed, at);
        Touch(PointerStep::Kind::Lifted, at);
        Run(0.1);
    }
    void Drag(const char* name, Vec2 way)
    {
        Engine::Ui::Box& box = Named(name);
        const auto corners = box.Corners();
        const Vec2 at = box.OnCanvas()->ToScreen((corners[0] + corners[3]) * 0.5f + Vec2{0, 3});    // at its foot
        Touch(PointerStep::Kind::Pressed, at);
        Touch(PointerStep::Kind::Moved, at + way);
        Touch(PointerStep::Kind::Lifted, at + way);
    }

    Engine::Object& eye = Create("Main camera");
    Engine::Render::Camera& lens = eye.Add<Engine::Render::Camera>();
    Character::LaptopStation& station = Add<Character::LaptopStation>();
};

}

TEST(Laptop, KeepsItsWindowOnTheScreenAndWhereItWasLeft)
{
    AtLaptop world;
    world.Tap("Bank");
    const auto place = [&] { return world.Named("Bank window").position(); };
    EXPECT_EQ(place(), (Vec2{126, -40}));
    world.Drag("Title bar", {600, -600});
    EXPECT_EQ(place(), (Vec2{166, -90}));
    world.Drag("Title bar", {-900, 900});
    EXPECT_EQ(place(), (Vec2{0, 0}));
    world.Drag("Title bar", {600, -600});

    world.Tap("Maximize");
    EXPECT_EQ(world.Named("Bank window").Size(), (Vec2{1080, 740}));
    world.Tap("Maximize");
    EXPECT_EQ(place(), (Vec2{166, -90}));

    world.life.LeaveLaptop();
    world.Run(0.5);
    world.SitDown();
    EXPECT_THROW(world.Named("Bank window"), std::runtime_error);
    world.Tap("Bank");
    EXPECT_EQ(place(), (Vec2{166, -90}));
    world.Tap("Minimize");
    EXPECT_THROW(world.Named("Bank window"), std::runtime_error);
    world.Tap("Restore window");
    EXPECT_EQ(place(), (Vec2{166, -90}));
}

TEST(Laptop, ShowsAnyPictureBehindItsDesktop)
{
    AtLaptop world;
    using Engine::Render::Board;
    const auto picture = world.life.art->Wallpaper();
    world.station.ShowPicture(picture);
    const Board &shown = *world.Find("Laptop picture")->Get<Board>(),
                &desktop = *world.Find("Laptop working display")->Get<Board>();
    EXPECT_EQ(shown.texture, picture);
    EXPECT_EQ(shown.size, desktop.size);
    EXPECT_LT(Distance(desktop.object.Position(), world.station.view->Position()),
              Distance(shown.object.Position(), world.station.view->Position()));
    world.station.ShowPicture({});
    EXPECT_FALSE(shown.texture);
}

TEST(Laptop, FindsAppsByTheNamesThatOneReads)
{
    AtLaptop world;
    struct { const char *typed, *found; } cases[] = {
        {"notes", "No apps found"}, {"note", "Notebook"}, {"studio", "VI Studio"}, {"EXPLORER", "File Explorer"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.typed);
        world.Tap("Start");
        world.Tap("Search apps");
        world.Use<Engine::Input>().FeedTyping({Engine::TypingStep::Kind::Letters, c.typed});
        world.Run(0.1);
        const auto& results = world.Named("Start results");
        EXPECT_TRUE(results.object.Child(c.found));
        EXPECT_EQ(results.object.AllBelow<Engine::Ui::Button>().size(), c.found[0] == 'N' && c.found[2] == ' ' ? 0u : 1u);
        world.Tap("Start");
    }
}

TEST(Laptop, BackLeadsToTheVideoThatHeWatched)
{
    AtLaptop world;
    auto& life = world.life;
    const std::string picture = *Engine::Files::Read(std::string(CONTENT) + "/wallpaper.jpg");
    const auto film = [&](const char* title) {
        const auto clip = std::make_shared<DeviceClip>(DeviceClip{.id = Engine::Id::New(), .title = title, .duration = 9});
        VlogWriter writer(life.Library().ClipPath(clip->id));
        for (const float at : {0.f, 3.f}) writer.Add(at, picture);
        writer.Finish();
        EXPECT_TRUE(life.Library().Add(clip));
        return clip;
    };
    const auto watched = film("Ride"), draft = film("Draft");
    EXPECT_TRUE(life.Library().Publish(watched, watched->title));
    life.Clips().View(watched, true);
    EXPECT_EQ(life.App(), "Watch");
    life.Clips().View(draft, false);    // its notice was tapped
    EXPECT_EQ(life.App(), "Player");
    life.State().Back();
    EXPECT_EQ(life.App(), "Watch");
    EXPECT_EQ(life.Clips().Selected() ? life.Clips().Selected()->title : "none", "Ride");
}

/// He presses whatever there is, dawdles, and goes back now and then.
TEST(Laptop, AndPhoneHaveNoEmptyPageAndBackLeadsHome)
{
    AtLaptop world;
    auto& life = world.life;
    const std::string picture = *Engine::Files::Read(std::string(CONTENT) + "/wallpaper.jpg");
    const auto film = [&] {
        const auto clip = std::make_shared<DeviceClip>(DeviceClip{.id = Engine::Id::New(), .title = "Ride", .duration = 9});
        VlogWriter writer(life.Library().ClipPath(clip->id));
        for (const float at : {0.f, 3.f}) writer.Add(at, picture);
        writer.Finish();
        EXPECT_TRUE(life.Library().Add(clip) && life.Library().Publish(clip, clip->title));
        EXPECT_TRUE(life.Library().Add(std::make_shared<DeviceClip>(DeviceClip{.id = Engine::Id::New(), .title = "Gone", .duration = 9})));
    };
    Engine::Random random(5);
    std::set<std::string> seen;
    const auto wander = [&](const char* content, std::initializer_list<std::string_view> notHere) {
        std::string way;
        for (int step = 0; step < 600; step++) {
            if (life.Library().data.clips.size() < 3) film();
            auto buttons = life.Shell().Display().object.AllBelow<Engine::Ui::Button>();
            std::erase_if(buttons, [&](auto* button) {
                return !button->Live() || !button->Usable() || std::ranges::count(notHere, button->object.name);
            });
            ASSERT_FALSE(buttons.empty()) << way;
            const auto chosen = std::size_t(random.Below(int(buttons.size()) + 3));
            if (chosen >= buttons.size()) way += " <", life.State().Back();
            else way += " > " + buttons[chosen]->object.name, buttons[chosen]->Submit();
            world.Run(random.Below(12) ? 0.04 : 3);
            if (!life.PhoneOpen() && !life.LaptopOpen()) life.TogglePhone(), world.Run(0.1);    // a call for help puts it away
            way += " (" + life.App() + ")";
            seen.insert(life.App());
            const auto* page = world.Find(content);
            ASSERT_TRUE(life.App() == "Home" || (page && !page->Children().empty())) << way;
        }
        for (int i = 0; i < 100; i++) life.State().Back();
        EXPECT_EQ(life.App(), "Home") << way;
    };
    wander("Window content", {"Minimize", "Shut down"});
    life.LeaveLaptop();
    world.Run(1);
    life.TogglePhone();
    world.Run(0.1);
    wander("App content", {});
    for (const char* app : {"Player", "Upload", "Studio"}) EXPECT_TRUE(seen.contains(app)) << app;
}

TEST(Folders, AreMadeOnceAndUnderSoundNames)
{
    std::vector<std::string> made;
    struct { const char *path, *name, *refused; } cases[] = {
        {"C:/Documents", " Trips ", nullptr},
        {"C:/Documents", "Trips", "A folder with this name exists."},
        {"C:/Documents", "trips", nullptr},
        {"C:/Documents/Trips", "Goa", nullptr},
        {"C:", "Documents", "A folder with this name exists."},
        {"C:", "a:b", "Enter a valid folder name."},
        {"C:", "..", "Enter a valid folder name."},
        {"C:", "  ", "Enter a valid folder name."},
        {"C:", "12345678901234567890123456789012345678901", "Enter a valid folder name."}};
    for (const auto& c : cases) {
        const char* refusal = Folders::Make(c.path, c.name, made);
        EXPECT_STREQ(refusal, c.refused) << c.path << "/" << c.name;
    }
    EXPECT_EQ(Folders::In("C:/Documents", made), (std::vector<std::string>{"Trips", "trips"}));
    EXPECT_EQ(Folders::In("C:", made), (std::vector<std::string>{"Documents", "Pictures"}));
    EXPECT_EQ(Folders::Above("C:/Documents/Trips/Goa"), "C:/Documents/Trips");
    EXPECT_EQ(Folders::Above("C:"), Folders::Root);
    made.assign(Folders::Most, "D:/x");
    EXPECT_STREQ(Folders::Make("C:", "one more", made), "Folder limit reached.");
}
