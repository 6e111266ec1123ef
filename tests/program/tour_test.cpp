#include "game/program/tour.h"

#include "engine/data/scene_file.h"
#include "game/base/tour_word.h"
#include "tests/test_world.h"

using namespace Engine;
using KelboGame::Tour;

namespace {

/// Counts how long W is held.
class Strider final : public Component {
public:
    float held = 0;
    bool hurt = false;
    void Frame() override { held += world.Use<Input>().Held(Key::W) ? Clock().Delta() : 0; }
    void Paused(bool) override { hurt = true; }

    FIELDS(Strider, held, hurt)
};
COMPONENT(Strider)

/// A feature's own word: goes on once W was held for so long.
const KelboGame::TourWord tires("tires", "SECONDS", 1, [](World& world, const KelboGame::TourWord::Words& words) {
    const float seconds = KelboGame::TourWord::Number(words[0]);
    if (seconds > 9) throw std::runtime_error("he is never that tired");
    return KelboGame::TourWord::Test([&world, seconds]() -> std::optional<std::string> {
        if (world.First<Strider>()->held >= seconds) return {};
        return "he still strides";
    });
});

/// Plays it to the end; the fault, or nothing.
std::string Play(TestWorld& world, const std::string& text)
{
    try {
        Tour tour(world, text, "walk.tour");
        for (int frame = 0; frame < 10'000 && !tour.Over(); frame++) {
            tour.Play();
            if (tour.TakeShot()) world.Create("Shot");
            world.Step(1 / 60.);
        }
        return tour.Over() ? "" : "endless";
    } catch (const Tour::Failed& failed) {
        return failed.what();
    }
}

}

TEST(Tour, PlaysByTheClock)
{
    TestWorld world;
    world.Create("Member dadi").Add<Strider>();
    EXPECT_EQ(Play(world, "# a walk\n"
                          "with --hour 12\n"
                          "at 1 hold W 2\n"
                          "at 2 expect \"Member dadi\" Strider.held > 0.9\n"
                          "expect \"Member dadi\" Strider.held < 1.1\n"
                          "wait 5 \"Member dadi\" Strider.held >= 1.5    # then time starts anew\n"
                          "at 0.4 expect \"Member dadi\" Strider.held < 1.95\n"
                          "at 1 expect \"Member dadi\" Strider.held > 1.98\n"
                          "expect \"Member dadi\" Strider.held < 2.02\n"
                          "shot a.png\n"
                          "background 600\n"
                          "expect \"Member dadi\" Strider.hurt = true"), "");
    EXPECT_TRUE(world.Find("Shot"));
    EXPECT_GT(world.clock.Real(), 600);
    EXPECT_LT(world.clock.Unscaled(), 10);
}

TEST(Tour, SaysWhereItFailed)
{
    struct { const char *text, *fault; } cases[] = {
        {"at 1 quit\ndance", "walk.tour:2: there is no command \"dance\""},
        {"at soon quit", "walk.tour:1: \"soon\" is no number"},
        {"hold", "walk.tour:1: hold KEY SECONDS"},
        {"hold Q 1", "walk.tour:1: there is no key \"Q\""},
        {"\n\nexpect Dadi Strider.held = 1", "walk.tour:3: there is no object \"Dadi\""},
        {"expect Tavren Strider.speed = 1", "walk.tour:1: Strider doesn't list \"speed\""},
        {"expect Tavren Camera.near = 1", "walk.tour:1: Tavren has no Camera"},
        {"at 0.1 quit\nexpect Tavren Strider.hurt = true", ""},
        {"expect Tavren Strider.hurt = true", "walk.tour:1: Tavren Strider.hurt is false, not = true"},
        {"quit\n", ""},
        {"at 1 wait 2 shown Namaste\nquit", "walk.tour:1: waited in vain: no screen shows \"Namaste\""},
        {"quit\ntires soon", ""},
        {"at 0.1 tires soon", "walk.tour:1: \"soon\" is no number"},
        {"\ntires 10", "walk.tour:2: he is never that tired"},
        {"tap Leave", "walk.tour:1: no screen shows \"Leave\""}};
    for (const auto& c : cases) {
        TestWorld world;
        world.Create("Tavren").Add<Strider>();
        EXPECT_EQ(Play(world, c.text), c.fault) << c.text;
    }
}

TEST(Tour, WaitsForAWordOfAFeature)
{
    TestWorld world;
    world.Create("Strider").Add<Strider>();
    EXPECT_EQ(Play(world, "hold W 2\n"
                          "tires 1\n"
                          "expect Strider Strider.held < 1.1"), "");
}

TEST(Tour, DoesSomethingAgainAndAgainWhileItWaits)
{
    TestWorld world;
    auto& strider = world.Create("Strider").Add<Strider>();
    EXPECT_EQ(Play(world, "again 1 hold W 0.2\n"
                          "wait 9 Strider Strider.held >= 0.55    # the third time\n"
                          "at 3 quit"), "");
    EXPECT_LT(strider.held, 0.7f) << "and then no more";
}
