#include "game/family/members/family_npc.h"

#include "engine/animation/figure.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/household/family_save.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/mirvan_room_routine.h"

namespace KelboGame::Family {

using namespace Engine;

COMPONENT(FamilyNpc)

namespace {

constexpr float LongestFrame = 0.1f;                      // seconds that a slow frame counts
constexpr float Unnoticed = 0.048f;                       // seconds between the steps of whom nobody sees or hears
constexpr float Heard = 4, ShadowSeen = 15;               // metres; the latter on the same floor
constexpr float TurnSpeed = 260;                          // degrees/s: nobody at home spins on the spot
constexpr float LongestTravel = 120, LongestExit = 18;    // seconds
constexpr float LongestRecordingPause = 180, LongestInvitationPause = 300;
constexpr float ShortestResume = 8, LongestResume = 180;

float PauseLeft(float saved, float longest) { return Hold(saved, 0, longest); }

}

void FamilyNpc::Created()
{
    if (!motor) motor = object.Get<Character::ThirdPersonMotor>();
    capsule = object.Get<Physics::Walker>();
    animator = object.Below<Animation::Figure>(true), skin = object.Below<Render::Skin>(true);
    if (motor) motor->orbit = nullptr, motor->automated = true;
    if (auto* controls = object.Get<Character::PlayerControls>()) controls->readDevices = false;
    MeasureBody();
}

void FamilyNpc::Initialize(const FamilyActorSave* saved)
{
    if (!life || !profile || !home || !motor || !animator || !animator->IsPerson()) {
        Log::Error("Family NPC references invalid", &object);
        return SetEnabled(false);
    }
    const double now = Clock().Now();
    initialized = true;
    if (!voiceBank) voiceBank = FamilyVoiceBank::Made(profile->actorId);
    if (!brain) brain = FamilyBrainAsset::Made(profile->actorId);
    nextChoice = now;
    nextGlance = now + Dice.FromTo(6, 12);
    lately.Restart(HouseholdFloor(object.Position().y), now);
    activityFacing = object.Rotation();

    const float eager = Hold(profile->movementResponsiveness, 0.35f, 1.2f);
    motor->walkSpeed = profile->walkSpeed;
    motor->runSpeed = std::max(profile->followRunSpeed, profile->walkSpeed);
    motor->maxGaitRate = 1.85f;
    motor->walkClipSpeed = profile->walkClipSpeed;
    motor->runClipSpeed = profile->runClipSpeed;
    motor->acceleration = std::max(7.f, 3.2f * profile->walkSpeed) * eager;
    motor->braking = std::max(10.f, 4.5f * profile->walkSpeed) * eager;
    motor->turnSpeed = TurnSpeed * eager;
    if (desk) desk->externallyControlled = true;

    FamilyActivityPoint* target = home.Get();
    if (saved) {
        needs = saved->needs;
        greetingIndex = std::max(saved->greetingIndex, 0);
        recordingIndex = std::max(saved->recordingIndex, 0);
        completedActivities = std::max(saved->completed, 0);
        recordingAfter = now + PauseLeft(saved->recordingCooldown, LongestRecordingPause);
        invitationAfter = now + PauseLeft(saved->invitationCooldown, LongestInvitationPause);
        resumePointId = saved->resumePointId;
        const auto recent = std::min(saved->recentPointIds.size(), lately.recentPoints.size());
        std::copy_n(saved->recentPointIds.begin(), recent, lately.recentPoints.begin());
        FamilyActivityPoint* before = life->FindPoint(saved->pointId);
        if (before && before->AvailableAt(life->Hour())) target = before;
    } else invitationAfter = now + 60 + Dice.FromTo(0, 89);

    const auto atHome = [&](float reach) {
        return home->approach && Distance(object.Position(), home->approach->Position()) < reach;
    };
    if (target != home.Get() && home->seated && home->exit && atHome(0.3f) && GoTo(home.Get())) Leave(target);
    else if (!GoTo(target)) Decide();

    if (saved && point.Get() == target) remaining = Hold(saved->remaining, ShortestResume, LongestResume);
    if (point && point == home && atHome(0.4f) && Scheduled() != FamilyActivity::Rest && !IsPrivate()) {
        startupDeparture = true;
        remaining = std::min(remaining, 5.f + 2.f * float(life->IndexOf(*this)));
    }
}

FamilyActorSave FamilyNpc::Capture() const
{
    const double now = Clock().Now();
    const auto left = [now](double until) { return float(std::max(until - now, 0.)); };
    FamilyActorSave save;
    save.actorId = profile->actorId;
    save.pointId = point ? point->pointId : home ? home->pointId : "";
    save.resumePointId = resumePointId;
    save.needs = needs;
    save.remaining = std::max(remaining, 0.f);
    save.recordingCooldown = left(recordingAfter);
    save.invitationCooldown = left(invitationAfter);
    save.greetingIndex = greetingIndex;
    save.recordingIndex = recordingIndex;
    save.completed = completedActivities;
    save.recentPointIds = {lately.recentPoints.begin(), lately.recentPoints.end()};
    return save;
}

void FamilyNpc::Enabled()
{
    if (!initialized) return;
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Waiting);
    nextChoice = Clock().Now() + 0.2;
}

void FamilyNpc::Disabled()
{
    ReleasePoint();
    ReleasePending();
    if (desk) desk->SetFamilySeat(0);
    if (motor) motor->SetEnabled(false);
    seatWeight = 0;
    conversationPartner = nullptr;
    lookSource = nullptr;
    lookUntil = 0;
    gaze = {};
    yieldRequester = nullptr;
    firework.Forget();
    EndOccasion();
}

void FamilyNpc::Frame()
{
    if ((unlived += Clock().Delta()) < Unnoticed && !IsNoticed()) return;
    const Marker timing("Family.NpcUpdate");
    UpdateRoutine(std::min(std::exchange(unlived, 0.f), LongestFrame));
    legs.UpdatePassing();
}

bool FamilyNpc::IsNoticed() const
{
    if (!skin || skin->Seen() || occasion || Talking() || !life || !life->player) return true;
    const Vec3 here = object.Position(), player = life->player->object.Position();
    const float distance = Distance(player, here);
    return distance < Heard || (distance < ShadowSeen && HouseholdFloor(player.y) == HouseholdFloor(here.y));
}

void FamilyNpc::UpdateRoutine(float dt)
{
    if (!initialized || !life->Ready() || life->WaitsForArrival(*this)) return;
    if (occasion && occasion->Away()) return TakePart(dt);
    if (WaitsOutside() && !firework.On()) {
        legs.StandStill(dt);
        return GoHome();
    }
    const bool needsPoint = phase == FamilyPhase::Travelling || phase == FamilyPhase::Aligning ||
                            phase == FamilyPhase::Active ||
                            (phase == FamilyPhase::Yielding && yieldResumePhase != FamilyPhase::Waiting);
    const bool allowed = point && point->Allows(this);
    if (!Led() && (needsPoint ? !allowed : phase == FamilyPhase::Talking && point && !allowed)) {
        CancelFollow();
        Wait("Activity removed; choosing a reachable alternative");
    }

    if (firework.On()) return firework.Tick(dt);
    phaseTime += dt;
    settled = Towards(settled, busyAt ? 1 : 0, 2.5f * dt);
    needs.Advance(dt * life->GameMinutesPerSecond(), point ? point->activity : FamilyActivity::Walk,
                  phase == FamilyPhase::Active);
    if (point) point->Refresh(*this);
    const bool interrupted = phase == FamilyPhase::Talking || phase == FamilyPhase::Leaving;
    if (!occasion || interrupted) LiveOn(dt);
    else if (!Led() || StepOut()) TakePart(dt);
}

void FamilyNpc::TakePart(float dt)
{
    const std::shared_ptr<Occasion> now = occasion;    // it may end itself, or begin another one
    if (now->Tick(dt) || occasion != now) return;
    const std::shared_ptr<Occasion> before = std::exchange(later, nullptr);
    EndOccasion();
    if (before) GoOnWith(before);
}

/// A walk with him and fireworks wait until a wish of his is fulfilled.
void FamilyNpc::MakeRoomFor(Occasion::Kind next)
{
    constexpr auto Waits = Occasion::Walk | Occasion::Fireworks;
    if (next != Occasion::Task || !IsAt(Waits | Occasion::Task)) return EndOccasion();
    const std::shared_ptr<Occasion> before =
        IsAt(Waits) ? std::exchange(occasion, nullptr) : std::exchange(later, nullptr);
    EndOccasion();    // an earlier wish
    later = before;
    if (phase == FamilyPhase::Following) SetPhase(FamilyPhase::Waiting);
}

void FamilyNpc::GoOnWith(const std::shared_ptr<Occasion>& before)
{
    if (!occasion && !point) {    // else the wish has led it elsewhere
        occasion = before;
        if (before->Resumed()) return;
        occasion = nullptr;
    }
    before->End();
}

/// Who is led holds no place. False while it gets up.
bool FamilyNpc::StepOut()
{
    if (seatWeight > 0 || (phase == FamilyPhase::Aligning && seatTransitionStarted)) return Leave(nullptr), false;
    if (!point && !pending && phase != FamilyPhase::Yielding) return true;
    ReleasePoint();
    ReleasePending();
    motor->SetEnabled(true);
    legs.ForgetPath();
    SetPhase(FamilyPhase::Waiting);
    return true;
}

void FamilyNpc::EndOccasion()
{
    if (const auto waits = std::exchange(later, nullptr)) waits->End();
    const std::shared_ptr<Occasion> over = std::exchange(occasion, nullptr);
    if (!over) return;
    over->End();
    if (phase == FamilyPhase::Travelling && !point) SetPhase(FamilyPhase::Waiting);
}

void FamilyNpc::LiveOn(float dt)
{
    switch (phase) {
    case FamilyPhase::Travelling:
        if (phaseTime > LongestTravel) FailPath("Travel timeout; choosing another task");
        else if (legs.Travel(point->approach->Position(), 0.09f, dt)) BeginInteraction();
        break;
    case FamilyPhase::Aligning: Align(dt); break;
    case FamilyPhase::Active: BeActive(dt); break;
    case FamilyPhase::Leaving:
        if (phaseTime > LongestExit) FailPath("Exit obstructed");
        else GetUp(dt);
        break;
    case FamilyPhase::Talking: Converse(dt); break;
    case FamilyPhase::Yielding: Yield(dt); break;
    default: legs.StandStill(dt), Face(activityFacing, dt);
    }

    const bool listening = Clock().Now() < lookUntil;
    if (desk) desk->SetFamilySeat(point && point->activity == FamilyActivity::Desk ? seatWeight : 0, listening);
}

void FamilyNpc::BeActive(float dt)
{
    remaining -= dt;
    const bool inBed = point == nightRestPoint;
    if ((inBed && SleepDue()) || (point == home && NightGaming())) remaining = std::max(remaining, 5.f);
    else if (inBed) remaining = 0;
    if (Celebrating()) {
        remaining = std::max(remaining, 5.f);
        activityFacing = point->Facing();    // the fireworks move
    }
    Face(activityFacing, dt);
    if (remaining > 0) return;
    completedActivities++;
    lately.Remember(point->pointId, point->householdZone);
    Leave(nullptr);
}

void FamilyNpc::SetPhase(FamilyPhase next)
{
    const bool talksOn = next == FamilyPhase::Talking && busyAt && busyAt->seated;    // with the thing in hand
    phase = next;
    phaseTime = 0;
    if (next != FamilyPhase::Aligning && next != FamilyPhase::Leaving) ShowTransition(false);
    if (!talksOn) BeBusy(next == FamilyPhase::Active ? point.Get() : nullptr);
}

void FamilyNpc::Wait(const std::string& reason)
{
    ReleasePoint();
    ReleasePending();
    seatWeight = 0;
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Waiting);
    lastRecovery = reason;
    nextChoice = Clock().Now() + Dice.Between(1.1f, 2.4f);
    legs.ForgetPath();
    activityFacing = OpenFacing(object.Rotation());
}

void FamilyNpc::Rest(float seconds)
{
    SetPhase(FamilyPhase::Waiting);
    activityFacing = object.Rotation();
    nextChoice = Clock().Now() + seconds;
}

void FamilyNpc::ReleasePoint()
{
    BeBusy(nullptr);
    ShowTransition(false);
    if (std::exchange(seatCapsuleSuppressed, false) && capsule) capsule->SetEnabled(true);
    if (point) point->Release(*this);
    point = nullptr;
}

void FamilyNpc::ReleasePending()
{
    if (pending && pending != point) pending->Release(*this);
    pending = nullptr;
}

std::string FamilyNpc::Status() const
{
    if (Riding()) return "On a long drive";
    switch (phase) {
    case FamilyPhase::Following: return "Walking together";
    case FamilyPhase::Talking: return "Talking";
    case FamilyPhase::Waiting: return "Taking a moment";
    case FamilyPhase::Yielding: return "Giving way";
    default: return !point ? "Free" : phase == FamilyPhase::Travelling ? "Going to " + point->label : point->label;
    }
}

bool FamilyNpc::IsPrivate() const
{
    return point && (point->activity == FamilyActivity::Privacy || (point->reclined && seatWeight > 0.2f));
}

float FamilyNpc::Clearance() const { return capsule ? capsule->Radius() * std::fabs(object.Scale().x) : 0.25f; }

Vec3 FamilyNpc::OccupancyPosition() const
{
    const Vec3 here = object.Position();
    if (!point || !point->seated || seatWeight <= 0.5f) return here;
    const Vec3 seat = point->seat->Position();
    return {seat.x, here.y, seat.z};
}

bool FamilyNpc::VisibleFrom(Vec3 eye) const
{
    const Vec3 goal = head ? head->Position() : object.Position() + Up;
    const float length = Distance(eye, goal) - 0.15f;
    if (length <= 0) return true;
    const auto hides = [&](const Physics::Collider& c) {    // people don't, nor what it leans on
        return c.Form() != Physics::Shape::Walker && !(point && point->IsContact(c));
    };
    return !Physics::Space::Of(world).Ray(eye, Normal(goal - eye), length, {Physics::WorldLayers, false, hides});
}

}
