#include "game/spoken/decoration.h"

#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_roman.h"
#include "game/spoken/line_choice.h"
#include "game/spoken/own_verb.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/tables/people.h"
#include "game/spoken/tables/speech.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family {

using Words::Has;
using Replacements = std::initializer_list<std::pair<std::string_view, std::string_view>>;

namespace {

constexpr float AskBackChance = 0.55f, SayBackChance = 0.45f;

bool EchoWorthy(const Answer& answer)
{
    return answer.group == answer.intent && !answer.intent.starts_with("cmd_") &&
           !Has(Tables::ShortIntents, answer.intent) && !Has(Tables::OfflineOnly, answer.intent) &&
           !Has(Tables::NoEcho, answer.intent);
}

bool Says(const FamilyVariant& line, std::string_view text)
{
    return FamilyBrainModel::Normalize(line.t).find(FamilyBrainModel::Normalize(text)) != std::string::npos;
}

std::string Filled(std::string_view pattern, std::string_view value)
{
    std::string text(pattern);
    Words::Replace(text, "{0}", value);
    return text;
}

/// "जाऊंगा" becomes "जाओगे".
bool TurnToYou(std::string& word)
{
    for (const auto& [mine, yours] :
         Replacements{{"ऊंगा", "ओगे"}, {"ऊँगा", "ओगे"}, {"ूंगा", "ोगे"}, {"ूँगा", "ोगे"}, {"उंगा", "ओगे"}})
        if (word.ends_with(mine)) {
            word.replace(word.size() - mine.size(), mine.size(), yours);
            return true;
        }
    return false;
}

}

void Decoration::Add(FamilyVariant& line, const Answer& answer)
{
    const bool may = !decorated;
    decorated = may && (AddEcho(line, answer) || AddQuestion(line, answer) || AddSayBack(line, answer));
    if (!decorated) AddName(line, answer);
}

bool Decoration::AddEcho(FamilyVariant& line, const Answer& answer)
{
    const FamilyVariant& named = answer.entities.food ? answer.entities.food : answer.entities.echo;
    if (!EchoWorthy(answer) || !named || Says(line, named.t) || Share(dice) >= asset.echoChance) return false;
    const std::size_t i = std::size_t(echoes++) % std::size(Tables::Echoes);
    const bool begins = i < 2;    // the others go on in the same sentence
    line.t = Filled(Tables::Echoes[i].hi, named.t) + line.t;
    line.r = Filled(Tables::Echoes[i].ro, Words::Capital(named.r)) +
             (begins ? Words::Capital(line.r) : Words::LowerFirst(line.r));
    return true;
}

bool Decoration::AddQuestion(FamilyVariant& line, const Answer& answer)
{
    const auto fits = [&](const Tables::QuestionEcho& row) { return row.intent == answer.intent; };
    if (answer.group != answer.intent || std::ranges::none_of(Tables::QuestionEchoes, fits) ||
        Share(dice) >= AskBackChance)
        return false;
    const auto named = [&](std::string_view cue) {
        return !cue.empty() && answer.entities.norm.find(" " + FamilyBrainModel::Normalize(cue)) != std::string::npos;
    };
    for (const Tables::QuestionEcho& row : Tables::QuestionEchoes) {
        if (!fits(row) || (!named(row.cue) && !named(row.otherCue))) continue;
        if (Says(line, row.cue)) return false;
        line = {std::string(row.hi) + " " + line.t, std::string(row.ro) + " " + Words::Capital(line.r)};
        return true;
    }
    return false;
}

bool Decoration::AddSayBack(FamilyVariant& line, const Answer& answer)
{
    const bool tells = answer.intent.starts_with("player_") || answer.group == "answer_ack" ||
                       Has(Tables::SayBackTopics, answer.intent);
    const bool plain =
        answer.group.starts_with("player_share") || answer.group == "addition" || answer.group == "answer_ack";
    constexpr std::string_view hurts[] = {"player_share>sad", "move>sad", "move>grave"};    // "nobody likes you?"
    if (Has(hurts, answer.group) || answer.group.starts_with("own>")) return false;
    if (answer.safety || Has(Tables::NoSayBack, answer.intent) || !(tells || plain) || Share(dice) >= SayBackChance)
        return false;
    std::string voiced = SayBackAs(answer.utterance, asset.actorId);
    if (voiced.empty() && plain) voiced = Repeated(answer.utterance, answer.manner, asset.actorId);
    const std::size_t question = line.t.find('?');
    if (voiced.empty() || (question != line.t.npos && line.t.find("।") > question) || Says(line, voiced)) return false;
    line = {voiced + "? " + line.t, Words::Capital(FamilyRoman::Romanize(voiced)) + "? " + Words::Capital(line.r)};
    return true;
}

void Decoration::AddName(FamilyVariant& line, const Answer& answer)
{
    constexpr std::string_view never[] = {"yes",      "no",   "repeat", "laugh",    "joke",
                                          "ask_name", "rude", "ack",    "small_hmm"};
    if (answer.safety) return;
    const auto calls = [&](std::string_view name) { return line.t.find(name) != line.t.npos; };
    if (Has(never, answer.intent) || asset.addressHi.empty() || calls(asset.addressHi) || calls("तव्रेन") ||
        answer.group.starts_with("own>"))
        return;
    constexpr std::string_view cries[] = {"अरे", "ओहो", "वाह", "हाय", "सच", "अच्छा", "ऐसा", "लो"};
    const std::string_view opens = std::string_view(line.t).substr(0, line.t.find_first_of(" ,!?"));
    if (Has(cries, opens)) return;    // nobody says "son, oh!"
    if (Share(dice) >= asset.nameChance) return;
    const std::string& who = answer.entities.who.r;
    const bool name = !who.empty() && line.r.starts_with(who);
    line = {asset.addressHi + ", " + line.t, asset.addressRo + ", " + (name ? line.r : Words::LowerFirst(line.r))};
}

std::string SayBack(std::string_view utterance)
{
    std::string text(utterance);
    const auto blank = [](char letter) { return letter == ' ' || letter == '\t' || letter == '\n'; };
    while (!text.empty() && (blank(text.back()) || text.ends_with('.') || text.ends_with('!') || text.ends_with("।")))
        text.resize(text.size() - (text.ends_with("।") ? std::string_view("।").size() : 1));
    Words::Replace(text, ",", ""), Words::Replace(text, "हाँ", "हां");
    text = " " + Words::Join(Words::Split(text)) + " ";
    for (const std::string_view blocked : Tables::SayBackBlock)
        if (text.find(blocked) != text.npos) return "";
    for (const std::string_view opening : {" चल ", " चलो "})
        if (text.starts_with(opening)) text.erase(0, opening.size() - 1);
    for (const std::string_view filler : Tables::LeadFillers) {
        const std::string opening = " " + std::string(filler) + " ";
        while (text.starts_with(opening) && text.size() > opening.size()) text.erase(0, opening.size() - 1);
    }

    const auto heard = Words::Split(text);
    if (heard.size() < 3 || heard.size() > 7) return "";
    constexpr std::string_view wishes[] = {"दे", "ले", "देना", "दीजिए"};    // "teach me": said back, it is nonsense
    const std::string_view ending = heard.back();
    if (ending.ends_with("ो") || ending.ends_with("ओ") || Has(wishes, ending)) return "";
    std::vector<std::string> words(heard.begin(), heard.end());
    bool changed = false;
    for (std::size_t i = 0; i < words.size(); i++) {
        const auto flip = std::ranges::find(Tables::FlipWords, words[i], &Tables::Flip::from);
        if (flip != std::end(Tables::FlipWords)) {
            changed |= flip->from != flip->to;
            words[i] = flip->to;
            continue;
        }
        if (TurnToYou(words[i])) {
            changed = true;
            continue;
        }
        const bool isMine = i + 1 < words.size() && (words[i + 1] == "हूं" || words[i + 1] == "हूँ");
        const bool usual = words[i].ends_with("ता");    // "जाता हूं" becomes "जाते हो"
        // wishes and maybes have forms of their own: better nothing than "तुम जाऊं"
        for (const char* wish : {"ऊं", "ऊँ", "ूं", "ूँ"})
            if (words[i].ends_with(wish)) return "";
        if (usual && !isMine) return "";
        if (usual) words[i].replace(words[i].size() - std::string_view("ा").size(), words[i].npos, "े");
        for (const auto& [one, several] : Replacements{{"रहा", "रहे"}, {"गया", "गए"}, {"था", "थे"}})
            if (isMine && words[i] == one) words[i] = several;
    }
    const bool ofHim = Words::Has(words, "तुम") && words.back().ends_with("ा");    // "तुम थक गया" fits no form of address
    return changed && !ofHim ? Words::Join(words) : "";
}

std::string SayBackAs(std::string_view utterance, std::string_view actorId)
{
    // "I'm tired, Papa": he isn't called Papa himself, and nobody gives his thanks back, or two sentences at once
    constexpr std::string_view never[] = {"सॉरी", "थैंक", "माफ़", "माफ", "मर", "कसम", "बस", "मुझसे", "मुझपर", "मुझमें", "हमसे"};
    std::vector<std::string_view> words = Words::Split(utterance);
    for (const Tables::Member& one : Tables::Members)
        if (one.id == actorId) std::erase(words, one.hi);
    std::erase(words, "जी");
    if (words.size() > 1 && (words.front() == "भाई" || words.front() == "यार")) words.erase(words.begin());
    const auto unfit = [&](std::string_view word) { return Has(never, word) || word.ends_with(','); };
    if (std::ranges::any_of(words, unfit)) return "";
    const std::string said = SayBack(Words::Join(words));
    return said.empty() ? said : Voice(said, actorId);
}

std::string Voice(std::string_view text, std::string_view actorId)
{
    constexpr std::string_view close[] = {"dadi", "neka", "chacha", "chachi", "dovil", "mirvan"}, polite[] = {"oskira"};
    std::string said = " " + std::string(text) + " ";
    const auto speak = [&](Replacements words) {
        for (const auto& [from, to] : words) Words::Replace(said, from, to);
    };
    if (Has(close, actorId)) {
        speak({{" तुम्हारा ", " तेरा "},
               {" तुम्हारी ", " तेरी "},
               {" तुम्हारे ", " तेरे "},
               {" तुम्हें ", " तुझे "},
               {" तुमने ", " तूने "},
               {" तुम ", " तू "},
               {" गए हो ", " गया है "},
               {" रहे हो ", " रहा है "},
               {"ते हो ", "ता है "},
               {"ओगे ", "एगा "},
               {"ोगे ", "ेगा "},
               {" थे हो ", " था है "}});
        if (said.ends_with(" हो ")) said.replace(said.size() - std::string_view(" हो ").size(), said.npos, " है ");
    } else if (Has(polite, actorId)) {
        speak({{" तुम्हारा ", " आपका "},
               {" तुम्हारी ", " आपकी "},
               {" तुम्हारे ", " आपके "},
               {" तुम्हें ", " आपको "},
               {" तुमने ", " आपने "},
               {" तुम ", " आप "}});
    }
    return said.substr(1, said.size() - 2);
}

}
