#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace KelboGame::Family {

class FamilyBrainModel;

/// What a sentence does in a talk, whatever it is about. The model is asked once.
class Moves {
public:
    Moves(const FamilyBrainModel* model, std::string_view text);

    float Cry() const;    // how likely it cries for help, among all that people say in a day: 0 to 1

    /// The group that answers it: "move>good". With a question mark it doesn't only tell, and after bad news it is seldom
    /// funny. The likelier a cry for help, the less one laughs or agrees.
    std::string Group(std::string_view before, float cry) const;

private:
    const FamilyBrainModel* const model;
    std::vector<float> likely;
    const bool asks;
};

}
