#include "game/family/household/family_life.h"

#include "engine/data/text.h"
#include "game/base/loading.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"
#include "game/family/speech/family_dialogue_voice.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float SecondsPerLetter = 0.06f;
constexpr float AfterRecording = 0.2f, ShortestLine = 1;    // seconds

}

float FamilyLife::ReadingTime(const std::string& line, float longest)
{
    return Hold(SecondsPerLetter * float(Text::Length(line)), 1.5f, longest);
}

bool FamilyLife::MaySpeak(const FamilyNpc* member, const std::string& line) const
{
    return !Loading && Live() && member && member->Live() && member->profile && !line.empty() && subtitle.empty() &&
           (!talk || IsConversing(*member));
}

bool FamilyLife::Speak(FamilyNpc& member, const std::string& line, float seconds)
{
    if (ActivePetConversation || !MaySpeak(&member, line)) return false;
    const float length = voice ? voice->Play(member, line) : 0;
    Show(&member, line, length > 0 ? length + AfterRecording : seconds);
    return true;
}

bool FamilyLife::SpeakSynth(FamilyNpc* member, const std::string& line, Asset<Audio::Clip> clip,
                            FamilySpeechTrack track)
{
    if (!MaySpeak(member, line)) {
        Release(clip);
        return false;
    }
    float length = 0;
    if (voice) length = voice->PlaySynth(member, clip, std::move(track));
    else Release(clip);
    Show(member, line, length > 0 ? length + AfterRecording : ReadingTime(line, 5));
    return true;
}

bool FamilyLife::SpeakPlayer(const std::string& line)
{
    if (Loading || !Live() || !ready || !player || !player->object.InPlay() || Text::Blank(line) || !subtitle.empty())
        return false;
    const float length = voice ? voice->PlayPlayer(player->object, playerHead.Get(), playerVoiceBank.Get(), line) : 0;
    Show(nullptr, line, length > 0 ? length + AfterRecording : ReadingTime(line, 4));
    return true;
}

bool FamilyLife::PlayerHasRecorded(const std::string& line) const
{
    return playerVoiceBank && playerVoiceBank->Find("tavren", line);
}

/// No member: the player speaks.
void FamilyLife::Show(FamilyNpc* member, const std::string& line, float seconds)
{
    playerSpeaker = !member;
    speakerActor = member;
    speaker = member ? member->profile->displayName : "Tavren";
    subtitle = line;
    dialogueDuration = std::max(seconds, ShortestLine);
    subtitleUntil = Clock().Now() + dialogueDuration;
    DialogueChanged();
}

/// A line stays as long as it is heard, and goes at once with its speaker.
void FamilyLife::ExpireDialogue()
{
    if (subtitle.empty()) return;
    const bool there = playerSpeaker ? player && player->object.InPlay() : speakerActor && speakerActor->Live();
    if (!there || (Clock().Now() >= subtitleUntil && !(voice && voice->Active()))) ClearDialogue();
}

void FamilyLife::ClearDialogue()
{
    if (voice) voice->Stop();
    playerSpeaker = false;
    speakerActor = nullptr;
    speaker.clear();
    subtitle.clear();
    dialogueDuration = 0;
    DialogueChanged();
}

void FamilyLife::StopSpeaking(const FamilyNpc& member)
{
    if (speakerActor.Get() == &member && !talk) ClearDialogue();
}

void FamilyLife::StopPlayerSpeaking()
{
    if (IsPlayerSpeaking()) ClearDialogue();
}

}
