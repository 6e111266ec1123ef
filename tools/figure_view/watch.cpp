#include "tools/figure_view/watch.h"

using namespace Engine;
using namespace Engine::Animation;

namespace {

constexpr float Touching = 0.006f;    // metres above the ground
constexpr float Visible = 0.015f;     // metres of sliding that one sees

}

Watch::Watch(const Figure& figure, const Flesh& flesh, Ground ground)
    : figure(figure), flesh(flesh), ground(std::move(ground))
{
    for (const Side side : {LeftSide, RightSide}) {
        Object *foot = figure.Bone(Role::LeftFoot + side), *toes = figure.Bone(Role::LeftToes + side);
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
        sunk = std::max(sunk, -height);
        const bool stands = std::fabs(height) < Touching;
        if (stands && !sole.stands) {
            sole.touched = sole.now;
            streaks.push_back({sole.now, sole.now});
        } else if (stands) {
            Vec3 way = sole.now - sole.touched;
            way.y = 0;
            if (Length(way) > slid) slid = Length(way), slidAt = time;
            for (Streak& streak : streaks)
                if (streak.from == sole.touched) streak.to = sole.now;
        }
        sole.stands = stands;
    }
    for (const Side side : {LeftSide, RightSide}) {
        const Quat now = figure.Bone(Role::LeftLowerLeg + side)->LocalRotation();
        const float speed = Angle(std::exchange(knees[side], now), now) / seconds;
        const float push = std::fabs(speed - std::exchange(speeds[side], speed)) / seconds / 1000;
        if (looks > 2 && push > knee) knee = push, kneeAt = time;
    }
    if (looks % 4) return;
    for (const Side side : {LeftSide, RightSide})
        for (const Role role : {Finger(side, 1, 0), Finger(side, 4, 0), Finger(side, 2, 2)}) {
            const Vec3 at = figure.Bone(role)->Position();
            const float depth = flesh.Depth(at);
            if (depth > 0.01f) buried.push_back(at);
            if (depth > inside) inside = depth, insideAt = time;
        }
}

void Watch::Draw(Sketch& sketch) const
{
    const Colour good{0.25f, 0.55f, 0.3f}, bad{0.9f, 0.15f, 0.1f};
    for (const Streak& streak : streaks) {
        Vec3 way = streak.to - streak.from;
        way.y = 0;
        const bool slides = Length(way) > Visible;
        sketch.Line(streak.from, streak.to + Vec3{0.004f, 0, 0}, slides ? bad : good, slides ? 3 : 2, 0.01f);
    }
    for (const Vec3 at : buried) sketch.Ball(at, 0.02f, bad, 0.3f);
}
