#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "engine/ui/control.h"
#include "game/challenges/badminton/badminton_court.h"
#include "tests/challenges/at_the_place.h"
#include "tests/challenges/tavren.h"

using namespace Engine;
using namespace Animation;
using namespace KelboGame::Challenges;

namespace {

/// The court on a bare floor, and a player beside it. Home is at the origin, the rival 8 m ahead.
struct Park : TestWorld, BadmintonCourt::Umpire {
    Render::Camera& camera = Add<Render::Camera>();
    ActivityPoint& spot = Add<ActivityPoint>();
    BadmintonCourt& court = Court();
    Figure& man = Tavren(*this);
    std::string points;    // "+" for the player's

    Park() : TestWorld(Source())
    {
        auto& floor = Add<Physics::Collider>();
        floor.SetBox({40, 1, 40}, {0, -0.5f, 0});
        Run(0.1);
    }
    void RallyFeedback(bool won, Vec3) override { points += won ? '+' : '-'; }

    Physics::Body& Shuttle() { return *Find("Shuttlecock")->Get<Physics::Body>(); }
    Vec3 At() { return Shuttle().object.Position(); }
    void WaitForServe()
    {
        for (int i = 0; i < 300 && !court.Incoming(); i++) Run(Frame);
        ASSERT_TRUE(court.Incoming());
    }
    /// Somebody has it hang in the air, or moves it from there.
    void Put(Vec3 at, Vec3 velocity = {})
    {
        Shuttle().object.SetPosition(at);
        Shuttle().SetVelocity(velocity);
    }

private:
    static std::shared_ptr<const SceneSource> Source()
    {
        return std::make_shared<SceneFiles>(MADE);
    }
    BadmintonCourt& Court()
    {
        Physics::Space::Of(*this);
        Object& object = spot.object;
        object.SetActive(false);
        spot.start = Create("Start", &object);
        auto& made = object.Add<BadmintonCourt>();
        made.point = spot;
        made.playerPrefabs = {"Badminton/Player near", "Badminton/Player far"};
        made.racketPrefab = "Badminton/Racket";
        made.shuttlePrefab = "Badminton/Shuttlecock";
        object.SetActive(true);
        return made;
    }
};

}

TEST(Badminton, IsPlayedWheneverSomebodyIsNear)
{
    Park park;
    park.camera.object.SetPosition({0, 0, 65.1f});
    park.Run(0.1);
    EXPECT_TRUE(park.court.Dormant());
    park.camera.object.SetPosition({0, 0, 64.9f});
    int strokes = 0, missed = 0;
    float before = 0;
    park.Run(60, [&](double) {
        const float speed = park.Shuttle().Kinematic() ? 0 : park.Shuttle().Velocity().z;
        if (speed * before < 0) {    // somebody has hit it: his racket is there
            float nearest = 1;
            for (const auto* player : park.All<SportsRacketPose>())
                nearest = std::min(nearest, Distance(player->RacketHead(), park.At()));
            strokes++, missed += nearest > 0.25f;
        }
        before = speed;
        missed += park.At().y < 0.09f && before != 0;
    });
    EXPECT_GT(strokes, 40);
    EXPECT_EQ(missed, 0);
    park.camera.object.SetPosition({0, 0, 65.1f});
    park.Run(0.1);
    EXPECT_TRUE(park.court.Dormant());
    EXPECT_TRUE(park.Find("Badminton players and shuttle"));
    park.camera.object.SetPosition({0, 0, 300});
    park.Run(0.1);
    EXPECT_FALSE(park.Find("Badminton players and shuttle")) << "it takes memory";
}

TEST(Badminton, IsLostByWhoNeverHits)
{
    Park park;
    ASSERT_TRUE(park.court.Begin(park.man.object, park.man, park));
    EXPECT_FALSE(park.court.Begin(park.man.object, park.man, park)) << "twice";
    park.camera.object.SetPosition({0, 0, 500});
    park.Run(30);
    EXPECT_FALSE(park.court.Dormant());
    EXPECT_EQ(park.points, "-------");
    EXPECT_TRUE(park.court.Complete());
    park.court.Swing();
    park.Run(5);
    EXPECT_EQ(park.points.size(), 7u) << "it is over";
    park.court.End();
    park.Run(0.1);
    EXPECT_EQ(park.court.RivalPoints(), 7) << "until the next one";
    EXPECT_EQ(park.man.motions, "motions/person");
    EXPECT_FALSE(park.man.object.Get<SportsRacketPose>());
    ASSERT_TRUE(park.court.Begin(park.man.object, park.man, park));
    EXPECT_EQ(park.court.RivalPoints(), 0);
}

TEST(Badminton, WaitsUntilTheCourtIsFree)
{
    Park park;
    park.Run(3);
    auto& guest = park.Create("Guest").Add<Physics::Walker>();
    guest.object.SetPosition({1, 0, 3});
    park.Run(2);
    park.Run(5, [&](double) { EXPECT_LT(Length(park.Shuttle().Velocity()), 1); });
    guest.object.SetPosition({5, 0, 3});
    park.Run(1.5);
    EXPECT_GT(Length(park.Shuttle().Velocity()), 3);
}

TEST(Badminton, IsWonByWhoSendsItWhereTheRivalIsNot)
{
    const auto towards = [](AtThePlace& place, float to) {
        const float way = to - place.director().Current()->aim;
        return std::fabs(way) < 0.05f ? 0 : std::copysign(1.f, way);
    };
    const auto press = [](AtThePlace& place, float way) {
        place.Use<Input>().Feed(Key::A, way < 0), place.Use<Input>().Feed(Key::D, way > 0);
    };
    struct {
        const char* name;
        std::function<void(AtThePlace&, float)> run, hit;    // there; that way, -1 or 1
    } cases[] = {{"by thumb",
                  [](AtThePlace& place, float to) { place.Find("Aim")->Get<Ui::Slider>()->changed(to); },
                  [](AtThePlace& place, float way) {
                      place.Find("Aim")->Get<Ui::Slider>()->changed(way);
                      place.Find("Hit")->Get<Ui::Button>()->Submit();
                  }},
                 {"by keys",
                  [=](AtThePlace& place, float to) {
                      press(place, towards(place, to)), place.Use<Input>().Feed(Key::Space, false);
                  },
                  [=](AtThePlace& place, float way) { press(place, way), place.Use<Input>().Feed(Key::Space, true); }},
                 {"by gamepad",
                  [=](AtThePlace& place, float to) {
                      place.Use<Input>().FeedStick({towards(place, to), 0});
                      place.Use<Input>().Feed(Key::PadSouth, false);
                  },
                  [](AtThePlace& place, float way) {
                      place.Use<Input>().FeedStick({way, 0}), place.Use<Input>().Feed(Key::PadSouth, true);
                  }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AtThePlace place("Kelbo Park Badminton");
        const std::int32_t coins = place.Coins();
        ASSERT_TRUE(place.director().TryBegin(*place.spot));
        auto& court = *place.spot->badminton;
        const Object &man = place.commerce().player->object, &start = *place.spot->start;
        const auto& shuttle = *place.Find("Shuttlecock")->Get<Physics::Body>();
        const auto play = [&](double) {
            const Vec3 at = start.PointToLocal(shuttle.object.Position()),
                       way = start.VectorToLocal(shuttle.Velocity());
            const float lands = at.x + way.x * std::max(-at.z / std::min(way.z, -0.1f), 0.f);
            float rival = 0;
            for (const auto* player : place.All<SportsRacketPose>())
                if (const Vec3 stands = start.PointToLocal(player->object.Position()); stands.z > 4) rival = stands.x;
            const bool near = GroundDistance(shuttle.object.Position(), man.Position()) < 1.55f;
            if (court.Incoming() && near) c.hit(place, rival > 0 ? -1 : 1);
            else c.run(place, court.Incoming() ? Hold(lands / 2.5f, -1, 1) : 0);
        };
        for (int i = 0; i < 240 && place.director().Phase() == "Badminton"; i++) place.Run(1, play);
        EXPECT_EQ(place.director().Message(), "Match won") << court.PlayerPoints() << ":" << court.RivalPoints();
        EXPECT_EQ(place.Coins(), coins + place.spot->reward);
        place.director().CloseResult();
        EXPECT_FALSE(place.director().Busy());
        EXPECT_FALSE(court.Match());
    }
}

TEST(Badminton, ReachesWhatIsNearEnough)
{
    struct {
        const char* name;
        Vec3 at;
        float returns;    // seconds until it is over the rival's place; 0: missed
    } cases[] = {{"far, at the height of the hips", {0, 1, 1.59f}, 1.15f},
                 {"too far", {0, 1, 1.61f}, 0},
                 {"high ones come back faster", {0, 2.3f, 0.5f}, 0.68f},
                 {"too high", {0, 2.9f, 0.5f}, 0},
                 {"too low", {0, 0.35f, 0.5f}, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Park park;
        ASSERT_TRUE(park.court.Begin(park.man.object, park.man, park));
        park.WaitForServe();
        while (park.At().z > 3.5f) park.Run(TestWorld::Frame);
        park.Put(c.at);
        park.court.Swing();
        park.Run(0.15);
        EXPECT_EQ(park.Shuttle().Velocity().z > 1, c.returns > 0);
        if (c.returns <= 0) continue;
        EXPECT_NEAR((8 - c.at.z) / park.Shuttle().Velocity().z, c.returns, 0.05f);
    }
}

TEST(Badminton, TheNetDecides)
{
    struct {
        const char* name;
        Vec3 at;
        float until;    // seconds until somebody has the point; 0: it goes on
    } cases[] = {{"over it", {0, 1.62f, 4.1f}, 0},
                 {"beside it", {3.1f, 1.2f, 4.1f}, 0},
                 {"into it", {0, 1.2f, 4.1f}, 0.7f},
                 {"below it", {0, 0.6f, 4.1f}, 0.4f}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Park park;
        ASSERT_TRUE(park.court.Begin(park.man.object, park.man, park));
        park.WaitForServe();
        park.Put(c.at, {0, 0, -5});
        park.Run(0.06);
        EXPECT_EQ(park.court.NetBlocked(), c.until > 0);
        if (c.until <= 0) continue;
        park.Run(c.until - 0.15);
        EXPECT_EQ(park.points, "");
        park.Run(0.2);
        EXPECT_EQ(park.points, "+") << "the rival has hit it";
    }
}
