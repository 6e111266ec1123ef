/*
 * Shows the order of a frame's hooks by printing a line from each, with the world's clocks beside
 * it. ShowFrames pauses the world and destroys an object on the way, to bring out the hooks that a
 * plain run would not reach. With --load, ShowLoad measures instead what stepping a crowded world
 * costs.
 */
#include "engine/core/component.h"
#include "engine/core/frame_times.h"
#include "engine/core/log.h"

#include <cstdio>
#include <cstring>

using namespace Engine;

namespace {

constexpr const char* Help = R"(In which order a frame calls its hooks, and what the clocks say meanwhile.
    frame-log [--load]    or what a frame of a full street costs
)";

void Tell(const Component& who, const char* what)
{
    const Clocks& clock = who.Clock();
    std::printf("%5d %8.3f %8.3f %8.3f   %-8s %s\n", int(clock.Frame()), clock.Now(), clock.Delta(), clock.Physics(),
                who.object.name.c_str(), what);
}

/// Tells of all its hooks and of a sequence that waits in every way.
template<int Number> class Teller final : public Component {
public:
    // Order belongs to the type, so each place in the order needs a type of its own, which the
    // template supplies.
    static constexpr int Order = Number;

    void Created() override { Tell(*this, "Created"); }
    // Started from here, the sequence begins anew whenever the component is enabled.
    void Enabled() override { Tell(*this, "Enabled"), Start(Wait()); }
    void Started() override { Tell(*this, "Started"); }
    void PhysicsStep() override { Tell(*this, "PhysicsStep"); }
    void Frame() override { Tell(*this, "Frame"); }
    void LateFrame() override { Tell(*this, "LateFrame"); }
    void Disabled() override { Tell(*this, "Disabled"); }
    void Destroyed() override { Tell(*this, "Destroyed"); }
    void Paused(bool on) override { Tell(*this, on ? "Paused" : "goes on"); }

private:
    // Each co_await hands control back, and the line after it shows when the sequence went on.
    // 0.03 s is longer than one step of 1/60 s and shorter than two.
    Sequence Wait()
    {
        Tell(*this, "  sequence begins");
        co_await NextFrame();
        Tell(*this, "  after NextFrame");
        co_await StepEnd();
        Tell(*this, "  after StepEnd");
        co_await FrameEnd();
        Tell(*this, "  after FrameEnd");
        co_await Seconds(0.03);
        Tell(*this, "  after Seconds(0.03)");
    }
};

void ShowFrames()
{
    std::printf("frame      now    delta  physics   object   hook\n");
    World world;
    // The one with the higher number is created first, so the printed order can't be mistaken for
    // the order of creation.
    world.Create("late").Add<Teller<200>>();
    world.Create("early").Add<Teller<-10>>();
    Object& leaver = world.Create("leaver");
    leaver.Add<Teller<0>>();
    for (int frame = 0; frame < 6; frame++) {
        if (frame == 3) Destroy(leaver);
        // On and off again before the step, so both changes are told of and no step is spent
        // paused.
        if (frame == 4) world.Pause(true), world.Pause(false);
        world.Step(1 / 60.);
    }
}

class Walker final : public Component {
public:
    int steps = 0;
    void Frame() override { steps++; }
};
class Eye final : public Component {
public:
    int looks = 0;
    void LateFrame() override { looks++; }
};
// Has no hooks: its 4,000 stand for components that are there but ask for nothing in a frame.
class Stone final : public Component {};

void ShowLoad()
{
    World world;
    // The limits add up to 1,500 Walkers, 500 Eyes and 4,000 Stones, and 14,000 objects stay bare.
    // The line printed below repeats these sums, so change both together.
    for (int i = 0; i < 20000; i++) {
        Object& object = world.Create("thing");
        if (i < 1500) object.Add<Walker>();
        else if (i < 2000) object.Add<Eye>();
        else if (i < 6000) object.Add<Stone>();
    }
    world.Step(1 / 60.);
    FrameTimes times;    // from now on: the first frame greets everybody
    // Begin and Add enclose the step alone.
    for (int frame = 0; frame < 1000; frame++) times.Begin(), world.Step(1 / 60.), times.Add();
    std::printf("20,000 objects, 6,000 components, 2,000 hooks\n%s", times.Table().c_str());
}

}

int main(int count, char** words)
{
    // Without arguments there is no words[1] to compare, so the count has to be tested first.
    if (count == 1) ShowFrames();
    else if (std::strcmp(words[1], "--load") == 0) ShowLoad();
    else return std::fputs(Help, stderr), 2;
}
