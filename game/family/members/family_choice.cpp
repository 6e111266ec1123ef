#include "game/family/members/family_choice.h"

namespace KelboGame::Family {

using Engine::Hold01;

namespace {

constexpr double ZoneIsDull = 55, FloorIsDull = 90, FloorIsForgotten = 210;    // seconds

/// Newest first; only the first match counts.
template<std::size_t N>
float Repetition(const std::array<std::string, N>& recent, std::string_view place, const std::array<float, N>& malus)
{
    for (std::size_t i = 0; i < N; i++)
        if (recent[i] == place) return malus[i];
    return 0;
}

template<std::size_t N> void PushFront(std::array<std::string, N>& recent, const std::string& place)
{
    std::move_backward(recent.begin(), recent.end() - 1, recent.end());
    recent.front() = place;
}

}

int HouseholdFloor(float height) { return std::clamp(Engine::Whole((height + 2.8f) / 3.4f), 0, 3); }

void FamilyWhereabouts::Restart(int floor, double now)
{
    *this = {};
    zoneSince = now;
    floorVisitedAt.fill(now - FloorIsDull);
    floorVisitedAt[std::size_t(floor)] = now;
}

void FamilyWhereabouts::Arrive(const std::string& zone, int floor, double now)
{
    if (currentZone != zone) currentZone = zone, zoneSince = now;
    floorVisitedAt[std::size_t(floor)] = now;
}

void FamilyWhereabouts::Remember(const std::string& pointId, const std::string& zone)
{
    PushFront(recentPoints, pointId);
    if (!zone.empty()) PushFront(recentZones, zone);
}

bool FamilyChooser::Wants(const FamilyOption& option) const
{
    return option.home || option.activity == FamilyActivity::Rest ||
           std::ranges::count(profile.interests, option.activity) > 0;
}

float FamilyChooser::Score(const FamilyOption& option) const
{
    float score = needs.Score(option.activity) + option.socialInterest;
    if (option.activity == lately.lastActivityKind) score -= 1.1f;
    if (option.activity == scheduled) score += 2;
    if (option.activity == profile.primary) score += 0.5f;
    const bool outing = option.activity == FamilyActivity::Walk || option.activity == FamilyActivity::Leisure ||
                        option.activity == FamilyActivity::Garden;
    if (startupDeparture && outing && !option.home) score += 4;

    score -= Repetition(lately.recentPoints, option.pointId, {3, 1.2f, 0.5f});
    if (!option.zone.empty()) {
        score -= Repetition(lately.recentZones, option.zone, {1.2f, 0.4f, 0.4f});
        if (option.zone != lately.currentZone && now - lately.zoneSince > ZoneIsDull) score += 2;
    }
    if (option.floor != floor) {
        const double away = now - lately.floorVisitedAt[std::size_t(option.floor)];
        score += 2.4f * Hold01(float((away - FloorIsDull) / (FloorIsForgotten - FloorIsDull)));
    }
    return score - 0.012f * option.distance;
}

}
