#include "engine/maths/ground.h"
#include "engine/render/camera.h"
#include "game/character/filming.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/camera_guest.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double ApproachPause = 35, RetryPause = 3, LinePause = 100;    // seconds
constexpr float NoticesWithin = 7, SpeaksWithin = 2.6f;                  // metres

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
    const bool coming = IsAt(Occasion::Camera);
    const bool speaksWalking = profile->voiceDialogue && profile->voiceDialogue->ready;
    const bool busyWalking = phase == FamilyPhase::Travelling && !coming && !speaksWalking;
    if (IsPrivate() || recordedSession || now < recordingAfter || phase == FamilyPhase::Aligning ||
        phase == FamilyPhase::Leaving || busyWalking || !camera->Lens())
        return;
    if (!coming && now >= nextVlogAttempt && !SleepDue() && CanBreak() && seatWeight < 0.01f) ApproachCamera(*camera);
    const Object& lens = camera->Lens()->object;
    const Vec3 player = life->player->object.Position();
    auto* guest = On<CameraGuest>();
    if ((guest && Distance(object.Position(), player) > SpeaksWithin) || !head) return;
    if (!CameraGuest::Seen(*camera->Lens(), head->Position()) || !VisibleFrom(lens.Position())) return;

    const int line =
        FamilyVoiceBank::SelectVariant(voiceBank.Get(), profile->actorId, profile->recordingLines, recordingIndex);
    if (line < 0 || !life->Speak(*this, profile->recordingLines[std::size_t(line)])) return;
    recordingIndex = line + 1;
    recordedSession = true;
    if (guest) guest->HasSpoken();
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
    const auto comes = [](const Ref<FamilyNpc>& other) { return other && other->IsAt(Occasion::Camera); };
    if (std::ranges::any_of(life->actors, comes)) return;
    const auto spot = CameraGuest::FindPlace(*this, camera);
    if (!spot || !VisibleFrom(camera.Lens()->object.Position())) return;
    nextVlogAttempt = Clock().Now() + ApproachPause;
    if (!Begin<CameraGuest>(*spot)) return;
    ReleasePoint();
    SetOut();
}

}
