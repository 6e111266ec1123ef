#include "game/spoken/family_brain_model.h"

#include "engine/data/letters.h"

#include <cmath>
#include <cstring>

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr char16_t Nukta = 0x093c;
constexpr int LongestRun = 2;    // of one letter: "hellooo" is "helloo"

/// Letters that recognisers and people choose between at will.
char16_t Folded(char16_t letter)
{
    switch (letter) {
    case 0x0901: return 0x0902;    // nasal signs
    case 0x0949: return 0x094b;    // the English o
    case 0x0945: return 0x0947;    // the English e
    case 0x0911: return 0x0913;
    case 0x090d: return 0x090f;
    default: return letter;
    }
}

std::u16string NormalLetters(std::string_view text)
{
    std::u16string normal;
    char16_t last = 0;
    int run = 0;
    bool gap = false;
    for (const char16_t written : Letters::Wide(text, Letters::Form::Composed)) {
        const char16_t letter = Folded(Letters::Lower(written));
        if (letter == Nukta || letter == 0x200c || letter == 0x200d) continue;
        if (letter == u'\'' || letter == u'’') continue;    // "don't" is one word
        using enum Letters::Kind;
        const Letters::Kind kind = Letters::KindOf(letter);
        if (kind == Format || kind == Other) {
            gap = true, last = 0;
            continue;
        }
        if (gap && !normal.empty()) normal += u' ';
        gap = false;
        run = letter == last ? run + 1 : 1;
        last = letter;
        if (run <= LongestRun) normal += letter;
    }
    return normal;
}

/// FNV-1a over whole letters. The weights and vocabularies hang on it.
class Hash {
public:
    constexpr Hash With(char16_t letter) const { return Hash((value ^ letter) * 16777619u); }
    constexpr Hash With(std::u16string_view letters) const
    {
        Hash hash = *this;
        for (const char16_t letter : letters) hash = hash.With(letter);
        return hash;
    }
    constexpr operator std::uint32_t() const { return value; }
    constexpr Hash() = default;

private:
    constexpr explicit Hash(std::uint32_t value) : value(value) {}
    std::uint32_t value = 2166136261u;
};

constexpr Hash Word = Hash().With(u"w:"), Pair = Hash().With(u"b:"), Run = Hash().With(u"c:");

/// Takes what a model consists of off its bytes.
struct Bytes {
    std::string_view left;

    std::string_view Text(std::size_t length)
    {
        if (length > left.size()) throw BadData("the model ends too early");
        const std::string_view taken = left.substr(0, length);
        left.remove_prefix(length);
        return taken;
    }
    template<class T> void Into(T* to, std::size_t count)
    {
        std::memcpy(to, Text(count * sizeof(T)).data(), count * sizeof(T));
    }
    std::int32_t Number()
    {
        std::int32_t number;
        Into(&number, 1);
        return number;
    }
};

}

FamilyBrainModel::FamilyBrainModel(std::string_view bytes)
{
    Bytes from{bytes};
    if (!bytes.starts_with(Magic)) throw BadData("not a family brain model");
    from.Text(Magic.size());
    const std::int64_t rows = from.Number(), width = from.Number(), labels = from.Number();
    if (rows < 1 || width < 0 || labels < 1) throw BadData("the model has no rows or no labels");
    // sizes are tested before anything takes room: a damaged length would ask for gigabytes
    if (std::uint64_t(labels) > from.left.size()) throw BadData("the model ends too early");
    for (std::int64_t i = 0; i < labels; i++) {
        std::uint8_t length;
        from.Into(&length, 1);
        Labels.emplace_back(from.Text(length));
    }
    const std::uint64_t left = from.left.size(), row = std::uint64_t(width) + 4;
    if (std::uint64_t(rows) > left / row ||
        std::uint64_t(labels) > (left - std::uint64_t(rows) * row) / (4 * (std::uint64_t(width) + 1)))
        throw BadData("the model ends too early");

    buckets = std::uint32_t(rows), dim = std::uint32_t(width);
    rowScale.resize(buckets), emb.resize(std::size_t(buckets) * dim);
    w.resize(Labels.size() * dim), b.resize(Labels.size());
    from.Into(rowScale.data(), rowScale.size());
    from.Into(emb.data(), emb.size());
    from.Into(w.data(), w.size());
    from.Into(b.data(), b.size());
}

std::string FamilyBrainModel::Normalize(std::string_view text) { return Letters::Narrow(NormalLetters(text)); }

std::int32_t FamilyBrainModel::WordHash(std::string_view normalWord)
{
    return std::int32_t(std::uint32_t(Hash().With(Letters::Wide(normalWord, Letters::Form::Composed))));
}

std::vector<std::uint32_t> FamilyBrainModel::Features(std::string_view text, std::uint32_t buckets)
{
    std::vector<std::uint32_t> rows;
    const std::u16string normal = NormalLetters(text);
    std::u16string_view left = normal, before;
    while (!left.empty()) {
        const std::u16string_view word = left.substr(0, left.find(u' '));
        left.remove_prefix(std::min(left.size(), word.size() + 1));
        rows.push_back(Word.With(word) % buckets);
        if (!before.empty()) rows.push_back(Pair.With(before).With(u' ').With(word) % buckets);
        const std::u16string marked = u'<' + std::u16string(word) + u'>';
        for (std::size_t length = 2; length <= 4; length++)
            for (std::size_t at = 0; at + length <= marked.size(); at++)
                rows.push_back(Run.With(std::u16string_view(marked).substr(at, length)) % buckets);
        before = word;
    }
    if (rows.empty()) rows.push_back(Word.With(u"<empty>") % buckets);
    return rows;
}

FamilyBrainModel::Guess FamilyBrainModel::Predict(std::string_view text, std::vector<float>* probabilities) const
{
    const std::vector<std::uint32_t> rows = Features(text, buckets);
    std::vector<float> hidden(dim), logits(Labels.size());
    for (const std::uint32_t row : rows)
        for (std::size_t k = 0; k < dim; k++) hidden[k] += rowScale[row] * float(emb[std::size_t(row) * dim + k]);
    const float share = 1.f / float(rows.size());
    for (float& k : hidden) k *= share;

    std::size_t best = 0;
    for (std::size_t i = 0; i < logits.size(); i++) {
        logits[i] = b[i];
        for (std::size_t k = 0; k < dim; k++) logits[i] += w[i * dim + k] * hidden[k];
        if (logits[i] > logits[best]) best = i;
    }
    const float most = logits[best];
    float sum = 0;
    for (float& logit : logits) sum += logit = float(std::exp(double(logit - most)));
    for (float& logit : logits) logit /= sum;
    const Guess guess{int(best), logits[best]};
    if (probabilities) *probabilities = std::move(logits);
    return guess;
}

}
