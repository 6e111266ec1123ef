#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/family/actions/family_dining_table.h"
#include "game/family/actions/family_house.h"
#include "game/family/actions/leftover.h"
#include "game/family/actions/passed_on.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_action_tasks.h"

/// Food: cooked at the hob, carried to the table, set before him.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

using Tasks = FamilyActionTasks;

constexpr auto RH = Tasks::RH, LH = Tasks::LH;
constexpr Vec3 Carried{0.13f, -0.3f, 0.36f};    // metres from the chest to the right hand
constexpr Vec3 InHands{0, 0.005f, 0};
constexpr float PlateWide = 0.3f;                                // metres
constexpr float Cooks = 6.5f, SetsDown = 0.9f, Slides = 0.5f;    // seconds: the last bit over the table
constexpr float Leans = 46, Reaches = 0.4f;                      // degrees over the table; metres from the chest
constexpr float GoesCold = 40, StaysOnTable = 300;               // seconds that a dish which is nobody's stands there
constexpr float EatsFor = 30;                                    // seconds at most that one waits beside him
constexpr float BesideFruit = 0.33f;                             // metres from the middle of the table

struct Plate {
    Ref<FamilyDiningTable> table;
    Ref<Object> object;
    int seat = -1;    // none: it goes between two chairs, for all

    FamilyDiningTable::Seat& Chair() const
    {
        if (seat >= 0) return table->seats[std::size_t(seat)];
        const auto free = std::ranges::find_if(table->seats, [this](const auto& chair) {
            return std::ranges::none_of(table->world.All<Leftover>(), [&](const Leftover* other) {
                return Distance(other->object.Position(), Between(chair)) < PlateWide;
            });
        });
        return free == table->seats.end() ? table->seats.front() : *free;
    }
    /// Before whoever serves there.
    Vec3 Between(const FamilyDiningTable::Seat& chair) const
    {
        const Vec3 middle = table->Middle();
        return middle + Normal(Flat(chair.serve->Position() - middle)) * BesideFruit;
    }
    Vec3 Goes() const { return seat >= 0 ? Chair().place->Position() : Between(Chair()); }

    /// Whoever sat down there meanwhile keeps his chair.
    void ChooseSeat(FamilyNpc& m)
    {
        if (table && (seat < 0 || table->TakenFromHim(seat))) seat = table->FreeSeat(Tasks::Player(m));
    }
    void Serve(Object& dish)
    {
        FamilyDiningTable::Seat& chair = Chair();
        if (seat >= 0 && chair.plate && chair.plate.Get() != &dish) table->MakeRoom(seat);
        PassedOn::From(dish);
        dish.SetPlace({Goes(), chair.place->Rotation()});
        object = nullptr;
        if (seat < 0) return Leftover::Leave(dish, StaysOnTable);
        chair.plate = dish;
        chair.eaten = false;
    }
};

void Reach(FamilyNpc& m, std::function<Vec3()> middle, Vec3 apart, float blend)    // both hands, beside it
{
    FamilyArmIK& a = Tasks::Arms(m);
    a.Reach(
        RH, [&a, middle, apart] { return middle() + a.Upright() * apart; }, blend);
    a.Reach(
        LH,
        [&a, middle, apart] {
            return middle() + a.Upright() * Vec3{-apart.x, apart.y, apart.z};
        },
        blend);
}

void Carry(FamilyNpc& m, float blend)
{
    FamilyArmIK& a = Tasks::Arms(m);
    Reach(
        m, [&a] { return a.ChestPoint(); }, Carried, blend);
}

void Lift(FamilyNpc& m, FamilyTask& t, const Plate& plate, float time)    // while the clip plays
{
    FamilyArmIK& a = Tasks::Arms(m);
    if (!plate.object || a.Held(RH)) return;
    if (Tasks::FirstTick(t)) {
        a.SetHand(RH, HandPose::Open, [&a] { return a.PalmFrame(RH, a.Forward() - a.RightDir() * 0.3f, Up); });
        a.SetHand(LH, HandPose::Open, [&a] { return a.PalmFrame(LH, a.Forward() + a.RightDir() * 0.3f, Up); });
        Reach(
            m, [&a, dish = plate.object] { return dish ? dish->Position() : a.ChestPoint(); }, {0.12f, 0.03f, 0}, 0.3f);
    }
    if (time < 0.5f) return;
    PassedOn::From(*plate.object);
    a.HoldBoth(plate.object, InHands);
    Carry(m, 0.4f);
}

}

FamilyActionTasks::Task FamilyActionTasks::ServeFood(FamilyNpc& member, int dish)
{
    const auto t = std::make_shared<FamilyTask>("serve food");
    const auto* library = FamilyActionLibrary::Get();
    const auto plate = std::make_shared<Plate>();
    plate->table = FamilyHouse::Dining();
    if (!plate->table || !library || library->plates.empty()) return t->Fail("no dining table"), t;
    const float hour = member.life->Hour();
    if (dish < 0) dish = hour >= 5 && hour < 11 ? 2 : std::array{0, 1, 3}[std::size_t(Dice.Below(3))];
    dish = std::min(dish, int(library->plates.size()) - 1);

    const auto at = [](Vec3 point) { return [point](FamilyNpc&) { return point; }; };
    GoToWork(*t, "hob", FamilyHouse::HobStand, 0.12f);
    Face(*t, at(FamilyHouse::HobPoint), 1.2f);
    Cook(*t, "cook", Cooks);
    t->Do("plate ready", [plate, thing = library->plates[std::size_t(dish)]](FamilyNpc& m) {
        plate->object = Spawn(m, thing, FamilyHouse::PlateSpot);
        plate->ChooseSeat(m);
    });
    GoToWork(*t, "to the plate", FamilyHouse::PlateStand, 0.14f);
    Face(*t, at(FamilyHouse::PlateSpot), 1.2f);
    Clip(*t, "pick_up", 0, 0.85f, [t = t.get(), plate](FamilyNpc& m, float time) { Lift(m, *t, *plate, time); });
    t->Do("carry plate", [plate](FamilyNpc& m) {
        if (plate->object && !Arms(m).Held(RH)) Arms(m).HoldBoth(plate->object, InHands);
        Carry(m, 0.4f);
    });
    const auto beside = [plate](FamilyNpc& m) {
        plate->ChooseSeat(m);
        return plate->table ? plate->Chair().serve->Position() : m.object.Position();
    };
    Go(*t, "dining table", beside, false, 0.15f, 90);
    const auto place = [plate](FamilyNpc& m) { return plate->table ? plate->Goes() : m.object.Position(); };
    Face(*t, place, 1.2f);
    t->Then("until he has eaten", [t = t.get(), plate, place](FamilyNpc& m, float dt) {
        m.legs.StandStill(dt);
        FamilyTaskQueue::Of(m).TaskFace(place(m), dt);
        const auto* player = FamilyPlayerActions::Get(m.life.Get());
        const bool his = plate->table && plate->seat >= 0 && plate->table->PlayerSeat() == plate->seat;
        return !his || !player || !player->Busy() || t->StepTime() > EatsFor;
    });

    t->Then(
        "put down",
        [t = t.get(), plate, place](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            FamilyTaskQueue::Of(m).TaskFace(place(m), dt);
            FamilyArmIK& a = Arms(m);
            if (FirstTick(*t)) {
                if (plate->table && plate->seat >= 0) plate->table->MakeRoom(plate->seat);
                a.BodyBow = Leans;
                const auto since = [&m, from = m.Clock().Now()] { return float(m.Clock().Now() - from); };
                Reach(
                    m,
                    [&a, since, there = place(m)] {    // what stands too far away is pushed there
                        const Vec3 chest = a.ChestPoint(), way = Flat(there - chest);
                        const Vec3 carried = chest + a.Upright() * Vec3{0, Carried.y, Carried.z};
                        const Vec3 lands = there - way + Normal(way) * std::min(Length(way), Reaches);
                        return Lerp(carried, lands + Up * 0.03f, Smooth(since() / SetsDown));
                    },
                    {Carried.x, 0, 0}, 0.2f);
            }
            if (t->StepTime() >= SetsDown && plate->table)
                if (Object* dish = a.DropBoth()) plate->Serve(*dish);
            return t->StepTime() > SetsDown + Slides;
        },
        nullptr, [](FamilyNpc& m) { Arms(m).ReleaseAll(0.4f); }, 4);
    t->Then(
        "tell him",
        [t = t.get(), plate](FamilyNpc& m, float dt) {
            m.legs.StandStill(dt);
            FamilyTaskQueue::Of(m).TaskFace(Player(m), dt);
            if (FirstTick(*t) && plate->table)
                plate->seat >= 0 && plate->table->PlayerSeat() == plate->seat
                    ? m.life->SayLine(&m, "लो, गरम गरम खाओ।", "Lo, garam garam khao.")
                    : m.life->SayLine(&m, "खाना लग गया है, आ जाओ टेबल पर।", "Khana lag gaya hai, aa jao table par.");
            return t->StepTime() > 2.5f;
        },
        nullptr, nullptr, 4);
    t->onFinish = [plate](FamilyNpc& m, bool) {    // food isn't lost on the way
        Object* carried = Arms(m).DropBoth();
        if (carried && plate->table) plate->Serve(*carried);
        else if (carried) Destroy(*carried);
        else if (plate->object) m.world.DestroyAfter(plate->object, GoesCold);
    };
    return t;
}

}
