#include "game/family/voice/family_neural_tts.h"

#include "engine/data/asset.h"
#include "engine/data/files.h"
#include "engine/data/letters.h"
#include "engine/data/text.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>
#include <sstream>

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr std::u16string_view Marks = u",.।?!", Blanks = u" \t\n\r";
constexpr float Silence = 1e-12f;

// Decibels below the loudest moments.
constexpr float Speech = 38, Open = 45, Counted = 35;

constexpr float Loudness = -20, Peak = 0.89f;    // decibels; share of the full scale
constexpr double Shelf = 3000;                   // hertz

float Decibels(double power) { return 10 * std::log10(float(power) + Silence); }

/// Whole runs of Devanagari that stand among the fixes are replaced.
std::string Mended(std::string_view text)
{
    const auto devanagari = [](char16_t letter) { return letter >= 0x900 && letter <= 0x97F && letter != u'।'; };
    const std::u16string from = Letters::Wide(text, Letters::Form::Composed);
    std::string mended;
    for (std::size_t at = 0; at < from.size();) {
        std::size_t end = at;
        while (end < from.size() && devanagari(from[end]) == devanagari(from[at])) end++;
        const std::string run = Letters::Narrow(from.substr(at, end - at));
        const auto fix = FamilyNeuralTts::fixes.find(run);
        mended += fix == FamilyNeuralTts::fixes.end() ? run : fix->second;
        at = end;
    }
    return mended;
}

/// How far the gate is open in each frame: as far as there is speech around it.
std::vector<float> Gate(const std::vector<float>& levels, float open, float floor)
{
    constexpr int Around = 4;
    const int frames = int(levels.size());
    std::vector<float> gains(levels.size());
    for (int i = 0; i < frames; i++) {
        const auto begin = levels.begin() + std::max(0, i - Around),
                   end = levels.begin() + std::min(frames, i + Around + 1);
        const auto loud = std::count_if(begin, end, [open](float level) { return level > open; });
        gains[std::size_t(i)] = std::min(1.f, std::max(floor, float(loud) / (2 * Around + 1) * 1.6f));
    }
    return gains;
}

}

FamilyNeuralTts* FamilyNeuralTts::ForSpeaker(World& world, const std::string& actorId)
{
    auto* voice = world.First<FamilyNeuralTts>();
    return voice && voice->Has(actorId) ? voice : nullptr;
}

FamilyNeuralTts& FamilyNeuralTts::Ensure(World& world)
{
    if (auto* there = world.First<FamilyNeuralTts>()) return *there;
    Object& home = world.Create("Family Neural TTS");
    world.scenes.Keep(home);
    return home.Add<FamilyNeuralTts>();
}

Sequence FamilyNeuralTts::RequestWhenReady(std::string actorId, std::string text, float rate, SpeechDone done)
{
    while (preparing) co_await NextFrame();
    if (!Request(actorId, text, rate, done)) done({}, {});
}

void FamilyNeuralTts::ReadPackInfo(const std::string& build)
{
    if (packSpeakers) return;
    packSpeakers.emplace();
    packVersion = build;
    const std::string file = Assets::Find("FamilyVoicePack", ".txt");
    std::istringstream lines(file.empty() ? "" : Files::Read(file).value_or(""));
    bool first = true;
    for (std::string line; std::getline(lines, line);) {
        if (line.ends_with('\r')) line.pop_back();
        if (line.empty()) continue;
        if (std::exchange(first, false)) packVersion = line;
        else packSpeakers->insert(Text::Lower(line));
    }
}

std::string FamilyNeuralTts::Clean(std::string_view text)
{
    const std::string mended = fixes.empty() ? std::string(text) : Mended(text);
    std::u16string clean;
    const auto last = [&clean](std::u16string_view among) {
        return !clean.empty() && among.find(clean.back()) != among.npos;
    };
    const auto add = [&](char16_t letter) {
        const bool mark = Marks.find(letter) != Marks.npos, blank = Blanks.find(letter) != Blanks.npos;
        while (mark && last(Blanks)) clean.pop_back();
        if ((mark && last(Marks)) || (blank && (clean.empty() || last(Blanks)))) return;
        clean += blank ? u' ' : letter;
    };
    for (const char16_t letter : Letters::Wide(mended, Letters::Form::Composed)) {
        if (letter == u'…') add(u','), add(u' ');
        else if (letter < 0xD800 || letter > 0xDFFF) add(letter);    // no pictures
    }
    while (last(Blanks)) clean.pop_back();
    if (!clean.empty() && !last(Marks)) clean += u'।';
    return Letters::Narrow(clean);
}

std::vector<float> FamilyNeuralTts::Polish(const std::vector<float>& samples, int rate)
{
    const int hop = std::max(1, rate / 100), frames = int(samples.size()) / hop;
    if (frames < 8) return samples;
    std::vector<float> levels;
    for (int i = 0; i < frames; i++) {
        double power = 0;
        for (int k = i * hop; k < (i + 1) * hop; k++)
            power += double(samples[std::size_t(k)]) * samples[std::size_t(k)];
        levels.push_back(Decibels(power / hop));
    }
    std::vector<float> sorted = levels;
    std::ranges::sort(sorted);
    const float loudest = sorted[std::size_t(float(frames) * 0.98f)];

    const auto speaks = [&](float level) { return level >= loudest - Speech; };
    const int first = int(std::ranges::find_if(levels, speaks) - levels.begin());
    const int last = int(std::find_if(levels.rbegin(), levels.rend(), speaks).base() - levels.begin()) - 1;
    if (first >= frames - 1 || last <= first) return samples;
    const int begin = std::max(0, first - 2), end = std::min(frames - 1, last + 5);

    const std::vector<float> gate = Gate(levels, loudest - Open, gateFloor);
    const int length = hop * (end - begin + 1), pause = rate / 20, from = begin * hop;
    std::vector<float> polished(std::size_t(length + 2 * pause));
    for (int i = 0; i < length; i++) {
        const float position = float(from + i) / float(hop) - 0.5f;
        const int k = std::clamp(int(position), 0, frames - 1);
        const float now = gate[std::size_t(k)], next = gate[std::size_t(std::min(frames - 1, k + 1))];
        const float gain = now + (next - now) * std::clamp(position - float(k), 0.f, 1.f);
        polished[std::size_t(pause + i)] = gain * samples[std::size_t(from + i)];
    }
    const int fade = std::min(length / 4, rate * 15 / 1000);
    for (int i = 0; i < fade; i++)
        for (const int at : {pause + i, pause + length - 1 - i}) polished[std::size_t(at)] *= float(i) / float(fade);
    Brighten(polished, rate, trebleDb);

    std::vector<float> heard(samples.begin() + from, samples.begin() + from + length);
    Brighten(heard, rate, trebleDb);
    double power = 0;
    int counted = 0;
    for (int i = begin; i <= end; i++) {
        if (levels[std::size_t(i)] <= loudest - Counted) continue;
        const auto start = heard.begin() + (i - begin) * hop;
        power = std::accumulate(start, start + hop, power, [](double sum, float s) { return sum + double(s) * s; });
        counted += hop;
    }
    float peak = 0;
    for (const float sample : polished) peak = std::max(peak, std::abs(sample));
    if (counted == 0 || peak <= 1e-6f) return polished;
    const float gain = std::min(std::pow(10.f, (Loudness - Decibels(power / counted)) / 20), Peak / peak);
    for (float& sample : polished) sample *= gain;
    return polished;
}

/// A shelf of the usual kind.
void FamilyNeuralTts::Brighten(std::vector<float>& samples, int rate, float gainDb)
{
    if (gainDb == 0) return;
    const double a = std::pow(10., gainDb / 40), w = 2 * std::numbers::pi * Shelf / rate, c = std::cos(w);
    const double q = 2 * std::sqrt(a) * std::sin(w) / 2 * std::numbers::sqrt2;
    const double b0 = a * (a + 1 + (a - 1) * c + q), b1 = -2 * a * (a - 1 + (a + 1) * c),
                 b2 = a * (a + 1 + (a - 1) * c - q);
    const double a0 = a + 1 - (a - 1) * c + q, a1 = 2 * (a - 1 - (a + 1) * c), a2 = a + 1 - (a - 1) * c - q;
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (float& sample : samples) {
        const double x = sample, y = (b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2) / a0;
        x2 = std::exchange(x1, x);
        y2 = std::exchange(y1, y);
        sample = float(y);
    }
}

}
