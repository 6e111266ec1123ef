#pragma once

#include "game/family/members/family_needs.h"
#include "game/family/members/family_profile.h"

#include <array>
#include <optional>

namespace KelboGame::Family {

/// The storey that a height in the world belongs to: cellar 0 to terrace 3. The yard counts as the ground floor.
int HouseholdFloor(float height);

/// Where a member was lately, and so would rather not go again. Times are seconds of game time.
struct FamilyWhereabouts {
    std::array<std::string, 3> recentPoints, recentZones;    // the newest first
    std::string currentZone;
    double zoneSince = 0;
    std::array<double, 4> floorVisitedAt{};
    std::optional<FamilyActivity> lastActivityKind;

    void Restart(int floor, double now);
    void Arrive(const std::string& zone, int floor, double now);
    void Remember(const std::string& pointId, const std::string& zone);    // an activity there was completed
};

/// A point as a member sees it while it chooses.
struct FamilyOption {
    std::string_view pointId, zone;
    FamilyActivity activity = FamilyActivity::Desk;
    int floor = 1;
    float distance = 0;          // metres
    float socialInterest = 0;    // of the company there
    bool home = false;
};

/// Who chooses, and when.
struct FamilyChooser {
    const FamilyProfile& profile;
    const FamilyNeeds& needs;
    const FamilyWhereabouts& lately;
    FamilyActivity scheduled;
    int floor;
    double now;
    bool startupDeparture = false;    // wants to be seen on its way

    bool Wants(const FamilyOption& option) const;
    float Score(const FamilyOption& option) const;    // luck comes on top
};

}
