#include "engine/data/scene_file.h"

#include "tests/data/gate_bell.h"
#include "tests/temp_folder.h"
#include "tests/test_world.h"

using namespace Engine;
using namespace KelboGame::Family;

namespace {

struct Menu {
    std::vector<std::string> dishes;
    int guests = 2;

    void Check() const
    {
        if (guests < 0) throw BadData("Menus: nobody can be fewer than none");
    }
    FIELDS(Menu, dishes, guests)
};

struct Table final : Component {
    using Needs = Types<FamilyLife>;
    Asset<Menu> menu;
    std::vector<Ref<Object>> chairs;
    Ref<FamilyLife> host;
    Quat tilt;
    FIELDS(Table, menu, chairs, host, tilt)
};
COMPONENT(Table)

/// Scenes and assets written by the test itself.
class Content {
public:
    const TempFolder folder;

    Content()
    {
        std::filesystem::create_directories(folder / "scenes");
        std::filesystem::create_directories(folder / "menus");
        Assets::folder = folder / "";
    }
    void Put(const std::string& path, const std::string& text) const { Files::Replace(folder / (path + ".json"), text); }
    std::shared_ptr<SceneFiles> Scenes() const { return std::make_shared<SceneFiles>(folder / ""); }
};

}

TEST(SceneFile, ConnectsItsObjectsByPath)
{
    const Content content;
    content.Put("menus/Diwali", R"({"dishes": ["kheer"], "guests": 12})");
    content.Put("scenes/Street", R"({"objects": [{"path": "Bench"}, {"path": "Shop #1"}]})");
    content.Put("scenes/House", R"({"objects": [
        {"path": "Hall", "position": {"x": 1, "y": 0, "z": 0}, "angles": {"x": 0, "y": 90, "z": 0}},
        {"path": "Hall/Table", "layer": 4, "components": [
            {"type": "Table", "fields": {"menu": "menus/Diwali", "host": "Hall/Table",
                                         "chairs": ["Hall/Chair#2", "Hall/Chair", "scenes/Street:Shop #1"]}},
            {"type": "FamilyLife"}]},
        {"path": "Hall/Chair", "position": {"x": 0, "y": 0, "z": 2}},
        {"path": "Hall/Chair#2", "active": false, "components": [{"type": "GateBell", "enabled": false}]}]})");

    TestWorld world(content.Scenes());
    world.scenes.Open("Street");
    world.Step(0);
    world.scenes.OpenBeside("House");
    world.Step(0);
    EXPECT_EQ(world.log, std::vector<std::string>{});
    const Table* table = world.First<Table>();
    ASSERT_TRUE(table);
    EXPECT_EQ(table->object.layer, 4);
    EXPECT_EQ(table->menu->guests, 12);
    EXPECT_EQ(table->host.Get(), world.First<FamilyLife>());
    EXPECT_EQ(table->object.Components().size(), 2u) << "the host that it needs stands in the file";
    EXPECT_EQ(table->chairs[0]->name, "Chair");
    EXPECT_FALSE(table->chairs[0]->IsActive());
    EXPECT_FALSE(table->chairs[0]->Get<GateBell>()->IsEnabled());
    EXPECT_LT(Distance(table->chairs[1]->Position(), {3, 0, 0}), 1e-5f);
    EXPECT_EQ(table->chairs[2]->name, "Shop #1");
    EXPECT_EQ(world.scenes.At("House")->At(table->chairs[0]->Path()), table->chairs[0].Get());
}

TEST(SceneFile, ServesAsATemplateThatIsNeverInPlay)
{
    const Content content;
    content.Put("scenes/Gate", R"({"objects": [{"path": "Gate", "components": [
        {"type": "GateBell", "fields": {"patienceSeconds": 9, "family": "Gate/Home"}}]},
        {"path": "Gate/Home", "components": [{"type": "FamilyLife"}]}]})");
    TestWorld world(content.Scenes());
    const Object& gate = world.scenes.Template("Gate");
    EXPECT_EQ(&gate, &world.scenes.Template("Gate"));
    EXPECT_EQ(gate.Get<GateBell>()->patienceSeconds, 9);
    EXPECT_EQ(world.First<GateBell>(true), nullptr);
    Object& copy = world.Copy(gate, {{1, 0, 0}, {}});
    ASSERT_TRUE(copy.Get<GateBell>()->Ring());
    world.Run(10);
    EXPECT_EQ(copy.Below<FamilyLife>()->visitors, 1);
    EXPECT_EQ(gate.Below<FamilyLife>(true)->visitors, 0);
    EXPECT_THROW(world.scenes.Template("Door"), std::runtime_error);
}

TEST(SceneFile, NamesFileLineAndObjectOfEveryMistake)
{
    const Content content;
    content.Put("menus/Sad", R"({"guests": -1})");
    struct { const char *objects, *error; } cases[] = {
        {R"({"path": "Gate", "positon": {}})", "scenes/Bad:2: Gate.positon: there is no such field"},
        {R"({"path": "Gate/Bell"})", "scenes/Bad:2: Gate/Bell: its parent must stand before it"},
        {R"({"path": "Gate"}, {"path": "Gate"})", "scenes/Bad:2: Gate: this path stands twice"},
        {R"({"layer": 1})", "scenes/Bad:2: : every object has a path"},
        {R"({"path": "Gate", "components": [{"type": "GateBel"}]})", "scenes/Bad:2: Gate: there is no component \"GateBel\""},
        {R"({"path": "Gate", "components": [{"type": "GateBell", "fields": {"patience": 3}}]})",
         "scenes/Bad:2: Gate: GateBell.patience: there is no such field"},
        {R"({"path": "Gate", "components": [{"type": "GateBell", "fields": {"family": "Home"}}]})",
         "scenes/Bad:2: Gate: GateBell.family: there is no object \"Home\""},
        {R"({"path": "Gate", "components": [{"type": "GateBell", "fields": {"family": "Gate"}}]})",
         "scenes/Bad:2: Gate: GateBell.family: nothing on \"Gate\" fits here"},
        {R"({"path": "Gate", "components": [{"type": "Table", "fields": {"menu": "menus/Sad"}}]})",
         "scenes/Bad:2: Gate: Table.menu: the asset \"menus/Sad\" is missing or wrong"}};
    for (const auto& c : cases) {
        TestWorld world(content.Scenes());
        content.Put("scenes/Bad", "{\"objects\": [\n" + std::string(c.objects) + "]}");
        const SceneTask task = world.scenes.OpenBeside("Bad");
        world.Step(0);
        EXPECT_EQ(task.Error(), c.error);
        EXPECT_EQ(world.scenes.All().size(), 1u) << "nothing of it stays";
        EXPECT_EQ(world.First<Component>(true), nullptr);
    }
}

TEST(Asset, IsTheSameForAllUntilItIsReleased)
{
    const Content content;
    TestWorld world;
    content.Put("menus/Lunch", R"({"guests": 4})");
    Asset<Menu> first = Load<Menu>("menus/Lunch"), second = Load<Menu>("menus/Lunch");
    EXPECT_EQ(first.Get(), second.Get());
    content.Put("menus/Lunch", R"({"guests": 5})");
    Release(first);
    EXPECT_FALSE(second);
    EXPECT_EQ(Load<Menu>("menus/Lunch")->guests, 5);

    for (const char* path : {"menus/None", "menus/None", "../secret", "/etc/passwd", "menus/lunch"}) EXPECT_FALSE(Load<Menu>(path));
    EXPECT_EQ(world.log.size(), 4u) << "once for each";
}

TEST(Asset, CanBePreparedByAWorker)
{
    const Content content;
    TestWorld world;
    content.Put("menus/Supper", R"({"guests": 3})");
    while (!Prepare<Menu>("menus/Supper") || !Prepare<Menu>("menus/Nowhere")) std::this_thread::yield();
    content.Put("menus/Supper", "{");    // nobody looks at the file again
    const Asset<Menu> supper = Load<Menu>("menus/Supper");
    EXPECT_EQ(supper->guests, 3);
    EXPECT_TRUE(Prepare<Menu>("menus/Supper"));
    EXPECT_TRUE(world.log.empty());
    EXPECT_FALSE(Load<Menu>("menus/Nowhere"));
    EXPECT_EQ(world.log.size(), 1u);
}

TEST(Asset, GivesWayToALighterOneAndIsForgottenUnused)
{
    const Content content;
    TestWorld world;
    content.Put("menus/Feast", R"({"guests": 40})");
    const Asset<Menu> whole = Load<Menu>("menus/Feast");
    {
        const Asset<Menu> light = Replace("menus/Feast", Menu{.guests = 1});
        EXPECT_EQ(Load<Menu>("menus/Feast").Get(), light.Get());
        EXPECT_EQ(whole->guests, 40) << "who holds it keeps it";
    }
    EXPECT_EQ(Load<Menu>("menus/Feast")->guests, 40) << "nobody holds the light one any more";

    while (!Prepare<Menu>("menus/Feast")) std::this_thread::yield();
    content.Put("menus/Feast", R"({"guests": 50})");
    Assets::ReleaseUnused();
    EXPECT_EQ(Load<Menu>("menus/Feast")->guests, 50);
}

TEST(Asset, IsRenewedOnceForAllWhoHoldIt)
{
    const Content content;
    TestWorld world;
    content.Put("menus/Banquet", R"({"guests": 40})");
    const Asset<Menu> whole = Load<Menu>("menus/Banquet");
    const auto renewed = [&](int guests) {
        return Renew("menus/Banquet", whole, [guests] { return Asset<Menu>(Menu{.guests = guests}); });
    };
    Asset<Menu> light;
    while (!(light = renewed(1))) std::this_thread::yield();
    EXPECT_EQ(renewed(2).Get(), light.Get());
    EXPECT_EQ(Load<Menu>("menus/Banquet")->guests, 1);
    EXPECT_EQ(whole->guests, 40);
}

TEST(Asset, MayBeMadeOnThisMachine)
{
    const Content content;
    const Restore made(Assets::made, Assets::folder + "scenes");
    TestWorld world;
    content.Put("scenes/Spoken", R"({"guests": 6})");
    EXPECT_TRUE(IsThere<Menu>("Spoken"));
    EXPECT_FALSE(IsThere<Menu>("Silent"));
    EXPECT_EQ(Load<Menu>("Spoken")->guests, 6);
    EXPECT_TRUE(world.log.empty());
}

TEST(SceneFile, ToolsReadTheComponentsThatTheyHave)
{
    const Content content;
    content.Put("scenes/House", R"({"objects": [{"path": "Gate", "components": [{"type": "Rocket"}, {"type": "GateBell"}]}]})");
    const auto files = content.Scenes();
    files->onlyKnown = true;
    TestWorld world(files);
    world.scenes.Open("House");
    world.Step(0);
    EXPECT_EQ(world.log, std::vector<std::string>{});
    EXPECT_TRUE(world.First<GateBell>());
}
