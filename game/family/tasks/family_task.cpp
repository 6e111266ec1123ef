#include "game/family/tasks/family_task.h"

#include "engine/core/log.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

FamilyTask& FamilyTask::Then(std::string stepName, Doing tick, Act begin, Act end, float timeout)
{
    steps.push_back({std::move(stepName), std::move(begin), std::move(tick), std::move(end), timeout});
    return *this;
}

FamilyTask& FamilyTask::Do(std::string stepName, Act action)
{
    return Then(std::move(stepName), nullptr, std::move(action));
}

void FamilyTask::Fail(const std::string& reason)
{
    if (failReason.empty()) failReason = reason;
    index = int(steps.size());
}

void FamilyTask::Begin(FamilyNpc& member)
{
    index = -1;
    Advance(member);
}

void FamilyTask::Advance(FamilyNpc& member)
{
    index++;
    stepTime = 0;
    if (Done() || !steps[std::size_t(index)].begin) return;
    const Step& step = steps[std::size_t(index)];
    try {
        step.begin(member);
    } catch (...) {
        Log::Fault(name, std::current_exception());
        Fail("error starting " + step.name);
    }
}

bool FamilyTask::Tick(FamilyNpc& member, float dt)
{
    stepTime += dt;
    time += dt;
    if (Done()) return true;
    const Step& step = steps[std::size_t(index)];
    if (step.tick) {
        bool done = false;
        try {
            done = step.tick(member, dt);
        } catch (...) {
            Log::Fault(name, std::current_exception());
            Fail("error in " + step.name);
            return true;
        }
        if (finished) return true;    // by what it did itself: it asked its member for something else
        if (!done) {
            if (stepTime <= step.timeout) return false;
            Fail("timeout in " + step.name);
            return true;
        }
    }
    Run(step.end, member);
    if (!Done()) Advance(member);
    return Done();
}

void FamilyTask::Finish(FamilyNpc& member, bool interrupted)
{
    if (std::exchange(finished, true)) return;
    const int last = std::exchange(index, int(steps.size()));
    if (interrupted && last >= 0 && last < int(steps.size())) Run(steps[std::size_t(last)].end, member);
    if (!onFinish) return;
    Log::Guarded(name, [&] { onFinish(member, interrupted || !failReason.empty()); });
}

void FamilyTask::Run(const Act& act, FamilyNpc& member) const
{
    if (act) Log::Guarded(name, [&] { act(member); });
}

}
