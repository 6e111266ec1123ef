#include "engine/render/made_model.h"
#include "tests/town/market.h"

using namespace Engine;
using namespace KelboGame::Town;

TEST(Shop, DeliversWhereThereIsRoom)
{
    struct { const char* name; std::vector<Box> things; std::optional<Vec3> lands; } cases[] = {
        {"an empty forecourt", {}, Vec3{20, 0, 0}},
        {"a car stands there", {{{20, 0.7f, 0}, {2, 0.7f, 0.9f}}}, Vec3{27.5f, 0, 0}},
        {"two do", {{{20, 0.7f, 0}, {2, 0.7f, 0.9f}}, {{27.5f, 0.7f, 0}, {2, 0.7f, 0.9f}}}, Vec3{12.5f, 0, 0}},
        {"all places are taken", {{{20, 0.7f, 0}, {12, 0.7f, 0.9f}}}, {}},
        {"a kerb", {{{20, 0.1f, 0}, {2, 0.1f, 0.2f}}}, Vec3{20, 0, 0}},
        {"a bench", {{{20, 0.25f, 0}, {2, 0.25f, 0.2f}}}, Vec3{27.5f, 0, 0}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Market market;
        for (const Box& thing : c.things) market.Solid(thing.centre, thing.half * 2);
        ASSERT_TRUE(market.town->TryOpenPoint(market.shop));
        const std::int32_t coins = market.town->Wallet()->data.coins;
        EXPECT_EQ(market.Buy("tavren-velano"), c.lands.has_value());
        EXPECT_EQ(market.town->Wallet()->data.coins, coins - (c.lands ? 14'500 : 0));
        const auto* car = market.Bought("tavren-velano");
        ASSERT_EQ(car != nullptr, c.lands.has_value());
        if (car) {
            EXPECT_NEAR(Distance(car->object.Position(), *c.lands), 0, 0.01f);
            EXPECT_NEAR(Heading(car->object.Rotation() * Forward), 90, 0.1f);
        } else EXPECT_EQ(market.Shown("Transaction status"), "Delivery spaces are occupied. No coins were spent.");
    }
}

TEST(Shop, SellsNothingOnCredit)
{
    Market market;
    market.town->Wallet()->data.coins = 14'499;
    ASSERT_TRUE(market.town->TryOpenPoint(market.shop));
    EXPECT_FALSE(market.Buy("tavren-velano"));
    EXPECT_EQ(market.Shown("Transaction status"), "Not enough coins.");
    EXPECT_EQ(market.town->Wallet()->data.coins, 14'499);
    EXPECT_FALSE(market.Bought("tavren-velano"));
}

TEST(Shop, BringsAnOwnedCarAgainAsItWas)
{
    Market market;
    ASSERT_TRUE(market.town->TryOpenPoint(market.shop));
    ASSERT_TRUE(market.Buy("tavren-velano"));
    auto& car = *market.Bought("tavren-velano");
    car.object.SetPosition({-60, 0, 0});
    car.fuelLevel = 0.4f, car.dirt = 0.7f, car.condition = 0.9f;
    market.Run(0.1);
    const std::int32_t coins = market.town->Wallet()->data.coins;
    EXPECT_TRUE(market.town->Purchase());
    EXPECT_EQ(market.Shown("Transaction status"), "Your vehicle is ready outside.");
    market.Run(0.1);
    const auto* again = market.Bought("tavren-velano");
    ASSERT_TRUE(again);
    EXPECT_NEAR(again->object.Position().x, 20, 0.1f);
    EXPECT_EQ(again->fuelLevel, 0.4f);
    EXPECT_EQ(again->condition, 0.9f);
    EXPECT_NEAR(again->dirt, 0.7f, 0.001f);
    EXPECT_EQ(market.town->Wallet()->data.coins, coins);
}

TEST(Shop, BoughtCarsStandAtHomeAfterARestart)
{
    Market market;
    ASSERT_TRUE(market.town->TryOpenPoint(market.shop));
    ASSERT_TRUE(market.Buy("tavren-porvanta"));
    market.Run(0.1);
    market.Bought("tavren-porvanta")->object.SetPosition({60, 0, 0});
    ASSERT_TRUE(market.Buy("tavren-velano"));
    market.Run(0.1);
    market.Solid({-40, 0.7f, 0}, {2, 1.4f, 4});
    market.Begin({{{-40, 0, 0}, {}}, {{-44, 0, 0}, {}}, {{-48, 0, 0}, {}}});
    EXPECT_NEAR(market.Bought("tavren-porvanta")->object.Position().x, -44, 0.1f) << "the first place is taken";
    EXPECT_NEAR(market.Bought("tavren-velano")->object.Position().x, -48, 0.1f);

    market.Begin({{{-40, 0, 0}, {}}, {{-44, 0, 0}, {}}});
    EXPECT_TRUE(market.Bought("tavren-porvanta"));
    EXPECT_FALSE(market.Bought("tavren-velano")) << "it waits at its shop";
}

TEST(Shop, FiltersChooseWhatTheyShow)
{
    Market market;
    for (const std::int32_t price : {19'999, 20'000, 59'999, 60'000})
        market.shop.offers.push_back({.id = std::to_string(price), .title = "Car", .price = price});
    ASSERT_TRUE(market.town->TryOpenPoint(market.shop));
    struct { const char* tab; std::vector<const char*> offers; } cases[] = {
        {"Budget", {"tavren-velano", "19999"}}, {"Mid-range", {"20000", "59999"}}, {"Premium", {"tavren-porvanta", "60000"}},
        {"All", {"tavren-velano", "tavren-porvanta", "19999", "20000", "59999", "60000"}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.tab);
        market.Press(c.tab);
        std::size_t shown = 0;
        for (const CityOffer& offer : market.shop.offers) shown += market.Find("Offer " + offer.id)->InPlay();
        EXPECT_EQ(shown, c.offers.size());
        for (const char* id : c.offers) EXPECT_TRUE(market.Find(std::string("Offer ") + id)->InPlay()) << id;
    }
    market.Press("Offer tavren-velano");
    market.Press("Premium");
    EXPECT_EQ(market.Shown("Vehicle model"), "Tavren Porvanta");
}

TEST(Shop, ClosesBehindWhoGoes)
{
    Market market;
    market.shop.radius = 3;
    ASSERT_TRUE(market.town->TryOpenPoint(market.shop));
    const Place view = market.eye.WorldPlace();
    EXPECT_FALSE(market.input.readDevices);
    market.man.SetPosition({5.9f, 0, 0});
    market.Run(0.1);
    EXPECT_TRUE(market.town->PointOpen());
    market.man.SetPosition({6.1f, 0, 0});
    market.Run(0.02);
    EXPECT_FALSE(market.town->PointOpen());
    EXPECT_TRUE(market.input.readDevices);
    EXPECT_TRUE(market.camera.IsEnabled());
    EXPECT_LT(Distance(market.eye.Position(), view.position), 10);
}

TEST(Shop, PlotsGetTheirBoard)
{
    Market market(CityPointKind::Plot);
    Object& board = market.Create("Sold");
    market.shop.ownedBoard = board;
    market.shop.offers = {{.id = "plot", .title = "Plot", .price = 250'000}};
    market.Begin({});
    EXPECT_FALSE(board.IsActive());
    ASSERT_TRUE(market.town->TryOpenPoint(market.shop));
    EXPECT_TRUE(market.town->Purchase());
    EXPECT_TRUE(board.IsActive());
    const std::int32_t coins = market.town->Wallet()->data.coins;
    EXPECT_TRUE(market.town->Purchase()) << "a second press changes nothing";
    EXPECT_EQ(market.town->Wallet()->data.coins, coins);
}

TEST(ShopPreview, ShowsAThingBesideTheList)
{
    struct { const char* name; Vec3 size; } cases[] = {{"a scooter", {0.6f, 1, 1.6f}}, {"a lorry", {2.4f, 3, 7}}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Market market;
        Object& thing = market.Create("Display - Tavren Velano", &market.Create("Expanded imported collection 104", market.shop.object.Parent()));
        thing.Add<Render::MadeModel>().mesh = Render::MakeBox();
        thing.SetLocalScale(c.size);
        CityShopPreview preview(market.lens, market.man, nullptr);
        preview.Open(market.shop);
        preview.Select(market.shop.offers[0]);
        for (int i = 0; i < 200; i++) preview.Tick(0.02f);
        EXPECT_NEAR(market.lens.ToView({}).x, 0.64f, 0.02f);
        float low = 1, high = 0;
        for (int corner = 0; corner < 8; corner++) {
            const float seen = market.lens.ToView(c.size * Vec3{corner & 1 ? 0.5f : -0.5f, corner & 2 ? 0.5f : -0.5f, corner & 4 ? 0.5f : -0.5f}).y;
            low = std::min(low, seen), high = std::max(high, seen);
        }
        EXPECT_NEAR((low + high) / 2, 0.605f, 0.015f) << "between header and card";
        EXPECT_LT(high - low, 0.46f) << "both hide nothing of it";
        preview.Close();
    }
}

TEST(ShopPreview, TurnsWithinLimits)
{
    struct { const char* name; CityPointKind kind; float pixels, turns; } cases[] = {
        {"some way", CityPointKind::Cars, 400, -28.1f}, {"the whole width", CityPointKind::Cars, 1280, -60}, {"over a plot", CityPointKind::Plot, 400, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Market market(c.kind);
        ASSERT_TRUE(market.town->TryOpenPoint(market.shop));
        const Vec3 middle = c.kind == CityPointKind::Plot ? Vec3{0, 0.8f, 0} : Vec3{};
        market.Run(3);
        const float before = Heading(market.eye.Position() - middle);
        auto& input = market.Use<Input>();
        input.FeedTouch(1, PointerStep::Kind::Pressed, {700, 400});
        market.Run(0.05);
        input.FeedTouch(1, PointerStep::Kind::Moved, {700 + c.pixels, 400});
        market.Run(0.05);
        input.FeedTouch(1, PointerStep::Kind::Lifted, {700 + c.pixels, 400});
        market.Run(3);
        EXPECT_NEAR(Wrap(Heading(market.eye.Position() - middle) - before), c.turns, 0.2f);
    }
}
