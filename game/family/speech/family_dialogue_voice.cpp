#include "game/family/speech/family_dialogue_voice.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "game/family/members/family_npc.h"
#include "game/family/speech/family_mouth_rig.h"

namespace KelboGame::Family {

using namespace Engine;
using Audio::Clip;

COMPONENT(FamilyDialogueVoice)

namespace {

constexpr double LongestLoading = 8;    // real seconds
constexpr double MouthRate = 30;        // times a second

}

bool FamilyDialogueVoice::Usable() const { return Live() && source && source->Live(); }

bool FamilyDialogueVoice::Active() const
{
    return (actor || player) && source && (loading || paused || source->Playing());
}

float FamilyDialogueVoice::RemainingSeconds() const
{
    if (!Active() || !source->clip) return 0;
    const Clip& clip = *source->clip;
    return std::max(0.f, float(clip.Length() - double(source->At()) / clip.Rate()));
}

float FamilyDialogueVoice::Play(FamilyNpc& member, const std::string& subtitle)
{
    Stop();
    if (!member.profile) return 0;
    const FamilyVoiceBank* bank = member.voiceBank.Get();
    const float length = Begin(bank ? bank->Find(member.profile->actorId, subtitle) : nullptr,
                               member.Head() ? *member.Head() : member.object);
    if (length > 0) actor = member;
    return length;
}

float FamilyDialogueVoice::PlayPlayer(Object& who, Object* playerHead, const FamilyVoiceBank* bank,
                                      const std::string& subtitle)
{
    Stop();
    if (!who.InPlay()) return 0;
    const float length = Begin(bank ? bank->Find("tavren", subtitle) : nullptr, playerHead ? *playerHead : who);
    if (length > 0) player = who;
    return length;
}

float FamilyDialogueVoice::PlaySynth(FamilyNpc* member, Asset<Clip> clip, FamilySpeechTrack track)
{
    Stop();
    const FamilyVoiceLine line{.clip = clip, .speech = std::move(track)};
    const float length = member ? Begin(&line, member->Head() ? *member->Head() : member->object) : 0;
    if (length > 0) actor = member, ownedClip = true;
    else Release(clip);
    return length;
}

float FamilyDialogueVoice::Begin(const FamilyVoiceLine* line, Object& speaker)
{
    if (!Usable() || !line || !line->clip) return 0;
    const Clip& clip = *line->clip;
    clip.Load();
    const auto length = float(clip.Length());
    if (clip.Now() == Clip::State::Failed || length <= 0) return 0;

    releaseClip = line->releaseAfterPlayback;
    head = speaker;
    mouth = speaker.Above<FamilyMouthRig>();
    speech = line->speech;
    cueCursor = 0;
    lastMouthTick = -1;
    source->object.SetPosition(speaker.Position());
    source->clip = line->clip;
    source->loop = false;
    source->pitch = 1;
    source->doppler = 0;
    source->volume = Hold01(line->volume);
    loading = clip.Now() != Clip::State::Loaded;
    loadDeadline = Clock().Real() + LongestLoading;
    if (!loading) source->Play();
    return length;
}

void FamilyDialogueVoice::Stop()
{
    if (mouth) mouth->ResetMouth();
    mouth = nullptr;
    speech = {};
    if (source) {
        source->Stop();
        const Asset<Clip> clip = std::exchange(source->clip, {});
        if (releaseClip && clip) clip->Unload();
        if (ownedClip) Release(clip);
    }
    actor = nullptr;
    player = head = nullptr;
    releaseClip = ownedClip = paused = loading = false;
}

void FamilyDialogueVoice::Frame()
{
    const bool speakerThere = actor ? actor->Live() : player && player->InPlay();
    if (!speakerThere || !Usable()) {
        if (head || (source && source->clip)) Stop();
        return;
    }
    const bool still = Clock().scale <= 0 || Audio::Mixer::Of(world).paused;
    if (!loading) {
        if (still == paused) return;
        paused = still;
        still ? source->Pause() : source->Resume();
        return;
    }
    const Clip::State state = source->clip ? source->clip->Now() : Clip::State::Failed;
    if (state == Clip::State::Failed || Clock().Real() > loadDeadline) return Stop();
    if (state != Clip::State::Loaded || still) return;
    loading = false;
    source->Play();
}

void FamilyDialogueVoice::LateFrame()
{
    if (head && source) source->object.SetPosition(head->Position());
    if (mouth) MoveMouth();
}

void FamilyDialogueVoice::MoveMouth()
{
    const bool heard = source && source->clip && source->Playing() && !loading && !paused;
    if (!heard || Clock().scale <= 0 || Audio::Mixer::Of(world).paused) return mouth->ResetMouth();
    const auto tick = std::int64_t(Clock().Unscaled() * MouthRate);
    if (std::exchange(lastMouthTick, tick) == tick || speech.cues.empty()) return;
    const double seconds = double(source->At()) / source->clip->Rate();
    mouth->Apply(speech.Sample(float(seconds), cueCursor), Render::Camera::Main(world));
}

}
