#include "game/challenges/poses/sports_racket_pose.h"

#include "engine/data/scene_file.h"

#include <algorithm>

namespace KelboGame::Challenges {

using namespace Engine;
using namespace Animation;

COMPONENT(SportsRacketPose)

struct SportsRacketPose::Swing {
    const char* clip;
    Vec3 meets;    // where the middle of the strings is when it hits, from somebody of size 1
};
const SportsRacketPose::Swing SportsRacketPose::Swings[] = {{"Overhead", {0.17f, 2.13f, 0.57f}},
                                                            {"Drive", {0.76f, 1.3f, 0.58f}},
                                                            {"Backhand", {-0.5f, 1.29f, 0.67f}},
                                                            {"Lift", {0.33f, 0.66f, 0.85f}}};
const SportsRacketPose::Swing SportsRacketPose::Serving{"Serve", {0.28f, 0.66f, 0.77f}};

namespace {

constexpr const char* Ready = "Receive";
constexpr float Hits = SportsRacketPose::WholeSwing, Over = 0.85f;    // seconds into each clip
constexpr float Back = Hits - SportsRacketPose::QuickSwing;
constexpr float Drawn = 0.954f;    // metres to the hips of the body that the clips were made for

// The racket in the hand, as the clips hold it.
constexpr float Slant = 55, Shaft = 0.475f;    // degrees from the fingers; metres from grip to middle of the strings
constexpr Vec3 Grip{0, -0.033f, 0.082f}, GripOnRacket{0, 0, 0.27f};
const Vec3 Along = Turn(-Slant, Up) * Forward;
const Vec3 Head = Grip + Along * Shaft;

constexpr Vec3 Fingertips{0, -0.05f, 0.13f};
constexpr Vec3 LeansBack{-0.35f, -0.08f, -0.15f}, LeansAhead{0.35f, 0.14f, 0.45f};    // metres that a body goes along
constexpr float BodyShare = 0.7f;
constexpr float Leads = 0.12f, Returns = 0.4f;    // seconds

Vec3 Within(const Place& from, Vec3 point) { return Inverse(from.rotation) * (point - from.position); }

Vec3 Between(Vec3 v, Vec3 low, Vec3 high)
{
    return {Hold(v.x, low.x, high.x), Hold(v.y, low.y, high.y), Hold(v.z, low.z, high.z)};
}

}

void SportsRacketPose::Enabled()
{
    motions = {*animator, Ready};
    feet = {};
}

void SportsRacketPose::Started()
{
    Object* hand = animator->Bone(Role::RightHand);
    if (racketPrefab.empty() || !hand) return;
    racket = world.Copy(world.scenes.Template(racketPrefab), hand);
    const Quat turn = Look(-Along, Up);
    racket->SetLocalPlace({Grip - turn * GripOnRacket, turn});
}

void SportsRacketPose::Disabled()
{
    swing = nullptr;
    animator->rate = 1;
    motions = {};
}

// What he is asked to do

Vec3 SportsRacketPose::Reached(const Swing& by) const { return by.meets * (animator->BodySize() / Drawn); }

const SportsRacketPose::Swing& SportsRacketPose::Best(Vec3 own) const
{
    return *std::ranges::min_element(Swings, {}, [&](const Swing& one) { return Distance(own, Reached(one)); });
}

float SportsRacketPose::Strain(Vec3 point, const Place& from) const
{
    const Vec3 own = Within(from, point);
    return Distance(own, Reached(Best(own)));
}

void SportsRacketPose::Await(Vec3 point, const Place& from)
{
    meets = point;
    if (swing) return;
    Begin(Best(Within(from, point)), 0, 0.15f);
    waits = true;
}

void SportsRacketPose::Stroke(Vec3 point, const Place& from, float seconds)
{
    meets = point;
    Hit(Best(Within(from, point)), seconds);
}

void SportsRacketPose::PrepareServe()
{
    Begin(Serving, 0, 0.15f);
    meets = ServePoint();
    waits = true;
}

void SportsRacketPose::Serve(float seconds)
{
    meets = ServePoint();
    Hit(Serving, seconds);
}

void SportsRacketPose::Relax()
{
    if (std::exchange(swing, nullptr)) animator->Fade(Ready, 0.25f);
    animator->rate = 1;
}

void SportsRacketPose::Begin(const Swing& next, float from, float fade)
{
    swing = &next;
    time = from;
    animator->rate = 1;
    animator->Fade(next.clip, fade, 0, from);
}

/// The clip goes on as fast as it must to be there in time.
void SportsRacketPose::Hit(const Swing& next, float seconds)
{
    seconds = std::max(seconds, 0.02f);
    if (swing != &next || time >= Hits) Begin(next, std::max(Hits - seconds, 0.f), std::min(seconds, 0.1f));
    waits = false;
    animator->rate = (Hits - time) / seconds;
}

void SportsRacketPose::Frame()
{
    if (!swing) return;
    time += Clock().Delta() * animator->rate;
    if (waits) animator->rate = time < Back ? 1 : 0;
    else if (time >= Over) Relax();
    else if (time >= Hits) animator->rate = 1;
}

// His body

Vec3 SportsRacketPose::ServePoint() const { return object.ToWorld().Point(Reached(Serving)); }

Vec3 SportsRacketPose::FreeHand() const { return animator->Bone(Role::LeftHand)->ToWorld().Point(Fingertips); }
Vec3 SportsRacketPose::RacketHead() const { return animator->Bone(Role::RightHand)->ToWorld().Point(Head); }

Vec3 SportsRacketPose::Lunge() const
{
    if (!swing) return {};
    const float share = time < Hits ? Smooth(time / Hits) : Smooth(1 - (time - Hits) / Returns);
    const Vec3 missing = object.PointToLocal(meets) - Reached(*swing);
    return Between(missing * BodyShare, LeansBack, LeansAhead) * share;
}

void SportsRacketPose::Pose(int layer)
{
    if (layer != 0 || !animator->IsPerson()) return;
    Goals& goals = animator->goals;
    const Vec3 lunge = object.Rotation() * Lunge();
    feet.Step(object.WorldPlace(), lunge, animator->AnkleHeight(LeftSide), animator->Passed());
    feet.Pose(goals);
    goals.body.position += lunge;
    if (swing) LeadHand(lunge);
    if (shuttle) goals.look = {shuttle->Position(), 0.6f, 0.1f, 0.8f, 0, 0.7f};
}

/// From its clip to where the strings meet the shuttle, and back.
void SportsRacketPose::LeadHand(Vec3 lunge) const
{
    Reach& hand = animator->goals.hand[RightSide];
    const float share = waits ? 0 : Smooth(1 - std::fabs(time - Hits) / Leads);
    hand.position = Lerp(hand.position + lunge, meets - hand.rotation * Head, share);
    hand.positionWeight = hand.rotationWeight = 1;
}

}
