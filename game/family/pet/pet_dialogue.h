#pragma once

#include "engine/maths/random.h"
#include "game/family/pet/pet_dialogue_memory.h"

#include <array>
#include <map>

namespace KelboGame::Family {

/// What the dog says next, so that it suits the season and place and doesn't repeat itself. One for the household.
class PetDialogue {
public:
    enum class Place : std::int32_t { Ground, Following, Passenger };
    enum class PetTopic : std::int32_t {
        None,
        Food,
        Outing,
        Company,
        Play,
        Rest,
        Praise,
        WalkTogether,    // these three while it follows
        WaitHere,
        WalkGame,
        Window,    // and these in the car
        Route,
        RideRest,
        Boarded,
        Speed,
        Impact,
        Settled,
    };

    /// The dog opens, the player has two replies, and the dog answers each.
    struct Exchange {
        PetTopic Topic;
        std::vector<std::string> Prompts;    // ways to open; saves know the exchange by the first
        std::string EngageLabel, Engaged;    // reply 0; the player's voice knows it by its text
        std::string LeaveLabel, Leaving;     // reply 1
        int PreferredReply = 0;              // 2 is a trick
        bool Soft = false;                   // whined, not barked
        bool ByDay = false;                  // of sunshine, butterflies or birds: never in the dark
        bool Closed = false;                 // of windows and the roof of a car: never in the wind

        Place Setting() const;
        bool AsksToStay() const { return Setting() == Place::Following; }    // by its second reply
        /// The reply to hint at; -1 for none. Replies can be given when the player's voice has them.
        int Suggest(bool firstRecorded, bool secondRecorded, bool canInvite, bool trickFits) const;
    };
    static constexpr const char* StayHere = "Pibo, yahin ruko.";
    static const Exchange Boarded, SpeedWarning, ImpactWarning, Settled;    // for rides; never chosen by Next

    explicit PetDialogue(std::uint64_t seed) : random(seed) {}

    struct Around {
        bool canInvite = false;    // him for a drive
        bool dark = false;
        bool open = false;    // the car has no roof or windows
    };
    const Exchange& Next(FamilyDialogueSeason season, Place setting, const Around& around);
    std::string Opening(const Exchange& exchange);
    static std::string TrickResponse(FamilyDialogueSeason season, int trickIndex);
    static std::vector<const Exchange*> AuthoredExchanges();

    PetDialogueMemory Capture() const;
    void Restore(const PetDialogueMemory& saved);

private:
    struct Turn {
        std::int32_t turn = 0;    // of three: two for the season, one for every day
        PetTopic lastTopic = PetTopic::None;
        FamilyDialogueSeason season = FamilyDialogueSeason::None;
    };

    const Exchange* Choose(const std::vector<Exchange>& lines, Place setting, const Around& around);

    // pet_dialogue_lines.cpp; seasons from winter on
    static const std::array<std::vector<Exchange>, 5> Seasons;
    static const std::vector<Exchange> Everyday;
    static const std::array<std::array<const char*, 4>, 5> TrickResponses;

    Engine::Random random;
    std::map<const Exchange*, int> timesHeard, nextOpening;
    std::array<Turn, 3> turns;    // by place
};

}
