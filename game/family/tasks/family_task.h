#pragma once

#include <any>
#include <functional>
#include <map>
#include <string>
#include <utility>
#include <vector>

namespace KelboGame::Family {
class FamilyNpc;
}

namespace KelboGame::Family::Actions {

/// A deed of many frames, as steps that one member takes one after the other. It knows nothing of walking or talking:
/// all that is in the steps. It is used once.
class FamilyTask {
public:
    using Act = std::function<void(FamilyNpc&)>;
    using Doing = std::function<bool(FamilyNpc&, float dt)>;    // true: the step is done
    struct Step {
        std::string name;
        Act begin;     // once, when its turn comes
        Doing tick;    // none: done at once
        Act end;       // once, when it is done or broken off; not after a failure
        float timeout = Patience;
    };
    static constexpr float Patience = 45;    // seconds that a step may take

    explicit FamilyTask(std::string name) : name(std::move(name)) {}
    FamilyTask(const FamilyTask&) = delete;

    FamilyTask& Then(std::string stepName, Doing tick, Act begin = nullptr, Act end = nullptr,
                     float timeout = Patience);
    FamilyTask& Do(std::string stepName, Act action);

    /// Ends it; of several reasons the first one counts. Steps may call this, and whoever can't build the task.
    void Fail(const std::string& reason);

    const std::string name;
    std::function<void(FamilyNpc&, bool failed)> onFinish;    // once, for what must be tidied up in any case

    float StepTime() const { return stepTime; }    // seconds in the current step
    float Time() const { return time; }            // in all
    std::string StepName() const { return Running() ? steps[std::size_t(index)].name : ""; }
    int StepIndex() const { return index; }
    bool Done() const { return index >= int(steps.size()); }
    const std::string& FailReason() const { return failReason; }    // empty: none

    /// What steps leave for each other. Of another type or missing: a new T.
    std::map<std::string, std::any> data;
    template<class T> T Get(const std::string& key) const
    {
        const auto found = data.find(key);
        const T* value = found == data.end() ? nullptr : std::any_cast<T>(&found->second);
        return value ? *value : T{};
    }

    // For the member's queue.
    void Begin(FamilyNpc& member);
    bool Tick(FamilyNpc& member, float dt);    // true: finished
    void Finish(FamilyNpc& member, bool interrupted);

private:
    bool Running() const { return index >= 0 && !Done(); }
    void Advance(FamilyNpc& member);
    void Run(const Act& act, FamilyNpc& member) const;

    std::vector<Step> steps;
    int index = -1;
    float stepTime = 0, time = 0;
    std::string failReason;
    bool finished = false;
};

}
