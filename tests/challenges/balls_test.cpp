#include "engine/input/input.h"
#include "engine/platform/haptics.h"
#include "game/base/vibration.h"
#include "game/challenges/balls/ball_game.h"
#include "game/challenges/balls/sports_ball_contact.h"
#include "game/challenges/balls/sports_goalkeeper.h"
#include "game/challenges/balls/sports_net_surface.h"
#include "game/challenges/balls/sports_swipe_guide.h"
#include "tests/challenges/at_the_place.h"

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Challenges;

namespace {

constexpr float StepSeconds = Clocks::StepLength;

/// Begins to play there, and shoots as he is told.
struct Game : AtThePlace {
    explicit Game(const char* place) : AtThePlace(place) { EXPECT_TRUE(director().TryBegin(*spot)); }
    void Shoot(const Shot& shot, double seconds)
    {
        dynamic_cast<BallGame*>(director().Rules())->Queue(shot);
        Run(seconds);
    }
};

struct Ball : TestWorld {
    Physics::Space& space = Physics::Space::Of(*this);
    Physics::Body& body = Add<Physics::Body>();

    Ball()
    {
        body.object.Add<Physics::Collider>().SetBall(0.11f);
        body.SetDamping(0, 0);
    }
};

}

TEST(BallFlight, TakesWholeSteps)
{
    struct { float steps, taken; } cases[] = {{0, 1}, {0.4f, 1}, {2.5f, 2}, {3.5f, 4}, {36, 36}};
    for (const auto& c : cases) EXPECT_NEAR(SportsBallFlight::Duration(c.steps * StepSeconds), c.taken * StepSeconds, 1e-5f) << c.steps;
}

TEST(BallFlight, EndsAtItsTargetHoweverItBends)
{
    for (const Vec3 curve : {Vec3{}, Vec3{-13, 0, 0}, Vec3{8, 0, 2}}) {
        SCOPED_TRACE(curve.x);
        Ball ball;
        const Vec3 from{-400, 3, 160}, target{-397, 4.6f, 171};
        const float seconds = 34 * StepSeconds;
        ball.body.object.SetPosition(from);
        auto& flight = ball.body.object.Add<SportsBallFlight>();
        ball.Run(0.1);
        ball.body.object.SetPosition(from);
        flight.Launch(target, seconds, curve);
        const Vec3 pull = curve + ball.space.gravity, speed = SportsBallFlight::Velocity(from, target, seconds, pull);
        ball.Step(StepSeconds);    // bodies are drawn one step behind
        for (int step = 1; step <= 34; step++) {
            ball.Step(StepSeconds);
            const Vec3 expected = SportsBallFlight::Position(from, speed, pull, float(step) * StepSeconds + 1e-5f);
            EXPECT_LT(Distance(ball.body.object.Position(), expected), 0.002f);
        }
        EXPECT_LT(Distance(ball.body.object.Position(), target), 0.002f);
    }
}

TEST(BallFlight, StopsBendingOnceItTouchesSomething)
{
    Ball ball;
    auto& wall = ball.Add<Physics::Collider>();
    wall.SetBox({40, 4, 0.2f}), wall.object.SetPosition({0, 5, 2});
    ball.body.object.SetPosition({0, 5, 0});
    ball.body.SetGravity(false);
    ball.body.object.Add<SportsBallFlight>().Launch({0, 5, 10}, 1, Right * 30);
    ball.Run(0.3);
    const float aside = ball.body.Velocity().x;
    ball.Run(0.3);
    EXPECT_NEAR(ball.body.Velocity().x, aside, 0.1f);
}

TEST(Swipes, TellAimPowerAndCurve)
{
    struct { const char* name; Vec2 way; std::optional<Shot> shot; } cases[] = {
        {"straight up", {0, 0.25f}, Shot{0, 0.5f}}, {"as far aside as up", {0.2f, 0.2f}, Shot{1, 0.361f}},
        {"a little to the left", {-0.05f, 0.29f}, Shot{-0.25f, 0.611f}}, {"long", {0, 0.9f}, Shot{0, 1}},
        {"down", {0, -0.2f}, {}}, {"nowhere", {NAN, 0.2f}, {}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const auto shot = ShotOf(c.way, 0);
        ASSERT_EQ(shot.has_value(), c.shot.has_value());
        if (!shot) continue;
        EXPECT_NEAR(shot->aim, c.shot->aim, 0.001f);
        EXPECT_NEAR(shot->power, c.shot->power, 0.001f);
    }
}

TEST(Swipes, BendAsFarAsTheyBow)
{
    constexpr float Height = 1000;
    struct { const char* name; std::vector<Vec2> way; float curve; } cases[] = {
        {"straight", {{0, 0}, {0, 100}, {0, 200}}, 0}, {"far to the right", {{0, 0}, {100, 100}, {0, 200}}, 1},
        {"hardly", {{0, 0}, {5, 100}, {0, 200}}, 0}, {"half to the left", {{0, 0}, {-36.5f, 100}, {0, 200}}, -0.5f},
        {"straight but slanted", {{0, 0}, {50, 100}, {100, 200}}, 0}, {"too short", {{0, 0}, {100, 30}, {0, 60}}, 0},
        {"only at its ends", {{0, 0}, {100, 15}, {100, 185}, {0, 200}}, 0}};
    for (const auto& c : cases) {
        SportsSwipePath path;
        for (const Vec2 at : c.way) path.Add(at, 0, 0);
        EXPECT_NEAR(path.Curve(Height), c.curve, 0.001f) << c.name;
    }
}

TEST(Swipes, LongOnesKeepTheirShape)
{
    SportsSwipePath path;
    for (int i = 0; i < 65; i++) path.Add({float(i), 0}, 0.5f, i), path.Add({float(i) + 0.1f, 0}, 0.5f, i);
    ASSERT_EQ(path.Points().size(), 33u);
    EXPECT_EQ(path.Points()[0].at.x, 0);
    EXPECT_EQ(path.Points()[31].at.x, 62);
    EXPECT_EQ(path.Points()[32].at.x, 64);
}

TEST(Swipes, ShowAtTheHoopHowStrongTheyAre)
{
    Game game("Courtside Basketball");
    game.Run(0.1);
    const Vec2 from{640, 100};
    const float height = Ui::Screens::Of(game).Safe().Size().y;
    game.Use<Input>().FeedTouch(1, PointerStep::Kind::Pressed, from);
    float before = -INFINITY;
    for (const float way : {0.2f, 0.3f, 0.42f}) {
        game.Run(0.1);
        game.Use<Input>().FeedTouch(1, PointerStep::Kind::Moved, from + Vec2{0, way * height});
        game.Run(0.1);
        const float mark = game.Find("Aim")->Get<Ui::Box>()->Corners()[0].y;
        EXPECT_GT(mark, before + 0.03f * height) << way;
        before = mark;
    }
}

TEST(Swipes, ShootOnceTheFingerLifts)
{
    using Kind = PointerStep::Kind;
    struct { const char* name; Vec2 way; double seconds; bool shoots; } cases[] = {
        {"upwards", {60, 220}, 0.2, true}, {"too short", {0, 45}, 0.2, false}, {"downwards", {0, -80}, 0.2, false}, {"too slow", {60, 220}, 2.1, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Game game("West Gardens Penalties");
        game.Run(0.1);
        auto& input = game.Use<Input>();
        const Vec2 from{640, 200};
        input.FeedTouch(1, Kind::Pressed, from);
        for (int i = 1; i <= 10; i++) {
            game.Run(c.seconds / 10);
            input.FeedTouch(1, Kind::Moved, from + c.way * (float(i) / 10));
        }
        std::array<Vec3, 9> way;
        const bool asks = c.way.y > 0 && c.seconds < 2;
        game.Run(0.02);
        EXPECT_EQ(game.director().CopyShotPreview(way), asks ? 9 : 0);
        EXPECT_EQ(game.First<SportsSwipeGuide>()->VisiblePathPoints() > 0, asks || c.way.y < 0);
        EXPECT_EQ(game.Find("Aim")->IsActive(), asks);
        if (asks) {
            EXPECT_LT(Distance(way[8], game.director().AimTarget()), 0.01f);
            EXPECT_LT(Distance(way[0], game.First<SportsBallContact>()->object.Position()), 0.01f);
        }
        if (c.shoots) input.FeedTouch(2, Kind::Pressed, from), input.FeedTouch(2, Kind::Lifted, from + Vec2{0, 90});
        game.Run(0.02);
        EXPECT_TRUE(game.director().Rules()->CanShoot());
        input.FeedTouch(1, Kind::Lifted, from + c.way);
        game.Run(0.04);
        EXPECT_EQ(game.director().Rules()->CanShoot(), !c.shoots);
        EXPECT_NEAR(game.director().Current()->aim, c.way.y > 0 ? c.way.x / std::max(c.way.y, 72.f) * 1.45f : 0, 0.01f);
    }
}

TEST(Swipes, SendTheBallOutToTheSideOfTheirBow)
{
    for (const float bow : {-1.f, 1.f}) {
        Game game("West Gardens Penalties");
        Destroy(Ref(game.First<SportsGoalkeeper>()->object));
        const Object& ball = game.First<SportsBallContact>()->object;
        game.Shoot({0, 0.5f, bow}, 0.02);
        float out = 0;
        game.Run(1, [&](double) { out = std::max(out, bow * game.spot->finish->PointToLocal(ball.Position()).x); });
        EXPECT_GT(out, 0.3f) << bow;
    }
}

TEST(BallFlight, CanBeAskedOfTheDirector)
{
    AtThePlace town("West Gardens Penalties");
    const Vec3 from{1, 0, 2}, target{0, 1.5f, 12};
    const float seconds = 30 * StepSeconds;
    const Vec3 speed = town.director().ShotVelocity(from, target, seconds);
    EXPECT_LT(Distance(SportsBallFlight::Position(from, speed, {0, -9.81f, 0}, seconds + 1e-5f), target), 0.01f);
    EXPECT_EQ(town.director().AimTarget(), Vec3{}) << "nobody plays";
}

TEST(Penalties, CountWhatGoesBetweenThePosts)
{
    struct { const char* name; Shot shot; std::string message; } cases[] = {
        {"in the corner", {0.8f, 0.5f}, "GOAL"}, {"beside it", {0.9f, 0.5f}, "WIDE"},
        {"over it", {0, 1}, "WIDE"}, {"under the bar", {-0.5f, 0.8f}, "GOAL"}, {"round the keeper's place", {0.3f, 0.5f, 1}, "GOAL"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Game game("West Gardens Penalties");
        Destroy(Ref(game.First<SportsGoalkeeper>()->object));
        game.Shoot(c.shot, 1.5);
        EXPECT_EQ(game.director().Message(), c.message);
    }
}

TEST(Penalties, TheKeeperGetsWhatComesToHim)
{
    struct { const char* name; Shot shot; std::string message; } cases[] = {
        {"at him", {0, 0.4f}, "SAVED"}, {"beside him", {-0.25f, 0.4f}, "SAVED"}, {"far from him", {0.82f, 0.6f}, "GOAL"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Game game("West Gardens Penalties");
        game.Shoot(c.shot, 1.5);
        EXPECT_EQ(game.director().Message(), c.message);
    }
}

TEST(Basketball, AMediumThrowGoesInAndOthersTeachHowFarToSwipe)
{
    struct { const char* name; Shot shot; std::string says; } cases[] = {
        {"medium", {0, 0.65f}, "BASKET"}, {"bent", {0, 0.65f, 1}, "BASKET"}, {"short", {0, 0.55f}, "TOO WEAK  -  SWIPE LONGER"},
        {"far", {0, 0.75f}, "TOO STRONG  -  SWIPE SHORTER"}, {"aside", {0.2f, 0.65f}, "WIDE"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Game game("Courtside Basketball");
        game.Shoot(c.shot, 2);
        EXPECT_EQ(game.director().Message(), c.says);
    }
}

TEST(Basketball, FiveThrowsArePaidAndHePutsEverythingBack)
{
    Game game("Courtside Basketball");
    auto& man = game.commerce().player->object;
    const Vec3 parked = game.spot->object.Position(), aside = game.car->object.Position();
    EXPECT_GT(Distance(parked, aside), 8) << "his car stood in the way";
    const std::int32_t coins = game.Coins();
    for (int i = 0; i < 5; i++) {
        const std::string score = std::to_string(std::min(i, 3));
        EXPECT_EQ(game.director().Message(), "SHOT " + std::to_string(i + 1) + " / 5     BASKETS " + score);
        if (i < 3) game.Press(Key::Space);
        game.Shoot({1, 0.65f}, 3.85);    // while he throws nobody listens
    }
    EXPECT_EQ(game.director().Message(), "3 / 5 baskets");
    EXPECT_FALSE(game.Find("Score pop")->IsActive()) << "MISSED would lie across the card";
    EXPECT_EQ(game.Coins() - coins, 4500);
    game.director().CloseResult();
    game.Run(0.1);
    EXPECT_FALSE(game.First<SportsBallContact>());
    EXPECT_EQ(man.Below<Animation::Figure>()->motions, "motions/person");
    EXPECT_TRUE(game.commerce().player->IsEnabled());
    EXPECT_LT(Distance(game.car->object.Position(), parked), 0.2f);
}

TEST(Nets, HoldABallAndRippleForAMoment)
{
    const Restore read(Jobs::atOnce, true);    // the model, before the ball flies
    struct { const char* name; bool plays; float back, along; } cases[] = {{"a challenge's ball", true, 1.1f, 0.56f}, {"any other", false, 0, 2}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Ball ball;
        Object& hangs = ball.Create("Net");
        hangs.Add<Render::Model>().model = "models/town/goal-net";
        auto& net = hangs.Add<SportsNet>();
        auto& sheet = ball.Create("Back", &hangs);
        sheet.SetPosition({0, 1, 1.5f});
        sheet.Add<Physics::Collider>().SetBox({7, 4, 0.1f});
        sheet.Add<SportsNetSurface>().net = net;
        sheet.Get<Physics::Collider>()->friction = ball.body.object.Get<Physics::Collider>()->friction = 0;
        if (c.plays) ball.body.object.Add<SportsBallContact>();
        ball.body.SetGravity(false);
        ball.body.object.SetPosition({0, 1, 1});
        ball.Run(0.04);
        const auto& cords = *hangs.Below<Render::MadeModel>()->mesh;
        const std::vector<Vec3> hung = cords.positions;
        ball.body.SetVelocity({2, 0, 20});
        ball.Run(0.1);
        EXPECT_EQ(net.Impacts(), 1);
        EXPECT_NEAR(ball.body.Velocity().x, c.along, 0.1f);
        if (c.plays) {
            EXPECT_NEAR(-ball.body.Velocity().z, c.back, 0.05f);
        }
        float moved = 0;
        for (std::size_t i = 0; i < hung.size(); i++) {
            const float by = Distance(hung[i], cords.positions[i]);
            moved = std::max(moved, by);
            EXPECT_TRUE(hung[i].y > 0.001f || by == 0) << "it is tied to the ground";
        }
        EXPECT_GT(moved, 0.03f);
        ball.body.SetVelocity({});
        ball.Run(1.2);
        EXPECT_EQ(cords.positions, hung);
    }
}

TEST(SportsFeedback, TremblesOnlyWhereHeLikesIt)
{
    for (const bool on : {true, false}) {
        TestWorld world;
        const TempFolder folder;
        world.Use<Preferences>(folder / "store");
        Vibration::Set(world, on);
        auto& feedback = world.Add<SportsFeedback>();
        feedback.Score({0, 1, 0});
        EXPECT_EQ(feedback.ParticleCount(), 32);
        EXPECT_EQ(Platform::Haptics::Of(world).Take().has_value(), on);
        EXPECT_EQ(Platform::Haptics::Of(world).TakeBuzz(), on) << "the phone itself";
    }
}
