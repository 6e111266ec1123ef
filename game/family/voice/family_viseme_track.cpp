#include "game/family/voice/family_viseme_track.h"

#include "engine/data/letters.h"

#include <algorithm>
#include <cmath>

namespace KelboGame::Family::FamilyVisemeTrack {

using namespace Engine;

namespace {

constexpr int EnvelopeRate = 30;
constexpr float Faintest = 1e-4f;                    // of all sounds
constexpr float Voiced = 0.08f, FullyOpen = 0.6f;    // shares of the loudest moment
constexpr float Bend = 0.7f;                         // lifts soft sounds

struct Group {
    std::u16string_view letters;
    std::initializer_list<Entry> entries;
};
const Group groups[] = {
    {u" ", {{0, 0.25f}}},
    {u"!,.?।", {{0, 1.1f}}},
    {u"\u0901\u0902", {{'B', 0.3f}}},
    {u"अआ\u093E", {{'D', 0.9f}}},
    {u"इईए\u093F\u0940\u0947", {{'B', 0.7f}}},
    {u"उऊ\u0941\u0942", {{'F', 0.75f}}},
    {u"ऐ\u0948", {{'C', 0.8f}}},
    {u"ओऔ\u0949\u094B\u094C", {{'E', 0.8f}}},
    {u"पफबभम", {{'A', 0.55f}, {'C', 0.7f}}},
    {u"टठडढतथदधनल", {{'H', 0.45f}, {'C', 0.6f}}},
    {u"व", {{'G', 0.5f}, {'C', 0.6f}}},
    {u"\u093C\u094D", {}},    // they belong to the letter before
};

std::vector<float> Levels(std::span<const float> samples, int rate)
{
    std::vector<float> levels(std::size_t(std::ceil(float(samples.size()) / float(rate) * EnvelopeRate)));
    const auto hop = std::size_t(rate / EnvelopeRate);
    for (std::size_t i = 0; i < levels.size(); i++) {
        double power = 0;
        const std::size_t first = i * hop, last = std::min(samples.size(), first + hop);
        for (std::size_t k = first; k < last; k++) power += double(samples[k]) * samples[k];
        levels[i] = float(std::sqrt(power / double(std::max<std::size_t>(1, last - std::min(first, last)))));
    }
    return levels;
}

}

void Classify(char16_t letter, std::vector<Entry>& entries)
{
    for (const Group& group : groups)
        if (group.letters.find(letter) != group.letters.npos) {
            entries.insert(entries.end(), group.entries);
            return;
        }
    if (letter >= u'\u0915' && letter <= u'\u0939') entries.insert(entries.end(), {{'B', 0.4f}, {'C', 0.55f}});
    else if (Letters::KindOf(letter) == Letters::Kind::Letter) entries.push_back({'C', 0.35f});
}

FamilySpeechTrack Build(std::string_view text, std::span<const float> samples, int rate)
{
    FamilySpeechTrack track;
    track.duration = float(samples.size()) / float(rate);
    track.envelopeRate = EnvelopeRate;
    const std::vector<float> levels = Levels(samples, rate);
    const float peak = levels.empty() ? Faintest : std::max(Faintest, std::ranges::max(levels));
    for (const float level : levels)
        track.envelope.push_back(std::uint8_t(std::pow(std::min(1.f, level / (FullyOpen * peak)), Bend) * 255));

    // He speaks from the first loud moment to the last one.
    const auto isVoiced = [peak](float level) { return level > Voiced * peak; };
    const auto first = std::ranges::find_if(levels, isVoiced);
    const auto last = std::find_if(levels.rbegin(), levels.rend(), isVoiced).base();
    const bool silent = first == levels.end();
    float cursor = silent ? 0 : float(first - levels.begin()) / EnvelopeRate;
    const float end = float(silent ? levels.size() : std::size_t(last - levels.begin())) / EnvelopeRate;

    std::vector<Entry> entries;
    for (const char16_t letter : Letters::Wide(text, Letters::Form::Composed)) Classify(letter, entries);
    float weight = 0;
    for (const Entry& entry : entries) weight += entry.weight;
    const float step = weight > 0 ? (end - cursor) / weight : 0;
    for (const Entry& entry : entries) {
        const float next = cursor + step * entry.weight;
        if (entry.shape) track.cues.push_back({cursor, next, entry.shape});
        cursor = next;
    }
    return track;
}

}
