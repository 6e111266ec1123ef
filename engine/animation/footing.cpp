#include "engine/animation/footing.h"

#include <utility>

namespace Engine::Animation {

namespace {

constexpr float Landed = 0.008f, Lifted = 0.03f;    // metres between sole and floor
constexpr float RiseSpeed = 30;                     // and up a step
constexpr float AirSpeed = 14;                      // how fast a lifted foot goes where its clip wants it, per second
constexpr float LongestOff = 0.16f, WidestYaw = 38;    // metres and degrees before a foot must step
constexpr float AstrayOff = 0.03f, AstrayYaw = 9;      // what is put right when the body rests
constexpr float Patience = 0.25f;                      // seconds of rest before that
constexpr float ReturnSeconds = 0.15f;
constexpr float WalkingPace = 0.5f;    // m/s: who goes faster has no time for small steps
constexpr float StepSeconds = 0.32f, StepHeight = 0.045f;
constexpr float Clearance = 0.03f;     // metres under a foot that returns to its clip through the air
constexpr float LiftSpeed = 25;        // how fast it gets there, per second
constexpr float Tolerance = 0.003f;    // metres that a sole may sink without anybody caring
constexpr float Deepest = 0.2f;        // who sinks deeper has no floor there
constexpr float Jump = 0.5f;           // metres in a frame: nobody walks so fast
constexpr float ToeLength = 0.16f;     // metres from the ankle
constexpr float Foresight = 0.065f;    // seconds that a swinging foot looks ahead
constexpr float StandSpeed = 2;        // how fast a foot that stands comes to the ground, per second

float HeadingOf(const Place& ankle) { return Heading(ankle.rotation * Forward); }
Vec3 Level(Vec3 v) { return {v.x, 0, v.z}; }

}

/// The lowest point of the sole stays where it was, as far as the foot stands; in the air it returns to its clip.
void Footing::Stay(Foot& foot, const Wish& now, float seconds)
{
    const Wish& before = foot.wish;
    foot.hurries &= Length(foot.off) > AstrayOff;
    const bool stood = std::exchange(foot.stands, !foot.hurries && now.height < (foot.stands ? Lifted : Landed));
    if (!foot.stands) {
        foot.off = Follow(foot.off, {}, foot.speed, ReturnSeconds, seconds);
        foot.yaw = Follow(foot.yaw, 0.f, foot.yawSpeed, ReturnSeconds, seconds);
        return;
    }
    foot.speed = {};
    foot.yawSpeed = 0;
    if (!stood) return;
    const auto lowest = std::ranges::min_element(now.sole, {}, &Vec3::y) - now.sole.begin();
    const auto k = std::size_t(lowest);
    const Vec3 pivot = before.ankle.position + foot.off + Turn(foot.yaw, Up) * (before.sole[k] - before.ankle.position);
    foot.yaw -= Wrap(HeadingOf(now.ankle) - HeadingOf(before.ankle));
    const Vec3 would = now.ankle.position + foot.off + Turn(foot.yaw, Up) * (now.sole[k] - now.ankle.position);
    foot.off += Level(pivot - would);
}

void Footing::Step(Foot& foot, const Foot& other, float pace, float seconds)
{
    const float wrong = std::max(Length(foot.off) / LongestOff, std::fabs(foot.yaw) / WidestYaw);
    const bool astray = Length(foot.off) > AstrayOff || std::fabs(foot.yaw) > AstrayYaw;
    if (pace > WalkingPace) foot.hurries |= wrong > 1;
    else if (foot.step >= 1 && (wrong > 1 || (astray && foot.astray > Patience)) && (other.step >= 1 || wrong > 2)) {
        foot.step = 0;
        foot.from = foot.wish.ankle.position + foot.off;
        foot.heading = HeadingOf(foot.wish.ankle) + foot.yaw;
    }
    if (foot.step >= 1) return;
    const Place& wish = foot.wish.ankle;
    if (foot.step < 0.7f) foot.to = wish;    // then it comes down, wherever its clip goes meanwhile
    foot.step = std::min(foot.step + seconds / StepSeconds, 1.f);
    const float share = Smooth(foot.step), aim = HeadingOf(foot.to);
    foot.off = Level(Lerp(foot.from, foot.to.position, share) - wish.position);
    foot.yaw = Wrap(aim + Wrap(foot.heading - aim) * (1 - share) - HeadingOf(wish));
    foot.astray = 0;
}

void Footing::Plant(std::array<Wish, 2>& wishes, Vec3 root, const FindGround& ground, float seconds)
{
    const float pace = known && seconds > 0 ? Length(Level(root - stood)) / seconds : 0;
    const float rise = known ? root.y - stood.y : 0;
    stood = root;
    for (std::size_t i = 0; i < 2; i++) {
        Foot& foot = feet[i];
        const Wish now = wishes[i];
        const float way = Distance(now.ankle.position, foot.wish.ankle.position);
        if (!known || now.led || way > Jump) {    // begins anew where its clip or goal has it
            foot.wish = now;
            foot.off = {};
            foot.yaw = 0;
            foot.step = 1;
            foot.stands = now.height < Lifted;
            foot.ground.height = root.y;
        }
        foot.speedOn = seconds > 0 ? Level(now.ankle.position - foot.wish.ankle.position) / seconds : Vec3{};
        const float turned = std::fabs(Wrap(HeadingOf(now.ankle) - HeadingOf(foot.wish.ankle)));
        if (foot.step >= 1) Stay(foot, now, seconds);
        foot.astray = way < 0.05f * seconds && turned < 10 * seconds ? foot.astray + seconds : 0;
        foot.wish = now;
    }
    const bool worse = Length(feet[1].off) > Length(feet[0].off);    // it steps first
    Step(feet[worse], feet[!worse], pace, seconds);
    Step(feet[!worse], feet[worse], pace, seconds);

    for (std::size_t i = 0; i < 2; i++) Settle(feet[i], wishes[i], rise, ground, seconds);
    known = true;
}

void Footing::Settle(Foot& foot, Wish& wish, float rise, const FindGround& find, float seconds) const
{
    Place& ankle = wish.ankle;
    const float away = Length(foot.off);
    if (away > 0 || foot.yaw != 0) ankle = {ankle.position + foot.off, Normal(Turn(foot.yaw, Up) * ankle.rotation)};
    const float lift = foot.step < 1 ? StepHeight * std::sin(foot.step * 3.14159f)
                       : foot.stands ? 0
                                     : Clearance * Hold01(away / 0.05f);
    foot.lift += (lift - foot.lift) * (known ? Ease(LiftSpeed, seconds) : 1);
    wish.stands = foot.step >= 1 && foot.stands;
    const float sunk = foot.lift - wish.height;    // blended clips may lead a foot through the floor
    if (sunk > Tolerance && sunk < Deepest) ankle.position.y += sunk - Tolerance;
    if (!find) foot.ground = {stood.y, Up};    // from where it comes once somebody looks
    if (!find || wish.led) return;

    // a foot in the air looks where its toes will land, or they would go through the edge of a step
    const Vec3 above = ankle.position + Up * 0.5f, toes = Level(ankle.rotation * Forward);
    Ground below = find(above);
    if (const Ground ahead = find(above + Normal(toes) * ToeLength + foot.speedOn * Foresight);
        ahead.height > below.height)
        below = ahead;
    float& height = foot.ground.height;
    if (std::fabs(below.height - height - rise) < std::fabs(below.height - height)) height += rise;    // in a lift
    const float share = known ? Ease(below.height > height ? RiseSpeed
                                     : wish.stands         ? StandSpeed
                                                           : AirSpeed,
                                     seconds)
                              : 1;
    height += (below.height - height) * share;
    foot.ground.normal = Normal(Lerp(foot.ground.normal, below.normal, share));
    ankle.position.y += height - stood.y;
    ankle.rotation = FromTo(Up, foot.ground.normal) * ankle.rotation;
}

}
