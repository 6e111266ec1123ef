#include "game/spoken/speech_policy.h"

#include "engine/data/json.h"
#include "engine/data/letters.h"
#include "engine/data/text.h"

#include <algorithm>

namespace KelboGame::Family {

using namespace Engine;
using Word = BlockedWords::Word;

namespace {

constexpr std::size_t LongestVariant = 24;    // letters of a word that is looked for in disguise
constexpr std::size_t None = Word::npos;

bool IsPlain(char16_t letter) { return letter >= u'a' && letter <= u'z'; }
bool IsAsciiWord(const Word& word) { return std::ranges::all_of(word, IsPlain); }
bool IsLetterOrDigit(char16_t letter)
{
    const Letters::Kind kind = Letters::KindOf(letter);
    return kind == Letters::Kind::Letter || kind == Letters::Kind::Digit;
}

/// Digits and letters of other alphabets that look like one of ours.
char16_t Latin(char16_t letter)
{
    constexpr std::pair<char16_t, std::u16string_view> alike[] = {
        {u'o', u"0оο"}, {u'i', u"1ιі"}, {u'e', u"3е"}, {u'a', u"4αа"}, {u's', u"5ѕ"}, {u't', u"7тτ"}, {u'k', u"κк"},
        {u'p', u"ρр"},  {u'c', u"с"},   {u'y', u"у"},  {u'x', u"хχ"},  {u'j', u"ј"},  {u'h', u"һ"},   {u'u', u"υ"}};
    for (const auto& [ours, theirs] : alike)
        if (theirs.find(letter) != theirs.npos) return ours;
    return letter;
}

bool IsNukta(char16_t letter)
{
    return letter == 0x093c || letter == 0x09bc || letter == 0x0a3c || letter == 0x0abc || letter == 0x0b3c;
}

std::vector<Word> SplitAtSpaces(std::u16string_view text)
{
    std::vector<Word> words;
    for (std::size_t at = 0; at <= text.size();) {
        const std::size_t end = std::min(text.find(u' ', at), text.size());
        if (end > at) words.emplace_back(text.substr(at, end - at));
        at = end + 1;
    }
    return words;
}

/// "cooool" is "col", "cool" stays.
Word CollapseLongRuns(const Word& word)
{
    Word collapsed;
    for (std::size_t at = 0; at < word.size();) {
        const std::size_t end = std::min(word.find_first_not_of(word[at], at), word.size());
        collapsed.append(end - at > 2 ? 1 : end - at, word[at]);
        at = end;
    }
    return collapsed;
}

Word SoundKey(const Word& word)
{
    constexpr std::pair<std::u16string_view, char16_t> pairs[] = {
        {u"ph", u'f'}, {u"ck", u'k'}, {u"ee", u'i'}, {u"oo", u'u'}};
    Word key;
    for (std::size_t at = 0; at < word.size(); at++) {
        char16_t sound = word[at];
        for (const auto& [pair, one] : pairs)
            if (word.compare(at, 2, pair) == 0) {
                sound = one, at++;
                break;
            }
        if (key.empty() || key.back() != sound) key += sound;
    }
    return key;
}

bool OneEditApart(const Word& a, const Word& b)
{
    if (a.size() > b.size()) return OneEditApart(b, a);
    if (b.size() - a.size() > 1) return false;
    const auto [inA, inB] = std::ranges::mismatch(a, b);
    const std::size_t at = std::size_t(inA - a.begin());
    if (a.size() < b.size()) return a.compare(at, None, b, at + 1) == 0;
    if (at == a.size() || a.compare(at + 1, None, b, at + 1) == 0) return true;
    return at + 1 < a.size() && a[at] == b[at + 1] && a[at + 1] == b[at] && a.compare(at + 2, None, b, at + 2) == 0;
}

Word Without(const Word& word, std::size_t letter) { return word.substr(0, letter) + word.substr(letter + 1); }

/// An entry of a list that must be a single word.
Word OneWord(const std::string& entry)
{
    const auto words = BlockedWords::Plain(entry);
    if (words.size() != 1) throw BadData("\"" + entry + "\" is not one word");
    return words.front();
}

}

BlockedWords::Words BlockedWords::Plain(std::string_view text)
{
    if (!Text::IsWhole(text)) throw BadData("broken letters");
    const Word raw = Letters::Wide(text, Letters::Form::Apart);
    Word plain;
    bool latin = false;
    for (std::size_t at = 0; at < raw.size(); at++) {
        using enum Letters::Kind;
        const Letters::Kind kind = Letters::KindOf(raw[at]);
        if (kind == Format) continue;
        if (kind == Mark && (latin || (raw[at] >= 0x064b && raw[at] <= 0x065f) || IsNukta(raw[at]))) continue;
        char16_t letter = Latin(Letters::Lower(raw[at]));
        if (at > 0 && at + 1 < raw.size() && IsLetterOrDigit(raw[at - 1]) && IsLetterOrDigit(raw[at + 1]))
            letter = letter == u'!' ? u'i' : letter == u'$' ? u's' : letter == u'+' ? u't' : letter;
        const bool counts = IsLetterOrDigit(letter);
        if (kind == Mark || kind == WideMark || counts) plain += letter;
        else plain += u' ', latin = false;
        if (counts) latin = IsPlain(letter);
    }
    return SplitAtSpaces(plain);
}

BlockedWords::BlockedWords(const SpeechPolicy& policy)
{
    const auto set = [](const std::vector<std::string>& entries) {
        Set words;
        for (const std::string& entry : entries) words.insert(OneWord(entry));
        return words;
    };
    blocked = set(policy.words), safe = set(policy.safeWords), fuzzy = set(policy.fuzzyWords),
    compact = set(policy.compactWords);
    if (blocked.empty()) throw BadData("it blocks nothing");
    for (const Word& word : safe)
        if (blocked.contains(word)) throw BadData("\"" + Letters::Narrow(word) + "\" is both blocked and safe");
    for (const Word& word : fuzzy) {
        if (!blocked.contains(word) || word.size() < 6 || word.size() > LongestVariant || !IsAsciiWord(word))
            throw BadData("\"" + Letters::Narrow(word) + "\" can't be looked for with a wrong letter");
        for (std::size_t letter = 0; letter < word.size(); letter++) deletions[Without(word, letter)].push_back(word);
        fuzzyLengths.insert(word.size());
    }
    for (const std::string& entry : policy.soundWords) sounds.insert(SoundKey(OneWord(entry)));
    for (const Word& word : compact)
        for (std::size_t length = 1; length < word.size(); length++) compactPrefixes.insert(word.substr(0, length));
    for (const std::string& entry : policy.phrases) {
        const Words words = Plain(entry);
        if (words.size() < 2) throw BadData("\"" + entry + "\" is no phrase");
        phrases[words.front()].push_back(words);
    }
    for (const std::string& entry : policy.embeddedWords) {
        const Word word = OneWord(entry);
        if (word.size() < 2) throw BadData("\"" + entry + "\" would be found everywhere");
        embedded[word.front()].push_back(word);
    }
    for (const Word& word : blocked) {
        if (word.size() >= 4 && word.size() <= LongestVariant && IsAsciiWord(word)) spelled.insert(word);
        if (word.size() >= 3 && word.size() <= LongestVariant) byLength[word.size()].push_back(word);
    }
}

bool BlockedWords::Blocks(const Words& words) const
{
    if (std::ranges::any_of(words, [&](const Word& word) { return BlocksWord(word); })) return true;
    for (std::size_t at = 0; at < words.size(); at++)
        if (BlocksPhrase(words, at) || BlocksSplit(words, at)) return true;
    return false;
}

bool BlockedWords::BlocksWord(const Word& word) const
{
    if (blocked.contains(word)) return true;
    if (safe.contains(word)) return false;
    const Word collapsed = CollapseLongRuns(word);
    const bool mashed = word.size() > 5 && collapsed.size() == 1;
    return mashed || blocked.contains(collapsed) || Embedded(collapsed) || Similar(collapsed);
}

bool BlockedWords::Embedded(const Word& word) const
{
    for (std::size_t at = 0; at < word.size(); at++)
        if (const auto fragments = embedded.find(word[at]); fragments != embedded.end())
            for (const Word& fragment : fragments->second)
                if (word.compare(at, fragment.size(), fragment) == 0) return true;
    return false;
}

bool BlockedWords::Similar(const Word& word) const
{
    const std::size_t length = word.size();
    if (length < 5 || length > LongestVariant || !IsAsciiWord(word)) return false;
    if (sounds.contains(SoundKey(word))) return true;
    if (!fuzzyLengths.contains(length) && !fuzzyLengths.contains(length - 1) && !fuzzyLengths.contains(length + 1))
        return false;
    const auto nearOneWithout = [&](const Word& shorter) {
        const auto candidates = deletions.find(shorter);
        return candidates != deletions.end() && std::ranges::any_of(candidates->second, [&](const Word& candidate) {
                   return OneEditApart(word, candidate);
               });
    };
    if (nearOneWithout(word)) return true;
    for (std::size_t letter = 0; letter < length; letter++)
        if (const Word shorter = Without(word, letter); fuzzy.contains(shorter) || nearOneWithout(shorter)) return true;
    return false;
}

bool BlockedWords::BlocksPhrase(const Words& words, std::size_t at) const
{
    const auto found = phrases.find(words[at]);
    return found != phrases.end() && std::ranges::any_of(found->second, [&](const Words& phrase) {
               return at + phrase.size() <= words.size() &&
                      std::equal(phrase.begin(), phrase.end(), words.begin() + std::ptrdiff_t(at));
           });
}

bool BlockedWords::BlocksSplit(const Words& words, std::size_t at) const
{
    bool letters = words[at].size() == 1, prefix = compactPrefixes.contains(words[at]);
    Word joined = words[at];
    for (std::size_t next = at + 1; next < words.size() && (letters || prefix); next++) {
        if (joined.size() + words[next].size() > LongestVariant) return false;
        joined += words[next];
        letters = letters && words[next].size() == 1;
        if ((letters && spelled.contains(joined)) || (prefix && compact.contains(joined))) return true;
        prefix = prefix && compactPrefixes.contains(joined);
    }
    return false;
}

bool BlockedWords::BlocksMasked(std::string_view text) const
{
    for (const Word& part : SplitAtSpaces(Letters::Wide(text, Letters::Form::Plain))) {
        int strong = 0;
        std::size_t mask = None;
        for (std::size_t at = 0; at < part.size(); at++) {
            const bool always = std::u16string_view(u"#*@●•").find(part[at]) != None;
            const bool between = at > 0 && at + 1 < part.size() &&
                                 Letters::KindOf(part[at - 1]) == Letters::Kind::Letter &&
                                 Letters::KindOf(part[at + 1]) == Letters::Kind::Letter;
            strong += always;
            if (always || (between && (part[at] == u'?' || part[at] == u'_'))) mask = at;
        }
        if (strong > 1 || (mask != None && Masked(part, mask))) return true;
    }
    return false;
}

bool BlockedWords::Masked(std::u16string_view part, std::size_t mask) const
{
    if (part.size() > LongestVariant + 4) return false;
    const Words before = Plain(Letters::Narrow(part.substr(0, mask))),
                after = Plain(Letters::Narrow(part.substr(mask + 1)));
    if (before.size() > 1 || after.size() > 1) return false;
    const Word left = before.empty() ? Word() : before.front(), right = after.empty() ? Word() : after.front();
    const std::size_t seen = left.size() + right.size();
    if (seen < 2 || seen > LongestVariant - 1) return false;
    for (std::size_t hidden = 1; hidden <= 3; hidden++)
        if (const auto candidates = byLength.find(seen + hidden); candidates != byLength.end())
            for (const Word& word : candidates->second)
                if (word.starts_with(left) && word.ends_with(right)) return true;
    return false;
}

}
