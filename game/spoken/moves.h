#pragma once

#include <string>
#include <string_view>

namespace KelboGame::Family {

class FamilyBrainModel;

/// The group that answers what a sentence does: "move>good". A mood that is known already, "heavy" or "light", rules out
/// the opposite one.
std::string MoveOf(const FamilyBrainModel& model, std::string_view text, std::string_view mood);

}
