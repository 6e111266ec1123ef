#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_action_tasks.h"

/// What has to be done in a house.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float Pressed = 0.7f;    // seconds until the finger is there

}

FamilyActionTasks::Task FamilyActionTasks::Device(FamilyNpc&, Vec3 stand, Vec3 look, std::function<void()> press)
{
    const auto t = std::make_shared<FamilyTask>("device");
    Go(
        *t, "device", [stand](FamilyNpc&) { return stand; }, false, 0.35f, 70);
    Face(
        *t, [look](FamilyNpc&) { return look; }, 1.2f);
    const auto once = std::make_shared<std::function<void()>>(std::move(press));
    Clip(*t, "interact", 0, 1.15f, [t = t.get(), once](FamilyNpc& m, float time) {
        if (FirstTick(*t)) Arms(m).SetHand(RH, HandPose::Point);
        if (time > Pressed && *once) std::exchange(*once, nullptr)();
    });
    t->Do("hand back", [](FamilyNpc& m) { Arms(m).SetHand(RH, HandPose::Animated); });
    return t;
}

}
