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

namespace {

constexpr float AskBackChance = 0.55f, SayBackChance = 0.45f;

bool EchoWorthy(const Answer& answer)
{
    return answer.group == answer.intent && !answer.intent.starts_with("cmd_") &&
           !Has(Tables::ShortIntents, answer.intent) && !Has(Tables::OfflineOnly, answer.intent) &&
           !Has(Tables::NoEcho, answer.intent) && !Has(Tables::NoSayBack, answer.intent);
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

}

void Decoration::Add(FamilyVariant& line, const Answer& answer)
{
    const std::size_t question = line.t.find('?');
    const bool asks = question != line.t.npos && question < std::min(line.t.find("।"), line.t.find('!'));
    const bool may = !decorated && !asks;    // two questions running sound like an echo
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
    constexpr std::string_view news[] = {"move>good",   "move>bad",     "move>ill", "move>funny",
                                         "move>marvel", "move>strange", "addition", "answer_ack"};
    const bool tells = (answer.intent.starts_with("player_") || Has(Tables::SayBackTopics, answer.intent)) &&
                       answer.group.find('>') == answer.group.npos && !Has(Tables::NoSayBack, answer.intent);
    if (answer.safety || !(tells || Has(news, answer.group)) || Share(dice) >= SayBackChance) return false;
    const std::string voiced = SaidBack(answer.utterance, answer.manner, asset.actorId);
    if (voiced.empty() || Says(line, voiced)) return false;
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

}
