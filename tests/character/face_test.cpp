#include "engine/animation/figure.h"
#include "engine/data/asset.h"
#include "engine/render/camera.h"
#include "engine/render/skin.h"
#include "game/character/character_face_controls.h"
#include "game/character/face_visemes.h"
#include "tests/test_world.h"

using KelboGame::Character::CharacterFaceControls;

class Face : public TestWorld {
public:
    Face()
    {
        Engine::Object& man = Create("Tavren");
        man.SetActive(false);
        skin = man.Add<Engine::Render::Skin>();
        skin->model = "models/people/tavren_himalayan-tee";
        controls = man.Add<CharacterFaceControls>();
        man.SetActive(true);
        eye = Create("Main camera").Add<Engine::Render::Camera>();
        eye->object.SetPosition({0, 1.6f, 1});
    }
    float Weight(const char* shape) const { return skin->Weight(shape); }

    Engine::Ref<Engine::Render::Skin> skin;
    Engine::Ref<CharacterFaceControls> controls;
    Engine::Ref<Engine::Render::Camera> eye;
};

TEST(CharacterFaceControls, BlinksAndGlancesByItself)
{
    Face face;
    int blinks = 0, glances = 0;
    bool shut = false, away = false;
    face.Run(60, [&](double) {
        EXPECT_EQ(face.Weight("BlinkLeft"), face.Weight("BlinkRight"));
        const bool isShut = face.Weight("BlinkLeft") > 0.9f;
        const bool isAway = face.Weight("EyeLookLeft") + face.Weight("EyeLookRight") + face.Weight("EyeLookUp") + face.Weight("EyeLookDown") > 0.05f;
        blinks += isShut && !std::exchange(shut, isShut);
        glances += isAway && !std::exchange(away, isAway);
        shut = isShut, away = isAway;
    });
    EXPECT_GE(blinks, 10);
    EXPECT_LE(blinks, 20);
    EXPECT_GE(glances, 10);
}

TEST(CharacterFaceControls, ShowsWhatOthersWantOfIt)
{
    Face face;
    face.controls->smile = 32;
    face.controls->blinkLeft = 100;
    face.controls->eyeLookX = 3;
    face.Run(4, [&](double t) {
        if (t < 0.1) return;
        EXPECT_FLOAT_EQ(face.Weight("Smile"), 0.32f);
        EXPECT_FLOAT_EQ(face.Weight("BlinkLeft"), 1);
        EXPECT_LE(face.Weight("EyeLookLeft"), 1);
    });
    face.controls->ResetExpression();
    EXPECT_EQ(face.Weight("Smile"), 0);
}

TEST(CharacterFaceControls, RestsFarFromTheCamera)
{
    Face face;
    face.Run(1);
    face.eye->object.SetPosition({0, 1.6f, 9});
    face.Run(0.1);
    face.controls->smile = 50;    // nobody sees it
    face.Run(20, [&](double) { EXPECT_EQ(face.Weight("BlinkLeft") + face.Weight("EyeLookLeft") + face.Weight("Smile"), 0); });
    face.eye->object.SetPosition({0, 1.6f, 1});
    face.Run(0.1);
    EXPECT_FLOAT_EQ(face.Weight("Smile"), 0.5f);
}

TEST(FaceVisemes, ShapeTheMouthAsFarAsOneSpeaks)
{
    using Shapes = KelboGame::Character::FaceVisemes;
    struct { const char* name; Shapes::Viseme viseme; float weight, open, wide, round, shut, teeth; } cases[] = {
        {"ah", Shapes::aa, 1, 1, 0.2f, 0, 0, 0}, {"a soft ooh", Shapes::U, 0.5f, 0.125f, 0, 0.5f, 0, 0},
        {"m", Shapes::PP, 1, 0, 0, 0, 1, 0},     {"half an f", Shapes::FF, 0.5f, 0.04f, 0.05f, 0, 0, 50},
        {"s", Shapes::SS, 1, 0.1f, 0.6f, 0, 0.2f, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const Shapes::Pose pose = Shapes::MouthPose(c.viseme, c.weight);
        EXPECT_FLOAT_EQ(pose.x, c.open);
        EXPECT_FLOAT_EQ(pose.y, c.wide);
        EXPECT_FLOAT_EQ(pose.z, c.round);
        EXPECT_FLOAT_EQ(pose.w, c.shut);
        EXPECT_EQ(Shapes::FV(c.viseme, c.weight), c.teeth);
    }
}
