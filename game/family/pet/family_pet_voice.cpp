#include "engine/audio/mixer.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/pet/family_pet.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float BarksWithin = 8, WhinesWithin = 10;    // metres from the player

}

/// Never the same one twice in a row.
Asset<Audio::Clip> FamilyPet::Another(const Clips& clips, int& last)
{
    const int count = int(clips.size());
    int index = Dice.Below(count);
    if (index == last && count > 1) index = (index + 1) % count;
    if (clips[std::size_t(index)]) last = index;
    return clips[std::size_t(index)];
}

/// near: in a conversation, as loud wherever he stands.
void FamilyPet::MakeSound(const Asset<Audio::Clip>& clip, float pitch, float volume, bool near)
{
    voice->placed = near ? 0 : 1;
    voice->priority = near ? 32 : 180;
    voice->clip = clip;
    voice->pitch = pitch;
    voice->volume = volume;
    voice->Play();
}

bool FamilyPet::MayMakeSound() const
{
    return voice && !voice->Playing() && Clock().Now() >= nextVoice && family->player && !family->ConversationActor() &&
           family->Subtitle().empty();
}

bool FamilyPet::TryBark()
{
    const double now = Clock().Now();
    if (!ready || suspended || Clock().scale <= 0 || Audio::Mixer::Of(world).paused || !family->Ready() ||
        !MayMakeSound() || barks.empty() || now < nextBark || family->PlayerInteractionBlocked())
        return false;
    Object& player = family->player->object;
    if (!family->Inside(player.Position()) || !PlayerWithin(BarksWithin) || !ClearSight(player)) return false;
    const auto clip = Another(barks, lastBark);
    if (!clip) return false;
    visitor = player, visitingFamily = nullptr;
    SetPause(PetActivity::Bark, float(clip->Length()) + 0.7f, false);
    MakeSound(clip, Dice.Between(0.98f, 1.03f), Dice.Between(0.38f, 0.48f));
    nextVoice = now + Dice.Between(35, 55);
    nextBark = now + Dice.Between(65, 110);
    return true;
}

void FamilyPet::TryWhine()
{
    if (!MayMakeSound() || whines.empty() || !visitor || !PlayerWithin(WhinesWithin) || !ClearSight(*visitor) ||
        !ClearSight(family->player->object))
        return;
    const auto clip = Another(whines, lastWhine);
    if (!clip) return;
    MakeSound(clip, Dice.Between(0.97f, 1.04f), Dice.Between(0.32f, 0.44f));
    nextVoice = Clock().Now() + Dice.Between(40, 65);
}

/// Waits until the last one has ended and the clip is there.
void FamilyPet::PlayReplySound(bool soft)
{
    const Clips& clips = soft ? whines : barks;
    if (!voice || clips.empty()) return;
    pendingSound = Another(clips, soft ? lastWhine : lastBark);
    if (!pendingSound) return;
    pendingSound->Load();
    pendingSoundSoft = soft;
    soundDeadline = Clock().Real() + 4;
    nextVoice = nextBark = Clock().Now() + 20;
    TickReplySound();
}

void FamilyPet::TickReplySound()
{
    if (!pendingSound) return;
    const auto state = pendingSound->Now();
    const double now = Clock().Now();
    if (state == Audio::Clip::State::Failed || Clock().Real() > soundDeadline) return pendingSound = {}, void();
    if (now < nextSound || state != Audio::Clip::State::Loaded) return;
    MakeSound(pendingSound, Dice.Between(0.97f, 1.04f), pendingSoundSoft ? 0.68f : 0.78f, true);
    nextSound = now + pendingSound->Length() + 0.15;
    if (awaitsReply) repliesReadyAt = std::max(repliesReadyAt, nextSound);
    pendingSound = {};
}

}
