#include "game/character/character_face_controls.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "engine/render/picture.h"
#include "engine/render/skin.h"

namespace KelboGame::Character {

using Engine::Smooth;
using Engine::Vec2;

COMPONENT(CharacterFaceControls)

const std::array<const char*, CharacterFaceControls::Shapes> CharacterFaceControls::Names{
    "BlinkLeft", "BlinkRight",  "Smile",        "MouthOpen", "BrowRaise",  "BrowFrown",
    "SpeechFV",  "EyeLookLeft", "EyeLookRight", "EyeLookUp", "EyeLookDown"};

namespace {

constexpr double Never = -1e9;
constexpr float LidCloses = 0.065f, LidOpens = 0.115f, EyeMoves = 0.09f;    // seconds
constexpr float BeamSpeed = 3;                                              // of its share, a second
constexpr float Step = 0.05f;                                               // smaller changes are not written

}

void CharacterFaceControls::ResetExpression()
{
    blinkLeft = blinkRight = smile = mouthOpen = browRaise = browFrown = speechFV = eyeLookX = eyeLookY = 0;
    Apply();
}

/// One like all others, or every face in the room would blink at once.
void CharacterFaceControls::Enabled()
{
    seed = object.Id() * 7919 | 1;
    Cache();
    nextBlink = Later(blinkInterval, 0.5f);
    nextGlance = Later(glanceInterval, 0.3f);
    Apply();
}

float CharacterFaceControls::Random01()
{
    seed = seed * 1664525 + 1013904223;
    return float(seed & 0xffff) / 65535;
}

double CharacterFaceControls::Later(Vec2 interval, float least)
{
    const float low = std::max(interval.x, least), high = std::max(interval.x, interval.y);
    return Clock().Now() + low + (high - low) * Random01();
}

void CharacterFaceControls::Cache()
{
    masks.clear();
    for (Engine::Render::Skin* skin : object.AllBelow<Engine::Render::Skin>(true)) {
        masks.push_back({skin});
        Refresh(masks.back());
    }
}

void CharacterFaceControls::Refresh(Mask& mask)
{
    mask.mesh = mask.skin->Shapes().data();
    for (int i = 0; i < Shapes; i++) mask.shapes[i] = mask.skin->FindShape(Names[i]);
    mask.applied.fill(-1);
}

bool CharacterFaceControls::Resting() const
{
    const auto* camera = Engine::Render::Camera::Main(world);
    return camera && Engine::Distance(camera->object.Position(), object.Position()) > maxDistance;
}

void CharacterFaceControls::LateFrame()
{
    beamsNow = Engine::Towards(beamsNow, std::exchange(beams, 0), BeamSpeed * Clock().Delta());
    if (Resting()) {
        if (std::exchange(resting, true)) return;
        blinkStarted = Never;
        glance = glanceFrom = glanceTo = {};
        return Apply();    // once more, with open eyes that look ahead
    }
    resting = false;
    const double now = Clock().Now();
    if (automaticBlink && now >= nextBlink) {
        blinkStarted = now;
        nextBlink = Later(blinkInterval, 0.5f);
    }
    if (automaticGlances && now >= nextGlance) Glance();
    Apply();
}

/// A short look away, then for a while ahead again.
void CharacterFaceControls::Glance()
{
    glanceFrom = glance;
    glanceStarted = Clock().Now();
    nextGlance = Later(glanceInterval, 0.3f);
    if (!Alike(glanceTo, Vec2{})) {
        glanceTo = {};
        return;
    }
    const float across = 2 * Random01() - 1, upwards = 2 * Random01() - 1;
    glanceTo = {across * 0.6f, upwards * 0.3f};
    nextGlance = Clock().Now() + 0.5 + 0.8 * Random01();
}

float CharacterFaceControls::Blink() const
{
    const double t = Clock().Now() - blinkStarted;
    if (!automaticBlink || t < 0 || t >= LidCloses + LidOpens) return 0;
    return 100 * (t < LidCloses ? Smooth(float(t) / LidCloses) : 1 - Smooth((float(t) - LidCloses) / LidOpens));
}

void CharacterFaceControls::Apply()
{
    const float blink = Blink();
    const float moved = Smooth(float(std::min(Clock().Now() - glanceStarted, 1.)) / EyeMoves);
    glance = automaticGlances && !resting ? glanceFrom + (glanceTo - glanceFrom) * moved : Vec2{};
    const float x = Engine::Hold(eyeLookX + glance.x, -1, 1), y = Engine::Hold(eyeLookY + glance.y, -1, 1);
    const std::array<float, Shapes> target{std::max(blink, blinkLeft),
                                           std::max(blink, blinkRight),
                                           std::max(smile, 100 * Smooth(beamsNow)),
                                           std::max(mouthOpen, 100 * Smooth(beamsNow - 1)),
                                           browRaise,
                                           browFrown,
                                           speechFV,
                                           100 * x,
                                           -100 * x,
                                           100 * y,
                                           -100 * y};
    for (Mask& mask : masks) {
        if (!mask.skin) continue;
        if (mask.mesh != mask.skin->Shapes().data()) Refresh(mask);    // other clothes, another body
        if (!mask.skin->Seen() && Engine::Render::Picture::Of(world).IsOpen()) continue;
        for (int i = 0; i < Shapes; i++) {
            const float weight = Engine::Hold(target[i], 0, 100);
            if (mask.shapes[i] < 0 || std::fabs(weight - mask.applied[i]) < Step) continue;
            mask.skin->SetWeight(mask.shapes[i], weight / 100);
            mask.applied[i] = weight;
        }
    }
}

}
