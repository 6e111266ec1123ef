/*
 * Trains a sentence classifier from example sentences and packs it into bytes. Train teaches
 * several pupils one after another, each from its own seed: Taught draws sentences, varies and
 * respells them, turns them into feature rows and feeds shuffled batches to Pupil::Learn. Together
 * then joins the pupils into one wider model with a rounded table. A label is a number here, its
 * place in the sorted Sentences map, so Taught and Together must walk that map in the same order.
 */
#include "tools/intents/training.h"

#include "engine/data/kept_file.h"
#include "engine/maths/random.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/utterance.h"
#include "game/spoken/words.h"
#include "tools/intents/typing.h"

#include <algorithm>
#include <cmath>

using namespace Engine;
using namespace KelboGame::Family;

namespace {

constexpr int Buckets = 16384, Dim = 64, Batch = 128;
constexpr int Pupils = 4;    // who learn alike, and answer together
constexpr float Rate = 0.03f;
constexpr float LatinShare = 0.15f, LatinCries = 0.35f;    // typed in Latin letters

constexpr std::string_view Openings[] = {"अच्छा", "यार",  "सुनो",   "अरे",      "वैसे",   "हां तो", "अच्छा सुनो", "मम्मी",
                                         "दादी", "चाचा", "भाई",   "तो",      "देखो",  "ओके",    "पापा",     "अरे यार",
                                         "हेलो",  "बेटा",  "मिर्वन", "दादा जी", "प्लीज़", "बस"};
constexpr std::string_view Requests[] = {"एक काम करो",      "ज़रा",     "प्लीज़", "तुम",    "आप", "क्या तुम", "क्या आप",
                                         "मैं चाहता हूं कि तुम", "सुनो ज़रा", "जाओ",  "जल्दी से"};
constexpr std::string_view Closings[] = {"ना", "यार", "प्लीज़", "ज़रा",  "जी", "अभी",
                                         "आज", "क्या", "भाई",  "बताओ", "तो", "बेटा"};

/// More of cries for help, and most of what can be about anything.
int LessonsOf(std::string_view intent, std::size_t sentences, const Course& course)
{
    // With each at 40, a broad intent gets 240 lessons a round, a safety intent 160 and the rest
    // 40. The broad list is asked first, so it wins where both match.
    if (course.each == 0) return int(sentences);
    constexpr std::string_view broad[] = {"player_share", "other_question", "other_order", "unknown"};
    const int times = Words::Has(broad, intent) ? 6 : Words::Has(Tables::Safety, intent) ? 4 : 1;
    return times * course.each;
}

constexpr std::string_view Negations[] = {"नहीं", "ना", "मत", "बिना", "nahi", "mat"};

/// As recognisers write them.
constexpr std::pair<std::string_view, std::string_view> Digits[] = {
    {" तीन ", " 3 "}, {" चार ", " 4 "},  {" पांच ", " 5 "},   {" छह ", " 6 "},   {" सात ", " 7 "},    {" आठ ", " 8 "},
    {" दस ", " 10 "}, {" बीस ", " 20 "}, {" पचास ", " 50 "}, {" सौ ", " 100 "}, {" हज़ार ", " 1000 "}};

bool Happens(float chance, Random& dice) { return dice.Between(0, 1) < chance; }
template<class List> auto& One(List& list, Random& dice) { return list[std::size_t(dice.Below(int(std::size(list))))]; }
template<class T> void Shuffle(std::vector<T>& list, Random& dice)
{
    for (std::size_t i = list.size(); i > 1; i--) std::swap(list[i - 1], list[std::size_t(dice.Below(int(i)))]);
}

/// People open and close sentences as they like, and recognisers lose a word.
std::string Varied(const std::string& intent, const std::string& sentence, Random& dice)
{
    if (Words::Has(Tables::Safety, intent) && Happens(0.5f, dice)) return sentence;
    std::string said = sentence;
    if (Happens(0.3f, dice)) {
        const bool asks = intent.starts_with("cmd_") && Happens(0.5f, dice);
        said = std::string(asks ? One(Requests, dice) : One(Openings, dice)) + " " + said;
    }
    if (Happens(0.25f, dice)) said += " " + std::string(One(Closings, dice));
    if (Happens(0.3f, dice)) {
        // The entries of Digits have a space on both sides, so the first and last word can match
        // only with this padding.
        said = " " + said + " ";
        for (const auto& [word, digits] : Digits) Words::Replace(said, word, digits);
    }
    auto words = Words::Split(said);
    if (words.size() > 3 && Happens(0.3f, dice)) {
        const auto lost = words.begin() + dice.Below(int(words.size()));
        if (!Words::Has(Negations, *lost)) words.erase(lost);    // without it he wants the opposite
    }
    return Words::Join(words);
}

/// Numbers that are learned, with what their last steps were like.
struct Weights {
    std::vector<float> value, slope, mean, spread;

    explicit Weights(std::size_t count) : value(count), slope(count), mean(count), spread(count) {}

    void Step(std::size_t from, std::size_t count, float rate)
    {
        float *v = &value[from], *g = &slope[from], *m = &mean[from], *s = &spread[from];
        for (std::size_t i = 0; i < count; i++) {
            m[i] = 0.9f * m[i] + 0.1f * g[i];
            s[i] = 0.999f * s[i] + 0.001f * g[i] * g[i];
            // Dividing by the root of spread makes steps alike in size whatever the slope's scale;
            // 1e-8 keeps a number that has had no slope yet from dividing by zero.
            v[i] -= rate * m[i] / (std::sqrt(s[i]) + 1e-8f);
            g[i] = 0;
        }
    }
};

struct Lesson {
    std::vector<std::uint32_t> rows;
    std::size_t label;
};

class Pupil {
public:
    Pupil(std::size_t labels, int steps, Random& dice)
        : table(std::size_t(Buckets) * Dim),
          w(labels * Dim),
          b(labels),
          guess(labels),
          labels(labels),
          steps(steps),
          touched(Buckets)
    {
        // The table must not start at zero as w and b do: hidden and back would then both be zero,
        // and only b could ever learn. Four draws of 0 to 1, less 2 and times 0.17, lie within
        // 0.34 of zero.
        for (float& value : table.value) {    // nearly a bell curve
            value = -2;
            for (int i = 0; i < 4; i++) value += dice.Between(0, 1);
            value *= 0.17f;
        }
    }

    void Learn(std::span<const Lesson> batch)
    {
        for (const Lesson& lesson : batch) Learn(lesson, 1.f / float(batch.size()));
        step++;
        // The rate falls in a line to a tenth of Rate at the last step. The other factors make up
        // for mean and spread starting at zero: at step 1 they give 0.316, mean over the root of
        // spread is 3.16, and a number moves by about the rate. step must be raised first, or this
        // would divide zero by zero.
        const float rate = Rate * (1 - 0.9f * float(step) / float(steps)) *
                           std::sqrt(1 - std::pow(0.999f, float(step))) / (1 - std::pow(0.9f, float(step)));
        // Only rows that a lesson used are stepped, which spares the rest of the 16384. touched
        // and rows must be cleared together, or a row would be missed in the next batch.
        for (const std::uint32_t row : rows) table.Step(std::size_t(row) * Dim, Dim, rate), touched[row] = false;
        rows.clear();
        w.Step(0, w.value.size(), rate), b.Step(0, labels, rate);
    }

    Weights table, w, b;

private:
    void Learn(const Lesson& lesson, float share)
    {
        float hidden[Dim] = {}, back[Dim] = {};
        // hidden is the mean of the sentence's rows, so lesson.rows must not be empty; a row
        // listed twice counts twice.
        const float part = 1.f / float(lesson.rows.size());
        for (const std::uint32_t row : lesson.rows)
            for (std::size_t d = 0; d < Dim; d++) hidden[d] += table.value[std::size_t(row) * Dim + d];
        for (float& h : hidden) h *= part;

        float most = -1e9f, sum = 0;
        for (std::size_t l = 0; l < labels; l++) {
            float logit = b.value[l];
            for (std::size_t d = 0; d < Dim; d++) logit += w.value[l * Dim + d] * hidden[d];
            guess[l] = logit, most = std::max(most, logit);
        }
        // Subtracting the largest logit keeps exp at 1 or below, so it can't overflow, and the
        // quotients stay the same.
        for (float& g : guess) sum += g = std::exp(g - most);
        for (std::size_t l = 0; l < labels; l++) {
            // The guessed share minus the wanted one. With two labels at equal logits it is -0.5
            // for the right one and 0.5 for the other, before share scales it.
            const float off = (guess[l] / sum - float(l == lesson.label)) * share;
            b.slope[l] += off;
            for (std::size_t d = 0; d < Dim; d++)
                w.slope[l * Dim + d] += off * hidden[d], back[d] += off * w.value[l * Dim + d];
        }
        // hidden was a mean, so each row gets only its part of the slope.
        for (float& d : back) d *= part;
        for (const std::uint32_t row : lesson.rows) {
            if (!touched[row]) touched[row] = true, rows.push_back(row);
            for (std::size_t d = 0; d < Dim; d++) table.slope[std::size_t(row) * Dim + d] += back[d];
        }
    }

    std::vector<float> guess;
    std::size_t labels;
    int step = 0, steps;
    std::vector<bool> touched;
    std::vector<std::uint32_t> rows;    // that this batch has touched
};

/// One model that says what several would say on average.
std::string Together(const std::vector<Pupil>& pupils, const Sentences& of)
{
    std::string bytes(FamilyBrainModel::Magic);
    const std::int32_t sizes[] = {Buckets, std::int32_t(pupils.size()) * Dim, std::int32_t(of.size())};
    Put(bytes, sizes, 3);
    for (const auto& [label, sentences] : of) bytes += char(label.size()), bytes += label;
    std::vector<float> scales, w, b(of.size());
    std::vector<std::int8_t> small;
    const float share = 1.f / float(pupils.size());
    for (std::size_t row = 0; row < Buckets; row++) {
        // The pupils' numbers of a row share one scale. With a largest of 0.254 it is 0.002, and
        // 0.1 becomes 50; the tiny start keeps a row of zeros from dividing by zero.
        float most = 1e-9f;
        const auto each = [&](auto does) {
            for (const Pupil& pupil : pupils)
                for (std::size_t d = 0; d < Dim; d++) does(pupil.table.value[row * Dim + d]);
        };
        each([&](float value) { most = std::max(most, std::abs(value)); });
        scales.push_back(most / 127);
        each([&](float value) { small.push_back(std::int8_t(std::lround(value / scales.back()))); });
    }
    for (std::size_t label = 0; label < of.size(); label++)
        for (const Pupil& pupil : pupils) {
            // The pupils' numbers lie side by side in the order the table has them, so the sum
            // over them is the mean of the pupils' logits.
            for (std::size_t d = 0; d < Dim; d++) w.push_back(pupil.w.value[label * Dim + d] * share);
            b[label] += pupil.b.value[label] * share;
        }
    Put(bytes, scales.data(), scales.size()), Put(bytes, small.data(), small.size());
    Put(bytes, w.data(), w.size()), Put(bytes, b.data(), b.size());
    return bytes;
}

Pupil Taught(const Sentences& sentences, const Course& course, int number)
{
    Random dice(std::uint64_t(number) + 1);
    int lessons = 0;
    for (const auto& [intent, said] : sentences) lessons += LessonsOf(intent, said.size(), course);
    // The number of steps must match the calls of Learn below, as the rate falls by it: 300
    // lessons make (300 + 127) / 128 = 3 batches a round.
    Pupil pupil(sentences.size(), course.rounds * ((lessons + Batch - 1) / Batch), dice);

    struct Subject {
        const std::string& intent;
        std::vector<std::string> sentences;
        std::size_t next = 0;
    };
    std::vector<Subject> subjects;
    for (const auto& [intent, said] : sentences) subjects.push_back({intent, said});
    for (int round = 0; round < course.rounds; round++) {
        std::vector<Lesson> today;
        for (Subject& subject : subjects) {
            const bool cry = Words::Has(Tables::Safety, subject.intent);
            const int lessonsNow = LessonsOf(subject.intent, subject.sentences.size(), course);
            for (int i = 0; i < lessonsNow; i++) {
                // A fresh order each time the list has been gone through, so a sentence waits
                // until the others had their turn; next carries on from round to round.
                if (subject.next == 0) Shuffle(subject.sentences, dice);
                std::string said = subject.sentences[subject.next];
                if (course.varied) said = Varied(subject.intent, said, dice);
                subject.next = (subject.next + 1) % subject.sentences.size();
                if (Happens(cry ? LatinCries : LatinShare, dice)) said = AsMeant(Typed(said, dice));
                // The label is the subject's place in the vector, which is why the loop needs a
                // reference and not a copy.
                Lesson lesson{FamilyBrainModel::Features(said, Buckets), std::size_t(&subject - subjects.data())};
                const auto all = lesson.rows;
                std::erase_if(lesson.rows, [&](std::uint32_t) { return Happens(course.leftOut, dice); });
                // Learn divides by the number of rows, so a sentence that lost all of them gets
                // them back.
                if (lesson.rows.empty()) lesson.rows = all;
                today.push_back(std::move(lesson));
            }
        }
        // Without this a batch would hold mostly one intent.
        Shuffle(today, dice);
        for (std::size_t at = 0; at < today.size(); at += Batch)
            pupil.Learn(std::span(today).subspan(at, std::min<std::size_t>(Batch, today.size() - at)));
    }
    return pupil;
}

}

std::string Train(const Sentences& sentences, const Course& course)
{
    std::vector<Pupil> pupils;
    for (int i = 0; i < Pupils; i++) pupils.push_back(Taught(sentences, course, i));
    return Together(pupils, sentences);
}
