#pragma once

#include "engine/maths/random.h"
#include "game/spoken/entities.h"
#include "game/spoken/family_brain_asset.h"
#include "game/spoken/family_brain_reply.h"
#include "game/spoken/own_verb.h"

#include <deque>
#include <set>

namespace KelboGame::Family {

/// What a line is chosen for.
struct Circumstances {
    const FamilyBrainContext& context;
    const Entities& entities;
    bool again = false;          // he said the same just before
    bool memberKnown = false;    // somebody has looked where the named member is
    std::string_view asked;      // the intent about which the last reply asked something
    std::string_view before;     // the intent that the last reply answered
    OwnVerb own{};
    bool ofYou = false;    // he speaks of the member itself
};

/// Chooses what a member says: lines that fit the moment first, nothing twice. Remembers what he told about himself.
class LineChoice {
public:
    LineChoice(bool male, Engine::Random& dice) : male(male), dice(dice) {}

    /// Marked as said. Groups of a checked book have lines, and each has a variant.
    const FamilyVariant& Pick(const FamilyReplyGroup& group, const FamilyReplyBook& book,
                              const Circumstances& occasion);

    /// With all that is known put in. Places are those of the talk and of the named member.
    FamilyVariant Fill(const FamilyVariant& variant, const Circumstances& occasion, FamilySpokenPlace memberPlace);

    void Remember(std::string_view padded, std::string_view intent);
    void RememberTold(FamilyVariant sentence) { told = std::move(sentence); }

    bool WasSaid(const std::string& text) const { return RecentIndex(text) >= 0; }
    bool AllSaid(const FamilyReplyGroup& group) const;
    void Mark(const std::string& text);

private:
    static constexpr std::size_t Kept = 60;    // texts that don't come again soon

    bool Holds(std::string_view condition, const Circumstances& occasion) const;
    int RecentIndex(const std::string& text) const;    // the oldest is 0; -1: not among them
    const FamilyVariant& Dish(const FamilyBrainContext& context);

    bool male;
    Engine::Random& dice;
    std::deque<std::string> recent;
    std::set<std::string, std::less<>> flags;    // "happy", "sad", "angry", "sick", "bored", "tired"
    FamilyVariant ate;
    FamilyVariant told;    // his last news, as it is said back to him
    FamilyVariant todayDish;
    int dishDay = -1, dishPart = -1;
};

/// 0 up to 1, which never comes.
inline float Share(Engine::Random& dice) { return float(dice.Below(1 << 24)) / float(1 << 24); }

}
