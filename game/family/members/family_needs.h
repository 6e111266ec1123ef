#pragma once

#include "engine/fields.h"
#include "game/family/members/family_activity.h"

namespace KelboGame::Family {

/// What drives a member through the day; each need lies between 0 and 1.
struct FamilyNeeds {
    float energy = 0.85f;    // low means tired; of all others much means a strong wish
    float hunger = 0.15f;
    float thirst = 0.15f;
    float social = 0.25f;    // falls only through talking
    float variety = 0.1f;

    bool Valid() const;
    void Advance(float gameMinutes, FamilyActivity activity, bool active);    // at most 5 minutes at a time
    float Score(FamilyActivity activity) const;                               // how much they call for it

    FIELDS(FamilyNeeds, energy, hunger, thirst, social, variety)
    bool operator==(const FamilyNeeds&) const = default;
};

}
