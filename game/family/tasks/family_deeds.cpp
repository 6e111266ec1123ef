#include "game/family/tasks/family_deeds.h"

#include "game/spoken/family_brain_model.h"

#include <unordered_map>

namespace KelboGame::Family::Actions {

namespace {

using Tasks = FamilyActionTasks;
using Make = Tasks::Task (*)(FamilyNpc&, const Wish&);

Tasks::Task ToPlace(FamilyNpc& m, const Wish& wish)
{
    const int place = Tasks::PlaceIn(wish.norm);
    return place < 0 ? nullptr : Tasks::GoPlace(m, place);
}

const std::unordered_map<std::string_view, Make> Deeds{
    {"come", [](FamilyNpc& m, const Wish&) { return Tasks::Come(m); }},
    {"go", ToPlace},
    {"look", [](FamilyNpc& m, const Wish&) { return Tasks::Look(m); }},
    {"step_aside", [](FamilyNpc& m, const Wish&) { return Tasks::StepAside(m); }},
};

}

bool Wish::Has(std::initializer_list<std::string_view> words) const
{
    return std::ranges::any_of(words, [this](std::string_view word) {
        return norm.find(" " + FamilyBrainModel::Normalize(word)) != norm.npos;
    });
}

Tasks::Task Deed(FamilyNpc& member, const Wish& wish)
{
    const auto found = Deeds.find(wish.action);
    return found == Deeds.end() ? nullptr : found->second(member, wish);
}

}
