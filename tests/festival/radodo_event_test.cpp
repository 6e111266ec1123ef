#include "game/festival/radodo_event.h"

#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "game/family/household/family_life.h"
#include "game/festival/house_light_switch.h"
#include "game/town/city_commerce.h"
#include "game/town/world/city_navigation.h"
#include "game/vehicles/city_vehicle.h"
#include "tests/character/in_person.h"
#include "tests/shell/test_ads.h"
#include "tests/shell/test_phone.h"
#include "tests/temp_folder.h"

using namespace Engine;
using namespace KelboGame;
using namespace KelboGame::Festival;

namespace {

struct Ears final : Component {
    int heard = 0;
    void Hear() { heard++; }
};

/// Two stalls 190 m apart, their keepers looking south, and the player between them.
struct Fair : InPerson {
    const TempFolder folder;
    Town::CityCommerce* town = nullptr;
    TestPhone* phone = nullptr;
    TestAds* ads = nullptr;
    RadodoEvent* festival = nullptr;

    explicit Fair(const std::string& record = "", bool advertisements = false, bool inPerson = false)
        : InPerson(std::make_shared<SceneFiles>(MADE))
    {
        const Restore made(Assets::made, MADE);
        if (inPerson) Appear();
        Use<Preferences>(folder / "store");
        man.SetPosition({0, 0, 0});
        town = &Add<Town::CityCommerce>();
        town->player = motor;
        if (!record.empty()) town->Wallet()->data.firecrackerInventory = record;
        phone = &Add<TestPhone>();
        if (advertisements) ads = &Add<TestAds>();
        festival = &Add<RadodoEvent>();
        festival->house = Create("House");
        festival->library = Load<ImportedFireworkLibrary>("Festival/FireworkLibrary");
        festival->stalls = {Stall(-95), Stall(95)};
        Run(0.5);
    }
    Object& Stall(float x)
    {
        Object& stall = Create("Stall");
        Object& keeper = Create("Keeper", &stall);
        keeper.SetPlace({{x, 0, 0}, Turn(180, Up)});
        keeper.Add<Town::ShopkeeperGreeting>();
        return stall;
    }
    void GoTo(float x, float z = -2)
    {
        man.SetPosition({x, 0, z});
        Run(0.3);
    }
    void Press(std::string_view button)
    {
        Find(button)->Get<Ui::Button>()->Submit();
        Run(0.1);
    }
    void PressOn(std::string_view product, std::string_view button)
    {
        Find(product)->Child(button)->Get<Ui::Button>()->Submit();
        Run(0.1);
    }
};

}

TEST(RadodoEvent, LeadsToTheStallThatIsNearer)
{
    Fair fair;
    Town::CityMapData map;
    map.worldMin = {-700, -700};
    map.nodes = {{-95, 0}, {95, 0}};
    map.edges = {{0, 1, "Fair"}};
    for (const float x : {-95.f, 95.f}) map.locations.push_back({x < 0 ? "west" : "east", x < 0 ? "West" : "East", "Shopping", "radodo-fireworks", {x, 0}});
    auto& way = fair.Add<Town::CityNavigation>();
    way.data = Asset<Town::CityMapData>(std::move(map));
    way.player = fair.motor, way.art = fair.Add<DeviceArt>();
    for (const float x : {-20.f, 20.f}) {
        fair.GoTo(x);
        fair.festival->NavigateToShop();
        EXPECT_EQ(way.Destination()->title, x < 0 ? "West" : "East");
    }
}

TEST(RadodoEvent, ServesWhoStandsAtTheCounter)
{
    Fair fair;
    EXPECT_FALSE(fair.festival->CanBrowse());
    EXPECT_FALSE(fair.festival->OpenShop());
    fair.GoTo(95);
    EXPECT_EQ(fair.festival->Keeper(), fair.festival->stalls[1]->Below<Town::ShopkeeperGreeting>());
    EXPECT_FALSE(fair.festival->stalls[0]->IsActive()) << "nobody sees it";
    EXPECT_EQ(fair.phone->notices, std::vector<std::string>{"Welcome! Take a look at our Radodo crackers."});
    ASSERT_TRUE(fair.festival->OpenShop());
    EXPECT_FALSE(fair.input.readDevices);
    auto& ears = fair.Add<Ears>();
    fair.festival->Changed.Add<&Ears::Hear>(ears);
    fair.PressOn("Rocket 1", "Buy");
    EXPECT_EQ(ears.heard, 1);
    EXPECT_EQ(fair.festival->Economy().Quantity("rockets"), 1);
    EXPECT_EQ(fair.town->Wallet()->data.coins, Town::CityCommerce::FirstCoins - 100);
    fair.GoTo(95, -6);
    EXPECT_FALSE(fair.festival->ShopOpen());
    EXPECT_TRUE(fair.input.readDevices);
    fair.phone->open = true;
    fair.GoTo(95);
    EXPECT_FALSE(fair.festival->OpenShop()) << "he looks at his phone";
}

TEST(RadodoEvent, ShowsSixAtATime)
{
    Fair fair;
    fair.GoTo(-95);
    ASSERT_TRUE(fair.festival->OpenShop());
    const auto page = [&] { return fair.Find("Page")->Get<Ui::Label>()->text(); };
    fair.Press("Bombs");
    EXPECT_EQ(page(), "1 / 3");
    fair.Press("Next"), fair.Press("Next");
    EXPECT_EQ(page(), "3 / 3");
    EXPECT_TRUE(fair.Find("Bomb 14")->IsActive());
    EXPECT_FALSE(fair.Find("Next")->Get<Ui::Button>()->Usable());
    fair.Press("Bee Crackers");
    EXPECT_EQ(page(), "1 / 1");
}

TEST(RadodoEvent, EndsABonusHoweverItsAdvertisementEnds)
{
    struct {
        const char* name;
        std::function<void(Ads::Advertisements::Reward&)> ends;
        int crackers;
        const char* message;
    } cases[] = {
        {"watched", [](auto& reward) { EXPECT_TRUE(reward.grant()); }, 1, "+1 Anar 1 earned!"},
        {"none came", [](auto& reward) { reward.unavailable(); }, 0, "No ad available. Your bonus is still there."},
        {"left early", [](auto&) {}, 0, "Ad closed. Try again for +1."}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Fair fair("", true);
        fair.GoTo(-95);
        ASSERT_TRUE(fair.festival->OpenShop());
        fair.PressOn("Anar 1", "Watch");
        ASSERT_TRUE(fair.ads->shows);
        EXPECT_TRUE(fair.festival->Economy().RewardPending());
        auto reward = fair.ads->End();
        c.ends(reward);
        fair.Run(0.1);
        EXPECT_FALSE(fair.festival->Economy().RewardPending());
        EXPECT_EQ(fair.festival->Economy().Quantity("anar"), c.crackers);
        EXPECT_EQ(fair.Find("Word")->Get<Ui::Label>()->text(), c.message);
    }
}

TEST(RadodoEvent, LightsAllTogetherForAnAdvertisement)
{
    Fair fair("", true, true);
    auto& hub = *fair.festival;
    auto& fireworks = *fair.First<PurchasedFireworkWorld>();
    fair.GoTo(-95);
    ASSERT_TRUE(hub.OpenShop());
    for (int i = 0; i < 2; i++) fair.PressOn("Anar 1", "Buy");
    hub.CloseShop();
    EXPECT_FALSE(hub.LightAll()) << "there are none";
    for (const float x : {0.f, 5.f}) {
        fair.GoTo(x);
        ASSERT_TRUE(hub.Place("anar"));
        for (int i = 0; i < 6000 && !fireworks.AllPrepared(); i++) {
            if (!fireworks.Busy()) std::this_thread::yield();    // sounds are read beside the game
            fair.Step(Fair::Frame);
        }
    }
    ASSERT_TRUE(hub.LightAll());
    const auto reward = fair.ads->End();
    reward.unavailable(), reward.completed();    // the second changes nothing
    fair.Run(0.5);
    EXPECT_EQ(fireworks.ActiveEffectCount(), 2u);
    EXPECT_EQ(hub.Economy().Quantity("anar"), 0);
}

TEST(RadodoEvent, TakesThePhoneOutAgainOnceHisHandsAreFree)
{
    Fair fair("", false, true);
    auto& hub = *fair.festival;
    auto& fireworks = *fair.First<PurchasedFireworkWorld>();
    fair.GoTo(-95);
    ASSERT_TRUE(hub.OpenShop());
    fair.PressOn("Anar 1", "Buy");
    hub.CloseShop();
    fair.GoTo(0);
    fair.phone->open = fair.phone->festivalPage = true;
    ASSERT_TRUE(hub.Place("anar"));
    fair.Run(0.5);
    EXPECT_FALSE(fair.phone->open);
    for (int i = 0; i < 6000 && !fireworks.AllPrepared(); i++) {
        if (!fireworks.Busy()) std::this_thread::yield();
        fair.Step(Fair::Frame);
    }
    fair.Run(0.1);
    EXPECT_TRUE(fair.phone->open);
    const auto id = fireworks.Units()->front()->Id;
    EXPECT_FALSE(hub.Light(id + 1)) << "there is none";
    EXPECT_FALSE(fair.phone->open);
    fair.Run(0.1);
    EXPECT_TRUE(fair.phone->open);
    ASSERT_TRUE(hub.Light(id));
    fair.Run(8);
    EXPECT_FALSE(fair.phone->open) << "he watches";
}

TEST(RadodoEvent, LeavesARecordAloneThatItCantRead)
{
    const std::string later = R"({"schema":"radodo-shop-preview-2"})";
    Fair fair(later);
    EXPECT_FALSE(fair.festival->Ready());
    EXPECT_EQ(fair.town->Wallet()->data.firecrackerInventory, later);
    EXPECT_EQ(std::ranges::count_if(fair.log, [](auto& line) { return line.find("Unsupported") != std::string::npos; }), 1);
}

TEST(HouseLightSwitch, TakesOneColourAfterTheOther)
{
    Fair fair;
    auto& lights = fair.Add<RadodoHouseLights>();
    fair.festival->houseLights = lights;
    auto& onPorch = fair.Add<HouseLightSwitch>();
    onPorch.festival = fair.festival, onPorch.player = fair.motor;
    std::string seen;
    for (int i = 0; i < 8; i++) {
        onPorch.Press();
        seen += lights.LightsOn() ? std::to_string(lights.ColourIndex()) : "-";
    }
    EXPECT_EQ(seen, "12345-01") << "they were on";
    fair.GoTo(10);
    onPorch.Press();
    EXPECT_EQ(lights.ColourIndex(), 1) << "out of reach";
    fair.festival->SetHouseLights(true, 6);
    EXPECT_EQ(fair.phone->notices.back(), "Choose one of the house light colours.");
}

TEST(RadodoHouseLights, KnowsItsColours)
{
    TestWorld world;
    auto& lights = world.Add<RadodoHouseLights>();
    lights.bulbs = world.Add<BulbStrings>(), lights.halos = world.Add<BulbStrings>();
    lights.bulbs->runs = {{.points = {{0, 0, 0}, {4, 0, 0}, {4, 2, 0}}}};
    world.Run(0.1);
    lights.Apply(true, 9);
    EXPECT_EQ(lights.ColourIndex(), 5);
    EXPECT_FALSE(lights.halos->hidden);
    lights.Apply(false, -1);
    EXPECT_STREQ(RadodoHouseLights::ColourName(lights.ColourIndex()), "Warm white");
    EXPECT_TRUE(lights.halos->hidden);
}
