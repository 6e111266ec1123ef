#include "engine/core/log.h"
#include "engine/data/text.h"
#include "engine/maths/ground.h"
#include "game/family/actions/family_house.h"
#include "game/family/actions/passed_on.h"
#include "game/family/actions/steam.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/offering.h"

/// Water, coffee and chai: made, brought, drunk, and the cup put back.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

using Kind = FamilyPlayerActions::OfferKind;
using Tasks = FamilyActionTasks;

constexpr auto RH = Tasks::RH;
constexpr Vec3 Carried{0.1f, -0.3f, 0.3f};    // metres from the chest: right, up, ahead
constexpr float BelowEyes = 0.5f;
constexpr float BesideHob = 0.3f, BesideSpot = 0.25f;    // metres
constexpr float EmptyStays = 40, StaysHot = 90;          // seconds
constexpr float Brews = 4.5f, Drinks = 14;               // seconds

constexpr const char* Answers[] = {"Waiting", "Accepted", "Declined"};

struct Drink {
    const char *task, *walk;
    Vec3 stand, spot;
    bool mug;
    const char *hi, *ro;
};

Drink DrinkOf(Kind kind)
{
    const Vec3 besideHob{FamilyHouse::HobPoint.x + BesideHob, FamilyHouse::WorktopSpot.y, FamilyHouse::WorktopSpot.z};
    switch (kind) {
    case Kind::Coffee:
        return {"bring coffee", "coffee machine",      FamilyHouse::CoffeeStand,    FamilyHouse::CoffeeTray,
                true,           "ये लो, गरम गरम कॉफ़ी।", "Ye lo, garam garam coffee."};
    case Kind::Tea:
        return {"bring chai",
                "kitchen",
                FamilyHouse::HobStand,
                besideHob,
                true,
                "ये लो, अदरक वाली चाय।",
                "Ye lo, adrak wali chai."};
    default:
        return {"bring water", "kitchen",      FamilyHouse::WorktopStand, FamilyHouse::WorktopSpot, false,
                "ये लो, पानी।", "Ye lo, paani."};
    }
}

/// A cup on its way to him and back, and the hand that carries it.
struct Serving : Offering {
    bool mug = false;
    bool given = false;    // he has taken it, or is about to
    Vec3 spot;

    FamilyArmIK::Cup Grip() const
    {
        return {FamilyActionLibrary::CupRadius(mug), FamilyActionLibrary::CupGripHeight,
                FamilyActionLibrary::CupLength(mug)};
    }
    FamilyArmIK::Aim Turned(FamilyArmIK& a) const
    {
        return [&a, mug = mug] { return FamilyActionLibrary::CupRotation(a.Upright(), mug); };
    }
    void Make(FamilyNpc& m, Quat rotation = {})
    {
        const auto* library = FamilyActionLibrary::Get();
        if (library) thing = Tasks::Spawn(m, mug ? library->coffeeMug : library->glassOfWater, spot, rotation);
        if (thing && mug)
            LetSteam(*thing, FamilyActionLibrary::CupLength(mug), FamilyActionLibrary::CupRadius(mug), StaysHot);
    }
    void GripTo(FamilyNpc& m, FamilyArmIK::Spot where, float blend) const
    {
        FamilyArmIK& a = Tasks::Arms(m);
        a.ReachGrip(RH, std::move(where), Turned(a), Grip(), 0, blend);
    }
    void Carry(FamilyNpc& m, float blend) const
    {
        FamilyArmIK& a = Tasks::Arms(m);
        GripTo(
            m, [&a] { return a.ChestPoint() + a.Upright() * Carried; }, blend);
    }
    void Hold(FamilyNpc& m) const
    {
        FamilyArmIK& a = Tasks::Arms(m);
        if (thing) PassedOn::From(*thing);
        a.HoldCylinder(RH, thing, Grip(), Turned(a));
    }
    void PickUp(FamilyNpc& m, FamilyTask& t, float time) const    // while the clip plays
    {
        if (!thing || Tasks::Arms(m).Held(RH)) return;
        if (Tasks::FirstTick(t))
            GripTo(
                m,
                [cup = thing, spot = spot] {
                    return (cup ? cup->Position() + cup->Rotation() * Up * FamilyActionLibrary::CupGripHeight : spot);
                },
                0.35f);
        if (time <= 0.5f) return;
        Hold(m);
        Carry(m, 0.55f);
    }
    static void Empty(Object& cup)
    {
        for (const char* drink : {"Coffee", "Crema", "Water", SteamPart})
            if (Object* part = cup.Child(drink)) part->SetActive(false);
    }
    void PutDown(FamilyNpc& m, FamilyTask& t, float time, Vec3 place)
    {
        FamilyArmIK& a = Tasks::Arms(m);
        if (!a.Held(RH)) return;
        if (Tasks::FirstTick(t))
            GripTo(
                m, [place] { return place + Up * FamilyActionLibrary::CupGripHeight; }, 0.35f);
        if (time <= 0.55f) return;
        Object* cup = a.Drop(RH);
        a.Release(RH, 0.35f);
        thing = nullptr;
        PassedOn::From(*cup);
        cup->SetPlace({place, Turned(a)()});
        Empty(*cup);
        m.world.DestroyAfter(Ref(*cup), EmptyStays);
    }
};

void MakeCoffee(FamilyTask& t, const std::shared_ptr<Serving>& cup)
{
    const auto make = [cup](FamilyNpc& m) { cup->Make(m, Engine::Look(Flat(m.object.Position() - cup->spot))); };
    Tasks::Clip(t, "interact", 0, 1, [cup, make](FamilyNpc& m, float time) {
        if (time > 0.8f && !cup->thing) make(m);
    });
    Tasks::Wait(t, 2.6f, [cup, make](FamilyNpc& m, float) {
        if (!cup->thing) make(m);    // he was talked to before he had pressed
        m.LookAt(cup->spot + Up * 0.1f, 0.3f);
    });
}

/// Decides once, with the answer that he has given.
void HandOver(FamilyTask& t, const std::shared_ptr<Serving>& cup)
{
    t.Then(
        "handed over",
        [&t, cup](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            FamilyTaskQueue::Of(m).TaskFace(Tasks::Player(m), dt);
            auto* player = FamilyPlayerActions::Get(m.life.Get());
            if (!Tasks::FirstTick(t))
                return cup->given ? (player && player->FinishedDrink()) || t.StepTime() > Drinks : t.StepTime() > 0.6f;
            Log::Development("[FamilyAction] " + m.profile->actorId +
                             " offer answer: " + (player ? Answers[std::size_t(player->Answer())] : "none") +
                             " cup=" + (cup->thing ? "True" : "False") + " after " + Text::Decimal(t.Time(), 1) + "s");
            cup->given = cup->Accepted(m) &&
                         player->TakeAndDrink(cup->thing.Get(), cup->kind, [giver = Ref(m), thing = cup->thing] {
                             Offering::LetGo(giver.Get(), thing.Get());
                         });
            if (!cup->given) {
                cup->Withdraw(m);
                m.life->SayLine(&m, "ठीक है, रख देती हूँ।", "Theek hai, rakh deti hoon.");
            }
            return false;
        },
        nullptr, nullptr, 16);
}

void TakeBack(FamilyTask& t, const std::shared_ptr<Serving>& cup)
{
    t.Then(
        "take back",
        [&t, cup](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            FamilyTaskQueue::Of(m).TaskFace(Tasks::Player(m), dt);
            auto* player = FamilyPlayerActions::Get(m.life.Get());
            if (!cup->given || !player) return cup->Carry(m, 0.5f), true;
            FamilyArmIK& a = Tasks::Arms(m);
            Offering::Bow(m, !a.Held(RH));
            if (Tasks::FirstTick(t))
                cup->GripTo(
                    m,
                    [&a, his = Ref(*player)] {
                        return his && his->HeldCup() ? his->Arms()->HeldGripPoint(RH)
                                                     : a.ChestPoint() + a.Upright() * Carried;
                    },
                    0.45f);
            if (t.StepTime() <= 0.6f || a.Held(RH)) return t.StepTime() > 1;
            const bool drunk = player->FinishedDrink();    // he forgets it with the cup
            if (Object* back = player->GiveBack()) {
                if (drunk) Serving::Empty(*back);
                cup->thing = back;
                cup->Hold(m);
                cup->Carry(m, 0.6f);
            }
            if (!std::exchange(t.data["asked"], true).has_value())
                cup->mug ? m.life->SayLine(&m, "कैसी बनी? और चाहिए तो बोलना।", "Kaisi bani? Aur chahiye to bolna.")
                         : m.life->SayLine(&m, "और चाहिए तो बोलना।", "Aur chahiye to bolna.");
            return t.StepTime() > 1;
        },
        nullptr, nullptr, 4);
}

}

FamilyActionTasks::Task FamilyActionTasks::BringCup(FamilyNpc&, Kind kind)
{
    const Drink drink = DrinkOf(kind);
    const auto t = std::make_shared<FamilyTask>(drink.task);
    const auto cup = std::make_shared<Serving>();
    cup->kind = kind;
    cup->mug = drink.mug;
    cup->spot = drink.spot;
    GoToWork(*t, drink.walk, drink.stand, 0.12f);
    const Vec3 work = kind == Kind::Tea ? FamilyHouse::HobPoint : drink.spot;
    Face(
        *t, [work](FamilyNpc&) { return work; }, 1.2f);
    if (kind == Kind::Tea) Cook(*t, "make chai", Brews, [cup](FamilyNpc& m) { cup->Make(m); });
    else if (kind == Kind::Coffee) MakeCoffee(*t, cup);
    else t->Do("glass on the worktop", [cup](FamilyNpc& m) { cup->Make(m); });
    Clip(*t, "pick_up", 0, 0.9f, [t = t.get(), cup](FamilyNpc& m, float time) { cup->PickUp(m, *t, time); });
    t->Do("carry", [cup](FamilyNpc& m) {
        if (cup->thing && !Arms(m).Held(RH)) cup->Hold(m);
        cup->Carry(m, 0.5f);
    });

    Offering::Add(*t, cup, drink.hi, drink.ro, [t = t.get(), cup](FamilyNpc& m, float) {
        if (!FirstTick(*t)) return;
        cup->GripTo(
            m, [&m] { return Offering::HeldOut(m, BelowEyes); }, 0.45f);
    });
    HandOver(*t, cup);
    TakeBack(*t, cup);

    // Whoever is upstairs puts a coffee mug back to the machine; all else goes to the kitchen.
    const auto atMachine = [kind](FamilyNpc& m) {
        return kind == Kind::Coffee && FamilyHouse::SameFloor(m.object.Position(), FamilyHouse::CoffeeStand);
    };
    Go(
        *t, "back to the kitchen",
        [atMachine](FamilyNpc& m) { return atMachine(m) ? FamilyHouse::CoffeeStand : FamilyHouse::WorktopStand; },
        false, 0.15f, 90);
    Face(
        *t, [atMachine](FamilyNpc& m) { return atMachine(m) ? FamilyHouse::CoffeeTray : FamilyHouse::WorktopSpot; },
        1.2f);
    Clip(*t, "pick_up", 0, 0.9f, [t = t.get(), cup, atMachine](FamilyNpc& m, float time) {
        const Vec3 place =
            atMachine(m) ? FamilyHouse::CoffeeTray : FamilyHouse::WorktopSpot + Arms(m).RightDir() * BesideSpot;
        cup->PutDown(m, *t, time, place);
    });
    t->onFinish = [cup](FamilyNpc& m, bool) {
        const auto* player = FamilyPlayerActions::Get(m.life.Get());
        if (player && !player->HoldingCup()) cup->Withdraw(m);
        if (Object* held = Arms(m).Drop(RH)) Destroy(Ref(*held));
        else if (cup->thing && !cup->given) m.world.DestroyAfter(cup->thing, EmptyStays);    // it still stands there
    };
    return t;
}

}
