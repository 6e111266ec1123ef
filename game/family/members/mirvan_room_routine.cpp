#include "game/family/members/mirvan_room_routine.h"

#include "engine/animation/figure.h"
#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/maths/noise.h"
#include "engine/maths/random.h"
#include "engine/physics/space.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Character {

using namespace Engine;

COMPONENT(MirvanHeadphones)
COMPONENT(MirvanRoomRoutine)

namespace {

constexpr float LongestFrame = 0.05f;    // seconds that a slow frame counts
constexpr float AtWaypoint = 0.025f;     // metres
constexpr float StandsBefore = 0.54f;    // the seat, metres
constexpr float BodyRadius = 0.14f, BodyHeight = 0.9f;
constexpr float LeanSeconds = 4;                                                  // from one lean to the next
constexpr std::array FocusPoses{0.15f, 0.85f, 0.4f, 1.f, 0.25f, 0.55f, 0.15f};    // how far he leans into the game

float Draw(Vec2 range) { return Dice.Between(std::max(range.x, 1.f), std::max(range.x, range.y)); }

}

void MirvanHeadphones::Started()
{
    const auto* figure = object.Get<Animation::Figure>();
    Object* head = figure ? figure->Bone(Animation::Role::Head) : nullptr;
    if (head && wornHeadphones) wornHeadphones->SetParent(head, false);
}

void MirvanHeadphones::SetWearing(bool wearing)
{
    if (wornHeadphones) wornHeadphones->SetActive(wearing);
    if (deskHeadphones) deskHeadphones->SetActive(!wearing);
}

void MirvanRoomRoutine::Started()
{
    animator = object.Get<Animation::Figure>();
    if (!animator || !seat || !keyboard || !mouse || !screen || route.empty() || !route.back()) {
        Log::Error("Mirvan room routine needs all desk anchors and a route", &object);
        return SetEnabled(false);
    }
    seatedRotation = seat->Rotation();
    standingPosition = seat->Position() + seatedRotation * Forward * StandsBefore;
    standingPosition.y = route.back()->Position().y;
    if (externallyControlled) return;
    object.SetPlace({standingPosition, seatedRotation});
    seatedWeight = 1;
    Enter(Activity::Gaming);
}

void MirvanRoomRoutine::RequestRoomBreak()
{
    if (!externallyControlled) StartBreak(false);
    else if (auto* member = object.Above<Family::FamilyNpc>()) member->RequestBreak();
}

bool MirvanRoomRoutine::RequestBathroomBreak()
{
    if (!externallyControlled) return StartBreak(true);
    auto* member = object.Above<Family::FamilyNpc>();
    return member && member->RequestPrivacy();
}

void MirvanRoomRoutine::SetFamilySeat(float weight, bool listening)
{
    if (!externallyControlled) return;
    seatedWeight = Hold01(weight);
    current = seatedWeight > 0.99f ? Activity::Gaming : Activity::StandingUp;
    Wear(seatedWeight > 0.8f && !listening);
    listens = Towards(listens, listening ? 1 : 0, 1.2f * Clock().Delta());
}

void MirvanRoomRoutine::Wear(bool on)
{
    if (headphones) headphones->SetWearing(on);
}

bool MirvanRoomRoutine::StartBreak(bool toBathroom)
{
    if (current != Activity::Gaming || (toBathroom && bathroomRoute.size() < 2)) return false;
    bathroomTrip = toBathroom;
    returning = false;
    waypoint = 0;
    Enter(Activity::StandingUp);
    return true;
}

void MirvanRoomRoutine::Enter(Activity activity)
{
    current = activity;
    elapsed = 0;
    switch (activity) {
    case Activity::Gaming:
        Wear(true);
        nextBreak = Draw(gamingDuration);
        animator->Fade("Gaming", 0.35f);
        break;
    case Activity::StandingUp:
        animator->Fade("Idle", transitionSeconds);
        Wear(false);
        break;
    case Activity::Walking: animator->Fade("Walk", 0.25f); break;
    case Activity::SittingDown: animator->Fade("Gaming", transitionSeconds); break;
    case Activity::BathroomBreak: bathroomWait = Draw(bathroomDuration); animator->Fade("Idle", 0.3f);
    }
}

void MirvanRoomRoutine::Frame()
{
    if (externallyControlled) {
        gamingTime += Clock().Delta() * gamingMotionSpeed;
        return;
    }
    const float dt = std::min(Clock().Delta(), LongestFrame);
    elapsed += dt;
    TakeTurn(dt);
}

void MirvanRoomRoutine::TakeTurn(float dt)
{
    const float share = Smooth(elapsed / transitionSeconds);
    switch (current) {
    case Activity::Gaming:
        gamingTime += dt * Hold(gamingMotionSpeed, 0.25f, 3);
        if (!automaticBreaks || elapsed < nextBreak) break;
        if (completedBreaks % 3 != 2 || !StartBreak(true)) StartBreak(false);
        break;
    case Activity::StandingUp:
        seatedWeight = 1 - share;
        if (share >= 1) Enter(Activity::Walking);
        break;
    case Activity::Walking: Walk(dt); break;
    case Activity::SittingDown:
        TurnTo(seatedRotation * Forward, 180 * dt);
        seatedWeight = share;
        if (share < 1) break;
        completedBreaks++;
        Enter(Activity::Gaming);
        break;
    case Activity::BathroomBreak:
        if (bathroomLook) TurnTo(bathroomLook->Position() - object.Position(), 100 * dt);
        if (elapsed < bathroomWait) break;
        returning = true;
        Enter(++waypoint < ActiveRoute().size() ? Activity::Walking : Activity::SittingDown);
    }
}

void MirvanRoomRoutine::TurnTo(Vec3 direction, float degrees)
{
    direction = Flat(direction);
    if (Length(direction) > 0.03f) object.SetRotation(TurnTowards(object.Rotation(), Look(direction), degrees));
}

void MirvanRoomRoutine::Walk(float dt)
{
    const auto& way = ActiveRoute();
    const Vec3 left = way[waypoint] ? Flat(way[waypoint]->Position() - object.Position()) : Vec3{};
    if (Length(left) < AtWaypoint) {
        if (bathroomTrip && !returning && int(waypoint) == bathroomStopIndex) return Enter(Activity::BathroomBreak);
        if (++waypoint == way.size()) Enter(Activity::SittingDown);
        return;
    }
    const Vec3 direction = Normal(left);
    TurnTo(direction, 180 * dt);
    const float pace = Hold01((Dot(direction, object.Rotation() * Forward) - 0.1f) / 0.9f);
    const float step = std::min(Length(left), dt * pace * walkSpeed);
    const auto volume = Physics::Volume::Ball(object.Position() + Up * BodyHeight, BodyRadius);
    const auto others = [this](const Physics::Collider& c) { return !c.object.IsUnder(object); };
    const Physics::Hit hit =
        Physics::Space::Of(world).Sweep(volume, direction, step + 0.04f, {Physics::VisibleLayers, false, others});
    lastObstacle = hit ? hit.collider->object.name : "";
    animator->SetNumber("GaitRate", hit ? 0 : pace * walkSpeed / animator->Pace("Walk"));
    if (!hit) object.SetPosition(object.Position() + direction * step);
}

void MirvanRoomRoutine::Pose(int)
{
    const float w = seatedWeight, t = gamingTime;
    if (!animator || !seat || (externallyControlled && w <= 0)) return;
    const float p = std::fmod(t, LeanSeconds * (FocusPoses.size() - 1)) / LeanSeconds;
    const auto k = std::size_t(p);
    const float focus = Lerp(FocusPoses[k], FocusPoses[k + 1], Smooth(p - float(k)));
    const float drift = 2 * (Noise(0.13f * t, 2.7f) - 0.5f), breath = std::sin(1.65f * t);
    const auto bySeat = [this](Vec3 from, Vec3 offset) { return from + seatedRotation * offset; };
    const Vec3 middle = seat->Position();

    Animation::Goals& goals = animator->goals;
    const float back = Smooth(listens);    // who is spoken to sits up
    const float ahead = Lerp(0.225f + 0.02f * focus, 0.08f, back), bend = Lerp(28 + 9 * focus, 4, back);
    const Vec3 hips = bySeat(middle, {0.008f * drift, 0.1f + 0.002f * breath, ahead});
    goals.body.position += (hips - goals.body.position) * w;
    const Quat lean = Euler(bend + 0.4f * breath, 3 * drift - 3, -2 - 2.2f * drift);
    goals.body.rotation = Slerp(goals.body.rotation, seatedRotation * lean, 0.65f * w);

    const Vec3 hands[] = {bySeat(keyboard->Position(), {0.008f * std::sin(2.2f * t), 0.004f * std::sin(4.3f * t), 0}),
                          bySeat(mouse->Position(), {0.012f * std::sin(0.9f * t), 0, 0})};
    const Vec3 feet[] = {{-0.12f, 0.09f, 0.02f}, {0.12f, 0.09f, -0.03f}};
    for (const int side : {Animation::LeftSide, Animation::RightSide}) {
        const float right = side == Animation::LeftSide ? -0.25f : 0.25f;
        const Vec3 thigh = bySeat(middle, {0.6f * right, 0.15f, 0.33f});
        goals.hand[side] = {Lerp(hands[side], thigh, back), seatedRotation, w, w};
        goals.elbow[side] = {bySeat(middle, {right, 0.29f, 0.3f}), 0.8f * w};
        goals.foot[side] = {bySeat(standingPosition, feet[side]), seatedRotation, w, w};
    }
    if (externallyControlled) return;
    const Vec3 eyes = bySeat(screen->Position(), {0.06f * std::sin(0.35f * t), 0, 0});
    goals.look = {.point = eyes, .overall = 0.75f * w, .body = 0.12f, .head = 0.8f, .eyes = 0, .clamp = 0.6f};
}

}
