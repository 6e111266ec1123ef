#pragma once

#include "game/family/speech/family_dialogue.h"

namespace KelboGame::Family {

/// What the dog remembers of its talks, in the family's save.
struct PetDialogueMemory {
    struct Line {
        std::string opening;    // the first prompt of the exchange
        int plays = 0, nextVariant = 0;

        FIELDS(Line, opening, plays, nextVariant)
        bool operator==(const Line&) const = default;
    };
    std::vector<Line> lines;
    std::vector<int> turns, lastTopics;    // one for each place where it talks: house, walk, car
    std::vector<FamilyDialogueSeason> seasons;

    FIELDS(PetDialogueMemory, lines, turns, lastTopics, seasons)
    bool operator==(const PetDialogueMemory&) const = default;
};

}
