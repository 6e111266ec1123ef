#include "game/family/tasks/family_deeds.h"

#include "engine/maths/random.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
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

template<GestureKind Kind> Tasks::Task Makes(FamilyNpc& m, const Wish& wish)
{
    constexpr float seconds = Kind == GestureKind::Namaste                             ? 3
                              : Kind == GestureKind::HighFive                          ? 2.2f
                              : Kind == GestureKind::Cheer                             ? 2.6f
                              : Kind == GestureKind::Clap || Kind == GestureKind::Flex ? 3.6f
                                                                                       : 3.2f;
    return Tasks::Gesture(m, Kind, seconds, wish.delay <= 0);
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

/// Whoever is called comes afterwards; who is on the way to him with something comes anyway.
FamilyTask::Act Summon(const FamilyNpc* who)
{
    return [who = Ref(who), all = !who](FamilyNpc& caller) {
        for (const auto& actor : caller.life->actors)
            if (actor && (all ? actor != &caller : actor.Get() == who.Get()) && !Tasks::BringsHim(*actor))
                FamilyTaskQueue::Of(*actor).Queue(Tasks::Come(*actor, "हाँ, बोलो? बुलाया?", "Haan, bolo? Bulaya?"));
    };
}

Tasks::Task Calls(FamilyNpc& m, const Wish& wish)
{
    return Tasks::CallOut(m, wish.target, wish.targetHi + "! इधर आओ, तव्रेन बुला रहा है!",
                          wish.targetRo + "! Idhar aao, Tavren bula raha hai!", Summon(wish.target));
}

Tasks::Task Telephones(FamilyNpc& m, const Wish& wish)
{
    return Tasks::PhoneCall(m, 4, "हेलो, " + wish.targetHi + "? तव्रेन बुला रहा है, ज़रा आ जाओ।",
                            "Hello, " + wish.targetRo + "? Tavren bula raha hai, zara aa jao.", Summon(wish.target));
}

int DishFrom(const Wish& wish)    // -1: whatever there is
{
    constexpr std::pair<std::string_view, int> Dishes[] = {{"पराठ", 2}, {"paratha", 2}, {"राजमा", 3}, {"rajma", 3},
                                                           {"रोटी", 1}, {"सब्ज़ी", 1},    {"सब्जी", 1},  {"roti", 1},
                                                           {"दाल", 0},  {"चावल", 0},    {"dal", 0}};
    for (const auto& [word, dish] : Dishes)
        if (wish.norm.find(word) != wish.norm.npos) return dish;
    return -1;
}

Tasks::Task Bring(FamilyNpc& m, const Wish& wish)
{
    using Kind = FamilyPlayerActions::OfferKind;
    const auto names = [&](std::initializer_list<std::string_view> things) {
        return std::ranges::any_of(things,
                                   [&](std::string_view thing) { return wish.item.find(thing) != wish.item.npos; });
    };
    if (wish.Has({"कॉफी", "कॉफ़ी", "coffee", "कपुचीनो"})) return Tasks::BringCup(m, Kind::Coffee);
    if (wish.Has({"चाय", "chai"})) return Tasks::BringCup(m, Kind::Tea);
    if (wish.Has({"पानी", "paani", "pani", "water"}) || names({"paani"})) return Tasks::BringCup(m, Kind::Water);
    if (wish.Has({"दूध", "जूस", "लस्सी", "शरबत", "शेक", "कोल्ड", "doodh", "juice", "lassi", "cold"})) return nullptr;
    if (const Tasks::Item* item = Tasks::ItemFor(wish.norm)) return Tasks::GiveItem(m, *item);
    const bool food = wish.action == "cook" || names({"khana", "nashta"}) ||
                      wish.Has({"खाना", "नाश्ता", "थाली", "डिनर", "लंच", "khana"});
    return food ? Tasks::ServeFood(m, DishFrom(wish)) : nullptr;
}

/// Its own if it can, else the nearest that it reaches.
Tasks::Task MakeBed(FamilyNpc& m, const Wish&)
{
    constexpr float SomebodyElses = 400;    // square metres farther
    const FamilyActivityPoint* best = nullptr;
    float least = INFINITY;
    for (const auto& place : m.life->points) {
        if (!place || !place->Live() || !place->reclined || !place->approach || !place->seat) continue;
        const Vec3 way = place->seat->Position() - m.object.Position();
        const float far = Dot(way, way) + (place == m.nightRestPoint ? 0 : SomebodyElses);
        if (far >= least || !m.legs.Reachable(place->approach->Position(), true)) continue;
        best = place.Get();
        least = far;
    }
    return best ? Tasks::MakeBed(m, best->approach->Position(), best->seat->Position()) : nullptr;
}

const std::unordered_map<std::string_view, Make> Deeds{
    {"clean", [](FamilyNpc& m, const Wish&) { return Tasks::Clean(m); }},
    {"come", [](FamilyNpc& m, const Wish&) { return Tasks::Come(m); }},
    {"cook", Bring},
    {"feed_pet", [](FamilyNpc& m, const Wish&) { return Tasks::FeedPet(m); }},
    {"fetch", Bring},
    {"give",
     [](FamilyNpc& m, const Wish& wish) -> Tasks::Task {
         const Tasks::Item* item = Tasks::ItemFor(wish.norm);
         return item ? Tasks::GiveItem(m, *item) : nullptr;
     }},
    {"go", ToPlace},
    {"look", [](FamilyNpc& m, const Wish&) { return Tasks::Look(m); }},
    {"make_bed", MakeBed},
    {"record", [](FamilyNpc& m, const Wish&) { return Tasks::Record(m); }},
    {"serve", [](FamilyNpc& m, const Wish& wish) { return Tasks::ServeFood(m, DishFrom(wish)); }},
    {"step_aside", [](FamilyNpc& m, const Wish&) { return Tasks::StepAside(m); }},
    {"wake",
     [](FamilyNpc& m, const Wish& wish) { return Tasks::WakeMember(m, *wish.target, wish.targetHi, wish.targetRo); }},
    {"water_plants", [](FamilyNpc& m, const Wish&) { return Tasks::WaterPlants(m); }},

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
