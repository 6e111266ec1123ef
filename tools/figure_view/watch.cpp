/*
 * Look samples the figure's bones after each frame and keeps the worst value of each kind with its
 * time, along with streaks and points to draw. LookAtCup stamps its finding with the time of the
 * last Look, so within a frame it belongs after it. Tell holds the worst values against the limits
 * and counts faults, while Draw marks the places in a sketch. Neither changes what was measured.
 */
#include "tools/figure_view/watch.h"

#include <cstdio>

using namespace Engine;
using namespace Engine::Animation;

namespace {

constexpr float Touching = 0.006f;    // metres above the ground
constexpr float Edge = 0.1f;          // metres: so near to the edge of a step a sole may overlap it
constexpr float Brush = 0.06f;        // seconds: a foot that swings past a step touches shorter
constexpr float Visible = 0.015f;     // metres of sliding that one sees

// What is worse is a fault.
constexpr float Slides = 0.03f, Sinks = 0.03f, Buried = 0.045f;    // metres
constexpr float Jerks = 1100;                                      // degrees a second
constexpr float InCup = 0.004f;                                    // metres
constexpr float Snaps = 100;                                       // see Watch::knee

}

Watch::Watch(const Figure& figure, const Flesh& flesh, Ground ground)
    : figure(figure), flesh(flesh), ground(std::move(ground))
{
    for (const Side side : {LeftSide, RightSide}) {
        Object *foot = figure.Bone(Role::LeftFoot + side), *toes = figure.Bone(Role::LeftToes + side);
        // The toes' height is relative to the ankle and usually negative: an ankle at 0.09 with
        // toes at -0.07 puts the ball at 0.02. The offsets lead from the joints down to the sole,
        // in the bones' own space, and so turn with them.
        const float ankle = figure.AnkleHeight(side), ball = ankle + toes->LocalPosition().y;
        soles.push_back({foot, {0, -ankle, -0.05f}, {}, {}});
        soles.push_back({toes, {0, -ball, 0}, {}, {}});
        soles.push_back({toes, {0, -ball, 0.06f}, {}, {}});
    }
}

void Watch::Look(float seconds)
{
    time += seconds;
    looks++;
    for (Sole& sole : soles) {
        sole.now = sole.bone->ToWorld().Point(sole.offset);
        const float height = sole.now.y - ground(sole.now);
        // Heights are compared exactly, which suits ground that is flat between its steps.
        const bool atEdge = ground(sole.now + Forward * Edge) != ground(sole.now - Forward * Edge);
        // Time under the ground counts only without a break. At 60 frames a second the fourth
        // frame in a row, 0.067 s, is the first to pass Brush.
        sole.under = height < 0 && !atEdge ? sole.under + seconds : 0;
        if (sole.under > Brush) sunk.Meet(-height, time);
        const bool stands = std::fabs(height) < Touching;
        if (stands && !sole.stands) {
            // Sliding is measured from this point and not from frame to frame, so a slow creep
            // adds up too.
            sole.touched = sole.now;
            sole.since = time;
            streaks.push_back({sole.now, sole.now});
        } else if (stands && time - sole.since > Brush) {
            Vec3 way = sole.now - sole.touched;
            way.y = 0;
            slid.Meet(Length(way), time);
            // An exact comparison works here, as both points were copied from the same position on
            // landing.
            for (Streak& streak : streaks)
                if (streak.from == sole.touched) streak.to = sole.now;
        }
        sole.stands = stands;
    }
    for (const Side side : {LeftSide, RightSide}) {
        const Quat now = figure.Bone(Role::LeftLowerLeg + side)->LocalRotation();
        // exchange stores the new rotation and hands back the last one. `seconds` must be above
        // zero.
        const float speed = Angle(std::exchange(knees[side], now), now) / seconds;
        // The change of speed per second, in thousands: from 100 to 400 degrees a second within
        // 1/60 s gives 18.
        const float push = std::fabs(speed - std::exchange(speeds[side], speed)) / seconds / 1000;
        // The first look has no earlier rotation to compare with, and the second compares its
        // speed with that false one. The third is the first to count.
        if (looks > 2) knee.Meet(push, time);
    }
    for (std::size_t i = 0; i < std::size(arms); i++) {    // upper arms, forearms, hands
        const Quat now = figure.Bone(Role::LeftUpperArm + int(i))->LocalRotation();
        const float speed = Angle(std::exchange(arms[i], now), now) / seconds;
        if (looks > 2) arm.Meet(speed, time);
    }
    // Hands and elbows are tested in every sixth look only, so a shorter dip into the body can
    // pass unnoticed.
    if (looks % 6) return;
    for (const Side side : {LeftSide, RightSide}) {
        const auto at = [&](Role role) { return figure.Bone(role)->Position(); };
        const Vec3 elbow = at(Role::LeftLowerArm + side), wrist = at(Role::LeftHand + side);
        for (const Vec3 point :
             {at(Finger(side, 1, 0)), at(Finger(side, 4, 0)), at(Finger(side, 2, 2)), elbow, (elbow + wrist) / 2}) {
            const float depth = flesh.Depth(point);
            // Marked from 1 cm on, though Tell counts a fault only beyond Buried: a picture can
            // show marks where no fault is reported.
            if (depth > 0.01f) buried.push_back(point);
            inside.Meet(depth, time);
        }
    }
}

void Watch::LookAtCup(const Object& cup, float radius, float length)
{
    inCup.Meet(flesh.InCup(cup, radius, length), time);
}

int Watch::Tell(const char* act) const
{
    int faults = 0;
    std::printf("%-26s", act);
    const auto tell = [&](const Worst& worst, float limit, float unit, const char* what) {
        std::printf("%8.1f", worst.value * unit);
        return worst.value > limit ? faults++, std::string(what) + " at " + std::to_string(worst.at) + " s  " : "";
    };
    // Separate declarations run in order, which fixes the order of the printed columns. Calls
    // joined by + in one expression would not promise that.
    const std::string slides = tell(slid, Slides, 100, "a foot slides"), sinks = tell(sunk, Sinks, 100, "a foot sinks"),
                      snaps = tell(knee, Snaps, 1, "a knee snaps"), jerks = tell(arm, Jerks, 1, "an arm jerks"),
                      buries = tell(inside, Buried, 100, "a hand or an elbow sinks in"),
                      enters = tell(inCup, InCup, 100, "a finger enters the cup");
    std::printf("  %s\n", (slides + sinks + snaps + jerks + buries + enters).c_str());
    return faults;
}

void Watch::Draw(Sketch& sketch) const
{
    const Colour good{0.25f, 0.55f, 0.3f}, bad{0.9f, 0.15f, 0.1f};
    for (const Streak& streak : streaks) {
        Vec3 way = streak.to - streak.from;
        way.y = 0;
        const bool slides = Length(way) > Visible;
        // The extra 4 mm give a foot that never moved a short mark, and the last argument lifts
        // the line off the ground.
        sketch.Line(streak.from, streak.to + Vec3{0.004f, 0, 0}, slides ? bad : good, slides ? 3 : 2, 0.01f);
    }
    // Drawn 0.3 m nearer, so that points inside the body show through it.
    for (const Vec3 at : buried) sketch.Ball(at, 0.02f, bad, 0.3f);
}
