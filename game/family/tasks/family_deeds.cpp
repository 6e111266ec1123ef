#include "game/family/tasks/family_deeds.h"

#include "engine/maths/random.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_commands.h"
#include "game/spoken/family_brain_model.h"

#include <unordered_map>

namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

using Tasks = FamilyActionTasks;
using Make = Tasks::Task (*)(FamilyNpc&, const Wish&);

Tasks::Task ToPlace(FamilyNpc& m, const Wish& wish)
{
    const int place = Tasks::PlaceIn(wish.norm);
    return place < 0 ? nullptr : Tasks::GoPlace(m, place);
}

template<GestureKind Kind> Tasks::Task Makes(FamilyNpc& m, const Wish&)
{
    constexpr float seconds = Kind == GestureKind::Namaste                             ? 3
                              : Kind == GestureKind::HighFive                          ? 2.2f
                              : Kind == GestureKind::Cheer                             ? 2.6f
                              : Kind == GestureKind::Clap || Kind == GestureKind::Flex ? 3.6f
                                                                                       : 3.2f;
    return Tasks::Gesture(m, Kind, seconds);
}

Tasks::Task Greets(FamilyNpc& m, const Wish& wish)
{
    const bool deeply = wish.Has({"पैर", "प्रणाम", "चरण", "pranam"});
    return deeply ? Makes<GestureKind::Pranam>(m, wish) : Makes<GestureKind::Namaste>(m, wish);
}

Tasks::Task Smiles(FamilyNpc& m, const Wish& wish)
{
    const bool laughs = wish.Has({"हँस", "हंस", "हस", "laugh", "हाहा"});
    return laughs ? Makes<GestureKind::Laugh>(m, wish) : Tasks::Nod(m, true);
}

Tasks::Task ShowsTheWay(FamilyNpc& m, const Wish& wish)
{
    const int place = Tasks::PlaceIn(wish.norm);
    return place < 0 ? nullptr : Tasks::Guide(m, place);
}

/// Whoever is called comes afterwards.
FamilyTask::Act Summon(FamilyNpc& who)
{
    return [who = Ref(who)](FamilyNpc&) {
        if (who) FamilyTaskQueue::Of(*who).Queue(Tasks::Come(*who, "हाँ, बोलो? बुलाया?", "Haan, bolo? Bulaya?"));
    };
}

Tasks::Task Calls(FamilyNpc& m, const Wish& wish)
{
    const auto [hi, ro] = FamilyCommands::NameOf(*wish.target);
    return Tasks::CallOut(m, *wish.target, hi + "! इधर आओ, तव्रेन बुला रहा है!", ro + "! Idhar aao, Tavren bula raha hai!",
                          Summon(*wish.target));
}

Tasks::Task Telephones(FamilyNpc& m, const Wish& wish)
{
    const auto [hi, ro] = FamilyCommands::NameOf(*wish.target);
    return Tasks::PhoneCall(m, 4, "हेलो, " + hi + "? तव्रेन बुला रहा है, ज़रा आ जाओ।",
                            "Hello, " + ro + "? Tavren bula raha hai, zara aa jao.", Summon(*wish.target));
}

const std::unordered_map<std::string_view, Make> Deeds{
    {"come", [](FamilyNpc& m, const Wish&) { return Tasks::Come(m); }},
    {"go", ToPlace},
    {"look", [](FamilyNpc& m, const Wish&) { return Tasks::Look(m); }},
    {"step_aside", [](FamilyNpc& m, const Wish&) { return Tasks::StepAside(m); }},

    {"wave", Makes<GestureKind::Wave>},
    {"clap", Makes<GestureKind::Clap>},
    {"cheer", Makes<GestureKind::Cheer>},
    {"flex", Makes<GestureKind::Flex>},
    {"high_five", Makes<GestureKind::HighFive>},
    {"salute", Makes<GestureKind::Salute>},
    {"thumbs_up", Makes<GestureKind::ThumbsUp>},
    {"namaste", Greets},
    {"smile", Smiles},
    {"stand", [](FamilyNpc& m, const Wish&) { return Tasks::Nod(m, true); }},
    {"shake_hands", [](FamilyNpc& m, const Wish&) { return Tasks::ShakeHands(m); }},
    {"order", [](FamilyNpc& m, const Wish&) { return Tasks::PhoneCall(m, 5); }},
    {"call", Calls},
    {"phone", Telephones},
    {"guide", ShowsTheWay},

    {"spin", [](FamilyNpc& m, const Wish&) { return Tasks::Spin(m); }},
    {"run", [](FamilyNpc& m, const Wish&) { return Tasks::RunAround(m); }},
    {"jump", [](FamilyNpc& m, const Wish&) { return Tasks::Jump(m); }},
    {"exercise", [](FamilyNpc& m, const Wish&) { return Tasks::Exercise(m); }},
    {"house_walk", [](FamilyNpc& m, const Wish&) { return Tasks::HouseWalk(m, false); }},
    {"decline_come_along", [](FamilyNpc& m, const Wish&) { return Tasks::HouseWalk(m, true); }},
    {"dance", [](FamilyNpc& m, const Wish& wish) { return Tasks::Dance(m, Dice.Between(5.8f, 6.8f), wish.delay); }},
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
