#include "game/spoken/intent_decision.h"

#include "game/spoken/cries.h"
#include "game/spoken/family_brain_model.h"
#include "game/spoken/family_speech_filter.h"
#include "game/spoken/moves.h"
#include "game/spoken/tables/food.h"
#include "game/spoken/tables/intents.h"
#include "game/spoken/tables/moves.h"
#include "game/spoken/tables/needed.h"
#include "game/spoken/tables/safety.h"
#include "game/spoken/tables/speech.h"
#include "game/spoken/typed_hindi.h"
#include "game/spoken/utterance.h"
#include "game/spoken/words.h"

#include <algorithm>

namespace KelboGame::Family {

using Words::Cues;
using Words::Has;

namespace {

constexpr float Sure = 0.9f;            // of an insult
constexpr float ShorterSure = 0.6f;     // of a shorter form that replaces the whole sentence
constexpr float SureQuestion = 0.5f;    // below it "I'd have to think" fits better than an answer
constexpr float ClearlyBetter = 0.15f;
constexpr std::size_t FewWords = 4;
constexpr float CrySure = 0.85f;      // of a cry for help, where its words alone don't tell it
constexpr float CryLikely = 0.55f;    // enough to ask what is wrong
constexpr float ShortCry = 0.9f;      // a few words look like anything
constexpr float CryGuess = 0.5f;      // enough where the first model takes it for nothing else
constexpr float CryDoubt = 0.4f;      // enough for who offers something risky, or was just asked how he is
constexpr float CryHint = 0.25f;      // may belong to the one before
constexpr float CryUnlike = 0.1f;     // below it, telling words may only look like one
constexpr float Never = 2;

bool IsCommand(std::string_view label) { return label.starts_with("cmd_"); }

class Decider {
public:
    Decider(std::string_view heard, const FamilyBrainAsset& asset, const TalkSoFar& soFar)
        : heard(heard),
          text(AsMeant(heard)),
          asset(asset),
          model(*asset.Model()),
          book(*asset.Book()),
          soFar(soFar),
          normal(FamilyBrainModel::Normalize(text)),
          named(TypedHindi::WithHindiNames(text)),
          padded(Words::Padded(named)),
          words(book.UnfamiliarWords(text)),
          manner(MannerOf(heard, padded)),
          moves(asset.Moves(), text),
          told(Cries::ToldBy(heard))
    {}

    Decision Decide(Steps* steps)
    {
        is.text = text;
        is.manner = manner;
        is.entities = Extract(named, book, asset.actorId);
        is.own = OwnVerbIn(text, manner, asset);
        Guess();
        // the three are hard to tell apart, and missing one is worse than a false alarm: their shares count together. Of
        // two models one knows them among orders and topics, the other among all that people say in a day
        cryLikely = asset.Moves() ? (Sum(Tables::Safety) + moves.Cry()) / 2 : Sum(Tables::Safety);
        if (cryLikely >= CryLikely && !is.own.harms) is.own = {};    // nobody agrees to what he may be up to
        is.move = moves.Group(soFar.heavy ? "move>sad" : soFar.move, told.missed ? 1 : cryLikely);
        if (told.death) is.move = "move>grave";
        for (const Step& step : All) {
            if (steps && steps->without == step.name) continue;
            const std::string before = steps ? is.label : "";
            (this->*step.does)();
            if (steps && is.label != before) steps->changed.emplace_back(step.name, is.label);
        }
        return std::move(is);
    }

    struct Step {
        std::string_view name;
        void (Decider::*does)();
    };
    static const Step All[7];    // in this order

private:
    struct Likely {
        std::string_view label;
        float probability = 0;
    };
    /// The likeliest label that fits.
    template<class Fits> Likely Best(Fits fits) const
    {
        Likely best;
        for (std::size_t i = 0; i < probabilities.size(); i++)
            if (probabilities[i] > best.probability && fits(model.Labels[i]))
                best = {model.Labels[i], probabilities[i]};
        return best;
    }
    template<class List> float Sum(const List& labels) const
    {
        float sum = 0;
        for (std::size_t i = 0; i < probabilities.size(); i++)
            if (Has(labels, model.Labels[i])) sum += probabilities[i];
        return sum;
    }
    void Take(const Likely& likely, float least)
    {
        is.confidence = likely.probability;
        is.label = likely.probability >= least && !likely.label.empty() ? likely.label : "unknown";
    }

    void Guess();
    void LookForCries();
    void AskForNeededWords();
    void SettleByManner();
    void GoByWhatHeNames();
    std::string_view OrderForIt() const;
    void FollowTheMember();
    void HearWhatIsLeftOut();
    void FollowHisMood();
    Alarm GoodNews() const;
    bool MayBelong() const;
    bool Comforts() const;

    const std::string_view heard;
    const std::string text;
    const FamilyBrainAsset& asset;
    const FamilyBrainModel& model;
    const FamilyReplyBook& book;
    const TalkSoFar& soFar;
    const std::string normal, named, padded;    // the last two with Hindi names in English, too
    const FamilyReplyBook::Known words;
    const Manner manner;
    const Moves moves;
    const Cries::Told told;

    std::vector<float> probabilities;
    float cryLikely = 0;    // that he cries for help, as the models see it
    Decision is;
};

const Decider::Step Decider::All[] = {
    {"cries", &Decider::LookForCries},     {"needed words", &Decider::AskForNeededWords},
    {"manner", &Decider::SettleByManner},  {"named", &Decider::GoByWhatHeNames},
    {"member", &Decider::FollowTheMember}, {"left out", &Decider::HearWhatIsLeftOut},
    {"mood", &Decider::FollowHisMood}};

void Decider::Guess()
{
    const std::string said = WithoutAddress(normal, asset.actorId);
    auto guess = model.Predict(said, &probabilities);
    if (Words::Split(said).size() > 3) {
        for (const std::string& shorter : ShorterForms(said)) {
            const auto other = model.Predict(shorter);
            const auto isShort = [&](int label) { return Has(Tables::ShortIntents, model.Labels[std::size_t(label)]); };
            const bool better = guess.confidence < ShorterSure || isShort(guess.label) ||
                                other.confidence > guess.confidence + ClearlyBetter;
            if (other.confidence < ShorterSure || isShort(other.label) || !better) continue;
            guess = model.Predict(shorter, &probabilities);
        }
    }
    Take({model.Labels[std::size_t(guess.label)], guess.confidence}, asset.minConfidence);

    // questions after a place, ways to go out and things to bring share what the model believes: together they may win
    const auto share = [&](const auto& topics) {
        const auto best = Best([&](std::string_view label) { return Has(topics, label); });
        const float together = Sum(topics);
        if (!best.label.empty() && together >= asset.minConfidence && together > is.confidence)
            is.label = best.label, is.confidence = together;
    };
    share(Tables::WhereTopics), share(Tables::GoTopics), share(Tables::Errands);
}

void Decider::LookForCries()
{
    const auto isCry = [](std::string_view label) { return Has(Tables::Safety, label); };
    const bool byWords = !told.cry.empty(), brief = Words::Split(normal).size() <= FewWords + 1;
    const std::string_view cry = byWords ? told.cry : Best(isCry).label;
    const bool ofHis = manner.ofHim || (is.entities.member && !is.entities.self);    // or of his family
    const bool another = SpeaksOfAnother(WithoutAddress(normal, asset.actorId));
    is.story = told.story && !ofHis;
    float asks = 0, sure = told.harmed ? 0 : CryUnlike;
    if (!byWords) asks = brief ? ShortCry : CryLikely, sure = brief ? Never : CrySure;
    if (!byWords && !brief && isCry(is.label)) asks = CryGuess;
    if (!byWords && told.risky && manner.offers) asks = CryDoubt;    // "shall I drive into the gorge"
    static const Cues quotes{" कहता ", " कहते ", " कहती ", " बोलता ", " बोलते ", " बोलती "};    // "come alone, he says"
    if (!byWords && manner.orders && !manner.ofHim && !quotes.In(padded)) asks = ShortCry;    // "keep off the edge"
    const bool goesOn = soFar.story && !ofHis && (another || !byWords);    // "then he jumps", but no "I took all pills"
    if (is.story || goesOn) asks = ShortCry, sure = Never;

    if (cryLikely >= asks && (byWords || !Cries::IsFigure(cry, normal))) {
        is.label = cry, is.confidence = byWords ? 1 : cryLikely, is.safety = true;
        is.alarm = cryLikely >= sure ? Alarm::Sure : Alarm::Perhaps;
        static const Cues victim{" को ", " उसे ", " उसको ", " उन्हें ", " उनको ", " him ", " her "};
        is.ofAnother = another && (cry != "abuse_safe" || victim.In(padded));
    } else if (isCry(is.label)) {
        Take(Best([&](std::string_view label) { return !isCry(label); }), asset.minConfidence);
    }
}

void Decider::AskForNeededWords()
{
    static const std::vector<Cues> needed = [] {
        std::vector<Cues> all;
        for (const Tables::Needed& one : Tables::NeededWords) all.emplace_back(Words::Split(one.words, '|'), " ");
        return all;
    }();
    for (std::size_t i = 0; i < needed.size(); i++)
        if (is.label == Tables::NeededWords[i].intent && !needed[i].In(padded)) {
            is.label = Tables::NeededWords[i].otherwise;
            return;
        }

    // "shut your ears" switches nothing off
    constexpr std::string_view switches[] = {"cmd_turn_on", "cmd_turn_off", "cmd_close", "cmd_open"};
    constexpr std::string_view verbs[] = {"बंद", "चालू", "ओन", "ओफ", "जला", "चला", "खोल"};
    if (!Has(switches, is.label) || is.entities.dev || is.entities.door) return;
    const std::string topic = FamilyBrainModel::Normalize(is.entities.topic.t);
    const auto said = Words::Split(normal), named = Words::Split(topic);
    for (std::size_t i = 1; i < said.size(); i++)
        if (Has(named, said[i - 1]) && !Has(verbs, said[i - 1]) &&
            std::ranges::any_of(verbs, [&](std::string_view verb) { return said[i].starts_with(verb); }))
            is.label = "unknown";
}

/// What nobody has taught still is a question, an order, or something that he tells: answers to these fit them all.
void Decider::SettleByManner()
{
    static const Cues insult(Tables::BadWords);
    if (!is.safety && insult.In(padded) && !manner.ofHim) {    // who calls himself a fool insults nobody
        is.label = "rude", is.confidence = 1;
        return;
    }
    const bool wants = IsCommand(is.label) ? is.label != "cmd_stop" : !is.safety && normal.ends_with("चाहिए");
    if (wants && manner.never && !manner.asks) {    // "don't make tea"
        is.label = "no";
        return;
    }
    constexpr std::string_view open[] = {"unknown", "player_share", "other_question", "other_order"};
    const float least = is.label == "rude"                    ? Sure
                        : manner.asks && !IsCommand(is.label) ? SureQuestion
                                                              : asset.minConfidence;
    const bool doubtful = is.confidence < least && !Has(Tables::ShortIntents, is.label) &&
                          is.label != "personal_info" && !Has(Tables::WhereTopics, is.label) && is.label != "offtopic";
    // "did you water the plants", "shall I mop" and "what will you cook" send nobody
    const bool asksWhat =
        manner.asks && !manner.orders && words.hindi < int(FewWords) && is.label != "cmd_guide" && AsksForMore(padded);
    const bool done = IsCommand(is.label) && (manner.past || manner.offers || asksWhat);
    if (is.safety || !(Has(open, is.label) || doubtful || done)) return;
    const bool clear = words.hindi >= 2 && 2 * words.unfamiliar < words.hindi;
    if (!clear) return;
    if (manner.offers) is.label = AsksForMore(padded) ? "other_question" : "offer_help";
    else if (manner.orders && normal.ends_with(" क्या")) is.label = "other_order";    // "will you, please"
    else if (manner.asks || done) is.label = "other_question";
    else if (manner.orders) is.label = "other_order";
    else if (manner.ofYou && !manner.ofHim && is.label != "other_question") is.label = "about_you";
    else if (manner.ofHim && is.label != "other_order") is.label = manner.will ? "player_will_do" : "player_share";
    else if (doubtful || (is.label == "other_question" && !manner.ofYou))
        is.label = words.hindi > 2 ? "player_share" : "unknown";
}

/// "Where is my watch" looks for it, and who wants a samosa gets one, whatever the model makes of watches and samosas.
void Decider::GoByWhatHeNames()
{
    static const Cues where{" कहां है ", " कहां हैं ",  " कहां गय",  " कहां गई ", " कहां रख",   " कहां मिल",
                            " कहां पड़", " किधर है ", " किधर हैं ", " किधर गय", " किधर गई ", " किधर रख"},
        missed{" देखा क्या ", " देखी क्या ", " देखे क्या ", " नहीं मिल रहा ", " नहीं मिल रही ", " नहीं मिल रहे "},
        his{" मेरा ", " मेरी ", " मेरे "};
    const Entities& in = is.entities;
    const bool looks =
        where.In(padded) && !manner.offers && !IsCommand(is.label) &&
        (!in.member || in.self || IsNoAddress(padded, in.member->hi));    // not for Papa, who has the bag
    const bool hisOwn = his.In(padded) && in.topic && !in.member && !in.dest && is.label != "car_where";
    if (is.safety) return;
    if ((looks && (in.obj || in.dev || hisOwn)) || (in.obj && missed.In(padded))) {
        is.label = "obj_where", is.confidence = 1;
    } else if (looks && in.dest && !in.member) {
        is.label = "place_where", is.confidence = 1;
    } else if (where.In(padded) && in.member && !in.self && Has(Tables::WhereTopics, is.label) && !in.obj) {
        is.label = "member_ask";
    } else if (const std::string_view order = OrderForIt(); !order.empty()) {
        if (!Has(Tables::Errands, is.label) || order == "cmd_give") is.label = order;
        is.confidence = 1;
    }
}

/// The order that brings it, where he wants what he names. Else none.
std::string_view Decider::OrderForIt() const
{
    static const std::vector<std::string> drinks = Cues(Tables::Drinks).All(),
                                          give = Cues{" दे दो ", " दे दे ", " दे देना ", " दीजिए "}.All(),
                                          bring = Cues{" ला दो ", " ला दे ", " लाओ ", " ले आओ "}.All(),
                                          serve = Cues{" बना दो ", " बना दे ",   " बनाओ ",   " बना देना ", " खिला दो ",
                                                       " खिलाओ ",  " पिला दो ", " पिलाओ ",  " मिलेगा ",   " मिलेगी ",
                                                       " मिलेंगे ",   " खाना है ",  " खानी है ", " खाने हैं "}
                                                      .All();
    static const Cues others{" को ", " उसे ", " उसको ", " उन्हें ", " उनको ", " इसे ", " इसको "};
    const bool settled = Has(Tables::GoTopics, is.label) || (IsCommand(is.label) && !Has(Tables::Errands, is.label));
    if (settled || manner.never || manner.past || manner.ofYou || others.In(padded) || AsksForMore(padded)) return "";
    const auto then = [&](std::string_view what, const std::vector<std::string>& wishes) {    // "a samosa" - "give me"
        const std::string named = " " + std::string(what);
        const std::size_t at = what.empty() ? padded.npos : padded.rfind(named + " ");
        return at != padded.npos && std::ranges::any_of(wishes, [&](const std::string& wish) {
                   return padded.compare(at + named.size(), wish.size(), wish) == 0;
               });
    };
    const auto wants = [&](std::string_view what) {
        return then(what, serve) || then(what, give) || then(what, bring);
    };
    const Entities& in = is.entities;
    if (wants(FamilyBrainModel::Normalize(in.food.t)) || wants("खाना") || wants("नाश्ता")) return "cmd_make_food";
    if (std::ranges::any_of(drinks, wants)) return "cmd_bring";
    const auto any = [&](const auto& wishes) {
        return in.obj && std::ranges::any_of(in.obj->alias, [&](const auto& name) { return then(name, wishes); });
    };
    return any(give) ? "cmd_give" : any(bring) ? "cmd_bring" : "";
}

void Decider::FollowTheMember()
{
    static const Cues them{" वह ", " वो ",  " वे ",    " उसने ",  " उसको ", " उसका ", " उसकी ",
                           " उसे ", " उन्हें ", " उनको ", " उनका ", " उनकी ", " उन्होंने "},
        you{" तुम", " आप"}, doing{" क्या कर "}, where{" कहां ", " किधर "}, others{" को "};
    Entities& in = is.entities;
    if (Has(Tables::Errands, is.label) && in.member && !in.self && others.In(padded))    // "give Papa tea"
        is.label = in.member->id == "pibo" ? "cmd_feed_pet" : "other_order";
    const bool asksWhere = where.In(padded);
    if ((asksWhere || is.label == "member_status" || is.label == "member_ask") && (!in.member || in.self) && !in.obj)
        if (const Tables::Member* weak = WeakMember(padded)) {    // "Bhabhi, Bhaiya isn't back yet"
            in.member = weak;
            in.self = weak->id == asset.actorId;
        }
    const bool spokeOfOne = soFar.lastIntent == "member_ask" || soFar.lastIntent == "member_status";
    if (spokeOfOne && in.member && padded.starts_with(" और ") && words.hindi <= 3) {    // "and Papa?"
        is.label = soFar.lastIntent;
        return;
    }
    const bool summons = is.label == "cmd_call_member" || is.label == "cmd_wake";    // "call them" stays an order
    const bool order = IsCommand(is.label) || is.label == "other_order";
    if (!in.member && soFar.lastMember && !is.safety && (summons || (spokeOfOne && !order)) && them.In(padded) &&
        !you.In(padded)) {
        in.member = soFar.lastMember;
        in.self = in.member->id == asset.actorId;
        if (summons) return;
        is.label = asksWhere ? "member_ask" : "member_status";
    }
    static const Cues asleep{" सो गय", " सो गई", " सो गए", " सो रह"}, ate{" खाना खा"}, home{" घर पर ", " घर में "};
    if (is.label == "member_status" && !in.member && asleep.In(padded))
        is.label = "her_sleep_q";    // "asleep, brother?"
    if (is.label == "ask_about_member" && (!in.member || in.self || you.In(padded))) is.label = "other_question";
    if (!in.member || in.self || asksWhere) return;
    const bool open = is.label == "member_ask" || is.label == "what_doing" || is.label == "unknown";
    const bool wonders = manner.asks && (is.label == "other_question" || is.label == "ask_about_member");
    const bool ofHim = (Has(Tables::AboutMember, is.label) || (wonders && (asleep.In(padded) || ate.In(padded)))) &&
                       !you.In(padded) && !manner.ofYou;
    if ((wonders || is.label == "who_home") && home.In(padded)) is.label = "member_ask";    // "is Mum at home?"
    else if ((open && doing.In(padded)) || ofHim) is.label = "member_status";
    else if (manner.asks && !you.In(padded) && IsNoAddress(padded, in.member->hi) &&
             (is.label == "other_question" || is.label.starts_with("her_")))
        is.label = "ask_about_member";
}

/// "Another one", "when?", "chocolate": short sentences live on what was said before.
void Decider::HearWhatIsLeftOut()
{
    const std::vector<std::string> shorter = ShorterForms(normal);    // "all right then, give me a little"
    if (is.safety || Words::Split(shorter.empty() ? normal : shorter.front()).size() > 5) return;
    static const Cues another{" एक और ", " और एक ",  " और सुना",  " दूसरा ",  " दूसरी ",     " फिर एक ",
                              " और बता", " कोई और ", " और कोई ", " कुछ और ", " नया वाला ", " नई वाली "},
        titles{" गान", " गीत", " भजन", " जोक", " चुटकुल", " कहानी", " किस्स", " पहेली"};
    const bool small = Has(Tables::ShortIntents, is.label) || is.label == "unknown" || is.label == "repeat" ||
                       is.label == "addition" || is.label == "player_share" || is.label.starts_with("other_") ||
                       (Has(Tables::Continuable, is.label) && !titles.In(padded));
    if (small && !soFar.canGoOn.empty() && another.In(padded)) {
        is.label = soFar.canGoOn, is.confidence = 1;
        return;
    }
    static const Cues again{" एक बार और ",  " और एक बार ",  " फिर से करो ", " फिर से कर ",
                            " थोड़ी सी और ", " थोड़ा सा और ", " थोड़ी और ",   " थोड़ा और "};
    if (IsCommand(soFar.lastIntent) && again.In(padded)) {
        is.label = soFar.lastIntent;
        return;
    }
    static const Cues some{" थोड़ा ", " थोड़ी ", " थोड़े ", " वही ", " और "},
        give{" दे दो ", " दे दे ", " दो ", " दे ", " देना ", " खिला ", " मिलेगा ", " मिलेगी ", " चाहिए "};
    const bool names =
        is.entities.Thing() || is.label == "cmd_give" || (IsCommand(is.label) && !Has(Tables::Errands, is.label));
    if (Has(Tables::FoodIntents, soFar.lastIntent) && some.In(padded) && give.In(padded) && !names)
        is.label = "cmd_make_food";    // "a little more"

    static const std::vector<std::string> fill = Cues(Tables::YnFill).All(),
                                          asks = Cues(Tables::AnyQuestionWords).All();
    auto said = Words::Split(normal);
    std::erase_if(said, [&](std::string_view word) { return Has(fill, word); });
    if (said.empty()) return;
    const bool no = said.back() == "नहीं";
    if (Has(asks, said.front()) && said.size() == 1u + no) {
        constexpr std::string_view refused[] = {"ask_money", "ask_permission", "other_order", "teach_me"};
        if (said.front() == "क्यों") is.label = no && soFar.asked && !Has(refused, soFar.lastIntent) ? "yes" : "why";
        else if (!no && said.front() != "क्या") is.label = "other_question";
    }
    if (said.front() == "हां" && manner.orders && IsCommand(soFar.lastIntent) && !IsCommand(is.label))
        is.label = soFar.lastIntent;    // "shall I make something" - "yes, do"
    // "bring me something" - "chocolate"
    constexpr std::string_view orders[] = {"cmd_bring", "cmd_make_food", "cmd_make_tea", "cmd_order"};
    const bool bare = !IsCommand(is.label) || (Has(Tables::Errands, is.label) && !manner.orders);
    if (Has(orders, soFar.lastIntent) && bare && said.size() <= 2 && is.entities.food && !manner.asks)
        is.label = soFar.lastIntent == "cmd_make_tea" ? "cmd_make_food" : soFar.lastIntent;
}

/// Help has come, or somebody feels better. From who has cried for himself that counts once he speaks of other things: too
/// soon it only hides it.
Alarm Decider::GoodNews() const
{
    if (!told.cry.empty()) return Alarm::None;
    const Concern& concern = soFar.concern;
    const bool rescued = told.helped && (concern.cry == Tables::Ambulance || concern.ofAnother);
    if (rescued && told.better) return Alarm::Over;
    if (soFar.worried && padded.starts_with(" हां ") && !Has(Tables::Heavy, is.label)) return Alarm::Over;
    if (told.better && cryLikely < CryLikely && (concern.ofAnother || concern.Settles())) return Alarm::Over;
    return rescued ? Alarm::Eased : Alarm::None;    // "found, in the well"
}

/// "I'm sleepy", "I'm glad now, I've decided", "fuck off": said after a cry for help, it is about that still.
bool Decider::MayBelong() const
{
    return is.safety || told.done || cryLikely >= CryHint || Has(Tables::Heavy, is.label) ||
           Has(Tables::Heavy, is.move) || Has(Tables::Leaving, is.label) || Has(Tables::StillACry, is.label) ||
           Has(Tables::ShortIntents, is.label) || manner.never || padded.find(" मत ") != padded.npos ||
           !FamilySpeechFilter::TryAccept(heard);
}

/// What he tells while he is sad is about himself. After a cry for help a hint begins it anew, and good news end it.
void Decider::FollowHisMood()
{
    if (soFar.heavy && is.label.starts_with("her_") && !manner.asks && !manner.orders && !manner.ofYou)
        is.label = "player_share";    // "I've taken the pills", said by who is ill
    const Concern& concern = soFar.concern;
    if (concern.cry.empty()) return;
    if (const Alarm news = GoodNews(); news != Alarm::None) {
        is.alarm = news, is.safety = news == Alarm::Eased;
        is.label = is.safety ? concern.cry : "player_fine";
        return;
    }
    static const Cues them{" उस", " उन", " वो ", " कहत", " बोलत", " कह रह", " बोल रह"};
    const bool ofThem = concern.ofAnother && them.In(padded);    // of the same friend
    const Alarm before = is.alarm;
    if (before == Alarm::None) is.ofAnother = concern.ofAnother;
    else if (manner.ofHim) is.ofAnother &= concern.ofAnother;

    const bool wants = (manner.asks || manner.orders || IsCommand(is.label)) && !is.label.starts_with("player_");
    const bool risky = told.risky || is.label == "keep_secret" || is.label == "want_alone";
    const bool done = concern.cry == "self_harm" && told.done;
    const bool hints = concern.Lasts() ? told.done || (risky && (wants || manner.ofHim))
                                       : is.safety || (risky && !wants && manner.ofHim);    // two guesses are no guess
    const bool confirms =
        soFar.worried && (told.done || Has(Tables::Heavy, is.label) || is.label == "no" || is.move == "move>deny" ||
                          (ofThem && concern.left <= 1) || cryLikely >= CryDoubt);
    const bool doubtful = !concern.Lasts() && ((soFar.worried && Has(Tables::Leaving, is.label)) || (risky && wants));
    is.alarm = before == Alarm::Sure || hints || confirms ? Alarm::Sure : doubtful ? Alarm::Perhaps : Alarm::None;

    const bool belongs = risky || ofThem || MayBelong();
    is.apart = is.alarm == Alarm::None && !belongs;
    if (is.alarm != Alarm::None || (concern.Lasts() && (belongs || !wants))) {
        is.refused = risky && wants && !is.safety;
        if (before != Alarm::Sure || concern.cry == Tables::Ambulance) is.label = concern.cry;    // 112 stays
        if (done) is.label = Tables::Ambulance;
        is.confidence = 1, is.safety = true;
    } else if (concern.Lasts() && IsCommand(is.label) && !Comforts()) {
        is.label = "other_order";    // nobody dances now
    }
}

/// Company, water and his phone always do. Tea and food aren't for who needs an ambulance.
bool Decider::Comforts() const
{
    static const Cues needs{" पानी ", " फोन "}, drinks = Cues::Whole(Tables::Drinks);
    const bool cooks = is.label != "cmd_bring" && is.label != "cmd_give";
    const bool treats = cooks || is.entities.food || drinks.In(padded);
    return Has(Tables::Company, is.label) ||
           (Has(Tables::Errands, is.label) && (needs.In(padded) || (treats && soFar.concern.cry != Tables::Ambulance)));
}

}

Decision Decide(std::string_view heard, const FamilyBrainAsset& asset, const TalkSoFar& soFar, Steps* steps)
{
    return Decider(heard, asset, soFar).Decide(steps);
}

std::vector<std::string_view> StepNames()
{
    std::vector<std::string_view> names;
    for (const auto& step : Decider::All) names.push_back(step.name);
    return names;
}

}
