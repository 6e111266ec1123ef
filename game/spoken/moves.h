#pragma once

#include <string>
#include <string_view>

namespace KelboGame::Family {

class FamilyBrainModel;

/// How likely a sentence cries for help, among all that people say in a day: 0 to 1.
float CryAmongMoves(const FamilyBrainModel& model, std::string_view text);

/// The group that answers what a sentence does: "move>good". With a question mark it doesn't only tell, and after bad
/// news it is seldom funny.
std::string MoveOf(const FamilyBrainModel& model, std::string_view text, std::string_view before = "");

}
