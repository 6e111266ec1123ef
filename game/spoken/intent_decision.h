#pragma once

#include "game/spoken/entities.h"
#include "game/spoken/family_brain_asset.h"
#include "game/spoken/own_verb.h"
#include "game/spoken/utterance.h"

namespace KelboGame::Family {

constexpr float SureOrder = 0.6f;    // a weaker guess sends nobody

/// What a cry for help leaves behind. It dies down as he speaks of other things, whatever they are.
struct Concern {
    std::string cry;           // its intent; empty: there is none
    bool ofAnother = false;    // who needs help
    int left = 0;              // sentences until it is forgotten

    static constexpr int Full = 12, AsksHowHeIs = 7;     // here he is asked once, and then only a hint brings it back
    bool Lasts() const { return left > AsksHowHeIs; }    // what he says may belong to it
    bool Settles() const { return left <= Full - 2; }    // he has begun to speak of other things
};

/// What the last turns left behind, as far as it helps to understand the next one.
struct TalkSoFar {
    std::string_view lastIntent;
    const Tables::Member* lastMember = nullptr;    // whom they were about
    std::string_view canGoOn;                      // the joke or story that he may want another of
    bool asked = false;                            // the last reply ended with a question
    bool heavy = false;                            // he was sad, ill or afraid
    std::string_view move;                         // what the last sentence did
    Concern concern;                               // for who has cried for help
    bool worried = false;                          // the last reply asked whether he is all right
    bool story = false;                            // he was telling of a film or a match
};

/// Whether a sentence cries for help, or belongs to a cry before it.
enum class Alarm { None, Perhaps, Sure, Eased, Over };    // eased: help has come, and he is asked how it is

/// What he wants, and what he named.
struct Decision {
    std::string label = "unknown";
    float confidence = 0;
    bool safety = false;          // he cries for help: nothing else counts
    Alarm alarm = Alarm::None;    // where it isn't sure, he is asked
    bool apart = false;           // he surely speaks of something else than the cry before
    bool refused = false;         // he wants what he could harm himself with
    bool ofAnother = false;       // who needs help
    bool story = false;           // he tells of a film, a match, a joke
    Manner manner;
    std::string text;    // the sentence as it is meant
    Entities entities;
    std::string move;    // the group that answers what it does, whatever it is about: "move>good"
    OwnVerb own;
};

/// Which step made of a guess what it is. For those who change them.
struct Steps {
    std::string_view without;                                         // this one is left out
    std::vector<std::pair<std::string_view, std::string>> changed;    // by name, what it made of the label
};
std::vector<std::string_view> StepNames();

/// The model's guess, corrected by what the words themselves say.
Decision Decide(std::string_view heard, const FamilyBrainAsset& asset, const TalkSoFar& soFar, Steps* steps = nullptr);

}
