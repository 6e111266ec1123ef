#include "game/family/family_npc.h"

#include "engine/maths/ground.h"
#include "engine/render/camera.h"
#include "game/character/filming.h"
#include "game/character/third_person_motor.h"
#include "game/family/family_life.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double ApproachLasts = 14, ApproachPause = 35, LinePause = 100;                      // seconds
constexpr float NoticesWithin = 7, StopsWithin = 2.5f, SpeaksWithin = 2.6f, SeenWithin = 6;    // metres
constexpr float Margin = 0.08f;                                        // of the picture, where nobody counts as seen
constexpr float BehindSelfie = 1.8f, BeforeLens = 2, Aside = 0.75f;    // metres from the player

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
    const Vec3 seen = camera->Lens()->ToView(head->Position());
    const bool inPicture = seen.z > 0 && seen.x >= Margin && seen.x <= 1 - Margin && seen.y >= Margin &&
                           seen.y <= 1 - Margin && Distance(head->Position(), lens.Position()) <= SeenWithin;
    if (!inPicture || !VisibleFrom(lens.Position())) return;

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
    nextVlogAttempt = Clock().Now() + ApproachPause;
    const auto comes = [](const Ref<FamilyNpc>& other) { return other && other->vlogApproachUntil > 0; };
    if (std::ranges::any_of(life->actors, comes)) return;
    const Vec3 spot =
        player.Position() + player.Rotation() * Vec3{Aside, 0, camera.Selfie() ? -BehindSelfie : BeforeLens};
    const auto floor = Navigation::Map::Of(world).Nearest(spot, 0.65f, Navigation::AllAreas);
    if (!floor || HeightBetween(*floor, object.Position()) > 0.5f || !Reachable(*floor) ||
        !VisibleFrom(camera.Lens()->object.Position()))
        return;
    ReleasePoint();
    vlogGoal = *floor;
    vlogApproachUntil = Clock().Now() + ApproachLasts;
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Travelling);
    ForgetPath();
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
    const Vec3 player = life->player->object.Position();
    if (!recordedSession && Distance(object.Position(), player) > StopsWithin) {
        Travel(vlogGoal, 0.18f, dt);
        return true;
    }
    StandStill(dt);
    Look(&camera->Lens()->object, 2);
    Face(Engine::Look(Flat(player - object.Position())), dt);
    return true;
}

}
