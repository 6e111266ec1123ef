#include "engine/animation/solver.h"

namespace Engine::Animation {

namespace {

constexpr float EasedStand = 0.96f, LongestStand = 0.99f;    // of a leg that is not where its clip has it
constexpr float SinkSeconds = 0.12f, DeepestSink = 0.08f;    // of the hips' height

}

/// Where the feet go by themselves.
void Solver::PlantFeet(std::array<Place, 2>& ankles, const Root& root, const Goals& goals, bool inAir, bool moved,
                       float seconds)
{
    std::array<Footing::Wish, 2> wishes;
    for (const Side side : {LeftSide, RightSide}) {
        const Place& ankle = ankles[side];
        const Place toes = Within(ankle, (*local)[std::size_t(rig[Role::LeftToes + side])]);
        const float high = rig.AnkleHeight(side),
                    ball = rig.reference[std::size_t(rig[Role::LeftToes + side])].position.y;
        const std::array<Vec3, 3> sole{ankle.position + ankle.rotation * Vec3{0, -high, -0.05f},
                                       toes.position + toes.rotation * Vec3{0, -ball, 0},
                                       toes.position + toes.rotation * Vec3{0, -ball, 0.06f}};
        Footing::Wish& wish = wishes[side];
        wish.ankle = {root.Out(ankle.position), root.place.rotation * ankle.rotation};
        wish.height = std::ranges::min(sole, {}, &Vec3::y).y;
        for (std::size_t i = 0; i < 3; i++) wish.sole[i] = root.Out(sole[i]);
        wish.led = inAir || goals.foot[side].positionWeight >= 1;
    }
    const auto before = wishes;
    static const FindGround none;
    footing.Plant(wishes, root.place.position, afar ? none : ground, seconds);
    float low = 0;
    for (const Side side : {LeftSide, RightSide}) {
        if (wishes[side].ankle == before[side].ankle) continue;    // what nobody moved stays as it is, to the last bit
        const Vec3 clips = ankles[side].position, hip = At(Role::LeftUpperLeg + side).position;
        Vec3& ankle = ankles[side].position;
        ankles[side] = {root.Into(wishes[side].ankle.position), root.Into(wishes[side].ankle.rotation)};

        // Before a knee locks the hips come down; until they have, the foot gives way a little.
        const float leg = Length(rig.bones[std::size_t(rig[Role::LeftLowerLeg + side])].rest.position) +
                          Length(rig.bones[std::size_t(rig[Role::LeftFoot + side])].rest.position);
        const float straight = Hold(Distance(clips, hip) / leg, EasedStand, LongestReach);
        const float eased = Lerp(straight, std::min(straight, LongestStand), Distance(clips, ankle) / 0.03f) * leg;
        const Vec3 way = hip - ankle;
        const float level = std::min(std::hypot(way.x, way.z), eased);
        if (wishes[side].stands) low = std::min(low, std::sqrt(eased * eased - level * level) - way.y);
        if (const float over = Length(way) - eased, soft = LongestReach * leg - eased + 0.0001f; over > 0)
            ankle += Normal(way) * (over - soft * (1 - std::exp(-over / soft)));
    }
    if (moved) low = 0;    // whoever places the hips has them there
    sink = Follow(sink, std::max(low, -DeepestSink * rig.BodySize()), sinking, SinkSeconds, seconds);
    if (sink > -0.0005f) sink = 0;
}

/// On its way to a goal on the same ground a foot does not slide: it steps there, the left one first.
Place Solver::Led(Side side, const Place& ankle, const Root& root, const Reach& goal) const
{
    if (goal.positionWeight <= 0 && goal.rotationWeight <= 0) return ankle;
    const Vec3 place = root.Into(goal.position);
    const float weight = goal.positionWeight,
                level = 1 - Smooth((std::fabs(place.y - ankle.position.y) - 0.04f) / 0.06f);
    const float stepped = Smooth((weight - (side == LeftSide ? 0.1f : 0.5f)) / 0.4f);
    const float share = weight > 0 && weight < 1 ? weight + (stepped - weight) * level : weight;
    const float lift = level * std::sin(stepped * 3.14159f) * std::min(0.05f, Distance(place, ankle.position) * 0.6f);
    const float turn = weight > 0 ? goal.rotationWeight * share / weight : goal.rotationWeight;
    return {Lerp(ankle.position, place, share) + Up * lift, Slerp(ankle.rotation, root.Into(goal.rotation), turn)};
}

void Solver::Leg(Side side, Place ankle, const Root& root, const Reach& goal, const Hint& knee)
{
    const Role end = Role::LeftFoot + side;
    ankle = Led(side, ankle, root, goal);
    const Quat pelvis = At(Role::Hips).rotation;
    Bend(Role::LeftUpperLeg + side, Role::LeftLowerLeg + side, end, ankle.position, {pelvis * -Up, pelvis * Forward},
         root.Into(knee.point), knee.weight);
    At(end).rotation = ankle.rotation;
    Keep(rig[end]);
}

}
