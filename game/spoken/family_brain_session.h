#pragma once

#include "engine/maths/random.h"
#include "game/spoken/decoration.h"
#include "game/spoken/family_brain_asset.h"
#include "game/spoken/family_brain_reply.h"
#include "game/spoken/intent_decision.h"
#include "game/spoken/line_choice.h"

#include <unordered_map>

namespace KelboGame::Family {

/// A talk with one member: understands a sentence of the player's and answers it, without a network. The household keeps
/// one for whom he talks with; nothing of it is saved.
class FamilyBrainSession {
public:
    explicit FamilyBrainSession(Engine::Asset<FamilyBrainAsset> asset, Engine::Random dice = Seed());
    FamilyBrainSession(const FamilyBrainSession&) = delete;    // its parts share its dice

    /// One turn. The text is Devanagari, romanised Hindi or English, as recognisers write it. No speech comes back when
    /// the member has no words.
    FamilyBrainReply Respond(std::string_view text, const FamilyBrainContext& context);

    /// He talked with another member before. A cry for help is known to the whole family.
    void HearOf(const FamilyBrainSession& before);

    /// The member said something else in the end: an online answer, or a line of whoever carries out orders.
    void ReplaceLastReply(const std::string& speech, const std::string& subtitle);

    /// A line of a group by itself, such as "cannot" or "decline_tired"; empty when there is none.
    FamilyVariant LineFromGroup(std::string_view group, const FamilyBrainContext& context);

    const std::vector<FamilyVariant>& Suggest();    // up to three things that he could say now

    const FamilyBrainAsset& Member() const { return *asset; }
    const std::string& LastIntent() const { return lastIntent; }
    const std::vector<std::string>& History() const { return history; }    // "U: what he said", "A: the answer"

    /// Whoever cries for help, or has just done so, is answered in any words, also those that the filter refuses.
    bool MustHear(std::string_view text) const { return concern.Lasts() || CriesForHelp(text); }
    static bool CriesForHelp(std::string_view text);

private:
    static Engine::Random Seed();

    struct Turn;
    void Forget();
    void FollowTheCry(Turn& turn);
    Turn Understand(std::string_view text, const FamilyBrainContext& context);
    const FamilyReplyGroup* Answering(Turn& turn) const;
    std::string GroupFor(Turn& turn) const;
    std::string WithoutTopic(const Turn& turn) const;
    const FamilyReplyGroup* Gently(const Turn& turn) const;
    void LookForMember(Turn& turn, const FamilyBrainContext& context);
    bool IsAnswer(const Turn& turn) const;
    bool SaidBefore(const Turn& turn) const;
    void AskOn(const Turn& turn, const FamilyReplyGroup& group, bool asks, FamilyVariant& line,
               FamilyBrainReply& reply);
    static bool CloudWorthy(const FamilyBrainReply& reply, std::string_view padded);

    const Engine::Asset<FamilyBrainAsset> asset;
    Engine::Random dice;
    LineChoice lines;
    Decoration decoration;

    std::unordered_map<std::string, int> seen;    // by intent, the turn that answered it last, from 1
    std::vector<std::string> history;
    std::string pending;        // the question that the last reply ended with
    std::string askedIntent;    // the intent about which the last reply asked something
    FamilyVariant last;         // what was said last
    std::string lastIntent, lastMove, lastUserText;
    std::string canGoOn;    // the last joke, story, riddle or fact, while they laugh about it
    const Tables::Member* lastMember = nullptr;
    static constexpr int Never = -100;
    int saddened = Never;     // the turn in which he last told something sad
    int toldStory = Never;    // and the one in which he told of a film or a match
    Entities named;           // by him, last
    Concern concern;          // for who has cried for help
    double lastTurn = 0;
    int turns = 0;

    std::vector<FamilyVariant> suggestions;
    int suggestedAt = -1;

    static constexpr double Patience = 240;         // seconds after which a talk begins anew
    static constexpr std::size_t Remembered = 8;    // lines of history
};

}
