#pragma once

#include "engine/core/component.h"
#include "game/family/actions/family_arm_ik.h"
#include "game/family/actions/family_clip_layer.h"
#include "game/family/members/occasion.h"
#include "game/family/tasks/family_task.h"

#include <memory>
#include <optional>

namespace KelboGame::Family::Actions {

/// What the player asks of a member. It does one task at a time: the next one takes the place of the last. Stands beside
/// the member from his first wish on.
class FamilyTaskQueue final : public Engine::Component {
public:
    using Task = std::shared_ptr<FamilyTask>;

    static FamilyTaskQueue& Of(FamilyNpc& member);

    bool TaskReady() const;
    bool Queue(const Task& task);    // it gets up for it first; false when it can't now
    void CancelTask();
    FamilyTask* CurrentTask() const;    // also one that it still gets up for
    bool TaskActive() const { return CurrentTask(); }
    std::string TaskName() const { return CurrentTask() ? CurrentTask()->name : ""; }
    std::string TaskStep() const { return CurrentTask() ? CurrentTask()->StepName() : ""; }    // that it is at
    bool TaskRunning() const { return CurrentTask() && CurrentTask()->StepIndex() >= 0; }
    bool CanTakeVoiceCommand() const;    // in the middle of a task

    bool FollowAfterTask = false;    // then it walks along with the player
    double HurryUntil = 0;           // until then it runs
    int FailedTasks = 0;

    /// Where it will stand. Of two who are sent to one place each claims a spot of his own.
    std::optional<Engine::Vec3> claimed;
    float RoomAt(Engine::Vec3 spot) const;    // metres to the nearest who stands there or is about to
    bool SpotFree(Engine::Vec3 spot) const { return RoomAt(spot) > 0.72f; }

    // What steps are made of, besides legs, gaze and places of the member.
    bool TaskGo(Engine::Vec3 goal, float dt, bool& failed, float stop, bool run = false);    // true on arrival
    void TaskFace(Engine::Vec3 point, float dt);
    bool TaskFacing(Engine::Vec3 point, float degrees) const;
    void TaskJump(float dt);
    bool TaskGrounded() const;
    float TaskSpeed() const;
    FamilyArmIK& Arms();
    FamilyClipLayer& Clips();

    void Created() override;

    static constexpr bool OnePerObject = true;

private:
    /// The task is what takes the member out of its day.
    class Errand final : public Occasion {
    public:
        static constexpr Kind Is = Occasion::Task;
        Errand(FamilyNpc& member, FamilyTaskQueue::Task task) : Occasion(member, Is), task(std::move(task)) {}

        bool Tick(float dt) override;
        void Interrupted() override;
        void End() override;

        const FamilyTaskQueue::Task task;

    private:
        bool begun = false, paused = false;
    };
    void CleanupTask();

    Engine::Ref<FamilyNpc> npc;
    double lastTaskGo = -10;

public:
    FIELDS(FamilyTaskQueue, FollowAfterTask, HurryUntil, TaskActive, TaskRunning, TaskName, TaskStep, FailedTasks)
};

}
