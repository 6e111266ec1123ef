#include "household.h"

#include "engine/core/job.h"
#include "game/family/members/family_arm_spacing.h"
#include "game/family/members/mirvan_room_routine.h"

using enum FamilyActivity;
using Engine::Animation::Role;
using KelboGame::Character::FamilyArmSpacing;
using KelboGame::Character::MirvanHeadphones;
using KelboGame::Character::MirvanRoomRoutine;

TEST(FamilyActivityPoint, BelongsToOneMemberAtATime)
{
    Household house;
    auto& home = house.Place("home", Leisure, {0, 0, 0});
    auto& sofa = house.Place("sofa", Leisure, {5, 0, 0}, 0, 0.9f);
    auto& cushion = house.Solid({5, 0.2f, -0.9f}, {1, 0.4f, 0.8f});
    sofa.contactColliders = {cushion};
    auto& dadi = house.Member("dadi", home);
    auto& oskira = house.Member("oskira", home);
    const auto passes = [&](FamilyNpc& who) {
        return Engine::Physics::Space::Of(house).Ignored(*who.object.Get<Engine::Physics::Walker>(), cushion);
    };

    ASSERT_TRUE(sofa.Reserve(dadi));
    sofa.SetContactCollision(dadi, true);
    EXPECT_FALSE(sofa.Reserve(oskira));
    EXPECT_FALSE(sofa.TrySeatPlayer());
    house.Run(29.9);
    sofa.Refresh(dadi);
    house.Run(29.9);
    EXPECT_EQ(sofa.Owner(), &dadi);
    house.Run(0.2);
    EXPECT_EQ(sofa.Owner(), nullptr) << "the lease has lapsed";
    EXPECT_TRUE(passes(dadi));
    ASSERT_TRUE(sofa.Reserve(oskira));
    EXPECT_FALSE(passes(dadi)) << "the sofa is solid again for whoever left it";

    sofa.SetEnabled(false);
    EXPECT_EQ(sofa.Owner(), nullptr);
    sofa.SetEnabled(true);
    ASSERT_TRUE(sofa.TrySeatPlayer());
    EXPECT_FALSE(sofa.Reserve(dadi));
}

TEST(FamilyActivityPoint, KnowsWhoMayComeAndWhen)
{
    Household house;
    auto& point = house.Place("point", Leisure, {0, 0, 0});
    auto& dadi = house.Member("dadi", point);
    auto& oskira = house.Member("oskira", point);    // a child
    point.adultsOnly = true;
    EXPECT_TRUE(point.Allows(&dadi));
    EXPECT_FALSE(point.Allows(&oskira));
    point.exclusiveActorId = "dada";
    EXPECT_FALSE(point.Allows(&dadi));
    point.exclusiveActorId = "";
    point.activity = Meal;
    EXPECT_FALSE(point.Allows(&dadi)) << "nobody of the family eats at points";

    struct { Engine::Vec2 hours; float hour; bool open; } cases[] = {
        {{22, 6}, 23.5f, true}, {{22, 6}, 3, true}, {{22, 6}, 12, false}, {{22, 6}, 6, false}, {{8, 8}, 3, true}, {{9, 17}, 17, false}};
    for (const auto& c : cases) {
        point.availableHours = c.hours;
        EXPECT_EQ(point.AvailableAt(c.hour), c.open) << c.hours.x << " to " << c.hours.y << " at " << c.hour;
    }
}

TEST(FamilyLife, KeepsRelativesFromCrowding)
{
    Household house;
    auto& left = house.Place("left", Walk, {0, 0, 0});
    auto& right = house.Place("right", Walk, {0.7f, 0, 0});
    auto& apart = house.Place("apart", Walk, {1.6f, 0, 0});
    auto& dadi = house.Member("dadi", left);
    auto& dada = house.Member("dada", apart);
    ASSERT_TRUE(left.Reserve(dadi));
    EXPECT_FALSE(house.life.CanReserve(dada, right));
    EXPECT_TRUE(house.life.CanReserve(dada, apart));
    EXPECT_FALSE(house.life.SpaceFree(dada, {0.6f, 0, 0}));
    EXPECT_TRUE(house.life.SpaceFree(dada, {0.8f, 0, 0}));
    EXPECT_FALSE(house.life.SpaceFree(dada, {-30, 0, 0})) << "outside the grounds";
    EXPECT_TRUE(house.life.SpaceFree(dada, {-30, 0, 0}, true));
}

namespace {

/// The brother alone in his room: nobody runs his day for him.
class Room : public Household {
public:
    Room()
    {
        const auto spot = [this](Engine::Vec3 at) {
            Engine::Object& object = Create("Anchor");
            object.SetPosition(at);
            return Engine::Ref(object);
        };
        body.SetActive(false);
        routine.seat = spot({0, 0.5f, 0}), routine.keyboard = spot({-0.2f, 0.76f, 1});
        routine.mouse = spot({0.3f, 0.76f, 1}), routine.screen = spot({0, 1.2f, 1.4f});
        routine.route = {spot({1, 0, 1}), spot({0, 0, 0.54f})};
        routine.bathroomRoute = {spot({1, 0, 1}), spot({3, 0, 1}), spot({0, 0, 0.54f})};
        routine.bathroomStopIndex = 1;
        routine.headphones = headphones;
        routine.gamingDuration = {200, 100};
        headphones.wornHeadphones = Create("Worn"), headphones.deskHeadphones = Create("Desk");
    }

    Engine::Object& body = *Person("Brother", "models/people/mirvan", 0.25f).Child("Model");
    MirvanHeadphones& headphones = body.Add<MirvanHeadphones>();
    MirvanRoomRoutine& routine = body.Add<MirvanRoomRoutine>();
};

}

TEST(MirvanRoomRoutine, GoesToTheBathroomOnEveryThirdBreak)
{
    Room room;
    room.body.SetActive(true);
    std::vector<double> breaks;
    std::vector<int> bathrooms;
    auto last = MirvanRoomRoutine::Activity::Gaming;
    room.Run(1000, [&](double t) {
        const auto now = room.routine.Current();
        if (now != last && now == MirvanRoomRoutine::Activity::StandingUp) breaks.push_back(t);
        if (now != last && now == MirvanRoomRoutine::Activity::BathroomBreak) bathrooms.push_back(int(breaks.size()));
        EXPECT_FALSE(now == MirvanRoomRoutine::Activity::Walking && room.headphones.IsWearing());
        last = now;
    });
    ASSERT_GE(breaks.size(), 4u);
    EXPECT_NEAR(breaks[0], 200, 0.1) << "a range turned round counts its larger end";
    EXPECT_EQ(bathrooms, std::vector<int>{3});
}

TEST(MirvanRoomRoutine, SitsDownAgainWhereHisWayEndsAtTheStop)
{
    Room room;
    room.routine.bathroomRoute.erase(room.routine.bathroomRoute.begin());
    room.body.SetActive(true);
    room.Step(room.Frame);
    ASSERT_TRUE(room.routine.RequestBathroomBreak());
    room.Run(60);
    EXPECT_EQ(room.routine.CompletedBreaks(), 1);
    EXPECT_EQ(room.routine.Current(), MirvanRoomRoutine::Activity::Gaming);
}

TEST(MirvanRoomRoutine, SitsAsTheFamilySays)
{
    Room room;
    room.routine.SetFamilySeat(1);
    EXPECT_EQ(room.routine.SeatedWeight(), 0) << "not while he runs his own day";
    room.routine.externallyControlled = true;
    room.body.SetActive(true);
    room.Step(room.Frame);
    struct { float weight; bool listening; float seated; MirvanRoomRoutine::Activity current; bool wears; } cases[] = {
        {1.3f, false, 1, MirvanRoomRoutine::Activity::Gaming, true}, {0.85f, false, 0.85f, MirvanRoomRoutine::Activity::StandingUp, true},
        {0.5f, false, 0.5f, MirvanRoomRoutine::Activity::StandingUp, false}, {1, true, 1, MirvanRoomRoutine::Activity::Gaming, false}};
    for (const auto& c : cases) {
        room.routine.SetFamilySeat(c.weight, c.listening);
        EXPECT_EQ(room.routine.SeatedWeight(), c.seated);
        EXPECT_EQ(room.routine.Current(), c.current) << c.weight;
        EXPECT_EQ(room.headphones.IsWearing(), c.wears) << c.weight;
    }
}

TEST(FamilyArmSpacing, HoldsArmsOffTheBodyWhileStanding)
{
    const Engine::Restore atOnce(Engine::Jobs::atOnce, true);    // a body that isn't measured yet lets arms through
    Household house;
    Engine::Object& person = house.Person("Papa", "models/people/papa", 0.25f);
    auto& figure = *person.Below<Engine::Animation::Figure>();
    const auto elbow = [&] { return figure.Bone(Role::RightLowerArm)->Position().x - figure.Bone(Role::RightUpperArm)->Position().x; };
    house.Run(1);
    const float plain = elbow();
    auto& spacing = person.Add<FamilyArmSpacing>();
    spacing.abduction = 20;
    house.Run(1);
    EXPECT_GT(elbow(), plain + 0.05f);
    figure.Fade("RelaxSeated", 0.2f);
    house.Run(1);
    const float seated = elbow();
    spacing.SetEnabled(false);
    house.Step(house.Frame);
    EXPECT_NEAR(elbow(), seated, 0.01f) << "other states stay as they are";
}
