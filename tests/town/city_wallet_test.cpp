#include "game/town/city_wallet.h"

#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "engine/data/files.h"
#include "engine/data/record.h"
#include "tests/damage.h"
#include "tests/full_disk.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame::Town;
using KelboGame::Vehicles::CityVehicleState;

namespace {

constexpr const char* Video = "0123456789abcdef0123456789abcdef";

/// The preferences of a phone that can be switched off and on.
class WalletTest : public testing::Test, protected LogLines {
protected:
    const TempFolder folder;
    std::optional<Engine::Preferences> store;
    std::optional<CityWallet> made;

    CityWallet& Start(std::int32_t coins = 1000)
    {
        made.reset();
        store.emplace(folder / "");
        return made.emplace(*store, CityWallet::DefaultKey, coins);
    }
    const std::string present = folder / "KelboGame%2eCityEconomy%2ev1.entry";
    CityWallet& Start(const std::string& stored)    // as older games left it
    {
        Engine::Files::Replace(present, "text\n" + stored);
        return Start();
    }
    std::vector<std::string> Kept() const    // damaged records
    {
        Engine::Preferences anew(folder / "");
        std::vector<std::string> kept;
        for (const auto& entry : std::filesystem::directory_iterator(folder / "")) {
            const std::string name = entry.path().stem();
            if (const auto mark = name.find("%2edamaged-"); mark != name.npos)
                kept.push_back(anew.Text(CityWallet::DefaultKey + (".damaged-" + name.substr(mark + 11))));
        }
        return kept;
    }
};

std::string Newest(const CityWallet& wallet)
{
    if (wallet.data.transactions.empty()) return "";
    const CityTransaction& line = wallet.data.transactions.front();
    return line.title + " " + std::to_string(line.amount) + " -> " + std::to_string(line.balance);
}

CityVehicleState Car() { return {.id = "car", .condition = 0.5f, .dirt = 0.4f, .hasFuelState = true, .fuelLevel = 0.5f}; }

}

TEST_F(WalletTest, MovesNothingThatCantBeSaved)
{
    CityWallet& wallet = Start(20000);
    ASSERT_TRUE(wallet.Transfer("Home", 100));
    wallet.data.vehicles = {Car()};
    const CitySave before = wallet.data;
    {
        const FullDisk full(10);
        const BankAnswer sale = wallet.Buy("tavren-k580", 15000, true);
        EXPECT_FALSE(sale);
        EXPECT_EQ(sale.message, "Bank could not save. No coins were moved.");
        EXPECT_FALSE(wallet.Refuel("car", 60, 0.5f, 10, 100));
        EXPECT_FALSE(wallet.EquipEyewear("none"));
        EXPECT_EQ(wallet.CreditCreator(Video, 50).coins, 0);
    }
    EXPECT_EQ(wallet.data, before);
    Start();
    EXPECT_EQ(wallet.data.coins, 19900);
    EXPECT_FALSE(wallet.Owns("tavren-k580"));
    EXPECT_EQ(wallet.data.transactions, before.transactions);
}

TEST_F(WalletTest, MendsWhatWasStored)
{
    const struct {
        const char* name;
        std::string stored;
        std::function<bool(const CitySave&)> holds;
    } cases[] = {
        {"debts", R"({"version":3,"coins":-5})", [](auto& s) { return s.coins == 0 && s.version == 3; }},
        {"what no vehicle can be", R"({"version":3,"coins":5,"vehicles":[{"id":" "},null,{"id":"a","condition":1.7,"dirt":-1}]})",
         [](auto& s) { return s.vehicles.size() == 1 && s.vehicles[0].condition == 1 && s.vehicles[0].dirt == 0; }},
        {"numbers beyond all bounds", R"({"version":3,"coins":5,"condition":1e999,"vehicles":[{"id":"a","fuelLevel":-1e99}]})",
         [](auto& s) { return s.condition == 1 && s.vehicles[0].fuelLevel == 1; }},
        {"the only vehicle of the first version", R"({"version":1,"coins":5,"vehicleId":"a","condition":0.5,"dirt":0.25})",
         [](auto& s) {
             return s.version == 3 && s.vehicles.size() == 1 && s.vehicles[0].id == "a" &&
                    s.vehicles[0].condition == 0.5f && s.vehicles[0].dirt == 0.25f;
         }},
        {"a later version", R"({"version":5,"coins":7})", [](auto& s) { return s.version == 3 && s.coins == 1000; }},
        {"a tow that was paid with coins", R"({"version":3,"coins":0,"garageTowPayment":1})",
         [](auto& s) {
             return s.coins == 300 && s.transactions[0].title == "Garage tow refund" && s.transactions[0].amount == 300 &&
                    s.garageTowPayment == GarageTowPayment::None;
         }},
        {"a tow that was paid with the credit", R"({"version":3,"coins":0,"garageTowPayment":2})",
         [](auto& s) { return s.coins == 0 && s.garageAdCredit && s.garageTowPayment == GarageTowPayment::None; }},
        {"a refund beyond the largest balance", R"({"version":3,"coins":2147483600,"garageTowPayment":1})",
         [](auto& s) { return s.coins == 2147483647 && s.transactions[0].amount == 47; }},
        {"no record", "", [](auto& s) { return s.coins == 1000 && s.version == 3; }},
    };
    for (const auto& c : cases) {
        std::filesystem::remove(folder / "KelboGame%2eCityEconomy%2ev1%2elast.entry");
        EXPECT_TRUE(c.holds(Start(c.stored).data)) << c.name;
    }
}

TEST_F(WalletTest, KeepsADamagedRecordAsideAndAnUnreachableOneInPlace)
{
    const std::string damaged = R"({"version":4,"coins":5000,"owned":["tavren-k580"])";
    CityWallet& wallet = Start(damaged);
    EXPECT_EQ(wallet.data.coins, 1000);
    EXPECT_EQ(log.size(), 1u);
    {
        const FullDisk full(10);
        EXPECT_FALSE(wallet.Buy("hat", 10, true)) << "nothing may replace it before it stands elsewhere";
        EXPECT_EQ(Engine::Preferences(folder / "").Text(CityWallet::DefaultKey), damaged);
    }
    ASSERT_TRUE(wallet.Buy("hat", 10, true));
    ASSERT_TRUE(wallet.Buy("cap", 10, true));
    EXPECT_EQ(Kept(), std::vector{damaged});
    EXPECT_EQ(Start().data.coins, 980);

    const std::string file = folder / "Away.entry";
    std::filesystem::create_directories(file);    // reading a folder fails
    CityWallet away(*store, "Away", 1000);
    std::filesystem::remove(file);
    Engine::Files::Replace(file, "text\n{\"version\":4,\"coins\":7}");
    EXPECT_FALSE(away.Buy("hat", 10, true));
    Start();
    EXPECT_EQ(CityWallet(*store, "Away", 1000).data.coins, 7);
}

TEST_F(WalletTest, StartsFromTheLastGoodRecord)
{
    const std::string newer = R"({"version":5,"coins":1})";
    for (const std::string& bad : {std::string(), std::string("{\"coins\":"), std::string("{}"), std::string("{\"version\":4}"), newer}) {
        SCOPED_TRACE(bad);
        std::filesystem::remove(folder / "KelboGame%2eCityEconomy%2ev1%2elast.entry");
        CityWallet& wallet = Start(R"({"version":4,"coins":500})");
        ASSERT_TRUE(wallet.Buy("hat" + bad, 100, true) && wallet.Buy("cap", 100, true));
        Engine::Log::Reset();
        log.clear();
        EXPECT_EQ(Start(bad).data.coins, 400) << "one save earlier";
        EXPECT_FALSE(log.empty());
        ASSERT_TRUE(wallet.Transfer("Home", 50));
        EXPECT_EQ(Start(bad).data.coins, 400) << "what was damaged never becomes the last good one";
    }
}

TEST_F(WalletTest, IsSavedBesideADrive)
{
    CityWallet& wallet = Start(R"({"version":4,"coins":500})");
    ASSERT_TRUE(wallet.Buy("hat", 100, true));
    for (const float at : {1.f, 2.f}) {
        wallet.data.vehiclePosition.x = at;
        EXPECT_EQ(wallet.SaveBeside(), "");
        store->Flush();    // waits for the worker
    }
    Start();
    EXPECT_EQ(wallet.data.coins, 400);
    EXPECT_EQ(wallet.data.vehiclePosition.x, 2);
    EXPECT_EQ(Start(std::string("{")).data.vehiclePosition.x, 1) << "the last good one";
}

TEST_F(WalletTest, SellsAndPaysByItsRules)
{
    CityWallet& wallet = Start(1000);
    const auto told = [](const BankAnswer& answer) { return std::string(answer ? "yes: " : "no: ") + answer.message; };
    EXPECT_EQ(told(wallet.Buy(" ", 5, true)), "no: Invalid offer.");
    EXPECT_EQ(told(wallet.Buy("plot", 2000, false)), "no: Delivery space is occupied.");
    EXPECT_EQ(told(wallet.Buy("plot", 2000, true)), "no: Not enough coins.");
    EXPECT_EQ(told(wallet.Buy("plot", 400, true, "West Gardens")), "yes: Purchase complete.");
    EXPECT_EQ(Newest(wallet), "Purchase: West Gardens -400 -> 600");
    EXPECT_EQ(told(wallet.Buy("plot", 400, false)), "no: Already owned.");

    EXPECT_EQ(told(wallet.Transfer("Home", 0)), "no: Enter a contact and a positive coin amount.");
    EXPECT_EQ(told(wallet.Transfer(std::string(81, 'x'), 5)), "no: Enter a contact and a positive coin amount.");
    EXPECT_EQ(told(wallet.Transfer("Home", 100)), "yes: Sent 100 game coins to Home.");

    EXPECT_EQ(told(wallet.SaveFirecrackers("{}", 501)), "no: Invalid firecracker purchase.");
    EXPECT_EQ(told(wallet.SaveFirecrackers("{}", 450)), "yes: ");
    EXPECT_EQ(Newest(wallet), "Radodo firecrackers -50 -> 450");
    EXPECT_TRUE(wallet.SaveFirecrackers("{\"a\":1}", 450));
    EXPECT_EQ(wallet.data.transactions.size(), 3u) << "what costs nothing needs no line";

    EXPECT_EQ(told(wallet.RewardActivity("abc", "Race", 50)), "no: Invalid activity reward.");
    EXPECT_EQ(told(wallet.RewardActivity(Video, "Race", 10001)), "no: Invalid activity reward.");
    EXPECT_EQ(told(wallet.RewardActivity(Video, "Race", 50)), "yes: +50 coins");
    EXPECT_EQ(told(wallet.RewardActivity(Video, "Race", 50)), "yes: Reward already received.");
    EXPECT_EQ(wallet.data.coins, 500);

    EXPECT_EQ(told(wallet.CreditCreator("abc", 5)), "no: Invalid payout.");
    EXPECT_EQ(wallet.CreditCreator(Video, 30).coins, 30);
    EXPECT_EQ(wallet.CreditCreator(Video, 51).coins, 21);
    EXPECT_EQ(told(wallet.CreditCreator(Video, 40)), "yes: ");
    EXPECT_EQ(wallet.data.coins, 551);
    const auto some = wallet.CreditCreator({{Engine::Id::New(), 9}, {Engine::Id::New(), 5}, {"abc", 5}, {Engine::Id::New(), 5}});
    EXPECT_EQ(told(some), "no: Invalid payout.");
    EXPECT_EQ(some.coins, 14) << "those before it are paid";
    EXPECT_EQ(wallet.data.coins, 565);
    wallet.data.coins = 2147483600;
    EXPECT_EQ(told(wallet.CreditCreator(Video, 99)), "no: Wallet limit reached.");
    EXPECT_EQ(told(wallet.RewardActivity(Engine::Id::New(), "Race", 48)), "no: Wallet limit reached.");
}

TEST_F(WalletTest, KeepsItsListsShort)
{
    CityWallet& wallet = Start(1000);
    const std::string first = Engine::Id::New();
    ASSERT_TRUE(wallet.RewardActivity(first, "Race", 1));
    for (int i = 0; i < 511; i++) wallet.data.activityReceipts.push_back(Engine::Id::New());
    wallet.data.transactions.resize(100);
    ASSERT_TRUE(wallet.RewardActivity(Engine::Id::New(), "Newest", 1));
    EXPECT_EQ(wallet.data.transactions.size(), 100u);
    EXPECT_EQ(wallet.data.transactions.front().title, "Newest");
    EXPECT_EQ(wallet.data.activityReceipts.size(), 512u);
    EXPECT_EQ(std::ranges::count(wallet.data.activityReceipts, first), 0) << "the oldest went";
    wallet.data.creatorPayments.resize(1000);
    EXPECT_EQ(wallet.CreditCreator(Video, 5).message, "Payout history limit reached.");
}

TEST_F(WalletTest, PaysForVehicles)
{
    CityWallet& wallet = Start(5000);
    wallet.data.vehicles = {Car()};
    wallet.data.vehicleId = "car";
    EXPECT_EQ(wallet.ServiceVehicle("car", true, 150, false).message, "Bring your vehicle into this bay.");
    EXPECT_TRUE(wallet.ServiceVehicle("car", true, 150, true));
    EXPECT_EQ(wallet.data.dirt, 0) << "of the vehicle driven last";
    EXPECT_EQ(wallet.ServiceVehicle("car", true, 150, true).message, "Vehicle is already clean.");

    EXPECT_EQ(CityWallet::RepairPrice(Car()), 1550);
    EXPECT_EQ(CityWallet::RepairPrice({.dents = {{}}}), 100);
    EXPECT_EQ(CityWallet::RepairPrice({.brokenParts = 4}), 100);
    EXPECT_EQ(CityWallet::RepairPrice({.condition = 0.99f}), 0);
    EXPECT_TRUE(wallet.ServiceVehicle("car", false, 1550, true));
    EXPECT_EQ(wallet.ServiceVehicle("car", false, 100, true).message, "No repair needed.");
    EXPECT_EQ(wallet.data.coins, 3300);

    EXPECT_EQ(wallet.Refuel("car", 60, 0.6f, 10, 100).message, "Fuel quote is no longer valid.") << "it was driven";
    EXPECT_EQ(wallet.Refuel("car", 60, 0.5f, 31, 100).message, "Fuel quote is no longer valid.");
    EXPECT_EQ(wallet.Refuel("car", NAN, 0.5f, 10, 100).message, "Fuel quote is no longer valid.");
    EXPECT_EQ(wallet.Refuel("other", 60, 1, 0.0001f, 100).message, "Fuel quote is no longer valid.");
    EXPECT_EQ(wallet.Refuel("car", 60, 0.5f, 3.2000006f, 100).message, "Service complete. 320 coins paid.");
    EXPECT_FLOAT_EQ(wallet.VehicleState("car").fuelLevel, 0.5f + 3.2f / 60);
    EXPECT_EQ(CityWallet::FuelPrice(3.201f, 100), 321);
}

TEST_F(WalletTest, TowsOnceForFree)
{
    CityWallet& wallet = Start(450);
    EXPECT_TRUE(wallet.GrantGarageAd());
    EXPECT_FALSE(wallet.GrantGarageAd());
    EXPECT_TRUE(wallet.PayGarageTow());
    EXPECT_FALSE(wallet.PayGarageTow()) << "one is under way";
    EXPECT_TRUE(wallet.RefundGarageTow());
    EXPECT_TRUE(wallet.PayGarageTow());
    EXPECT_TRUE(wallet.CompleteGarageTow());
    EXPECT_EQ(wallet.data.coins, 450);
    EXPECT_TRUE(wallet.PayGarageTow());
    EXPECT_TRUE(wallet.CompleteGarageTow());
    EXPECT_FALSE(wallet.PayGarageTow()) << "150 coins are left";
}

TEST_F(WalletTest, OwnsClothes)
{
    CityWallet& old = Start(R"({"version":3,"coins":5,"glasses":true})");
    old.InitializeWardrobe("kurta");
    EXPECT_TRUE(old.OwnsOutfit("kurta") && old.OwnsOutfit("boxer") && !old.OwnsOutfit("sari"));
    EXPECT_EQ(old.data.equippedEyewear, "accessory-glasses");
    EXPECT_EQ(Start().data.version, 4) << "saved at once";
    EXPECT_FALSE(old.EquipEyewear("shades"));
    EXPECT_TRUE(old.EquipEyewear("none"));
    EXPECT_FALSE(old.data.glasses);
    old.InitializeWardrobe("sari");
    EXPECT_FALSE(old.OwnsOutfit("sari")) << "it happens once";
}

TEST_F(WalletTest, GivesPassesForThisRunOnly)
{
    CityWallet& wallet = Start();
    EXPECT_FALSE(wallet.GrantAdPass("tavren-velano"));
    EXPECT_TRUE(wallet.GrantAdPass("tavren-atv"));
    EXPECT_TRUE(wallet.HasAdPass("tavren-atv"));
    EXPECT_FALSE(CityWallet(*store, "Other", 0).HasAdPass("tavren-atv"));
    const TestWorld next;
    EXPECT_FALSE(wallet.HasAdPass("tavren-atv"));
}

TEST_F(WalletTest, LosesNothingToDamage)
{
    CityWallet& wallet = Start(9000);
    wallet.data.vehicles = {Car()};
    wallet.data.vehicles[0].dents.resize(2);
    ASSERT_TRUE(wallet.Buy("plot", 400, true) && wallet.CreditCreator(Video, 5) && wallet.PayGarageTow());
    const std::string good = Engine::Write(wallet.data);
    Engine::Random random(3);
    for (int i = 0; i < 60; i++) {
        const std::string bad = Damaged(good, random);
        CityWallet& next = Start(bad);
        for (CityVehicleState& state : next.data.vehicles) {
            next.ServiceVehicle(state.id, false, CityWallet::RepairPrice(state), true);
            break;
        }
        next.CompleteGarageTow();
        next.Save();
        const std::vector<std::string> kept = Kept();
        EXPECT_TRUE(log.empty() || bad.empty() || std::ranges::find(kept, bad) != kept.end()) << bad;
        log.clear();
    }
}

/// Whoever asks for all his pay once more gets what is missing, and no more.
TEST_F(WalletTest, PaysNothingTwiceWhateverIsDamaged)
{
    const std::string receipt(32, 'a'), videos[] = {Video, std::string(32, '7')};
    const auto earn = [&](CityWallet& wallet) {
        for (const std::string& video : videos) EXPECT_TRUE(wallet.CreditCreator(video, 763));
        EXPECT_TRUE(wallet.RewardActivity(receipt, "Race", 50));
        return wallet.data.coins;
    };
    const std::int32_t all = earn(Start(1000));
    const std::string last = folder / "KelboGame%2eCityEconomy%2ev1%2elast.entry";
    const std::string whole = *Engine::Files::Read(present), before = *Engine::Files::Read(last);
    const std::string old = "text\n" + whole.substr(whole.find('\n') + 1);    // without its sum
    Engine::Random random(7);
    int noticed = 0;
    for (int i = 0; i < 100; i++) {
        std::string bad = Damaged(whole, random);
        if (i % 5 == 0) {    // a letter of a name, in an old record
            const char* names[] = {"creatorPayments", "activityReceipts", "transactions", "owned", "video", "total"};
            bad = old;
            bad[old.find(names[i / 5 % 6]) + std::size_t(i / 30 % 5)] ^= 1;
        }
        Engine::Files::Replace(present, bad);
        Engine::Files::Replace(last, before);
        CityWallet& next = Start();
        noticed += next.data.coins != all || !log.empty();
        EXPECT_EQ(earn(next), all) << bad;
        log.clear();
    }
    EXPECT_GT(noticed, 80);
}
