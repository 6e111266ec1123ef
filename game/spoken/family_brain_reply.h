#pragma once

#include "game/spoken/family_activity.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>

namespace KelboGame::Family {

/// Where a member is when it is talked to, and what one knows there. The household fills it for each turn.
struct FamilyBrainContext {
    FamilySpokenPlace place = FamilySpokenPlace::Any;
    bool travelling = false;    // the member walks from one point to another
    bool recording = false;     // the player films
    bool following = false;     // the member follows the player
    float hour = 0;             // 0 to 24
    int weekday = 0;            // 0 is Sunday
    FamilyActivity activity = FamilyActivity::Desk;
    std::function<std::optional<FamilySpokenPlace>(std::string_view actorId)> locateMember;    // may be none
    double now = 0;    // seconds that don't stop in a pause; a talk is forgotten after four minutes
};

/// What a member answers. Without speech it has nothing to say.
struct FamilyBrainReply {
    std::string speech;             // Devanagari, to be spoken
    std::string subtitle;           // the same in Latin letters
    std::string intent, group;      // what he wants, and which lines answered it
    float confidence = 0;           // 0 to 1
    std::string followUpId;         // of the question at its end
    std::string action;             // what the member has promised to do; empty: nothing
    std::string itemHi, itemRo;     // the thing that was named
    std::string member;             // the actor id of whom it is about
    std::string destination;        // the place that was named
    bool itemIsDevice = false;      // a thing with a switch
    bool safety = false;            // he cries for help: nothing is done, looked up or left unsaid
    bool gentle = false;            // he has cried for help: no jokes, and nobody is too tired for him
    bool cloudCandidate = false;    // an online answer may be better

    explicit operator bool() const { return !speech.empty(); }
};

}
