#include "game/spoken/own_verb.h"

#include "game/spoken/decoration.h"
#include "game/spoken/entities.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_roman.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/tables/people.h"
#include "game/spoken/tables/speech.h"
#include "game/spoken/words.h"

#include <algorithm>
#include <optional>

namespace KelboGame::Family {

using Words::Has;
using Sentence = std::vector<std::string>;

namespace {

constexpr std::size_t LongestVerb = 4, LongestRepeated = 6;    // words

/// Verbs that join another one: "ले जाना", "कर देना".
constexpr std::string_view Irregular[] = {
    "दे",    "दो",  "दूं",     "दें",     "देना",   "देने",    "दूंगा",  "दूंगी",   "देगा",  "देगी",  "दोगे",  "दोगी",  "देंगे",   "देता",
    "देती",  "देते",  "दिया",  "दी",    "दिए",   "ले",     "लो",   "लूं",     "लें",    "लेना",  "लेने",   "लूंगा",   "लूंगी",  "लेगा",
    "लेगी",  "लोगे", "लोगी",  "लेंगे",    "लेता",   "लेती",   "लेते",   "लिया",  "ली",   "लिए",  "जा",   "जाओ",   "जाऊं",  "जाएं",
    "जाना", "जाने", "जाऊंगा", "जाऊंगी", "जाएगा", "जाएगी", "जाओगे", "जाओगी", "जाएंगे", "जाता", "जाती", "जाते",   "जाए",  "गया",
    "गई",   "गईं",  "गए",    "गयी",   "हो",    "हूं",     "है",    "हैं",     "होना", "होगा", "होगी", "होंगे",   "होता", "होती",
    "होते",  "हुआ",  "हुई",    "हुए",    "था",    "थी",    "थे",    "थीं",    "किया", "की",   "किए",  "चाहिए", "आया",  "आई",
    "आए",   "आओ",  "आना",   "आऊंगा",  "आएगा",  "आएगी",  "आओगे",  "आ",     "आऊं",   "आते",   "आता",  "आती",   "बैठ"};
constexpr std::string_view Joining[] = {"कर", "रह", "सक", "चुक", "पड़", "पड", "डाल", "लग", "रख"};
constexpr std::string_view Endings[] = {"",  "ा", "ी",  "े",   "ो",  "ना", "ने",  "नी",  "ता", "ती",
                                        "ते", "ूं",  "ूंगा", "ूंगी", "ेगा", "ेगी", "ोगे", "ोगी", "ेंगे",  "ें"};
/// What a verb never takes along.
constexpr std::string_view Bounds[] = {
    "को",  "से",     "में",    "पर",  "पे",    "का",  "के",    "ने",    "भी",   "तो",   "ही",    "तक",    "और",    "या",
    "कि",  "वाला",  "वाली", "वाले", "मैं",    "मैंने",  "मुझे",   "मुझको", "मेरा",  "मेरी",  "मेरे",    "हम",    "हमें",    "हमने",
    "तू",   "तूने",    "तुझे",   "तुम",  "तुमने",  "तुम्हें", "आप",   "आपने",  "आपको", "वो",   "ये",     "वह",    "यह",    "उसे",
    "इसे",  "उसको",  "इसको", "सब",  "सबको", "कोई", "कुछ",   "जो",   "नहीं",  "मत",   "क्या",   "कब",    "कैसे",    "कहां",
    "क्यों", "कौन",   "अब",   "अभी", "आज",   "कल",  "फिर",  "बहुत",  "थोड़ा", "थोड़ी", "ज्यादा", "ज़्यादा", "जल्दी",  "रोज",
    "रोज़", "साथ में", "वहां",  "यहां", "बस",   "एक",  "इतना", "इतनी", "इतने",  "अगले",  "अगली",  "पिछले",  "पिछली", "शाम",
    "सुबह", "रात",   "अच्छा", "चलो", "चल",   "अरे",  "हां",   "ओके",   "शायद", "पक्का", "लिए"};
constexpr std::string_view After[] = {"को", "से", "में", "पर", "पे", "का", "की", "के", "ने", "तक", "वाला", "वाली", "वाले"};
/// What may stand behind it.
constexpr std::string_view Behind[] = {"क्या",  "ना",   "न",    "यार",  "प्लीज़", "प्लीज", "भाई", "भैया",
                                       "अभी",  "आज",   "कल",   "शायद", "बस",   "फिर",  "तो",  "सही",
                                       "ज़रा",  "जरा",  "जल्दी", "पक्का", "जी",   "अब",   "तब",  "भाभी",
                                       "मम्मी", "पापा", "दादी", "दादा", "चाचा", "चाची", "बार", "एक"};

enum class Address { Close, Usual, Polite };    // तू, तुम, आप
Address AddressBy(std::string_view speaker)
{
    constexpr std::string_view close[] = {"dadi", "neka", "chacha", "chachi", "dovil", "mirvan"};
    return Has(close, speaker) ? Address::Close : speaker == "oskira" ? Address::Polite : Address::Usual;
}

Sentence Read(std::string_view text)
{
    std::string plain(text);
    for (const char* mark : {"।", ",", ".", "?", "!"}) Words::Replace(plain, mark, " ");
    Words::Replace(plain, "ँ", "ं");
    const auto words = Words::Split(plain);
    return {words.begin(), words.end()};
}

bool Joins(std::string_view word)
{
    return Has(Irregular, word) || std::ranges::any_of(Joining, [&](std::string_view stem) {
               return word.starts_with(stem) && Has(Endings, word.substr(stem.size()));
           });
}

/// "बैठ", "खेलें", "देखूंगा": no "इस बार".
bool IsVerbal(const std::string& word)
{
    constexpr std::string_view future[] = {"ूंगा",  "ूंगी",  "ेगा", "ेगी",  "ोगे", "ोगी", "ेंगे",  "ऊंगा", "ऊंगी",
                                           "एगा", "एगी", "ओगे", "ओगी", "एंगे", "ें",    "एं",  "ूं",    "ऊं",
                                           "ता",  "ती",  "ते",  "ना",  "नी", "ाया", "ाई", "ाए",  "ाओ"};
    constexpr std::string_view never[] = {"में",   "उसमें",   "इसमें",  "जिसमें", "हमें",   "तुम्हें", "उन्हें",
                                          "इन्हें", "कितना", "इतना", "अपना", "सोना", "नाना"};
    if (Has(never, word)) return false;
    const std::string normal = FamilyBrainModel::Normalize(word);
    return Joins(word) || IsVerb(normal) || std::ranges::any_of(future, [&](std::string_view ending) {
               return word.size() > ending.size() + 3 && word.ends_with(ending);
           });
}

/// "पेट्रोल है ना उसमें" says the same as "उसमें पेट्रोल है".
void EndWithTheVerb(Sentence& words)
{
    std::size_t end = words.size();
    while (end > 0 && words.size() - end < 4 && !IsVerbal(words[end - 1])) end--;
    if (end > 0 && IsVerbal(words[end - 1])) words.resize(end);
    else words.clear();
}

/// Where the verb at the end of a sentence begins.
std::size_t VerbFrom(const Sentence& words)
{
    std::size_t from = words.size() - 1;
    while (from > 0 && words.size() - from < LongestVerb && Joins(words[from]) && !Has(Bounds, words[from - 1])) from--;
    constexpr std::string_view how[] = {"कम",   "ज्यादा", "ज़्यादा", "साफ", "साफ़", "ठीक",
                                        "खराब", "ख़राब",  "याद",   "बंद",  "पूरा", "वापस"};
    constexpr std::string_view of[] = {"का", "की", "के"};    // "दादा जी का है"
    if (from + 1 == words.size() && from > 1 && Has(of, words[from - 1])) return from > 3 ? from - 3 : 0;
    return from > 0 && Has(how, words[from - 1]) ? from - 1 : from;
}

std::optional<std::string> Without(std::string_view word, std::initializer_list<std::string_view> endings)
{
    for (const std::string_view ending : endings)
        if (word.size() > ending.size() && word.ends_with(ending))
            return std::string(word.substr(0, word.size() - ending.size()));
    return std::nullopt;
}

/// "दूं" comes of "दे".
std::string Whole(std::string stem) { return stem == "द" ? "दे" : stem == "ल" ? "ले" : stem == "पि" ? "पी" : stem; }

bool EndsInVowel(std::string_view stem)
{
    return std::ranges::any_of(std::initializer_list<std::string_view>{"ा", "ो", "आ", "ू"},
                               [&](std::string_view vowel) { return stem.ends_with(vowel); });
}

std::string Order(const std::string& stem, Address to)
{
    if (to == Address::Close) return stem;
    if (stem == "दे") return "दो";
    if (stem == "ले") return "लो";
    if (stem == "पी") return "पियो";
    return stem + (EndsInVowel(stem) ? "ओ" : "ो");
}
std::string Promise(const std::string& stem, bool male)
{
    const std::string ending = male ? "गा" : "गी";
    if (stem == "दे") return "दूँ" + ending;
    if (stem == "ले") return "लूँ" + ending;
    if (stem == "पी") return "पिऊँ" + ending;
    return stem + (EndsInVowel(stem) ? "ऊँ" : "ूँ") + ending;
}

/// What one can promise: to think of it, to keep a habit, to take what is offered. Who promises a deed must do it.
bool CanBePromised(const Sentence& words, const Sentence& verb, const std::string& stem)
{
    constexpr std::string_view care[] = {"याद",   "ध्यान", "ख्याल",  "खयाल",  "भरोसा", "यकीन", "इंतज़ार",
                                         "इंतजार", "दुआ",   "माफ",   "माफ़",   "चिंता",  "दवा",  "दवाई",
                                         "चुप",    "खुश",   "हिम्मत", "नाराज़", "नाराज"},
                               willing[] = {"मान", "समझ", "सोच", "सुन", "हंस", "खा", "पी", "सो", "रह"};
    if (std::ranges::any_of(care, [&](std::string_view word) { return Has(words, word); })) return true;
    if (verb.size() > 1 && stem == "कर" && verb[verb.size() - 2].ends_with("ा")) return true;    // "लिया करो"
    if (verb.size() > 1 && verb.front() == "साथ") return stem == "दे";
    return Has(willing, verb.size() > 1 ? std::string_view(verb.front()) : std::string_view(stem));
}

/// Who does it isn't said: each word before the verb is bound to another.
bool NamesNobody(const Sentence& words)
{
    const std::size_t verb = VerbFrom(words);
    for (std::size_t i = 0; i < verb; i++)
        if (!Has(Bounds, words[i]) && !(i + 1 < words.size() && Has(After, words[i + 1]))) return false;
    return true;
}

/// Of what one tells somebody to do.
std::string StemOfOrder(std::string_view verb)
{
    if (verb == "दो" || verb == "दीजिए") return "दे";
    if (verb == "लो" || verb == "लीजिए") return "ले";
    if (verb == "पियो") return "पी";
    constexpr std::string_view whole[] = {"सो", "हो", "रो", "सुना", "बना", "मना"};
    if (Has(whole, verb)) return std::string(verb);
    return Whole(Without(verb, {"ना", "ोगे", "ोगी", "ओगे", "ओगी", "ेगा", "ेगी", "एगा", "एगी", "ओ", "ो", "इए", "िए"})
                     .value_or(std::string(verb)));
}

FamilyVariant InBoth(std::string text)
{
    std::string roman = FamilyRoman::Romanize(text);
    return {std::move(text), std::move(roman)};
}

/// "I'll ask you first": ask me first.
void TurnRound(Sentence& verb, std::string_view speaker)
{
    constexpr std::string_view mine[][2] = {{"तुझसे", "मुझसे"},  {"तुमसे", "मुझसे"},  {"आपसे", "मुझसे"},    {"तेरा", "मेरा"},
                                            {"तेरी", "मेरी"},  {"तेरे", "मेरे"},    {"तुम्हारा", "मेरा"}, {"तुम्हारी", "मेरी"},
                                            {"तुम्हारे", "मेरे"}, {"आपका", "मेरा"}, {"आपकी", "मेरी"},   {"आपके", "मेरे"}};
    constexpr std::string_view his[] = {"मेरा", "मेरी", "मेरे"};
    for (std::string& word : verb) {
        const auto turned = std::ranges::find(mine, std::string_view(word), [](const auto& pair) { return pair[0]; });
        if (turned != std::end(mine)) word = (*turned)[1];
        else if (Has(his, word))
            word =
                Voice(std::ranges::find(Tables::FlipWords, std::string_view(word), &Tables::Flip::from)->to, speaker);
    }
}

/// "Five hundred" would come back as "hundred", "two days" as "days".
bool LosesANumber(const Sentence& words, std::size_t verb)
{
    constexpr std::string_view numbers[] = {"दो",   "तीन", "चार", "पांच",  "छह", "छः",   "सात",  "आठ",
                                            "नौ",   "दस",  "बीस", "पचास", "सौ", "हजार", "हज़ार", "लाख",
                                            "करोड़", "आधा", "आधे",  "आधी",  "डेढ़", "ढाई"};
    const bool thing =
        verb + 1 < words.size() && !Joins(words[verb]) && !IsVerb(FamilyBrainModel::Normalize(words[verb]));
    return thing && (Has(numbers, words[verb]) || (verb > 0 && Has(numbers, words[verb - 1])));
}

/// "I wouldn't stay a day": the no stands before the verb, and not behind it as in "you'll come, na".
bool DeniesBefore(const Sentence& words, std::size_t verb)
{
    constexpr std::string_view no[] = {"ना", "न"};
    for (std::size_t i = verb > 0 ? verb - 1 : 0; i + 1 < words.size(); i++)
        if (Has(no, words[i]) &&
            (i == 0 || !(Joins(words[i - 1]) || IsVerb(FamilyBrainModel::Normalize(words[i - 1])))))
            return true;
    return false;
}

/// "He would have taken": it never happened.
bool IsOnlySupposed(std::string_view last)
{
    constexpr std::string_view things[] = {"रास्ता", "नाता", "खाता", "पता", "पत्ता", "जूता", "कुत्ता", "सस्ता", "रिश्ता"};
    return !Has(things, last) && (last.ends_with("ता") || last.ends_with("ती") || last.ends_with("ते"));
}

/// "आप गए थे": गई थी. What she has done to a thing agrees with that and stays.
void SpeakOfMyself(Sentence& verb, bool male)
{
    for (std::string& word : verb) {
        const bool last = &word == &verb.back();
        if (word == "हो" || word == "हैं" || word == "है") word = last ? "हूँ" : word;    // "चुप हो गई"
        else if (word == "थे" || word == "थीं") word = male ? "था" : "थी";
        else if (word == "गए" || word == "गईं") word = male ? "गया" : "गई";
        else if (word == "आए" || word == "आईं") word = male ? "आया" : "आई";
        else if (word == "हुए") word = male ? "हुआ" : "हुई";
        else if (word.ends_with("े") && word != "के" && word != "ले" && word != "दे")
            word.replace(word.size() - 3, 3, male ? "ा" : "ी");
    }
}

}

std::string_view GroupOf(const OwnVerb& own)
{
    for (const auto& [said, group] :
         std::initializer_list<std::pair<const FamilyVariant&, std::string_view>>{{own.may, "own>may"},
                                                                                  {own.plan, "own>plan"},
                                                                                  {own.will, "own>will"},
                                                                                  {own.let, "own>let"},
                                                                                  {own.so, "own>so"},
                                                                                  {own.guess, "own>guess"}})
        if (said) return group;
    return own.wish ? "other_order" : "";
}

OwnVerb OwnVerbIn(std::string_view text, const Manner& manner, const FamilyBrainAsset& speaker)
{
    OwnVerb own;
    Sentence words = Read(text);
    bool never = false;
    if (const auto at = std::ranges::find(words, "मत"); at != words.end()) {
        never = words.end() - at <= 3;    // "don't be afraid, write calmly" forbids no writing
        if (never) words.erase(at);
        else words.erase(words.begin(), at + 1);
    }
    if (words.size() > 2 && words.back() == "नहीं" && words[words.size() - 2].ends_with("ना"))
        never = true, words.pop_back();    // "बोलना नहीं"
    if (words.size() > 2 && words.back() == "नहीं" && words[words.size() - 2] == "तो" &&
        MannerOf("", Words::Padded(words[words.size() - 3])).ofYou)
        never = true, words.resize(words.size() - 2);    // "you won't hit me, will you"
    const bool denies = Has(words, "नहीं") || Has(words, "नही");
    while (words.size() > 1 && Has(Behind, words.back())) words.pop_back();
    constexpr std::string_view whenever[] = {"आए",   "आये",  "हो",  "मिले",
                                             "मिला", "आया", "जाके", "जाकर"};    // "you have a look, if it comes"
    if (words.size() > 2 && words.back() != "हो" && Has(whenever, words.back()) &&
        words[words.size() - 2].ends_with("ना"))
        words.pop_back();
    if (words.size() > 2 && (words.back() == "जाके" || words.back() == "जाकर")) words.pop_back();
    const bool names =
        (!words.empty() && words.back() == "हो") || Has(words, "आप") || Has(words, "तू") || Has(words, "तुम");
    EndWithTheVerb(words);
    while (words.size() > 1 && Has(Behind, words.back())) words.pop_back();
    if (words.empty()) return own;
    const std::size_t from = VerbFrom(words);
    if (LosesANumber(words, from) || DeniesBefore(words, from) || IsOnlySupposed(words.back())) return own;
    Sentence verb(words.begin() + std::ptrdiff_t(from), words.end());
    TurnRound(verb, speaker.actorId);
    const Address address = AddressBy(speaker.actorId);
    const auto with = [&](std::string last) {
        Sentence all = verb;
        all.back() = std::move(last);
        return InBoth(Words::Join(all));
    };
    const std::string last = verb.back();
    const bool wonders = AsksForMore(Words::Padded(text));    // "what shall I tell Papa"

    if (const auto plan = Without(last, {"ूंगा", "ऊंगा"}); plan) {
        if (wonders || manner.asks) return own;
        own.plan = with(Whole(*plan) + "ना");
        constexpr std::string_view left[] = {"बता", "बोल", "खा", "जा",
                                             "पहन"};    // of "I won't let you down" one says nothing such
        if (denies)
            own.plan =
                Has(left, Whole(*plan)) ? FamilyVariant{"मत " + own.plan.t, "mat " + own.plan.r} : FamilyVariant{};
        return own;
    }
    if (last == "हूं" && verb.size() > 1 && verb[verb.size() - 2] == "सकता" && !denies &&
        !wonders) {    // "मैं चला सकता हूं ना"
        verb[verb.size() - 2] = address == Address::Close ? "सकता" : "सकते";
        own.so = with(address == Address::Close ? "है" : "हो");
        return own;
    }
    constexpr std::string_view mishaps[] = {
        "गिर",  "थक", "भूल", "हार", "मर",    "डर", "खो", "पछता",
        "फिसल", "जल", "कट", "भीग", "बीमार", "लेट", "फेल", "पिट"};    // "you will fall" is no wish
    const bool mishap = std::ranges::any_of(words, [&](const std::string& word) { return Has(mishaps, word); });
    if (last == "हूं" && verb.size() > 1 && !denies && !mishap) {    // "देख लेता हूं": ले
        constexpr std::string_view soon[] = {
            "दे",  "ले",  "आ",    "जा",  "चल",   "बैठ",  "रुक",
            "कर", "ला", "सिखा", "बता", "दिखा", "सुना", "बना"};    // "मैं टीवी देखता हूं" is a habit
        if (const auto doing = Without(verb[verb.size() - 2], {"ता"}); doing && Has(soon, *doing)) {
            verb.pop_back();
            own.may = with(Order(*doing, address));
        }
        return own;
    }
    const bool thinks = Has(words, "सोच");
    if (const auto offer = Without(last, {"ूं", "ऊं"}); offer && last != "क्यूं" && !thinks && !denies && !wonders) {
        own.may = with(Order(Whole(*offer), address));
        return own;
    }
    const auto later = Without(last, {"ना"});    // "कल फिर सुनाना"
    if (manner.orders || never || (later && !denies && (IsVerb(*later) || Joins(last)))) {
        if ((last.ends_with("गा") || last.ends_with("गी")) && !NamesNobody(words))
            return own;    // "Pibo will tell them"
        const std::string stem = StemOfOrder(last);
        constexpr std::string_view states[] = {"चाहिए", "है",   "हैं",  "हो",
                                               "हूं",     "गया", "गई", "गए"};    // "hush, Papa is asleep"
        if (!Has(states, last) && !last.starts_with("थ") && stem.size() >= 3) {
            if (never || CanBePromised(words, verb, stem)) own.will = with(Promise(stem, speaker.male));
            else own.wish = true;
            if (never) {
                const std::size_t thing =
                    verb.size() > 1 && !IsVerb(FamilyBrainModel::Normalize(verb.front())) ? 1 : 0;    // "टेंशन नहीं लूँगी"
                verb.back() = Promise(stem, speaker.male);
                verb.insert(verb.begin() + std::ptrdiff_t(thing), "नहीं");
                own.will = InBoth(Words::Join(verb));
            }
        }
        return own;
    }
    if (manner.proposes && !wonders) {
        constexpr std::string_view now[] = {"बैठ", "रुक", "ठहर", "लेट"};    // who is tired won't sit down some other day
        if (std::ranges::any_of(verb, [&](const std::string& word) {
                return std::ranges::any_of(now, [&](std::string_view stem) { return word.starts_with(stem); });
            }))
            return own;
        const auto wish = Without(last, {"ें", "एं"});
        own.let = wish && !last.ends_with("हैं") ? InBoth(with(Whole(*wish) + "ते").t + " हैं") : with(last);
        return own;
    }
    if (denies || wonders) return own;

    const bool did = Has(words, "आपने") || Has(words, "तूने") || Has(words, "तुमने");
    const auto mine = last == "होगी" || last == "होगे" ? std::nullopt : Without(last, {"ोगे", "ओगे", "ोगी", "ओगी"});
    const bool hopes = Words::Split(text).back() == "ना" &&
                       (last.ends_with("गा") || last.ends_with("गी"));    // "you'll come, won't you"
    const bool asks = manner.asks || manner.supposes || hopes;
    constexpr std::string_view brothers[] = {"dovil", "mirvan"};
    if (mishap) return own;
    constexpr std::string_view called[] = {"चल", "आ", "बैठ", "रुक"};    // "you come along, too"
    if (Has(called, last)) {
        own.wish = true;
        return own;
    }
    const auto hope = [&](const std::string& stem) {
        if (CanBePromised(words, verb, stem)) own.so = with(Promise(stem, speaker.male));
        else own.wish = true;
    };
    if (mine) hope(Whole(*mine));
    else if (const auto yours = Without(last, {"एगा", "ेगा", "एगी", "ेगी"});
             yours && (Has(words, "तू") || Has(words, "साथ") || Has(words, "मुझे") ||
                       (asks && Has(brothers, speaker.actorId) && NamesNobody(words))))
        hope(Whole(*yours));
    else if (did && !asks && !manner.ofHim) own.so = with(last);    // "you planted it"
    else if (manner.ofYou && !did && names) {
        SpeakOfMyself(verb, speaker.male);
        own.so = InBoth(Words::Join(verb));
    } else if (asks && !Has(words, "मैं") && !Has(words, "मुझे") && !Has(words, "मुझसे") &&
               !Has(words, "हम")) {                                                  // "has my parcel come"
        if (verb.size() == 1 && last.size() <= 6 && !manner.supposes) return own;    // "was" says too little
        const bool named = std::ranges::any_of(
            Tables::Members, [&](const auto& one) { return one.id != speaker.actorId && Has(words, one.hi); });
        const bool herself = !speaker.male && !named && (last == "थीं" || last == "गईं" || last == "आईं");
        if (herself) SpeakOfMyself(verb, false);                      // "did you go to the market"
        const bool known = Has(words, "ने") && !Has(words, "किसी");    // "did the boss scold again"
        if (herself) own.so = InBoth(Words::Join(verb));
        else (manner.supposes || manner.ofYou || known ? own.so : own.guess) = with(last);
    }
    return own;
}

std::string Repeated(std::string_view text, const Manner& manner, std::string_view speaker)
{
    if (manner.asks || manner.orders || manner.offers || manner.proposes || manner.ofYou) return "";
    constexpr std::string_view opens[] = {"जी", "अच्छा", "अरे", "यार", "और",  "तो", "हां",  "नहीं", "मतलब", "लेकिन",
                                          "पर", "बस",   "वैसे", "अब",  "चलो", "चल", "सुनो", "भाई", "फिर"},
                               never[] = {"सॉरी", "थैंक",   "थैंक्स",  "शुक्रिया", "माफ", "माफ़",  "मर",  "कसम", "बाय", "ओके",
                                          "वाह",  "हाहा", "प्लीज", "प्लीज़",   "मुझसे", "मुझपर", "मुझमें", "हमसे", "हमने"};
    Sentence words = Read(text);
    for (const Tables::Member& one : Tables::Members)
        if (one.id == speaker && !words.empty() && words.front() == one.hi) words.erase(words.begin());
    if (words.size() > 2 &&
        ((words[0] == "ठीक" && words[1] == "है") || (words[0].starts_with("सुन") && words[1] == "ना")))
        words.erase(words.begin(), words.begin() + 2);
    while (words.size() > 1 && Has(opens, words.front())) words.erase(words.begin());
    while (words.size() > 1 && Has(Behind, words.back())) words.pop_back();
    if (words.empty() || words.size() > LongestRepeated) return "";
    if (std::ranges::any_of(words, [&](const std::string& word) { return Has(never, word); })) return "";
    const std::string_view end = words.back();
    if (end.ends_with("ूं") || end.ends_with("ऊं") || end.ends_with("गा") || end.ends_with("ेंगे") || end.ends_with("एंगे"))
        return "";

    bool him = Has(words, "मैं");
    const std::size_t verb = VerbFrom(words);
    constexpr std::string_view mere[] = {"था", "थी", "है", "हैं", "थे"};
    if (!him && !(verb + 1 == words.size() && Has(mere, words.back())) && !Has(words, "मैंने") && !Has(words, "ने"))
        him = NamesNobody(words);    // who fell?
    if (him && AddressBy(speaker) != Address::Close)
        for (std::size_t i = verb; i < words.size(); i++) {
            if (words[i] == "गया") words[i] = "गए";
            else if (words[i].ends_with("ा")) words[i].replace(words[i].size() - 3, 3, "े");
        }
    for (std::string& word : words)
        if (const auto flip = std::ranges::find(Tables::FlipWords, std::string_view(word), &Tables::Flip::from);
            flip != std::end(Tables::FlipWords))
            word = flip->to;
    return Voice(Words::Join(words), speaker);
}

}
