#include "game/family/household/family_festival_settings.h"

#include "engine/core/at_start.h"
#include "engine/data/asset.h"
#include "engine/data/dates.h"
#include "game/base/day_light.h"

#include <stdexcept>
#include <utility>

namespace KelboGame::Family {

namespace {

Engine::Asset<FamilyFestivalSettings> cached;
bool lookedUp = false;

const Engine::AtStart reset(Engine::AtStart::Reset, FamilyFestivalSettings::Reset);

}

void FamilyFestivalSettings::Reset()
{
    cached = {};
    lookedUp = false;
}

bool FamilyFestivalSettings::RadodoActive()
{
    if (!std::exchange(lookedUp, true)) cached = Engine::Load<FamilyFestivalSettings>("EventDialogue/FestivalSettings");
    return cached && cached->radodoEnabled;
}

FamilyDialogueSeason FamilyFestivalSettings::CurrentSeason()
{
    const auto* cycle = DayLight::Instance.Get();
    const auto shown = cycle ? cycle->DeviceDate() : std::nullopt;
    return SeasonForMonth(std::stoi(Engine::Dates::Show(shown.value_or(Engine::Dates::Local()), "MM")));
}

FamilyDialogueSeason FamilyFestivalSettings::SeasonForMonth(int month)
{
    using enum FamilyDialogueSeason;
    static constexpr FamilyDialogueSeason seasons[] = {Winter,  Winter,  Spring,  Spring, Summer, Summer,
                                                       Monsoon, Monsoon, Monsoon, Autumn, Autumn, Winter};
    if (month < 1 || month > 12) throw std::out_of_range("month");
    return seasons[month - 1];
}

bool FamilyFestivalSettings::Allows(FamilyDialogueSeason season, FamilyDialogueSeason current)
{
    if (season == FamilyDialogueSeason::None) return true;
    return season == FamilyDialogueSeason::Radodo ? RadodoActive() : season == current;
}

}
