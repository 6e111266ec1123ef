#include "game/family/members/family_npc.h"

#include "engine/maths/ground.h"
#include "engine/render/camera.h"
#include "game/character/filming.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double ApproachLasts = 14, ApproachPause = 35, RetryPause = 3, LinePause = 100;    // seconds
constexpr float NoticesWithin = 7, SpeaksWithin = 2.6f, SeenWithin = 6;                      // metres
constexpr float Margin = 0.08f, WellIn = 0.25f;         // of the picture: where nobody counts as seen, or stands well
constexpr float BehindSelfie = 1.8f, BeforeLens = 2;    // metres from the player
constexpr float BesideHim = 0.75f, Aside = 0.35f;       // of the way from the middle of the picture to its side

bool InPicture(const Render::Camera& lens, Vec3 head, float margin)
{
    const Vec3 seen = lens.ToView(head);
    return seen.z > 0 && std::min(seen.x, seen.y) >= Margin && std::max(seen.x, seen.y) <= 1 - Margin &&
           seen.x >= margin && seen.x <= 1 - margin && Distance(head, lens.object.Position()) <= SeenWithin;
}

/// On the ground, where the picture shows whoever stands there: beside the player's head, or before him.
Vec3 PlaceInPicture(const Character::Filming& camera, Vec3 player, float side)
{
    const Render::Camera& lens = *camera.Lens();
    const Vec3 eye = lens.object.Position(), ahead = Normal(Flat(lens.object.Rotation() * Forward));
    const float apart = Length(Flat(eye - player)), edge = std::tan(lens.fieldOfView / DegreesPerRadian / 2);
    const float away = camera.Selfie() ? apart + BehindSelfie : std::max(BeforeLens - apart, 1.f);
    const float aside = side * edge * lens.Aspect() * (camera.Selfie() ? BesideHim : Aside);
    return Vec3{eye.x, player.y, eye.z} + (ahead + Cross(Up, ahead) * aside) * away;
}

}

/// Who is filmed comes into the picture and says something, once in each recording.
void FamilyNpc::RecordingReaction()
{
    const Character::Filming* camera = life->Camera();
    if (!camera || !camera->Recording()) {
        recordedSession = false;
        return;
    }
    const double now = Clock().Now();
    const bool coming = vlogApproachUntil > 0;
    if (IsPrivate() || recordedSession || now < recordingAfter || phase == FamilyPhase::Aligning ||
        phase == FamilyPhase::Leaving || (phase == FamilyPhase::Travelling && !coming) || !camera->Lens())
        return;
    if (!coming && now >= nextVlogAttempt && !SleepDue() && CanBreak() && seatWeight < 0.01f) ApproachCamera(*camera);
    const Object& lens = camera->Lens()->object;
    const Vec3 player = life->player->object.Position();
    if ((vlogApproachUntil > 0 && Distance(object.Position(), player) > SpeaksWithin) || !head) return;
    if (!InPicture(*camera->Lens(), head->Position(), Margin) || !VisibleFrom(lens.Position())) return;

    const int line =
        FamilyVoiceBank::SelectVariant(voiceBank.Get(), profile->actorId, profile->recordingLines, recordingIndex);
    if (line < 0 || !life->Speak(*this, profile->recordingLines[std::size_t(line)])) return;
    recordingIndex = line + 1;
    recordedSession = true;
    recordingAfter = now + LinePause;
    Look(&camera->Lens()->object, life->DialogueDuration());
}

void FamilyNpc::ApproachCamera(const Character::Filming& camera)
{
    const Object& player = life->player->object;
    if (Distance(object.Position(), player.Position()) > NoticesWithin ||
        HeightBetween(object.Position(), player.Position()) > 0.5f)
        return;
    nextVlogAttempt = Clock().Now() + RetryPause;
    const auto comes = [](const Ref<FamilyNpc>& other) { return other && other->vlogApproachUntil > 0; };
    if (std::ranges::any_of(life->actors, comes)) return;
    const auto spot = PlaceBeforeCamera(camera);
    if (!spot || !VisibleFrom(camera.Lens()->object.Position())) return;
    nextVlogAttempt = Clock().Now() + ApproachPause;
    ReleasePoint();
    vlogGoal = *spot;
    vlogApproachUntil = Clock().Now() + ApproachLasts;
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Travelling);
    legs.ForgetPath();
}

/// Where it stands, if that is well in the picture; else the nearer one of the two places beside the middle.
std::optional<Vec3> FamilyNpc::PlaceBeforeCamera(const Character::Filming& camera)
{
    const Vec3 own = object.Position(), player = life->player->object.Position();
    if (head && Distance(own, player) < SpeaksWithin && InPicture(*camera.Lens(), head->Position(), WellIn)) return own;
    std::optional<Vec3> best;
    for (const float side : {-1.f, 1.f}) {
        const auto floor =
            Navigation::Map::Of(world).Nearest(PlaceInPicture(camera, player, side), 0.65f, Navigation::AllAreas);
        if (!floor || HeightBetween(*floor, own) > 0.5f || !legs.Reachable(*floor)) continue;
        if (!best || Distance(*floor, own) < Distance(*best, own)) best = floor;
    }
    return best;
}

/// A step of the way into the picture. False when it goes on with what it does.
bool FamilyNpc::StandBeforeCamera(float dt)
{
    if (Following()) {
        vlogApproachUntil = 0;
        return false;
    }
    const Character::Filming* camera = life->Camera();
    const char* over = nullptr;
    if (!camera || !camera->Recording() || !camera->Lens() || Clock().Now() > vlogApproachUntil || SleepDue())
        over = "Returning from the vlog";
    else if (recordedSession && !Speaking()) over = "Vlog greeting finished";
    if (over) {
        vlogApproachUntil = 0;
        Wait(over);
        return true;
    }
    if (!legs.Travel(vlogGoal, 0.18f, dt)) return true;
    legs.StandStill(dt);
    Look(&camera->Lens()->object, 2);
    Face(Engine::Look(Flat(camera->Lens()->object.Position() - object.Position())), dt);
    return true;
}

}
