#include "film_set.h"

#include "engine/data/dates.h"
#include "engine/render/model.h"
#include "engine/render/picture.h"
#include "game/character/third_person_motor.h"

using namespace KelboGame::Devices;
using Engine::Render::Camera;
using Engine::Render::Model;
using Engine::Render::Picture;

namespace {

using Texts = std::vector<std::string>;

/// A set whose camera is open. Only what is recorded is drawn.
class Films : public testing::Test {
protected:
    void SetUp() override
    {
        if (!Picture::Of(set).OpenHidden(64, 36)) GTEST_SKIP() << "there is no display";
        Picture::Of(set).draws = false;
        set.OpenCamera();
    }
    const DeviceClip& Newest() { return *set.life.Library().data.clips.front(); }

    FilmSet set;
    VlogCamera& camera = set.camera;
    const Texts& heard = set.heard.texts;
};

}

TEST_F(Films, TwelvePicturesASecondForHalfAMinute)
{
    const struct { int rate; float wait; int pictures; float second; } cases[] = {
        {30, 0, 300, 0.1f}, {60, 0, 360, 1 / 12.f}, {60, 41.3f, 360, 1 / 12.f}};
    for (const auto& c : cases) {
        camera.SetLongSide(320);
        SCOPED_TRACE(std::to_string(c.rate) + " frames a second, after " + std::to_string(c.wait));
        set.Run(c.wait);
        set.heard.texts.clear();
        camera.Later([this] { camera.StartRecording(false); });    // in a frame, as a button does
        do set.Step(1. / c.rate);
        while (camera.Recording());
        EXPECT_EQ(heard, (Texts{"Video saved to Gallery", "Recording limit reached. Video saved to Gallery."}));
        EXPECT_EQ(Newest().frames, c.pictures);
        EXPECT_EQ(Newest().duration, 30);
        VlogArchive clip(set.life.Library().ClipPath(Newest().id));
        EXPECT_EQ(clip.Count(), c.pictures);
        EXPECT_EQ(clip.TimeOf(0), 0);
        EXPECT_NEAR(clip.TimeOf(1), c.second, 1e-4);
    }
}

TEST_F(Films, EndsWhenThePhoneIsFull)
{
    auto& clips = set.life.Library().data.clips;
    const auto fill = [&](int mebibytes) {
        clips.push_back(std::make_shared<DeviceClip>(DeviceClip{.id = Engine::Id::New(), .bytes = std::int64_t(mebibytes) << 20}));
    };
    fill(122);
    ASSERT_TRUE(camera.StartRecording(false));
    set.Run(0.5);
    EXPECT_TRUE(camera.Recording());
    fill(5);
    set.Run(0.1);
    EXPECT_FALSE(camera.Recording());
    EXPECT_EQ(heard.back(), "Storage limit reached. Video saved to Gallery.");
    EXPECT_FALSE(camera.StartRecording(false));
    EXPECT_EQ(heard.back(), "Storage full. Remove a recording from Gallery.");
}

TEST_F(Films, KeepsWhatItHas)
{
    ASSERT_TRUE(camera.StartRecording(false));
    camera.StopRecording();
    EXPECT_EQ(heard.back(), "Recording stopped before the first frame. No video was saved.");
    EXPECT_TRUE(set.life.Library().data.clips.empty());

    ASSERT_TRUE(camera.StartRecording(true));
    EXPECT_EQ(heard.back(), "Photo saved to Gallery");
    EXPECT_TRUE(Newest().photo && !Newest().content && Newest().duration == 0 && Newest().frames == 1);

    const struct { const char* name; void (*end)(FilmSet&); } cases[] = {
        {"turned", [](FilmSet& s) { s.camera.SetOrientation(!s.camera.Landscape()); }},
        {"flipped", [](FilmSet& s) { s.camera.Flip(); }},
        {"in another app", [](FilmSet& s) { s.life.State().OpenApp("Notes", true); }},
        {"put away", [](FilmSet& s) { s.life.ClosePhone(); }},
        {"in the background", [](FilmSet& s) { s.Pause(true), s.Pause(false); }}};
    std::size_t clips = 1;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        set.OpenCamera();
        ASSERT_TRUE(camera.StartRecording(false));
        set.Run(0.3);
        c.end(set);
        EXPECT_FALSE(camera.Recording());
        EXPECT_EQ(set.life.Library().data.clips.size(), ++clips);
        EXPECT_EQ(Newest().frames, 4);
    }
}

namespace {

/// What is hidden in each picture.
struct Witness : Engine::Component {
    Engine::Ref<Model> body, phone;
    Engine::Ref<Camera> lens;
    std::string seen;

    void Look(Camera& camera)
    {
        seen += &camera == lens.Get() ? " clip:" : " game:";
        seen += body->hidden ? "" : "body";
        seen += phone->hidden ? "" : "phone";
    }
    FIELDS(Witness)
};

}

TEST_F(Films, ShowsHimAndNoPhoneWhateverTheGameHides)
{
    auto& game = set.Create("Main camera").Add<Camera>();
    auto& witness = set.Add<Witness>();
    witness.body = set.model.Add<Model>();
    witness.phone = set.phone.phone->Add<Model>();
    witness.body->hidden = true;
    witness.lens = camera.Lens();
    Picture::Of(set).Before.Add<&Witness::Look>(witness);
    Picture::Of(set).draws = true;
    set.Step(TestWorld::Frame);
    EXPECT_EQ(witness.seen, " clip:body game:phone") << game.depth;
    EXPECT_TRUE(witness.body->hidden && !witness.phone->hidden);
}

/// He runs into a corner and turns there: the lens keeps off his face and hair, and no wall and no arm is before them.
TEST(VlogCamera, FilmsHisFaceInEveryCorner)
{
    using Engine::Animation::Role;
    using Engine::Key;
    using Engine::Vec3;
    constexpr float Wall = 1.2f, Radius = 0.28f;
    struct { const char* name; std::initializer_list<Key> turns; bool niche; } cases[] = {
        {"a wall to his right", {Key::W}, false},
        {"to his left", {Key::D}, false},
        {"on both sides", {Key::W}, true},
        {"the corner itself", {Key::W, Key::D}, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        FilmSet set;
        set.Box({0, 1.5f, Wall + 0.5f}, {6, 3, 1});
        set.Box({Wall + 0.5f, 1.5f, 0}, {1, 3, 6});
        if (c.niche) set.Box({Wall - 2 * Radius - 0.6f, 1.5f, Wall}, {1, 3, 0.8f});
        set.OpenCamera();
        const auto hold = [&](std::initializer_list<Key> keys, bool down) {
            for (const Key key : keys) set.Use<Engine::Input>().Feed(key, down);
        };
        const auto at = [&](Role role) { return set.figure.Bone(role)->Position(); };
        const auto eye = [&] { return set.camera.Lens()->object.Position(); };
        const auto looks = [&](double) { EXPECT_GT(Engine::Distance(eye(), at(Role::Head) + Engine::Up * 0.08f), 0.28f); };
        hold({Key::D}, true);
        set.Run(1.5, looks);
        hold({Key::D}, false);
        hold({Key::W}, true);
        set.Run(1.5, looks);
        hold({Key::W}, false);
        hold(c.turns, true);
        set.Run(0.5, looks);
        hold(c.turns, false);
        set.Run(1, looks);

        const Vec3 face = at(Role::Head) + Engine::Up * 0.08f;
        EXPECT_LT(std::max(eye().x, eye().z), Wall - 0.05f);
        for (float along = 0.1f; along < 0.8f; along += 0.05f)
            for (float arm = 0; arm <= 1; arm += 0.1f)
                EXPECT_GT(Engine::Distance(Lerp(eye(), face, along), Lerp(at(Role::RightLowerArm), at(Role::RightHand), arm)), 0.06f);
    }
}
