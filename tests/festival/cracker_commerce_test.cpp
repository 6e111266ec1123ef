#include "game/festival/cracker_commerce.h"

#include "engine/data/files.h"
#include "engine/data/record.h"
#include "tests/damage.h"
#include "tests/full_disk.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace KelboGame;
using namespace KelboGame::Festival;
namespace Files = Engine::Files;

namespace {

using enum PurchaseLocation;

class ShopTest : public testing::Test, protected LogLines {
protected:
    const TempFolder folder;
    Engine::Preferences disk{folder / ""};
    std::optional<Town::CityWallet> wallet;
    std::optional<WalletStore> store;
    std::optional<CrackerCommerce> shop;

    CrackerCommerce& Start(const std::string& inventory = "", std::int32_t coins = 1000)
    {
        wallet.emplace(disk, Town::CityWallet::DefaultKey, coins);
        if (!inventory.empty()) wallet->data.firecrackerInventory = inventory;
        store.emplace(*wallet);
        shop.emplace(*store, [this] { return wallet->data.coins; });
        shop->OpenShop(true);
        return *shop;
    }
};

}

TEST_F(ShopTest, SellsForCoins)
{
    CrackerCommerce& open = Start("", 200);
    EXPECT_EQ(open.BuyWithCoins("anar", Phone).message, "Open the shop or unlock the phone app first.");
    EXPECT_EQ(open.BuyWithCoins("sparklers", Shop).message, "Open the shop or unlock the phone app first.");
    EXPECT_EQ(open.BuyWithCoins("rockets", Shop).message, "+1 Rocket 1 added to your stock!");
    EXPECT_EQ(open.BuyWithCoins("skyshots", Shop).message, "Not enough coins. Nothing was charged.");
    EXPECT_TRUE(open.BuyWithCoins("rockets", Phone)) << "a purchase brings the app";
    EXPECT_EQ(open.Coins(), 0);
    EXPECT_EQ(wallet->data.transactions[0].title, "Radodo firecrackers");

    EXPECT_EQ(open.ConsumeForIgnition({"rockets", "rockets", "rockets"}).message, "Not enough stock. Nothing was used.");
    EXPECT_EQ(open.ConsumeForIgnition({"rockets", "rockets"}).message, "2 crackers lit together!");
    EXPECT_EQ(open.ConsumeForIgnition({}).message, "No crackers ready to light.");
    EXPECT_EQ(Start().Quantity("rockets"), 0);
    EXPECT_TRUE(shop->Stock("rockets")->everOwned);
}

TEST_F(ShopTest, OpensWithTheLastGoodStockWhenALetterOfItIsDamaged)
{
    CrackerCommerce& open = Start();
    ASSERT_TRUE(open.BuyWithCoins("anar", Shop) && open.BuyWithCoins("anar", Shop) && wallet->Transfer("Home", 10));
    const std::int32_t coins = wallet->data.coins;
    ASSERT_TRUE(open.BuyWithCoins("rockets", Shop));
    const std::string good = disk.Text(Town::CityWallet::DefaultKey);
    for (const auto& [from, to] : {std::pair{"\\\"anar\\\"", "\\\"anbr\\\""}, {"\\\"stock\\\"", "\\\"stick\\\""}}) {
        SCOPED_TRACE(to);
        std::string bad = good;
        ASSERT_NE(bad.find(from), bad.npos);
        bad.replace(bad.find(from), std::string(from).size(), to);
        disk.Set(Town::CityWallet::DefaultKey, bad);
        Start();
        EXPECT_EQ(shop->Quantity("anar"), 2);
        EXPECT_LT(wallet->data.coins, coins) << "all else is as new as it was";
        EXPECT_FALSE(log.empty());
    }
}

TEST_F(ShopTest, ChangesNothingThatItCantSave)
{
    CrackerCommerce& open = Start();
    ASSERT_TRUE(open.BuyWithCoins("anar", Shop));
    const std::string before = Engine::Write(wallet->data);
    {
        const FullDisk full(300);
        const std::string sorry = "Could not save. No coins or items were changed. Please try again.";
        EXPECT_EQ(open.BuyWithCoins("anar", Shop).message, sorry);
        EXPECT_EQ(open.ConsumeForIgnition({"anar"}).message, sorry);
        EXPECT_EQ(open.SetHouseLights(false, 3).message, sorry);
    }
    EXPECT_EQ(open.Quantity("anar"), 1);
    EXPECT_TRUE(open.HouseLightsOn());
    EXPECT_EQ(Engine::Write(wallet->data), before);
    EXPECT_EQ(Start().Quantity("anar"), 1);
    EXPECT_EQ(open.Coins(), 940);
}

TEST_F(ShopTest, GivesABonusForAnAd)
{
    CrackerCommerce& open = Start();
    const auto watch = [&](PreviewAdResult result) {
        const auto bonus = open.BeginReward("anar", Shop);
        return bonus ? open.FinishReward(bonus.token, result).message : bonus.message;
    };
    EXPECT_EQ(watch(PreviewAdResult::Unavailable), "No ad available. Your bonus is still there.");
    EXPECT_EQ(watch(PreviewAdResult::Closed), "Ad closed. Try again for +1.");
    EXPECT_EQ(watch(PreviewAdResult::Earned), "+1 Anar 1 earned!");
    EXPECT_EQ(watch(PreviewAdResult::Earned), "This ad offer is not available.") << "not while there is one";
    ASSERT_TRUE(open.ConsumeForIgnition({"anar"}));
    EXPECT_TRUE(open.CanGetRefill("anar"));

    const auto late = open.BeginReward("anar", Shop);
    EXPECT_FALSE(open.BuyWithCoins("chakri", Shop)) << "one thing at a time";
    EXPECT_FALSE(open.OpenShop(true));
    open.CancelPendingReward();
    EXPECT_EQ(open.FinishReward(late.token, PreviewAdResult::Earned).message, "No pending reward.");
    EXPECT_EQ(open.FinishReward("", PreviewAdResult::Earned).message, "No pending reward.");
    EXPECT_EQ(open.Quantity("anar"), 0);
    EXPECT_EQ(open.Coins(), 1000);
}

TEST_F(ShopTest, KeepsTheLightsAndTheApp)
{
    CrackerCommerce& open = Start();
    EXPECT_EQ(open.SetHouseLights(true, 6).message, "Choose one of the house light colours.");
    EXPECT_EQ(open.SetHouseLights(true, 0).message, "House lights unchanged.");
    EXPECT_EQ(open.SetHouseLights(false, 3).message, "House lights turned off.");
    open.CloseShop();
    EXPECT_EQ(open.InstallApp().message, "Visit the shop to add the app first.");
    open.OpenShop(true);
    EXPECT_EQ(open.InstallApp().message, "Firecrackers added to your Deveza!");
    const CrackerCommerce& next = Start();
    EXPECT_FALSE(next.HouseLightsOn());
    EXPECT_EQ(next.HouseLightColour(), 3);
    EXPECT_EQ(shop->InstallApp().message, "Firecrackers is already on your in-game phone.");
}

TEST_F(ShopTest, LeavesARecordAloneThatItCantRead)
{
    PreviewProgress progress = PreviewProgress::New();
    progress.houseLightSettingsVersion = 2;
    const std::string newer = Engine::Write(progress);
    EXPECT_THROW(Start(newer), UnsupportedSave);
    EXPECT_EQ(wallet->data.firecrackerInventory, newer);
}

TEST_F(ShopTest, GetsBackWhatANewerGameHasSaved)
{
    constexpr const char* Newer[][2] = {{R"(\"stock\":[)", R"(\"stock\":[{\"id\":\"comet_9\",\"quantity\":1,\"everOwned\":true},)"},
                                        {R"(\"houseLightSettingsVersion\":1)", R"(\"houseLightSettingsVersion\":2)"},
                                        {"preview-1", "preview-2"},
                                        {R"(preview-1\",\"coins\":)", R"(preview-2\",\"coins\":\"many\",\"cents\":)"}};
    for (const auto& [from, to] : Newer) {
        SCOPED_TRACE(to);
        for (const char* kept : {"", ".last"}) disk.Set(std::string(Town::CityWallet::DefaultKey) + kept, "");
        CrackerCommerce& open = Start();
        for (int i = 0; i < 3; i++) ASSERT_TRUE(open.BuyWithCoins("anar", Shop));
        std::string record = disk.Text(Town::CityWallet::DefaultKey);
        ASSERT_NE(record.find(from), record.npos);
        disk.Set(Town::CityWallet::DefaultKey, record.replace(record.find(from), std::string(from).size(), to));
        EXPECT_THROW(Start(), UnsupportedSave);
        const std::string newer = wallet->data.firecrackerInventory;
        EXPECT_TRUE(wallet->Transfer("Home", 10)) << "all else goes on";
        EXPECT_THROW(Start(), UnsupportedSave);
        EXPECT_EQ(wallet->data.firecrackerInventory, newer);
        EXPECT_NE(newer.find(R"("anar","quantity":3)"), newer.npos);
    }
}

TEST_F(ShopTest, CanHaveAFileOfItsOwn)
{
    const std::string path = folder / "shop/festival.json", backup = path + ".bak";
    PreviewProgress progress = PreviewFileProgressStore(path).Load();
    EXPECT_EQ(progress, PreviewProgress::New());
    PreviewFileProgressStore(path).Save(progress);
    progress.coins = 1;
    PreviewFileProgressStore(path).Save(progress);

    const std::string good = *Files::Read(backup);
    Engine::Random random(2);
    for (int i = 0; i < 30; i++) {
        const std::string bad = Damaged(good, random);
        Files::Replace(path, bad);
        Files::Replace(backup, good);
        PreviewFileProgressStore store(path);
        try {
            progress = store.Load();
        } catch (const UnsupportedSave&) {    // a newer game may have written it
            EXPECT_EQ(Files::Read(path), bad);
        }
        if (!store.RecoveryNotice.empty()) {
            EXPECT_EQ(progress.coins, 500);
            store.Save(progress);
            EXPECT_EQ(Files::Read(backup), good) << "the only good one must survive the next save";
        }
    }
    Files::Replace(path, "{");
    Files::Replace(backup, "[");
    EXPECT_THROW(PreviewFileProgressStore(path).Load(), Engine::BadData);
    EXPECT_EQ(Files::Read(path), "{");
}
