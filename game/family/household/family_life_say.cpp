#include "game/family/household/family_life.h"

#include "game/family/members/family_npc.h"
#include "game/family/voice/synthesis.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double ForSilence = 6, ForSpeech = 8;    // seconds that a line waits
using Pairs = std::initializer_list<std::pair<std::string_view, std::string_view>>;

std::string Replaced(std::string text, Pairs pairs)
{
    for (const auto& [from, to] : pairs)
        for (std::size_t at = 0; (at = text.find(from, at)) != text.npos; at += to.size())
            text.replace(at, from.size(), to);
    return text;
}

/// Lines are written as a woman says them.
std::string Masculine(const std::string& text)
{
    return Replaced(text, {{"ती हूँ", "ता हूँ"}, {"रही हूँ", "रहा हूँ"}, {"गई", "गया"}, {"आई!", "आया!"}, {"थी", "था"}});
}
std::string MasculineRoman(const std::string& text)
{
    return Replaced(text, {{"ti hoon", "ta hoon"}, {"rahi hoon", "raha hoon"}, {"gayi", "gaya"}, {"aayi!", "aaya!"}});
}

/// What comes back from a voice, maybe after nobody waits for it any more.
struct Spoken {
    Asset<Audio::Clip> clip;
    FamilySpeechTrack track;
    bool done = false, late = false;

    void Take(const Asset<Audio::Clip>& made, FamilySpeechTrack with)
    {
        done = true;
        if (late) return Release(made);
        clip = made;
        track = std::move(with);
    }
};

}

void FamilyLife::SayLine(FamilyNpc* member, const std::string& devanagari, const std::string& romanized)
{
    if (!member || devanagari.empty()) return;
    const bool male = member->brain && member->brain->male;
    Start(
        SayWhenFree(*member, male ? Masculine(devanagari) : devanagari, male ? MasculineRoman(romanized) : romanized));
}

Sequence FamilyLife::SayWhenFree(Ref<FamilyNpc> member, std::string devanagari, std::string romanized)
{
    double until = Clock().Now() + ForSilence;
    const auto mayNotYet = [&] { return !subtitle.empty() || (talk && talk->actor != member); };
    while (Clock().Now() < until && mayNotYet()) co_await NextFrame();
    if (!subtitle.empty() || !member) co_return;

    const bool recorded =
        member->voiceBank && member->profile && member->voiceBank->Find(member->profile->actorId, romanized);
    const auto spoken = std::make_shared<Spoken>();
    if (!recorded && member->brain)
        Synthesise(world, *member->brain, devanagari,
                   [spoken](auto clip, auto track) { spoken->Take(clip, std::move(track)); });
    else spoken->done = true;
    until = Clock().Now() + ForSpeech;
    while (!spoken->done && Clock().Now() < until) co_await NextFrame();
    spoken->late = true;
    if (spoken->clip) SpeakSynth(member.Get(), romanized, spoken->clip, spoken->track);    // refused: it ends the clip
    else if (member) Speak(*member, romanized, ReadingTime(romanized, 4));
}

}
