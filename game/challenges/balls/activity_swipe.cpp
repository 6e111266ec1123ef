#include "game/challenges/balls/activity_swipe.h"

#include "engine/data/scene_file.h"
#include "engine/ui/screens.h"

namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(ActivitySwipe)

namespace {

constexpr double Longest = 2;        // seconds
constexpr float Finest = 0.002f;     // of the screen's height, between two points of the path
constexpr float Shortest = 0.07f;    // of it, upwards: less is no shot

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
    if (const auto shot = Follow(finger.at)) aims(*shot);
}

void ActivitySwipe::Released(const Ui::Pointer& finger)
{
    if (!swipe || swipe->finger != finger.id) return;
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
}

void ActivitySwipe::Drop()
{
    swipe.reset();
    path.Clear();
    if (guide) guide->Clear();
}

}
