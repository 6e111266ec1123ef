#include "engine/particles/emitter.h"
#include "engine/particles/line.h"
#include "tests/render/theatre.h"

using namespace Engine;
using namespace Engine::Render;

static Hour Overcast()
{
    Hour hour;
    hour.sunLight = {}, hour.fogShare = 0;
    hour.outdoorsAbove = hour.outdoorsBelow = One * 0.6f;
    return hour;
}

/// Both wear films of one picture, so both come in one draw: still the nearer one covers the other.
TEST(Effects, CoverWhatIsFartherOffAndHideLikeModels)
{
    Theatre stage(Overcast());
    OPEN(stage);
    stage.camera->object.SetPlace({{0, 0, -4}, {}});
    auto& red = stage.world.Add<Particles::Emitter>();
    auto& green = stage.world.Add<Particles::Line>();
    red.greatest = 9;
    red.Emit({.position = {0, 0, -1}, .life = 99, .size = One, .colour = {1, 0, 0, 1}});
    green.points = {{-1, 0, 1}, {1, 0, 1}};
    green.startWidth = green.endWidth = 0.5f;
    green.startColour = green.endColour = {0, 1, 0, 1};
    const auto seen = [&](Vec3 at) {
        const auto pixel = stage.At(stage.Take(), at);
        return pixel[0] > pixel[1] * 2 ? "red" : pixel[1] > pixel[0] * 2 ? "green" : "neither";
    };
    EXPECT_STREQ(seen({}), "red");
    EXPECT_STREQ(seen({0.9f, 0, 1}), "green");
    red.hidden = true;
    EXPECT_STREQ(seen({}), "green");
    EXPECT_FALSE(red.Seen());
    EXPECT_TRUE(green.Seen());
    red.hidden = false, green.object.SetActive(false);
    EXPECT_STREQ(seen({}), "red");
    EXPECT_STREQ(seen({0.9f, 0, 1}), "neither");
}

/// Pieces are laid out anew for each camera, several times within a frame.
TEST(Effects, ShowInThePictureOfEachCamera)
{
    Theatre stage(Overcast());
    OPEN(stage);
    constexpr int Size = 60;
    std::vector<Camera*> cameras{stage.camera};
    for (int i = 0; i < 3; i++) {
        if (i) cameras.push_back(&stage.world.Add<Camera>());
        if (i) cameras.back()->target = std::make_shared<Texture>(Texture::Kind::Live, Size, Size);
        const Vec3 there = Right * (50.f * float(i));
        cameras.back()->object.SetPlace({there - Forward * 4, {}});
        Colour colour{0, 0, 0, 1};
        (i == 0 ? colour.r : i == 1 ? colour.g : colour.b) = 1;
        stage.world.Add<Particles::Emitter>().Emit({.position = there, .life = 99, .size = One, .colour = colour});
    }
    for (int frame = 0; frame < 3; frame++) {
        const auto here = stage.At(stage.Take(), {});
        EXPECT_GT(here[0], here[1] + here[2]);
        for (int i : {1, 2}) {
            const SnapshotRef shown = cameras[std::size_t(i)]->ReadNow();
            const std::uint8_t* middle = &shown->pixels[std::size_t(Size / 2 * Size + Size / 2) * 3];
            EXPECT_GT(middle[i], 100);
            EXPECT_EQ(std::max_element(middle, middle + 3) - middle, i);
        }
    }
}
