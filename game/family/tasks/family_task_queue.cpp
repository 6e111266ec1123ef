#include "game/family/tasks/family_task_queue.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

COMPONENT(FamilyTaskQueue)

namespace {

constexpr double Afresh = 0.3;                                // seconds without a step
constexpr float OnTheSpot = 0.02f, OneFloor = 1.2f;           // metres
constexpr double StaysQuiet = 25;                             // seconds
constexpr float Pause = 0.3f, Tidy = 0.35f;                   // seconds
constexpr float Rests[] = {1.5f, 3}, RestsCancelled = 0.5;    // seconds before it goes on with its day

void Tell(const FamilyNpc& member, const std::string& what)
{
    Log::Development("[FamilyAction] " + member.profile->actorId + " " + what, &member.object);
}

}

FamilyTaskQueue& FamilyTaskQueue::Of(FamilyNpc& member) { return member.object.Add<FamilyTaskQueue>(); }

void FamilyTaskQueue::Created() { npc = object.Get<FamilyNpc>(); }

bool FamilyTaskQueue::TaskReady() const { return npc && npc->Ready() && npc->FreeFor(Occasion::Task); }

bool FamilyTaskQueue::Queue(const Task& task)
{
    if (!task || !TaskReady()) return false;
    return npc->Begin<Errand>(task);
}

void FamilyTaskQueue::CancelTask()
{
    FollowAfterTask = false;
    if (!TaskActive()) return;
    npc->EndOccasion();
    if (npc->Phase() == FamilyPhase::Waiting) npc->Rest(RestsCancelled);
}

FamilyTask* FamilyTaskQueue::CurrentTask() const
{
    const auto* errand = npc ? npc->On<Errand>() : nullptr;
    return errand ? errand->task.get() : nullptr;
}

bool FamilyTaskQueue::CanTakeVoiceCommand() const
{
    return TaskRunning() && npc->NearbyPlayer() && npc->Approachable();
}

bool FamilyTaskQueue::Errand::Tick(float dt)
{
    if (!std::exchange(begun, true)) {
        Tell(npc, "starts " + task->name);
        npc.legs.ForgetPath();
        task->Begin(npc);
    } else if (std::exchange(paused, false)) {
        Tell(npc, "carries on with " + task->name);
    }
    return !task->Tick(npc, dt);
}

/// Nobody talks with arms in the air. What is brought stays before the chest; a phone that films sinks with its hand.
void FamilyTaskQueue::Errand::Interrupted()
{
    if (!begun || std::exchange(paused, true)) return;
    Of(npc).Clips().Stop(Pause);
    FamilyArmIK& arms = Of(npc).Arms();
    for (const auto side : {FamilyArmIK::Right, FamilyArmIK::Left})
        if (!arms.Held(side) || arms.HasElbow(side)) arms.Release(side, Tidy);
    arms.HeadPitch = arms.BodyTwist = arms.BodyLean = arms.BodyBow = 0;
}

void FamilyTaskQueue::Errand::End()
{
    const bool interrupted = !task->Done();
    FamilyTaskQueue& queue = Of(npc);
    if (!task->FailReason().empty()) {
        Tell(npc, task->name + " stopped: " + task->FailReason());
        queue.FailedTasks++;
    }
    task->Finish(npc, interrupted);
    queue.CleanupTask();
    auto& talks = npc.life->Memory(npc);    // and doesn't begin one while it still stands before him
    talks.after = std::max(talks.after, npc.Clock().Now() + StaysQuiet);
    if (interrupted) return;
    if (!npc.Point()) npc.Rest(Dice.Between(Rests[0], Rests[1]));
    if (std::exchange(queue.FollowAfterTask, false)) npc.RequestFollow(false);
}

float FamilyTaskQueue::RoomAt(Vec3 spot) const
{
    float room = INFINITY;
    const auto meet = [&](Vec3 there) {
        if (HeightBetween(there, spot) < OneFloor) room = std::min(room, GroundDistance(there, spot));
    };
    const auto* actions = FamilyPlayerActions::Get(npc->life.Get());
    if (npc->life->player && !(actions && actions->Seated())) meet(npc->life->player->object.Position());
    for (const auto& other : npc->life->actors) {
        if (!other || other == npc || !other->Live()) continue;
        meet(other->OccupancyPosition());
        const auto* queue = other->object.Get<FamilyTaskQueue>();
        if (queue && queue->claimed) meet(*queue->claimed);
    }
    return room;
}

void FamilyTaskQueue::CleanupTask()
{
    claimed.reset();
    Clips().Stop(Tidy);
    Arms().ReleaseAll(Tidy);
    Arms().DestroyProps();
    if (npc->SeatWeight() <= 0 && npc->Live()) npc->motor->SetEnabled(true);
}

bool FamilyTaskQueue::TaskGo(Vec3 goal, float dt, bool& failed, float stop, bool run)
{
    const double now = Clock().Now();
    if (now - lastTaskGo > Afresh) npc->legs.ForgetPath();
    lastTaskGo = now;
    const int failures = npc->PathFailures();
    const bool there = npc->legs.Travel(goal, stop, dt, run || now < HurryUntil);
    if (there) npc->legs.GotOn();    // who waits there isn't stuck
    failed = npc->PathFailures() != failures;
    return there;
}

void FamilyTaskQueue::TaskFace(Vec3 point, float dt)
{
    const Vec3 way = Flat(point - npc->object.Position());
    if (Length(way) > OnTheSpot) npc->Face(Look(way), dt);
}

bool FamilyTaskQueue::TaskFacing(Vec3 point, float degrees) const
{
    const Vec3 way = Flat(point - npc->object.Position());
    return Length(way) <= OnTheSpot || Angle(npc->object.Rotation() * Forward, way) <= degrees;
}

void FamilyTaskQueue::TaskJump(float dt)
{
    if (npc->motor->IsEnabled()) npc->motor->Step({}, false, true, dt);
}

bool FamilyTaskQueue::TaskGrounded() const { return npc->motor->Grounded(); }

float FamilyTaskQueue::TaskSpeed() const { return npc->motor->GroundSpeed(); }

FamilyArmIK& FamilyTaskQueue::Arms() { return FamilyArmIK::On(npc->object); }

FamilyClipLayer& FamilyTaskQueue::Clips() { return FamilyClipLayer::On(npc->object); }

}
