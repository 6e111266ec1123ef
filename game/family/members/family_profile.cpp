#include "game/family/members/family_profile.h"

namespace KelboGame::Family {

using Engine::Hold;

bool FamilyWindow::Contains(double scheduleMinutes) const
{
    constexpr double aDay = 1440;
    const int weekday = int(std::fmod(std::floor(scheduleMinutes / aDay), 7));
    return (!weekendOnly || weekday >= 5) &&
           HoursHold(startHour, endHour, float(std::fmod(scheduleMinutes, aDay) / 60));
}

FamilyActivity FamilyProfile::Scheduled(double scheduleMinutes) const
{
    const double minutes = std::max(scheduleMinutes + scheduleOffsetMinutes, 0.);
    for (const bool weekend : {true, false})
        for (const FamilyWindow& window : schedule)
            if ((window.weekendOnly || !weekend) && window.Contains(minutes)) return window.activity;
    return primary;
}

Engine::Vec2 FamilyProfile::DurationFor(FamilyActivity activity, Engine::Vec2 ofPoint, bool atHome) const
{
    const Engine::Vec2 stay = atHome && activity == primary      ? primaryDuration
                              : activity == FamilyActivity::Walk ? walkDuration
                                                                 : ofPoint;
    if (!std::isfinite(stay.x) || !std::isfinite(stay.y)) return {25, 50};
    const float shortest = Hold(stay.x, 8, 300);
    return {shortest, Hold(stay.y, shortest, 300)};
}

}
