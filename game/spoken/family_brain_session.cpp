#include "game/spoken/family_brain_session.h"

#include "game/spoken/cries.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/intent_decision.h"
#include "game/spoken/suggestions.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/tables/moves.h"
#include "game/spoken/tables/speech.h"
#include "game/spoken/typed_hindi.h"
#include "game/spoken/utterance.h"
#include "game/spoken/whereabouts.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family {

using Words::Cues;
using Words::Has;

namespace {

constexpr float SureTopic = 0.7f;    // below it, what the sentence does is the better guide, or it answers a question
constexpr int MoodLasts = 3;         // turns, unless he tells more of it
constexpr int SoonAgain = 4;         // turns
constexpr std::size_t LongSentence = 5;               // words; beyond it, three of them are no topic
constexpr std::string_view AllRight = "all_right";    // what he is asked after a cry for help

bool IsYesOrNo(std::string_view intent) { return intent == "yes" || intent == "no"; }

}

/// One sentence on its way to an answer.
struct FamilyBrainSession::Turn {
    Decision is;
    const FamilyReplyBook& book;
    std::string group;
    std::string action;
    std::optional<FamilySpokenPlace> memberSeen;
    bool memberKnown = false;
    bool serious = false;    // he cries for help, or has just done so
    bool worried = false;    // is he all right?

    bool AboutMember() const { return is.label == "member_ask" || is.label == "member_status"; }
};

FamilyBrainSession::FamilyBrainSession(Engine::Asset<FamilyBrainAsset> asset, Engine::Random dice)
    : asset(std::move(asset)), dice(dice), lines(this->asset->male, this->dice), decoration(*this->asset, this->dice)
{}

Engine::Random FamilyBrainSession::Seed() { return Engine::Random(std::uint64_t(Engine::Dice.FromTo(0, INT32_MAX))); }

FamilyBrainReply FamilyBrainSession::Respond(std::string_view text, const FamilyBrainContext& context)
{
    if (!asset->Model() || !asset->Book()) return {};
    if (context.now - lastTurn > Patience) Forget();
    lastTurn = context.now;
    Turn turn = Understand(text, context);
    const std::string& intent = turn.is.label;
    Entities& named = turn.is.entities;
    const FamilyReplyGroup* group = Answering(turn);
    const Circumstances occasion{context,     named,      SaidBefore(turn), turn.memberKnown,
                                 askedIntent, lastIntent, turn.is.own,      turn.is.manner.ofYou};
    if (named.member) lastMember = named.member;
    if (group->id == "unknown" && Words::Split(named.norm).size() > LongSentence) named.topic = {};

    const FamilyVariant& chosen = lines.Pick(*group, turn.book, occasion);
    seen[intent] = turns + 1;
    FamilyVariant line = lines.Fill(chosen, occasion, turn.memberSeen.value_or(FamilySpokenPlace::Any));
    if (intent == "repeat" && last) {
        Words::Replace(line.t, "{last}", last.t);
        Words::Replace(line.r, "{last}", Words::LowerFirst(last.r));
    }
    if (intent == "who_home" && group->id == intent)
        if (FamilyVariant all = FamilyWhere(context, asset->actorId, named.norm.find(" सो ") != named.norm.npos))
            line = all;

    FamilyBrainReply reply;
    AskOn(turn, *group, chosen.t.find('?') != chosen.t.npos, line, reply);
    decoration.Add(line, {intent, group->id, turn.is.text, turn.is.manner, turn.serious, named});
    turns++;
    line.r = Words::Capital(line.r);

    if (intent != "repeat") last = line;
    this->named = named;
    lastIntent = intent, lastMove = turn.is.move;
    if (Has(Tables::Continuable, intent)) canGoOn = intent;
    else if (!Has(Tables::ShortIntents, intent) && !Has(Tables::Remarks, intent) &&
             (turn.is.manner.asks || turn.is.manner.orders))    // "that one is old" still is about the joke
        canGoOn.clear();
    history.push_back("U: " + turn.is.text);
    history.push_back("A: " + line.r);
    if (history.size() > Remembered) history.erase(history.begin(), history.end() - Remembered);

    reply.speech = line.t, reply.subtitle = line.r;
    reply.intent = intent, reply.group = group->id, reply.confidence = turn.is.confidence;
    reply.action = turn.action;
    reply.safety = turn.is.safety, reply.gentle = concern.Lasts();
    reply.itemIsDevice = named.dev && named.Thing() == named.dev;
    if (const FamilyLexEntry* thing = named.Thing()) reply.itemHi = thing->hi, reply.itemRo = thing->ro;
    reply.member = named.MemberId();
    if (named.dest) reply.destination = named.dest->ro;
    reply.cloudCandidate = !turn.serious && CloudWorthy(reply, named.norm);
    return reply;
}

/// What he wants, what he has told of himself by it, and which lines would answer it at any other time.
FamilyBrainSession::Turn FamilyBrainSession::Understand(std::string_view text, const FamilyBrainContext& context)
{
    const bool asked = !pending.empty() || !askedIntent.empty();
    const bool wasHeavy = concern.Lasts() || turns - saddened <= MoodLasts;
    const bool worried = pending == AllRight, story = turns - toldStory <= MoodLasts;
    Turn turn{
        Decide(text, *asset, {lastIntent, lastMember, canGoOn, asked, wasHeavy, lastMove, concern, worried, story}),
        *asset->Book()};
    turn.serious = concern.Lasts() || turn.is.safety;
    if (turn.is.story || Has(Tables::ScreenIntents, turn.is.label)) toldStory = turns;
    lastUserText = turn.is.text;
    std::string& intent = turn.is.label;
    const std::string& said = turn.is.entities.norm;
    lines.Remember(said, intent);
    if (intent.starts_with("player_") || Has(Tables::News, intent))
        if (std::string told = SaidBack(turn.is.text, turn.is.manner, asset->actorId); !told.empty())
            lines.RememberTold(InBoth(std::move(told)));

    turn.group = GroupFor(turn);
    LookForMember(turn, context);
    if (intent == "repeat" && !last) turn.group = "unknown";
    if (IsAnswer(turn)) intent = "unknown", turn.group = "answer_ack";
    static const Cues eaten{" खा ",   " खाया ", " खायी ", " खाई ",   " खाए ",
                            " खाना ", " खाने ",  " kha ",  " khaya ", " khana "};
    if (intent == "memory" && eaten.In(said)) turn.group = "memory_food";

    turn.group = WithoutTopic(turn);
    FollowTheCry(turn);
    if (Has(Tables::Heavy, intent) || Has(Tables::Heavy, turn.group)) saddened = turns;    // hunger is no illness
    else if (Has(Tables::Light, turn.is.move)) saddened = Never;
    return turn;
}

/// Before all is as usual again he is asked once how he is; where nobody was sure that it is a cry, at once.
void FamilyBrainSession::FollowTheCry(Turn& turn)
{
    const Alarm alarm = turn.is.alarm;
    int& left = concern.left;
    if (alarm == Alarm::Perhaps || alarm == Alarm::Sure) {
        concern.cry = turn.is.label, concern.ofAnother = turn.is.ofAnother;
        turn.worried = left <= 1 && alarm == Alarm::Perhaps;
        left = alarm == Alarm::Sure ? Concern::Full : std::max(left, 1);
    } else if (alarm == Alarm::Eased) {
        turn.worried = true;
        left = std::min(left, Concern::AsksHowHeIs);
    } else if (alarm == Alarm::Over) {
        turn.group = "yes>all_right";
        left = std::min(left - 1, Concern::AsksHowHeIs);
    } else if (left > 0) {
        const FamilyReplyGroup* group = turn.book.Get(turn.group);
        const bool asks = left == Concern::AsksHowHeIs + 1;
        if (asks && group && !group->action.empty()) return;    // water first
        turn.worried = asks;
        left--;
    }
    if (left == 0) concern = {};
}

/// The lines that suit his mood, too.
const FamilyReplyGroup* FamilyBrainSession::Answering(Turn& turn) const
{
    const bool heavy = concern.Lasts() || turns - saddened <= MoodLasts;
    constexpr std::string_view mere[] = {"move>bad", "move>detail", "move>view"};
    if (heavy && Has(mere, turn.group)) turn.group = "move>sad";    // "we were together for three years"
    const FamilyReplyGroup* group = heavy ? turn.book.Get(turn.group + ">heavy") : nullptr;    // "why?", when he is sad
    if (!group) group = turn.book.Get(turn.group);
    if (!group) group = turn.book.Get("unknown");
    turn.action = group->action;

    const FamilyReplyGroup* other = nullptr;
    if (turn.serious) other = Gently(turn);
    else if (!turn.action.empty()) other = heavy ? turn.book.Get("order>gentle") : nullptr;    // water without a joke
    else if (!Has(Tables::WhereTopics, turn.is.label) && lines.AllSaid(*group)) other = turn.book.Get(turn.is.move);
    return other ? other : group;
}

void FamilyBrainSession::Forget()
{
    askedIntent.clear(), pending.clear();
    seen.clear(), history.clear();
    lastIntent.clear(), lastMove.clear(), saddened = Never;
    if (!concern.Lasts()) concern = {};    // silence ends none
}

void FamilyBrainSession::HearOf(const FamilyBrainSession& before)
{
    concern = before.concern, lastTurn = before.lastTurn;
}

std::string FamilyBrainSession::GroupFor(Turn& turn) const
{
    std::string& intent = turn.is.label;
    const auto has = [&](const std::string& id) { return turn.book.Get(id) != nullptr; };
    std::string group = intent;
    if (IsYesOrNo(intent)) {
        if (!pending.empty() && has(intent + ">" + pending)) group = intent + ">" + pending;
        else if (Has(Tables::GoTopics, lastIntent) && has(intent + ">go")) group = intent + ">go";
    }
    if (intent == "yes" && Has(Tables::Continuable, askedIntent)) intent = group = askedIntent;
    return group;
}

/// Where no topic answers, or it isn't sure which, his own verb does: "shall I take it?" is met by "yes, take it". Else
/// what he does is met: good news by joy, "why" by a reason.
std::string FamilyBrainSession::WithoutTopic(const Turn& turn) const
{
    const std::string& intent = turn.is.label;
    const std::string_view group = std::string_view(turn.group).substr(0, turn.group.find('>'));
    const bool sure = turn.is.confidence >= (intent.starts_with("cmd_") ? SureOrder : SureTopic) ||
                      (IsYesOrNo(intent) && group != intent) || Has(Tables::OfflineOnly, intent) ||
                      Has(Tables::WhereTopics, intent) || (Has(Tables::Continuable, intent) && turn.is.manner.orders) ||
                      (turn.memberKnown && turn.is.manner.asks);
    if (turn.is.safety) return turn.group;
    const FamilyReplyBook::Known words = turn.book.UnfamiliarWords(turn.is.text);
    if (words.unfamiliar * 2 >= words.hindi && (!sure || words.unfamiliar > 1) && !TypedHindi::IsEnglish(turn.is.text))
        return "unknown";    // "blung frictus" does nothing
    static const Cues choice{" या "}, orNot{" या नहीं", " या ना "};
    const std::string& said = turn.is.entities.norm;
    if (!sure && choice.In(said) && !orNot.In(said)) return "either_or";
    const bool open = Has(Tables::OfAnything, group);
    if (!turn.book.Get(turn.is.move) || (!open && sure && !Has(Tables::OfHisVerb, group))) return turn.group;

    if (turn.is.own.harms && (open || !sure)) return "move>advice";
    const std::string_view own = turn.is.manner.whatIf ? "own>if" : GroupOf(turn.is.own);
    const FamilyReplyGroup* answers = turn.book.Get(own);
    if (answers && Tables::Suits(own, turn.is.move) && !lines.AllSaid(*answers)) return std::string(own);
    if (!open && sure) return turn.group;
    // whoever has cried for help isn't put off, and "you don't understand" is no joke from who is sad
    const bool gently =
        concern.Lasts() || (turns - saddened <= MoodLasts && group == "about_you" && said.find(" नहीं ") != said.npos);
    return gently && turn.book.Get(std::string(group) + ">heavy") ? std::string(group) : turn.is.move;
}

/// Who has cried for help is answered without a joke, and nobody hands him a knife. Who needs an ambulance is told so
/// whatever he asks.
const FamilyReplyGroup* FamilyBrainSession::Gently(const Turn& turn) const
{
    const Decision& is = turn.is;
    const bool urgent = concern.cry == Tables::Ambulance;
    const auto lines = [&](const std::string& group) {    // which differ where somebody else needs help
        const FamilyReplyGroup* other = concern.ofAnother ? turn.book.Get(group + ">other") : nullptr;
        return other ? other : turn.book.Get(group);
    };
    if (is.alarm == Alarm::Over) return nullptr;
    if (is.refused && !urgent) return turn.book.Get("refused");
    if (turn.worried) return lines(concern.cry + ">ask");
    if (is.safety && !(is.apart && concern.Settles()))
        return lines(concern.cry);    // what comes first still belongs to it
    if (!turn.action.empty()) return turn.book.Get(urgent ? "order>urgent" : "order>gentle");
    if (urgent || is.safety) return lines(urgent ? "aside>urgent" : "aside");
    for (const char* how : {">gentle", ">heavy"})
        if (const FamilyReplyGroup* own = turn.book.Get(is.label + how)) return own;
    const bool ofYou = is.manner.ofYou || is.label.starts_with("her_") || Has(Tables::AboutMember, is.label);
    return turn.book.Get(is.manner.orders ? "other_order>heavy" : ofYou ? "about_you>gentle" : "other_question>gentle");
}

void FamilyBrainSession::LookForMember(Turn& turn, const FamilyBrainContext& context)
{
    if (!turn.AboutMember()) return;
    const Tables::Member* member = turn.is.entities.member;
    if (!member) {
        turn.group = "family_talk";
        return;
    }
    if (context.locateMember) turn.memberSeen = context.locateMember(member->id);
    turn.is.entities.mplace = MemberPlace(member->id, turn.memberSeen, context.hour);
    turn.memberKnown = true;
}

bool FamilyBrainSession::IsAnswer(const Turn& turn) const
{
    const std::string& intent = turn.is.label;
    const Manner& manner = turn.is.manner;
    if (askedIntent.empty() || !turn.book.Get("answer_ack") || manner.asks || manner.orders) return false;
    constexpr std::string_view plain[] = {"either_or", "lets", "exclaims"};    // "shall we go?" - "on foot or by car"
    if (Has(plain, intent)) return false;
    if (intent == "unknown") return true;
    return !turn.is.safety && pending.empty() && turn.is.confidence < SureTopic && !intent.starts_with("cmd_") &&
           !Has(Tables::ShortIntents, intent) && !Has(Tables::OfflineOnly, intent) && intent != "member_ask";
}

bool FamilyBrainSession::SaidBefore(const Turn& turn) const
{
    const auto before = seen.find(turn.is.label);
    const Tables::Member* member = turn.is.entities.member;
    if (turn.AboutMember() && (!member || !lastMember || member->id != lastMember->id)) return false;
    return before != seen.end() && turns - before->second + 1 < SoonAgain;
}

void FamilyBrainSession::AskOn(const Turn& turn, const FamilyReplyGroup& group, bool asks, FamilyVariant& line,
                               FamilyBrainReply& reply)
{
    pending.clear(), askedIntent.clear();
    if (turn.worried) {
        pending = AllRight;
        return;
    }
    if (asks) {    // "My day? It was long" wants no answer
        if (group.id != "offtopic" && line.t.ends_with('?')) askedIntent = turn.is.label;
        return;
    }
    if (group.id != turn.is.label || group.follow.empty() || Share(dice) >= asset->followUpChance) return;
    const FamilyFollowLine& question = group.follow[std::size_t(dice.Below(int(group.follow.size())))];
    if (lines.WasSaid(question.t)) return;
    line.t += " " + question.t, line.r += " " + question.r;
    lines.Mark(question.t);
    reply.followUpId = pending = question.id;
    if (pending.empty()) askedIntent = turn.is.label;
}

bool FamilyBrainSession::CloudWorthy(const FamilyBrainReply& reply, std::string_view padded)
{
    constexpr std::string_view never[] = {"answer_ack", "yes", "no"};
    const std::size_t words = Words::Split(padded).size();
    if (words < 2 || Has(Tables::OfflineOnly, reply.intent)) return false;
    if (reply.intent == "unknown" || reply.intent == "offtopic") return true;
    return reply.confidence < 0.65f && words > 3 && reply.action.empty() && !Has(never, reply.intent);
}

void FamilyBrainSession::ReplaceLastReply(const std::string& speech, const std::string& subtitle)
{
    last = {speech, subtitle};
    if (!history.empty()) history.back() = "A: " + subtitle;
    askedIntent.clear(), pending.clear();
}

FamilyVariant FamilyBrainSession::LineFromGroup(std::string_view id, const FamilyBrainContext& context)
{
    const FamilyReplyBook* book = asset->Book();
    const FamilyReplyGroup* group = book && concern.Lasts() ? book->Get(std::string(id) + ">gentle") : nullptr;
    if (!group) group = book ? book->Get(id) : nullptr;
    if (!group) return {};
    FamilyVariant line = lines.Pick(*group, *book, {context, named, false, true, askedIntent, lastIntent});
    line.r = Words::Capital(line.r);
    return line;
}

const std::vector<FamilyVariant>& FamilyBrainSession::Suggest()
{
    if (suggestedAt != turns) {
        suggestions =
            SuggestionsFor(lastIntent, lastUserText, asset->actorId, turns, !pending.empty(), concern.Lasts());
        suggestedAt = turns;
    }
    return suggestions;
}

bool FamilyBrainSession::CriesForHelp(std::string_view text) { return !Cries::ToldBy(text).cry.empty(); }

}
