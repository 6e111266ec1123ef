#include "game/family/tasks/family_task.h"

#include "tests/family/at_home.h"

using namespace Engine;
using KelboGame::Family::FamilyNpc;
using KelboGame::Family::Actions::FamilyTask;

namespace {

struct Told : FamilyTask {    // a task that writes down what it does
    Told() : FamilyTask("tell")
    {
        onFinish = [this](FamilyNpc&, bool failed) { said += failed ? "failed." : "done."; };
    }
    Act Says(const std::string& what)
    {
        return [this, what](FamilyNpc&) { said += what + " "; };
    }
    std::string said;
};

}

TEST(FamilyTask, TakesOneStepAfterTheOther)
{
    AtHome house;
    FamilyNpc& dadi = house.dadi;
    Told task;
    task.Then("walk", [&](FamilyNpc&, float) { return task.StepTime() >= 0.2f; }, task.Says("sets out"), task.Says("arrives"))
        .Do("greet", task.Says("greets"));
    task.Begin(dadi);
    EXPECT_FALSE(task.Tick(dadi, 0.1f));
    EXPECT_FALSE(task.Tick(dadi, 0.1f));
    EXPECT_EQ(task.said, "sets out arrives greets ");
    EXPECT_EQ(task.StepTime(), 0);
    EXPECT_TRUE(task.Tick(dadi, 0.1f));
    task.Finish(dadi, false);
    task.Finish(dadi, true);    // whoever ends it a second time
    EXPECT_EQ(task.said, "sets out arrives greets done.");
}

TEST(FamilyTask, EndsHoweverItGoesWrong)
{
    const FamilyTask::Doing never = [](FamilyNpc&, float) { return false; };
    const FamilyTask::Doing breaks = [](FamilyNpc&, float) -> bool { throw std::runtime_error("a cup is gone"); };
    const FamilyTask::Act throws = [](FamilyNpc&) { throw std::runtime_error("no hands"); };
    struct {
        const char* name;
        FamilyTask::Doing tick;
        FamilyTask::Act begin, end;
        const char* reason;
    } cases[] = {{"never done", never, nullptr, nullptr, "timeout in stir"},
                 {"breaks", breaks, nullptr, nullptr, "error in stir"},
                 {"can't begin", never, throws, nullptr, "error starting stir"},
                 {"can't tidy up", nullptr, nullptr, throws, ""}};
    AtHome house;
    FamilyNpc& dadi = house.dadi;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Told task;
        task.Then("stir", c.tick, c.begin, c.end, 0.2f).Do("serve", task.Says("serves"));
        task.Begin(dadi);
        for (int i = 0; i < 5 && !task.Tick(dadi, 0.1f); i++) {}
        EXPECT_TRUE(task.Done());
        EXPECT_EQ(task.FailReason(), c.reason);
        task.Finish(dadi, false);
        EXPECT_EQ(task.said, *c.reason ? "failed." : "serves done.");
    }
}

TEST(FamilyTask, TheFirstReasonCounts)
{
    AtHome house;
    FamilyNpc& dadi = house.dadi;
    Told task;
    task.Then("walk", [&](FamilyNpc&, float) { return task.Fail("no route"), false; }, nullptr, task.Says("tidies"), 0.1f);
    task.Begin(dadi);
    task.Tick(dadi, 0.2f);
    EXPECT_EQ(task.FailReason(), "no route");
    EXPECT_EQ(task.said, "");
}
