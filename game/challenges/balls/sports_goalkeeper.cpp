/*
 * Moves a goalkeeper's figure through waiting, diving and getting up, all driven by one timer that
 * is below 0 while no shot is on its way. React starts the timer and fixes once where the ball is
 * expected; Frame then moves him sideways, places his body and lets his feet step after it. Pose
 * reads that state and sets the goals for hips, hands, feet and eyes. Initialize must come before
 * all this, as Frame and Pose do nothing until he stands. After a shot he stays where he ended
 * until ResetKeeper.
 */
#include "game/challenges/balls/sports_goalkeeper.h"

#include "engine/data/scene_file.h"
#include "engine/maths/random.h"

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Animation;

COMPONENT(SportsGoalkeeper)

namespace {

constexpr float BeforeLine = 0.8f, Sinks = 0.06f;    // metres; his knees are never quite straight
constexpr float BodyRadius = 0.27f, BodyHeight = 1.65f, HandRadius = 0.13f;
constexpr Vec3 BodyCentre{0, 0.86f, 0};
constexpr float Gravity = 9.81f;

constexpr float Sway = 0.32f, SwaySpeed = 0.65f;                                         // metres to either side; m/s
constexpr float FirstSway = 0.6f;                                                        // seconds
constexpr float ReactsAfter[] = {0.19f, 0.3f};                                           // seconds
constexpr float Misjudges = 0.18f, Farthest = 3.25f, Lowest = 0.35f, Highest = 2.05f;    // metres
constexpr float Speed = 4.2f;                                                            // m/s
constexpr float DiveSeconds = 0.85f, HandsSeconds = 1.4f;
constexpr float JumpsFrom = 1.3f, JumpShare = 0.42f;                    // metres; of what is missing
constexpr float LeavesGround = 0.04f, InTheAir = 0.23f;                 // metres: where his feet hang free
constexpr float LeansAhead = 8, RollPerMetre = 12, DeepestRoll = 28;    // degrees
constexpr float HandReach = 0.65f, HandsApart = 0.12f;                  // metres from his body; from the target

constexpr float FeetApart = 0.24f, FootAhead = 0.03f, LeastFoot = 0.065f;
constexpr float StepLift = 0.09f, Homely = 0.13f;       // metres; so near its place a foot stays
constexpr float QuickStep = 0.16f, SlowStep = 0.24f;    // seconds

constexpr float StandsUpTo = 0.7f, LiesFrom = 2.2f;    // metres that he leaps
constexpr float Lies = 40, LiesInAir = 18;             // degrees besides his roll: for a low ball, for a high one
constexpr float FallSeconds = 0.32f, Rises = 0.85f, Stands = 1.7f;      // since he leapt
constexpr float ChestHeight = 1.2f, HandsLead = 0.35f;                  // metres
constexpr float Crouches = 0.09f, Bounces = 0.018f, BounceSpeed = 7;    // metres; radians a second

constexpr float Own(int side) { return side == LeftSide ? -1.f : 1.f; }    // to his own side

}

void SportsGoalkeeper::Created() { animator = object.Get<Figure>(); }

void SportsGoalkeeper::Initialize(const Object& line)
{
    goal = line.WorldPlace();
    // He stands on the field's side of the line and faces the shooter, so his left is the goal's
    // right. Signs along Across and signs from Own are therefore opposite.
    base = {goal.position - Inwards() * BeforeLine, Look(-Inwards())};
    object.SetPlace(base);
    stands = true;
    MakeSolid();
    // Needed before ResetKeeper, which plants the feet by FootHome at this height.
    footHeight = std::max(animator->AnkleHeight(LeftSide) * object.Scale().y, LeastFoot);
    ResetKeeper();
}

void SportsGoalkeeper::MakeSolid()
{
    object.Add<Physics::Body>().SetKinematic(true);
    object.Add<Physics::Collider>().SetCapsule(BodyRadius, BodyHeight, BodyCentre);
    for (const Side side : {LeftSide, RightSide})
        if (Object* hand = animator->Bone(Role::LeftHand + side)) {
            const Vec3 scale = hand->Scale();
            // The radius is divided by the bone's scale so that the ball keeps its size in the
            // world: at a scale of 0.01 it is set to 13, which is 0.13 metres again. The 0.001
            // keeps a scale of zero from dividing by zero.
            const float largest = std::max({0.001f, std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)});
            hand->Add<Physics::Collider>().SetBall(HandRadius / largest);
        }
}

void SportsGoalkeeper::ResetKeeper()
{
    timer = -1, shot = nullptr;
    targetX = offset = airborne = idleTarget = 0, reachHeight = 1;
    nextIdle = Clock().Now() + FirstSway;
    object.SetPlace(base);
    // FootHome depends on offset, so this must follow its return to 0. The step of a fresh Foot is
    // 1, which means planted.
    for (const int foot : {0, 1}) feet[foot] = {.at = FootHome(foot)};
    nextFoot = 0;
}

Vec3 SportsGoalkeeper::FootHome(int foot) const
{
    return base.position + Across() * offset + base.rotation * Vec3{FeetApart * Own(foot), footHeight, FootAhead};
}

void SportsGoalkeeper::React(Physics::Body& ball)
{
    shot = ball, timer = 0;
    reaction = Dice.Between(ReactsAfter[0], ReactsAfter[1]);
    Expect(ball);
}

/// He sees where it goes, but not that it bends.
void SportsGoalkeeper::Expect(const Physics::Body& ball)
{
    const Quat back = Inverse(goal.rotation);
    const Vec3 at = back * (ball.object.Position() - goal.position), speed = back * ball.Velocity();
    // In the goal's axes z points inwards, and he waits for the ball at z = -0.8. From 11 metres
    // out at 20 m/s that takes 10.2 / 20 = 0.51 s; with 3 m/s to the right he expects it at 1.53,
    // give or take 0.18. The 0.1 keeps the division valid for a ball that rolls away or stands
    // still.
    const float time = Hold((-BeforeLine - at.z) / std::max(speed.z, 0.1f), 0.1f, 1.5f);
    targetX = Hold(at.x + speed.x * time + Dice.Between(-Misjudges, Misjudges), -Farthest, Farthest);
    // Kept from the moment of the shot, because offset then runs towards targetX and the
    // difference would shrink while he falls.
    leap = targetX - offset;
    reachHeight = Hold(at.y + speed.y * time - Gravity / 2 * time * time, Lowest, Highest);
}

float SportsGoalkeeper::Dive() const
{
    // Half a sine wave: 0 at his reaction, 1 after 0.425 s, and back to 0 at 0.85 s.
    return timer < reaction ? 0 : std::sin(3.14159265f * Hold01((timer - reaction) / DiveSeconds));
}

/// Far balls he can only get lying. He falls quickly, and takes his time to get up.
float SportsGoalkeeper::Fall() const
{
    const float since = timer - reaction;
    if (timer < 0 || since <= 0) return 0;
    // He is down after 0.32 s, begins to rise at 0.85 s and stands again at 1.7 s. The next line
    // scales this by the leap, from nothing at 0.7 metres to all of it at 2.2, and gives it the
    // leap's sign.
    const float down = Smooth(since / FallSeconds) * (1 - Smooth((since - Rises) / (Stands - Rises)));
    return std::copysign(down * Smooth(InverseLerp(StandsUpTo, LiesFrom, std::fabs(leap))), leap);
}

void SportsGoalkeeper::Frame()
{
    if (!stands) return;
    const float dt = Clock().Delta(), before = offset;
    if (timer < 0) {
        // The widest sway, 0.64 metres at 0.65 m/s, takes just under a second, so he arrives
        // before the next target is drawn after 1.2 s at the earliest.
        if (Clock().Now() >= nextIdle)
            idleTarget = Dice.Between(-Sway, Sway), nextIdle = Clock().Now() + Dice.Between(1.2f, 2.1f);
        offset = Towards(offset, idleTarget, SwaySpeed * dt);
    } else {
        timer += dt;
        if (timer > reaction) offset = Towards(offset, targetX, Speed * dt);
    }
    Stand();
    // The speed comes from the way he really made in this frame, so it drops to 0 once he has
    // arrived. The lower bound avoids dividing by zero when no time has passed.
    StepFeet((offset - before) / std::max(dt, 0.001f));
}

void SportsGoalkeeper::Stand()
{
    const float dive = Dive();
    // Balls up to 1.3 metres need no jump. For one at 2.05 he rises 0.75 * 0.42, about 0.32
    // metres, at the height of the dive.
    airborne = dive * std::max(reachHeight - JumpsFrom, 0.f) * JumpShare;
    const float roll = std::copysign(dive * std::min(std::fabs(targetX) * RollPerMetre, DeepestRoll), targetX);
    object.SetPlace(
        {base.position + Across() * offset + Up * (airborne - Sinks), base.rotation * Euler(LeansAhead, 0, roll)});
}

/// One foot at a time, the one that is farther from home if it is its turn.
void SportsGoalkeeper::StepFeet(float speed)
{
    for (Foot& foot : feet) {
        if (foot.step >= 1) continue;
        foot.step = std::min(foot.step + Clock().Delta() / stepDuration, 1.f);
        foot.at = Lerp(foot.from, foot.to, Smooth(foot.step)) + Up * (std::sin(3.14159265f * foot.step) * StepLift);
    }
    // A new step begins only when both feet are planted, so one foot always carries him.
    if (feet[0].step < 1 || feet[1].step < 1) return;
    const auto atHome = [this](int foot) { return Distance(feet[foot].at, FootHome(foot)) <= Homely; };
    // The foot whose turn it is goes first; if it is within 0.13 metres of its home the other is
    // tried, and if that is at home too, both stay.
    int next = nextFoot;
    if (atHome(next)) next = 1 - next;
    if (atHome(next)) return;
    stepDuration = std::fabs(speed) > 1 ? QuickStep : SlowStep;
    Foot& foot = feet[next];
    // The step aims ahead of home, since he moves on while the foot is in the air: 5 cm at swaying
    // speed, and at 4.2 m/s the full 25 cm.
    foot.from = foot.at, foot.to = FootHome(next) + Across() * Hold(speed * 0.08f, -0.25f, 0.25f);
    foot.step = 0, nextFoot = 1 - next;
}

void SportsGoalkeeper::Pose(int layer)
{
    if (layer != 0 || !stands || !animator->IsPerson()) return;
    Goals& goals = animator->goals;
    const float onGround = 1 - InverseLerp(LeavesGround, InTheAir, airborne);
    const float fall = Fall(), lies = std::fabs(fall);
    // Must come before Kick, which measures the legs from the hips as they are placed here.
    Crouch(fall);
    const bool saves = timer > reaction && timer < HandsSeconds;
    for (const Side side : {LeftSide, RightSide}) {
        saves ? ReachOut(side) : BeReady(side);
        goals.foot[side] = {feet[side].at, base.rotation, onGround * (1 - lies), onGround * (1 - lies)};
        goals.knee[side] = {FootHome(side) + Up * 0.45f - Inwards() * 0.6f, 0.8f * onGround};
    }
    // Replaces the foot goals that the loop has just set, so it has to come after it.
    if (lies > 0) Kick(fall);
    goals.look = {shot ? shot->object.Position() : base.position - Inwards() * 10 + Up, 0.6f};
}

/// Low on bent knees, never quite still; and over to the side on which he falls.
void SportsGoalkeeper::Crouch(float fall) const
{
    Place& hips = animator->goals.body;
    const float waits = timer < reaction ? 1.f : 0.f;
    // The clock is wrapped as a double before it becomes a float, which would grow too coarse for
    // a smooth bounce after long play.
    const float bounce = Bounces * std::sin(BounceSpeed * float(std::fmod(Clock().Now(), 3600)));
    hips.position -= Up * ((1 - std::fabs(fall)) * (Crouches + bounce * waits));
    // Balls expected at 0.9 metres or lower lay him over by the full 40 degrees, those from 1.7 up
    // by only 18, with a blend between.
    const float low = 1 - InverseLerp(JumpsFrom - 0.4f, JumpsFrom + 0.4f, reachHeight);
    const Quat over = Turn(fall * Lerp(LiesInAir, Lies, low), -Inwards());
    const Vec3 feet = object.Position(), chest = object.Rotation() * Up * ChestHeight;
    // Where the chest shall be sideways, measured from his object. Upright it stays where it is;
    // fully fallen it lies 0.35 metres short of the object, on the side away from the ball, which
    // leaves room for the arms. The local feet is that object's position, not the member.
    const float stays = Dot(chest, Across()) * (1 - std::fabs(fall)) - HandsLead * fall;
    const Vec3 aside = Across() * (Dot(over * chest, Across()) - stays);    // it's the feet that trail
    hips = {feet - aside + over * (hips.position - feet), over * hips.rotation};
}

/// The lower leg is drawn up, the upper one swings out.
void SportsGoalkeeper::Kick(float fall) const
{
    Goals& goals = animator->goals;
    // A positive fall goes to the goal's right, which is his left, so the left leg is below.
    const Side lower = fall > 0 ? LeftSide : RightSide, upper = fall > 0 ? RightSide : LeftSide;
    const auto leg = [&](Side side, Vec3 fromHips) {
        goals.foot[side] = {goals.body.position + goals.body.rotation * fromHips, goals.body.rotation, std::fabs(fall),
                            0};
    };
    leg(lower, {0.12f * Own(lower), -0.55f, -0.22f});
    leg(upper, {0.34f * Own(upper), -0.78f, 0.08f});
}

/// Both hands to where the ball will be, side by side, the palms towards it.
void SportsGoalkeeper::ReachOut(Side side) const
{
    // The hands lead his body by at most 0.65 metres: for a target at 2 they wait at 0.65 while he
    // is at 0, and reach it once he has come to 1.35.
    const Vec3 target = goal.position + Across() * (offset + Hold(targetX - offset, -HandReach, HandReach)) +
                        Up * reachHeight - Inwards() * 0.9f;
    const Vec3 at = target - Across() * (HandsApart * Own(side));    // his left is the goal's right
    const Vec3 chest = object.ToWorld().Point({0, 1.3f, 0});
    animator->goals.hand[side] = {at, Look(OnPlane(at - chest, Inwards()), Inwards()), 1, 1};
}

void SportsGoalkeeper::BeReady(Side side) const
{
    const Vec3 at = object.ToWorld().Point({0.38f * Own(side), 1.12f, 0.36f});
    const Quat palm = Look(Vec3{-0.2f * Own(side), 0.9f, 0.4f}, Vec3{0.35f * Own(side), 0, -1});
    animator->goals.hand[side] = {at, object.Rotation() * palm, 1, 1};
}

}
