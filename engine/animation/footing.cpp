#include "engine/animation/footing.h"

namespace Engine::Animation {

namespace {

constexpr float Standing = 0.01f, Lifted = 0.035f;    // metres between sole and floor
constexpr float AirSpeed = 14;                        // how fast a lifted foot goes where its clip wants it, per second
constexpr float LongestOff = 0.16f, WidestYaw = 38;    // metres and degrees before a foot must step
constexpr float AstrayOff = 0.03f, AstrayYaw = 9;      // what is put right when the body rests
constexpr float Patience = 0.25f;                      // seconds of rest before that
constexpr float StepSeconds = 0.32f, StepHeight = 0.045f;
constexpr float Clearance = 0.03f;     // metres under a foot that returns to its clip through the air
constexpr float Tolerance = 0.003f;    // metres that a sole may sink without anybody caring
constexpr float Deepest = 0.2f;        // who sinks deeper has no floor there
constexpr float Jump = 0.5f;           // metres in a frame: nobody walks so fast
constexpr float StandSpeed = 2;        // how fast a foot that stands comes to the ground, per second

float Grip(float height) { return 1 - Smooth((height - Standing) / (Lifted - Standing)); }
float HeadingOf(const Place& ankle) { return Heading(ankle.rotation * Forward); }
Vec3 Level(Vec3 v) { return {v.x, 0, v.z}; }

}

/// The lowest point of the sole stays where it was, as far as the foot stands; in the air it returns to its clip.
void Footing::Stay(Foot& foot, const Wish& now, float seconds)
{
    const Wish& before = foot.wish;
    const float grip = std::min(Grip(now.height), Grip(before.height));
    const auto lowest = std::ranges::min_element(now.sole, {}, &Vec3::y) - now.sole.begin();
    const auto k = std::size_t(lowest);
    const Vec3 stood = before.ankle.position + foot.off + Turn(foot.yaw, Up) * (before.sole[k] - before.ankle.position);
    foot.yaw -= Wrap(HeadingOf(now.ankle) - HeadingOf(before.ankle)) * grip;
    const Vec3 would = now.ankle.position + Turn(foot.yaw, Up) * (now.sole[k] - now.ankle.position);
    foot.off = foot.off + (Level(stood - would) - foot.off) * grip;

    const float back = Ease(AirSpeed * (1 - grip), seconds);
    foot.off = foot.off - foot.off * back;
    foot.yaw -= foot.yaw * back;
}

void Footing::Step(Foot& foot, const Foot& other, float seconds)
{
    const float wrong = std::max(Length(foot.off) / LongestOff, std::fabs(foot.yaw) / WidestYaw);
    const bool astray = Length(foot.off) > AstrayOff || std::fabs(foot.yaw) > AstrayYaw;
    if (foot.step >= 1 && (wrong > 1 || (astray && foot.astray > Patience)) && (other.step >= 1 || wrong > 2)) {
        foot.step = 0;
        foot.stepOff = foot.off;
        foot.stepYaw = foot.yaw;
    }
    if (foot.step >= 1) return;
    foot.step = std::min(foot.step + seconds / StepSeconds, 1.f);
    foot.off = foot.stepOff * (1 - Smooth(foot.step));
    foot.yaw = foot.stepYaw * (1 - Smooth(foot.step));
    foot.astray = 0;
}

void Footing::Plant(std::array<Wish, 2>& wishes, float floor, const FindGround& ground, float seconds)
{
    for (std::size_t i = 0; i < 2; i++) {
        Foot& foot = feet[i];
        const Wish now = wishes[i];
        const float way = Distance(now.ankle.position, foot.wish.ankle.position);
        if (!known || now.led || way > Jump) {    // begins anew where its clip or goal has it
            foot.wish = now;
            foot.off = {};
            foot.yaw = 0;
            foot.step = 1;
        }
        const float turned = std::fabs(Wrap(HeadingOf(now.ankle) - HeadingOf(foot.wish.ankle)));
        if (foot.step >= 1) Stay(foot, now, seconds);
        foot.astray = way < 0.05f * seconds && turned < 10 * seconds ? foot.astray + seconds : 0;
        foot.wish = now;
    }
    const bool worse = Length(feet[1].off) > Length(feet[0].off);    // it steps first
    Step(feet[worse], feet[!worse], seconds);
    Step(feet[!worse], feet[worse], seconds);

    for (std::size_t i = 0; i < 2; i++) Settle(feet[i], wishes[i], floor, ground, seconds);
    known = true;
}

void Footing::Settle(Foot& foot, Wish& wish, float floor, const FindGround& find, float seconds) const
{
    Place& ankle = wish.ankle;
    const float away = Length(foot.off);
    if (away > 0 || foot.yaw != 0) ankle = {ankle.position + foot.off, Normal(Turn(foot.yaw, Up) * ankle.rotation)};
    const float lift = foot.step < 1 ? StepHeight * std::sin(foot.step * 3.14159f)
                                     : Clearance * (1 - Grip(wish.height)) * Hold01(away / 0.05f);
    wish.grip = foot.step < 1 ? 0 : Grip(wish.height);
    const float sunk = lift - wish.height;    // blended clips may lead a foot through the floor
    if (sunk > Tolerance && sunk < Deepest) ankle.position.y += sunk - Tolerance;
    if (!find || wish.led) return;

    // a foot in the air looks where its toes will land, or they would go through the edge of a step
    const Vec3 above = ankle.position + Up * 0.5f, toes = Level(ankle.rotation * Forward);
    Ground below = find(above);
    if (const Ground ahead = find(above + Normal(toes) * 0.16f); ahead.height > below.height) below = ahead;
    const float share = known ? Ease(Lerp(AirSpeed, StandSpeed, wish.grip), seconds) : 1;
    foot.ground.height += (below.height - foot.ground.height) * share;
    foot.ground.normal = Normal(Lerp(foot.ground.normal, below.normal, share));
    ankle.position.y += foot.ground.height - floor;
    ankle.rotation = FromTo(Up, foot.ground.normal) * ankle.rotation;
}

}
