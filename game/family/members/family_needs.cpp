#include "game/family/members/family_needs.h"

#include "engine/maths/scalar.h"

namespace KelboGame::Family {

using Engine::Hold01;

bool FamilyNeeds::Valid() const
{
    for (const float need : {energy, hunger, thirst, social, variety})
        if (!(need >= 0 && need <= 1)) return false;    // NaN too
    return true;
}

void FamilyNeeds::Advance(float gameMinutes, FamilyActivity activity, bool active)
{
    const float minutes = Engine::Hold(gameMinutes, 0, 5);
    const auto drift = [minutes](float& need, float aMinute) { need = Hold01(need + aMinute * minutes); };
    drift(energy, active && activity == FamilyActivity::Rest ? 0.008f : -0.00065f);
    drift(hunger, 0.0008f);
    drift(thirst, 0.0013f);
    drift(social, 0.0006f);
    drift(variety, active && activity == FamilyActivity::Walk ? -0.008f : 0.001f);
}

float FamilyNeeds::Score(FamilyActivity activity) const
{
    switch (activity) {
    case FamilyActivity::Walk: return 2 * variety;
    case FamilyActivity::Leisure: return social;
    case FamilyActivity::Rest: return 4 * (1 - energy);
    case FamilyActivity::Meal: return 3 * hunger;
    case FamilyActivity::Drink: return 3 * thirst;
    default: return 0;
    }
}

}
