#include "game/festival/preview_progress.h"

#include "engine/data/record.h"
#include "game/festival/cracker_catalog.h"

#include <gtest/gtest.h>

using namespace KelboGame::Festival;

namespace {

/// The stock that the first version of the shop had.
std::string Legacy(const std::string& more = "", const char* ids = "anar chakri rockets skyshots sparklers crackers")
{
    std::istringstream words(ids);
    std::string stock;
    for (std::string id; words >> id;) stock += (stock.empty() ? "" : ",") + (R"({"id":")" + id + R"(","quantity":3,"everOwned":true})");
    return R"({"schema":"radodo-shop-preview-1","coins":5,"stock":[)" + stock + "]" + more + "}";
}

/// What is wrong with it; empty when it can be used.
std::string Fault(const std::string& text)
{
    try {
        PreviewProgress progress = PreviewProgress::Read(text);
        progress.MigrateCatalog();
        progress.Validate();
        return "";
    } catch (const std::exception& e) {
        return e.what();
    }
}

}

TEST(CrackerCatalog, SellsAllButTheOldSparklers)
{
    using enum CrackerCategory;
    EXPECT_EQ(CrackerCatalog::SaleProducts().size(), CrackerCatalog::All().size() - 1);
    const struct {
        const char *id, *name, *prefab;
        std::int32_t price;
        CrackerCategory category;
    } some[] = {{"fountain_3", "Anar 3", "Fountain_3", 100, Fountains},
                {"spinner_2", "Chakri 2", "Spinner_2", 60, Spinners},
                {"rocket_5", "Rocket 5", "Rocket_5", 180, Rockets},
                {"skyshot_2", "Sky Shot 2", "Skyshot_2", 190, SkyShots},
                {"bomb_14", "Bomb 14", "Bomb_14", 180, Crackers},
                {"100_rapid_chain", "100 Rapid Chain", "100_Rapid_Chain", 600, Chains}};
    for (const auto& expected : some) {
        const CrackerProduct* product = CrackerCatalog::Find(expected.id);
        ASSERT_TRUE(product) << expected.id;
        EXPECT_EQ(product->Name, expected.name);
        EXPECT_EQ(product->PrefabName, expected.prefab);
        EXPECT_EQ(product->CoinPrice, expected.price);
        EXPECT_EQ(product->Category, expected.category);
    }
    EXPECT_EQ(CrackerCatalog::Find("Anar"), nullptr);
    EXPECT_EQ(CrackerCatalog::CategoryName(CrackerCategory(12)), "12");
}

TEST(PreviewProgress, MigratesOldRecords)
{
    PreviewProgress progress = PreviewProgress::Read(Legacy());
    progress.MigrateCatalog();
    progress.Validate();
    ASSERT_EQ(progress.stock.size(), CrackerCatalog::All().size());
    EXPECT_EQ(progress.stock[4].quantity, 3) << "sparklers survive, though nobody sells them";
    EXPECT_EQ(progress.stock[6], (CrackerStock{"fountain_2"}));
    EXPECT_TRUE(progress.houseLightsOn);
    EXPECT_EQ(progress.houseLightColour, 0);
    EXPECT_EQ(progress.houseLightSettingsVersion, 1);

    EXPECT_TRUE(Engine::Write(PreviewProgress::New())
                    .starts_with(R"({"schema":"radodo-shop-preview-1","coins":500,"appInstalled":false,)"
                                 R"("houseLightSettingsVersion":1,"houseLightsOn":true,"houseLightColour":0,)"
                                 R"("stock":[{"id":"anar","quantity":0,"adBonusClaimed":false,"everOwned":false},)"));
}

TEST(PreviewProgress, RefusesWhatCantBe)
{
    const std::string invalid = "Invalid cracker inventory in preview save.", six = "anar chakri rockets skyshots sparklers crackers";
    const auto mistaken = [](const std::string& from, const std::string& to) {
        std::string text = Legacy();
        return text.replace(text.find(from), from.size(), to);
    };
    const std::pair<std::string, std::string> cases[] = {
        {Legacy(), ""},
        {"null", "Empty preview save."},
        {"{}", "Unsupported preview save schema."},
        {mistaken("preview-1", "preview-2"), "Unsupported preview save schema."},
        {Legacy(R"(,"houseLightSettingsVersion":2)"), "Unsupported house light settings."},
        {Legacy(R"(,"houseLightSettingsVersion":1,"houseLightColour":6)"), "Invalid house light settings."},
        {mistaken(R"("coins":5)", R"("coins":-5)"), "Unsupported or incomplete preview save."},
        {Legacy("", "anar chakri rockets skyshots crackers"), "Incomplete legacy preview inventory."},
        {Legacy("", (six + " bomb_99").c_str()), "Unknown saved cracker ID."},
        {Legacy("", (six + " anar").c_str()), invalid},
        {mistaken(R"("quantity":3)", R"("quantity":1000)"), invalid},
        {mistaken(R"("quantity":3)", R"("quantity":999)"), ""},
        {mistaken(R"("quantity":3)", R"("quantity":-1)"), invalid},
        {mistaken(R"("everOwned":true)", R"("everOwned":false)"), invalid},
        {mistaken(R"("quantity":3,"everOwned":true)", R"("adBonusClaimed":true)"), invalid},
    };
    for (const auto& [text, fault] : cases) EXPECT_EQ(Fault(text), fault) << text;
}
