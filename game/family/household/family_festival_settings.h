#pragma once

#include "game/family/speech/family_dialogue.h"

namespace KelboGame::Family {

/// Which seasonal lines may be spoken. The season follows the device's calendar, the festival a switch of the release.
struct FamilyFestivalSettings {
    bool radodoEnabled = false;

    static bool RadodoActive();
    static FamilyDialogueSeason CurrentSeason();
    static FamilyDialogueSeason SeasonForMonth(int month);    // 1 to 12, or std::out_of_range
    static bool Allows(FamilyDialogueSeason season, FamilyDialogueSeason current);
    static bool Allows(FamilyDialogueSeason season) { return Allows(season, CurrentSeason()); }
    static void Reset();    // the asset is looked for again

    FIELDS(FamilyFestivalSettings, radodoEnabled)
};

}
