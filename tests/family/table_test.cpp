#include "household.h"

#include "game/character/phone_performance.h"
#include "game/character/player_controls.h"
#include "game/family/actions/family_house.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/actions/to_the_mouth.h"

using namespace KelboGame::Family::Actions;
using Engine::Distance;
using Engine::Object;
using Engine::Vec3;

namespace {

/// The player in a house with a table for three and a coffee machine.
class AtTable : public Household {
public:
    AtTable()
    {
        Solid({0, 3.95f, 0}, {10, 0.1f, 10});    // the floor of the coffee machine
        for (int i = 0; i < 3; i++) table.seats.push_back(Chair(float(2 * i)));
        Open();
        Step(Frame);
        actions = FamilyPlayerActions::Get(&life);
    }

    FamilyDiningTable::Seat Chair(float x)
    {
        const auto child = [&](const char* name, Vec3 at) {
            Object& object = Create(name, &table.object);
            object.SetPosition(at);
            return &object;
        };
        auto& place = Place("dining", FamilyActivity::Leisure, {x, 0, 0.4f}, 0, 0.4f);
        place.exit = child("Exit", {x - 0.6f, 0, 0});
        Object* plate = &Copy(scenes.Template("Props/plate-rajma"), {{x, 0.76f, 0.57f}, {}});
        return {child("Approach", {x, 0, -0.6f}), child("Sit", {x, 0.46f, 0}), child("Place", {x, 0.76f, 0.57f}),
                child("Serve", {x + 0.6f, 0, 0}), place, plate};
    }

    void AddPerson(Vec3 at)
    {
        Object& person = Create("Somebody");
        person.SetPosition(at);
        person.Add<Engine::Physics::Walker>().SetCapsule(0.25f, 1.7f, {0, 0.85f, 0});
    }
    void Stand(Vec3 at)
    {
        man.SetPosition(at);
        Run(0.5);
    }
    std::string Offers() const
    {
        std::string labels;
        for (const auto& prompt : actions->Prompts()) labels += prompt.label + "|";
        return labels;
    }
    void Press(const std::string& label)
    {
        const auto prompts = actions->Prompts();
        const auto found = std::ranges::find(prompts, label, &FamilyPlayerActions::Prompt::label);
        ASSERT_NE(found, prompts.end()) << label << " is not among " << Offers();
        found->act();
    }
    void ExpectWalks()
    {
        const auto& motor = *man.Get<KelboGame::Character::ThirdPersonMotor>();
        const Vec3 before = man.Position();
        auto& controls = *man.Get<KelboGame::Character::PlayerControls>();
        controls.TouchMove = {0, 1};
        Run(0.5);
        controls.TouchMove = {};
        EXPECT_TRUE(motor.IsEnabled());
        EXPECT_GT(Distance(man.Position(), before), 0.2f);
        Run(0.3);
    }

    KelboGame::Character::PhonePerformance& phone =
        man.Below<Engine::Animation::Figure>()->object.Add<KelboGame::Character::PhonePerformance>();
    FamilyDiningTable& table = Add<FamilyDiningTable>();
    Engine::Ref<FamilyPlayerActions> actions;
};

const Vec3 AtMachine = FamilyHouse::CoffeeStand + Vec3{0.3f, 0, 0.4f};

}

TEST(FamilyDiningTable, FindsAFreeChairNearby)
{
    AtTable house;
    auto& table = house.table;
    struct { const char* name; Vec3 from; float reach; int seat; } cases[] = {
        {"before it", {2.1f, 0, -0.6f}, 1, 1},   {"between two: the first one", {1, 0, -0.6f}, 2, 0},
        {"exactly too far", {0, 0, -1.6f}, 1, -1}, {"on another floor", {0, 0.7f, -0.6f}, 1, -1}};
    for (const auto& c : cases) EXPECT_EQ(table.NearestSeat(c.from, c.reach), c.seat) << c.name;

    auto& home = house.Place("home", FamilyActivity::Leisure, {8, 0, 8});
    auto& dadi = house.Member("dadi", home);
    auto& dada = house.Member("dada", home);
    ASSERT_TRUE(table.seats[0].familySeat->Reserve(dadi));
    EXPECT_FALSE(table.TrySeatPlayer(0)) << "somebody sits there";
    ASSERT_TRUE(table.TrySeatPlayer(2));
    EXPECT_FALSE(table.TrySeatPlayer(1)) << "he has a chair";
    EXPECT_FALSE(table.seats[2].familySeat->Reserve(dada));
    EXPECT_EQ(table.TargetSeat({0, 0, 0}), 2);
    table.ReleasePlayer();
    EXPECT_EQ(table.FreeSeat({0, 8, 0}), 1) << "he is upstairs, and Dadi keeps the first one";
    auto& papa = house.Member("papa", home);
    ASSERT_TRUE(table.seats[1].familySeat->Reserve(dada) && table.seats[2].familySeat->Reserve(papa));
    EXPECT_EQ(table.FreeSeat({0, 0, 0}), -1);
    table.seats[1].familySeat->Release(dada);
    table.seats[2].familySeat->Release(papa);
    ASSERT_TRUE(table.TrySeatPlayer(2));

    table.SetEnabled(false);
    EXPECT_EQ(table.PlayerSeat(), -1);
    EXPECT_FALSE(FamilyHouse::Dining());
    EXPECT_TRUE(table.seats[2].familySeat->Reserve(dada));
    table.ClearPlate(-1);
    table.ClearPlate(3);
}

TEST(FamilyPlayerActions, OffersWhatCanBeDoneHere)
{
    AtTable house;
    struct { const char* name; Vec3 at; const char* offers; } cases[] = {
        {"far from all", {-9, 0, -9}, ""},
        {"beside a chair", {0, 0.02f, -0.8f}, "Sit|"},
        {"at the machine", AtMachine, "Make coffee|"},
        {"below it", AtMachine - Engine::Up * 4, ""}};
    for (const auto& c : cases) {
        house.Stand(c.at);
        EXPECT_EQ(house.Offers(), c.offers) << c.name;
    }
    house.Stand({0, 0.02f, -0.8f});
    const int version = house.actions->Version();
    house.Run(0.5);
    EXPECT_EQ(house.actions->Version(), version) << "nothing has changed";
    house.phone.TogglePhone();
    house.Run(0.1);
    EXPECT_EQ(house.Offers(), "") << "the phone is in his hand";
}

TEST(FamilyPlayerActions, EatsUp)
{
    AtTable house;
    house.Stand({2, 0.02f, -0.8f});
    house.Press("Sit");
    house.Run(1);
    EXPECT_EQ(house.Offers(), "Eat now|Stand up|");
    const Object* hips = house.man.Below<Engine::Animation::Figure>()->Bone(Engine::Animation::Role::Hips);
    EXPECT_LT(Distance(hips->Position(), {2, 0.54f, 0}), 0.02f);

    house.Press("Eat now");
    const Object* spoon = house.Find("Spoon in hand");
    ASSERT_TRUE(spoon);
    const auto bowl = [&] { return spoon->Position() + spoon->Rotation() * Engine::Up * 0.12f; };
    const Engine::Ref<Object> plate = house.table.seats[1].plate;
    house.Run(0.5);
    EXPECT_LT(Distance(bowl(), plate->Position()), 0.08f);
    house.Run(0.75);
    EXPECT_LT(Distance(bowl(), house.actions->Arms()->MouthPoint()), 0.03f);
    EXPECT_EQ(house.Offers(), "");
    house.phone.TogglePhone();
    house.Run(8.2);
    EXPECT_EQ(house.phone.PoseWeight(), 0) << "it waits until the hand is free";
    house.phone.TogglePhone();
    EXPECT_TRUE(house.actions->Busy());
    house.Run(0.15);

    EXPECT_EQ(house.Offers(), "Stand up|");
    EXPECT_EQ(house.life.Subtitle(), "वाह, मज़ा आ गया!");
    for (const auto& part : plate->Children()) EXPECT_EQ(part->IsActive(), part->name == "Thali") << part->name;
    EXPECT_FALSE(house.Find("Spoon in hand"));

    house.Press("Stand up");
    EXPECT_LT(Distance(house.man.Position(), {1.4f, 0.02f, 0}), 0.001f);
    house.ExpectWalks();
    EXPECT_FALSE(plate) << "nobody looks";
}

TEST(FamilyPlayerActions, EatsFromHisPlateWhateverElseIsPutThere)
{
    AtTable house;
    house.Stand({2, 0.02f, -0.8f});
    house.Press("Sit");
    house.Run(1);
    house.Press("Eat now");
    house.Run(4);
    FamilyDiningTable::Seat& chair = house.table.seats[1];
    house.table.MakeRoom(1);
    chair.plate = house.Copy(house.scenes.Template("Props/plate-rajma"), chair.place->WorldPlace());
    for (int i = 0; i < 10 * 60 && house.actions->Busy(); i++) house.Step(TestWorld::Frame);
    house.Run(0.1);
    EXPECT_EQ(house.Offers(), "Eat now|Stand up|");
}

TEST(FamilyPlayerActions, NothingKeepsHimOnHisChair)
{
    struct { const char* name; void (*happens)(AtTable& house); } cases[] = {
        {"the table goes", [](AtTable& house) { house.table.object.SetActive(false); }},
        {"somebody else seats him", [](AtTable& house) { house.table.ReleasePlayer(); }},
        {"the actions end", [](AtTable& house) { house.actions->SetEnabled(false); }}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        AtTable house;
        house.Stand({0, 0.02f, -0.8f});
        house.Press("Sit");
        house.Run(0.5);
        house.Press("Eat now");
        house.Run(3);
        const Engine::Ref<Object> plate = house.table.seats[0].plate;
        c.happens(house);
        house.Run(0.5);
        EXPECT_FALSE(house.actions->Seated());
        EXPECT_FALSE(house.actions->Busy());
        EXPECT_FALSE(house.Find("Spoon in hand"));
        EXPECT_TRUE(plate) << "he hasn't eaten up";
        house.ExpectWalks();
    }
}

TEST(FamilyPlayerActions, GetsAwayFromWhoStandsWhereHeGetsUp)
{
    for (const Vec3 beside : {Vec3{}, Vec3{0.2f, 0, 0.1f}, Vec3{-0.3f, 0, -0.2f}}) {
        AtTable house;
        house.Stand({0, 0.02f, -0.8f});
        house.Press("Sit");
        house.Run(1);
        house.AddPerson(Vec3{-0.6f, 0, 0} + beside);
        house.Press("Stand up");
        house.Run(0.3);
        house.ExpectWalks();
    }
}

TEST(FamilyPlayerActions, MakesCoffeeAndPutsTheMugBack)
{
    AtTable house;
    house.Stand(AtMachine);
    house.Press("Make coffee");
    const auto mug = [&] { return house.Find("coffee-mug"); };
    const auto onTray = [&] { return mug() && Distance(mug()->Position(), FamilyHouse::CoffeeTray) < 0.001f; };
    house.Run(1.5);
    EXPECT_FALSE(mug());
    house.Run(0.2);    // 1.7
    EXPECT_TRUE(onTray());
    EXPECT_LT(Distance(house.man.Position(), FamilyHouse::CoffeeStand), 0.05f);
    house.Run(2.5);    // 4.2
    EXPECT_FALSE(house.actions->HoldingCup());
    house.Run(0.2);    // 4.4
    EXPECT_TRUE(house.actions->HoldingCup());
    house.Run(5.1);    // 9.5
    EXPECT_TRUE(house.actions->Busy());
    house.Run(0.2);    // 9.7
    EXPECT_EQ(house.Offers(), "Drink|") << "with a cup in the hand no second coffee";
    house.man.Get<KelboGame::Character::PlayerControls>()->TouchMove = {0, 1};
    house.Run(0.8);    // 10.5
    EXPECT_FALSE(onTray());
    EXPECT_LT(Distance(house.man.Position(), FamilyHouse::CoffeeStand), 0.05f) << "he stays until it stands";
    house.man.Get<KelboGame::Character::PlayerControls>()->TouchMove = {};
    house.Run(0.25);    // 10.75
    EXPECT_TRUE(onTray());
    EXPECT_FALSE(house.actions->HoldingCup());
    EXPECT_FALSE(mug()->Child("Coffee")->IsActive());
    EXPECT_TRUE(mug()->Child("Mug")->IsActive());
    house.ExpectWalks();
    house.Run(23.5);    // 35
    EXPECT_TRUE(onTray());
    house.Run(1);
    EXPECT_FALSE(mug());
}

TEST(FamilyPlayerActions, DrinksAgainBeforeHePutsTheMugBack)
{
    for (const double after : {9.7, 10.3}) {    // he holds it; he is about to put it back
        SCOPED_TRACE(after);
        AtTable house;
        house.Stand(AtMachine);
        house.Press("Make coffee");
        house.Run(after);
        house.Press("Drink");
        house.Run(4.8);
        EXPECT_TRUE(house.actions->HoldingCup());
        EXPECT_TRUE(house.actions->Busy());
        house.Run(1.5);
        EXPECT_FALSE(house.actions->HoldingCup());
        EXPECT_FALSE(house.actions->Arms()->Reaching(FamilyArmIK::Right));
        house.Press("Make coffee");
        house.Run(2);
        int mugs = 0;
        for (const auto& root : house.man.InScene().Roots()) mugs += root->name == "coffee-mug";
        EXPECT_EQ(mugs, 1) << "the old one has gone";
    }
}

TEST(FamilyPlayerActions, CanWalkWhateverInterruptsHisCoffee)
{
    for (const double after : {0.2, 2., 4.5, 7., 10.3}) {
        SCOPED_TRACE(after);
        AtTable house;
        house.Stand(AtMachine);
        house.Press("Make coffee");
        house.Run(after);
        house.actions->SetEnabled(false);
        house.Run(0.5);
        EXPECT_FALSE(house.actions->Busy());
        EXPECT_FALSE(house.actions->HoldingCup());
        house.ExpectWalks();
    }
}

/// Dadi holds something out to him, waits for his answer and takes back what he leaves of it.
TEST(FamilyPlayerActions, TakesWhatHeIsOffered)
{
    using Kind = FamilyPlayerActions::OfferKind;
    using Answer = FamilyPlayerActions::OfferAnswer;
    AtTable house;
    FamilyPlayerActions& actions = *house.actions;
    auto& dadi = house.Member("dadi", house.Place("home", FamilyActivity::Leisure, {8, 0, 8}));
    house.Stand({5, 0, -3});
    const auto held = [&](const char* thing) { return &house.Copy(house.scenes.Template(thing), {{5.1f, 1.1f, -2.5f}, {}}); };

    actions.Offer(dadi, Kind::Water);
    house.Run(0.1);
    EXPECT_EQ(house.Offers(), "") << "she is still on her way";
    dadi.object.SetPosition({5.5f, 0, -2.3f});
    house.Run(0.1);
    EXPECT_EQ(house.Offers(), "Drink water|Not now|");
    house.Press("Not now");
    EXPECT_EQ(actions.Answer(), Answer::Declined);
    actions.Offer(dadi, Kind::Water);
    house.Run(0.1);
    house.Press("Drink water");
    ASSERT_EQ(actions.Answer(), Answer::Accepted);
    Object* glass = held("Props/glass-of-water");
    int letGo = 0;
    actions.TakeAndDrink(glass, Kind::Water, [&] { letGo++; });
    house.Run(0.45);
    EXPECT_EQ(letGo, 0);
    house.Run(0.1);
    EXPECT_EQ(letGo, 1);
    EXPECT_EQ(actions.HeldCup(), glass);
    for (int i = 0; i < 60 * 14 && !actions.FinishedDrink(); i++) house.Step(TestWorld::Frame);
    ASSERT_TRUE(actions.FinishedDrink());
    EXPECT_EQ(actions.GiveBack(), glass);
    EXPECT_FALSE(actions.HoldingCup());
    house.ExpectWalks();

    actions.OfferItem(dadi, "remote");
    house.Run(0.1);
    EXPECT_EQ(house.Offers(), "Take remote|Not now|");
    const Engine::Ref<Object> remote = held("Props/remote");
    actions.TakeItem(remote.Get(), nullptr);
    house.Run(4);
    EXPECT_FALSE(remote) << "he has put it away";
    EXPECT_FALSE(actions.OfferedBy());
    house.ExpectWalks();

    EXPECT_FALSE(actions.TakeItem(nullptr, [&] { letGo++; }));
    EXPECT_EQ(letGo, 1) << "she keeps what he doesn't take";
}

TEST(Sip, TiltsTheCupAsOneDrinks)
{
    const Sip sip = Sip::At(2);
    EXPECT_EQ(sip.raised, 1);
    EXPECT_NEAR(sip.tilt, 37.4f, 0.1f);
    EXPECT_NEAR(sip.yaw, 30, 0.01f);
    EXPECT_NEAR(sip.chin, 7.1f, 0.1f);
}

TEST(FamilyActionLibrary, HasAllThatItNames)
{
    AtTable house;
    const FamilyActionLibrary& library = *FamilyActionLibrary::Get();
    for (const auto& entry : library.clips) EXPECT_TRUE(library.Clip(entry.id)) << entry.id;
    EXPECT_FALSE(FamilyActionLibrary::Find("Yes"));
    std::vector<std::string> things = library.plates;
    for (const auto& thing : {library.glassOfWater, library.emptyGlass, library.coffeeMug, library.spoon, library.phone,
                              library.remote, library.book, library.keys, library.dogBowl, library.wateringCan, library.cloth})
        things.push_back(thing);
    for (const std::string& thing : things)
        EXPECT_EQ("Props/" + FamilyActionLibrary::Spawn(house, thing, {})->name, thing);
    EXPECT_FALSE(FamilyActionLibrary::Spawn(house, "", {}));
}

TEST(FamilyHouse, KnowsItsFloors)
{
    EXPECT_TRUE(FamilyHouse::SameFloor({0, 0, 0}, {9, 1.59f, 9}));
    EXPECT_FALSE(FamilyHouse::SameFloor({0, 0, 0}, {0, 1.6f, 0}));
    struct { float height; const char* name; } floors[] = {{-1.1f, "basement"}, {-1, "ground"}, {2.5f, "first"}, {6, "terrace"}};
    for (const auto& floor : floors) EXPECT_EQ(FamilyHouse::FloorName(floor.height), floor.name);
}
