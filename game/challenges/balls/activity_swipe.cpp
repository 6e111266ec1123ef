#include "game/challenges/balls/activity_swipe.h"

#include "engine/data/scene_file.h"
#include "engine/platform/device.h"
#include "engine/ui/screens.h"

namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(ActivitySwipe)

namespace {

constexpr double Longest = 2;        // seconds
constexpr float Finest = 0.002f;     // of the screen's height, between two points of the path
constexpr float Shortest = 0.07f;    // of it, upwards: less is no shot

// Shown to who doesn't know what to do, beside hoop and keeper: a swipe every so many seconds, and how long it takes.
constexpr double ShownEvery = 2.4, ShownFor = 0.5;

float Height(World& world) { return std::max(Ui::Screens::Of(world).Safe().Size().y, 1.f); }

}

bool ActivitySwipe::Holds() const
{
    return Clock().scale > 0 && Clock().Unscaled() - swipe->began < Longest &&
           Ui::Screens::Of(world).Size() == swipe->screen;
}

void ActivitySwipe::Pressed(const Ui::Pointer& finger)
{
    if (!finger.Primary() || swipe || Clock().scale <= 0 || !mayShoot || !mayShoot()) return;
    swipe = {finger.id, finger.at, Ui::Screens::Of(world).Size(), Clock().Unscaled()};
    path.Clear();
    path.Add(finger.at, 0, Clock().Unscaled());
    if (guide) guide->Begin(path);
}

std::optional<Shot> ActivitySwipe::Follow(Vec2 at)
{
    const float height = Height(world);
    path.Add(at, height * Finest, Clock().Unscaled());
    return ShotOf((at - swipe->origin) * (1 / height), path.Curve(height));
}

void ActivitySwipe::Dragged(const Ui::Pointer& finger)
{
    if (!swipe || swipe->finger != finger.id) return;
    asked = Follow(finger.at);
    if (asked) aims(*asked);
}

void ActivitySwipe::Released(const Ui::Pointer& finger)
{
    if (!swipe || swipe->finger != finger.id) return;
    asked.reset();
    const auto shot = Follow(finger.at);
    const bool farEnough = finger.at.y - swipe->origin.y >= Shortest * Height(world);
    if (!shot || !farEnough || !Holds() || !mayShoot()) return Drop();
    swipe.reset();
    if (guide) guide->Release();
    shoots(*shot);
}

void ActivitySwipe::Cancelled(const Ui::Pointer& finger)
{
    if (swipe && swipe->finger == finger.id) Drop();
}

void ActivitySwipe::Frame()
{
    if (swipe && (!Holds() || !mayShoot())) Drop();
    if (hint) hint->SetActive(!knows && !swipe && mayShoot());
    if (!knows && guide && Platform::Device::Of(world).phone) Demonstrate();
}

/// A trail rises where his finger could, as far as it should.
void ActivitySwipe::Demonstrate()
{
    const double now = Clock().Unscaled();
    if (idleSince <= 0 || swipe || Clock().scale <= 0 || !mayShoot()) return void(idleSince = now);
    const double passed = std::fmod(now - idleSince, ShownEvery) - (ShownEvery - ShownFor);
    if (passed < 0) return;    // the last one fades
    const auto shown = path.Points();
    if (shown.empty() || now - shown.back().time > ShownFor) path.Clear(), guide->Begin(path);
    const Area& safe = Ui::Screens::Of(world).Safe();
    path.Add(safe.low + safe.Size() * Lerp(ShownFrom, ShownTo, Smooth(float(passed / ShownFor))), 1, now);
}

void ActivitySwipe::Drop()
{
    idleSince = Clock().Unscaled() - (ShownEvery - ShownFor);    // who only taps sees at once how it goes
    swipe.reset(), asked.reset();
    path.Clear();
    if (guide) guide->Clear();
}

}
