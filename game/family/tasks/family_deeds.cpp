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

Tasks::Task ToPlace(FamilyNpc& m, const Wish& wish)
{
    const int place = Tasks::PlaceIn(wish.norm);
    return place < 0 ? nullptr : Tasks::GoPlace(m, place);
}

template<GestureKind Kind> Tasks::Task Makes(FamilyNpc& m, const Wish& wish)
{
    return Tasks::Gesture(m, Kind, Gesturing::Usual(Kind), wish.delay <= 0);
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
            if (actor && (all ? actor != &caller : actor.Get() == who.Get()) &&
                !Tasks::BringsHim(FamilyTaskQueue::Of(*actor).CurrentTask()))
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

const std::unordered_map<std::string_view, Deed> Deeds{
    {"clean", {[](FamilyNpc& m, const Wish&) { return Tasks::Clean(m); }, Deed::InTheHouse, 0.6f}},
    {"come",
     {[](FamilyNpc& m, const Wish&) { return Tasks::Come(m); }, Deed::OnTheSpot, 0, "इधर आओ, तव्रेन बुला रहा है!",
      "idhar aao, Tavren bula raha hai!"}},
    {"cook", {Bring}},
    {"feed_pet",
     {[](FamilyNpc& m, const Wish&) { return Tasks::FeedPet(m); }, Deed::InTheHouse, 0, "डॉगी को खाना दे दो!",
      "doggy ko khaana de do!"}},
    {"fetch", {Bring}},
    {"give",
     {[](FamilyNpc& m, const Wish& wish) -> Tasks::Task {
          const Tasks::Item* item = Tasks::ItemFor(wish.norm);
          return item ? Tasks::GiveItem(m, *item) : nullptr;
      },
      Deed::WhereItLies}},
    {"go", {ToPlace}},
    {"look", {[](FamilyNpc& m, const Wish&) { return Tasks::Look(m); }, Deed::Shown}},
    {"make_bed", {MakeBed, Deed::InTheHouse, 0.35f}},
    {"record", {[](FamilyNpc& m, const Wish&) { return Tasks::Record(m); }, Deed::Shown}},
    {"serve", {[](FamilyNpc& m, const Wish& wish) { return Tasks::ServeFood(m, DishFrom(wish)); }}},
    {"step_aside", {[](FamilyNpc& m, const Wish&) { return Tasks::StepAside(m); }, Deed::OnTheSpot}},
    {"wake",
     {[](FamilyNpc& m, const Wish& wish) { return Tasks::WakeMember(m, *wish.target, wish.targetHi, wish.targetRo); }}},
    {"water_plants", {[](FamilyNpc& m, const Wish&) { return Tasks::WaterPlants(m); }, Deed::InTheHouse, 0.45f}},
    {"wave", {Makes<GestureKind::Wave>, Deed::Shown, 0, "हाथ हिलाओ!", "haath hilao!"}},
    {"clap", {Makes<GestureKind::Clap>, Deed::Shown, 0, "ताली बजाओ!", "taali bajao!"}},
    {"cheer", {Makes<GestureKind::Cheer>, Deed::Shown}},
    {"flex", {Makes<GestureKind::Flex>, Deed::Shown, 0, "ज़रा डोले दिखाओ!", "zara dole dikhao!"}},
    {"high_five", {Makes<GestureKind::HighFive>, Deed::Shown}},
    {"salute", {Makes<GestureKind::Salute>, Deed::Shown, 0, "सैल्यूट करो!", "salute karo!"}},
    {"thumbs_up", {Makes<GestureKind::ThumbsUp>, Deed::Shown, 0, "थम्स अप करो!", "thumbs up karo!"}},
    {"namaste", {Greets, Deed::Shown, 0, "नमस्ते करो!", "namaste karo!"}},
    {"smile", {Smiles, Deed::Shown}},
    {"stand", {[](FamilyNpc& m, const Wish&) { return Tasks::Nod(m, true); }, Deed::OnTheSpot}},
    {"shake_hands",
     {[](FamilyNpc& m, const Wish&) { return Tasks::ShakeHands(m); }, Deed::OnTheSpot, 0, "तव्रेन से हाथ मिलाओ!",
      "Tavren se haath milao!"}},
    {"order", {[](FamilyNpc& m, const Wish&) { return Tasks::PhoneCall(m, 5); }, Deed::OnTheSpot}},
    {"call", {Calls}},
    {"phone", {Telephones}},
    {"guide", {ShowsTheWay}},
    {"spin",
     {[](FamilyNpc& m, const Wish&) { return Tasks::Spin(m); }, Deed::Shown, 0, "एक बार घूम के दिखाओ!",
      "ek baar ghoom ke dikhao!"}},
    {"run",
     {[](FamilyNpc& m, const Wish&) { return Tasks::RunAround(m); }, Deed::OnTheSpot, 0.55f, "एक दौड़ लगाओ!",
      "ek daud lagao!"}},
    {"jump",
     {[](FamilyNpc& m, const Wish&) { return Tasks::Jump(m); }, Deed::Shown, 0.5f, "एक बार कूदकर दिखाओ!",
      "ek baar koodkar dikhao!"}},
    {"exercise",
     {[](FamilyNpc& m, const Wish&) { return Tasks::Exercise(m); }, Deed::Shown, 0.6f, "चलो, थोड़ी एक्सरसाइज़ करके दिखाओ!",
      "chalo, thodi exercise karke dikhao!"}},
    {"house_walk",
     {[](FamilyNpc& m, const Wish&) { return Tasks::HouseWalk(m, false); }, Deed::InTheHouse, 0.65f,
      "एक चक्कर लगा के आओ!", "ek chakkar laga ke aao!"}},
    {"decline_come_along", {[](FamilyNpc& m, const Wish&) { return Tasks::HouseWalk(m, true); }, Deed::OnTheSpot}},
    {"dance",
     {[](FamilyNpc& m, const Wish& wish) { return Tasks::Dance(m, Dice.Between(5.8f, 6.8f), wish.delay); }, Deed::Shown,
      0.5f, "चलो, डांस करो! तव्रेन देखना चाहता है!", "chalo, dance karo! Tavren dekhna chahta hai!"}},
    {"follow", {nullptr, Deed::OnTheSpot}},
    {"go_with", {nullptr, Deed::OnTheSpot}},
    {"stop", {nullptr, Deed::OnTheSpot}},
    {"hurry", {nullptr, Deed::OnTheSpot}},
    {"sit", {nullptr}},
    {"sit_with", {nullptr}},
    {"watch_tv", {nullptr}},
    {"curtain", {nullptr, Deed::AtAFitting}},
    {"close", {nullptr, Deed::AtAFitting}},
    {"tv", {nullptr, Deed::AtAFitting}},
    {"switch_off", {nullptr, Deed::AtAFitting}},
    {"adjust", {nullptr, Deed::AtAFitting}},
    {"switch_on", {nullptr, Deed::AtAFitting}},
    {"open", {nullptr, Deed::AtAFitting}},
};

}

bool Wish::Has(std::initializer_list<std::string_view> words) const
{
    return std::ranges::any_of(words, [this](std::string_view word) {
        return norm.find(" " + FamilyBrainModel::Normalize(word)) != norm.npos;
    });
}

bool Deed::NeedsTheHouse(const Wish& wish) const
{
    if (where != WhereItLies) return where == InTheHouse || where == AtAFitting;
    const Tasks::Item* item = Tasks::ItemFor(wish.norm);
    return !item || item->from != Vec3{};
}

const Deed* Deed::Named(std::string_view action)
{
    const auto found = Deeds.find(action);
    return found == Deeds.end() ? nullptr : &found->second;
}

Tasks::Task Deed::Make(FamilyNpc& member, const Wish& wish)
{
    const Deed* deed = Named(wish.action);
    return deed && deed->make ? deed->make(member, wish) : nullptr;
}

}
