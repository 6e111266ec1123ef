#include "game/vehicles/damage/dented_panel.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"
#include "game/vehicles/damage/vehicle_mesh_source.h"
#include "tests/vehicles/driven.h"

using namespace Engine;
using namespace KelboGame::Vehicles;

namespace {

/// A car whose metal gives way in the line of the blow.
struct Wreck : Driven {
    explicit Wreck(const std::string& id = "tavren-velano") : Driven(id), damage(*car.object.Get<VehicleDamage>())
    {
        Jobs::atOnce = true;
        Go({}, 1.f);
    }
    ~Wreck() { Jobs::atOnce = false; }

    bool Hit(Vec3 point, Vec3 inward, float speed)    // in the car's space
    {
        return damage.Impact(car.object.ToWorld().Point(point), car.object.Rotation() * inward, speed);
    }
    void Crash(float speed)    // nose first, as the wheels take it there
    {
        Object& wall = Solid({0, 1.5f, At().z + 3}, {12, 3, 1}, {}, "Wall").object;
        body.SetVelocity(Ahead() * speed);
        Go({}, 1.f);
        Destroy(wall);
        Go({}, 2.f);
    }
    VehicleImpactPart& Part(const std::string& id) { return *std::ranges::find(damage.impactParts, id, &VehicleImpactPart::id); }
    float DeepestIn(const char* node) const
    {
        const auto whole = Render::ReadMesh("models/vehicles/tavren-velano", node);
        float deepest = 0;
        for (const std::uint32_t i : whole->parts[0])    // the metal
            if (const auto now = damage.CornerNow(node, i))
                deepest = std::max(deepest, Distance(*now, Origin(node) + whole->positions[i]));
        return deepest;
    }
    static Vec3 Origin(const char* node)
    {
        const auto file = Load<Render::ModelFile>("models/vehicles/tavren-velano");
        return file->ToModel(file->Find(node)).origin;
    }

    VehicleDamage& damage;
};

constexpr Vec3 Nose{0, 0.7f, 1.95f}, Back{0, 0, -1};

}

TEST(Damage, FollowsTheSpeedOfABlow)
{
    struct {
        float speed, condition, strength, radius;
    } cases[] = {{3, 1, 0, 0}, {8, 0.91f, 0.278f, 0.735f}, {21, 0.676f, 1, 1.4175f}, {30, 0.514f, 1, 1.4175f}, {NAN, 1, 0, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.speed);
        Wreck car;
        EXPECT_EQ(car.Hit(Nose, Back, c.speed), c.strength > 0);
        EXPECT_NEAR(car.car.condition, c.condition, 0.0005f);
        CityVehicleState state;
        car.damage.SaveTo(state);
        ASSERT_EQ(state.dents.size(), c.strength > 0 ? 1u : 0u);
        if (c.strength == 0) continue;
        EXPECT_NEAR(state.dents[0].strength, c.strength, 0.001f);
        EXPECT_NEAR(state.dents[0].radius, c.radius, 0.001f);
    }
}

TEST(Damage, OneBlowIsOneForAFifthOfASecond)
{
    Wreck car;
    EXPECT_TRUE(car.Hit(Nose, Back, 8));
    car.Go({}, 0.1f);
    EXPECT_FALSE(car.Hit(Nose, Back, 8));
    car.Go({}, 0.12f);
    EXPECT_TRUE(car.Hit(Nose, Back, 8));
}

TEST(Damage, MetalMovesNoFartherThanItMay)
{
    Wreck car;
    for (int i = 0; i < 15; i++) car.Hit(Nose, Back, 21), car.Go({}, 0.25f);
    EXPECT_EQ(car.damage.DentCount(), 12);
    Within("dent, m", car.DeepestIn("body"), 0.25f, 0.3201f);
    EXPECT_FLOAT_EQ(car.damage.LocalDamage(Nose), 1);
    EXPECT_FLOAT_EQ(car.damage.LocalDamage({0, 0.7f, -1.9f}), 0);
}

TEST(Damage, AScrapedCarStillBends)
{
    Wreck car;
    for (int i = 0; i < 12; i++) car.Hit({0.8f, 0.7f, -1}, {-1, 0, 0}, 4), car.Go({}, 0.25f);
    ASSERT_EQ(car.damage.DentCount(), 12);
    const float scraped = car.DeepestIn("bonnet");
    car.Hit(Nose, Back, 20);
    EXPECT_EQ(car.damage.DentCount(), 12);
    EXPECT_GT(car.damage.LocalDamage(Nose), 0.9f);
    EXPECT_GT(car.DeepestIn("bonnet"), scraped + 0.05f);
}

TEST(Damage, ACrashWhileSavedDentsAreStillBentAddsOneOfItsOwn)
{
    const Vec3 side{0.8f, 0.7f, -1}, in{-1, 0, 0};
    CityVehicleState scraped;
    scraped.dents.assign(12, {side, in, 0.1f, 0.5f});
    Wreck whole, car;
    whole.Hit(Nose, Back, 12);
    Jobs::atOnce = false;
    car.damage.LoadFrom(scraped);
    car.Hit(Nose, Back, 12);
    EXPECT_TRUE(car.damage.DentsPending());
    for (int i = 0; i < 100'000 && car.damage.DentsPending(); i++) car.Go({});
    EXPECT_EQ(car.damage.DentCount(), 12);
    EXPECT_NEAR(car.DeepestIn("bonnet"), whole.DeepestIn("bonnet"), 0.001f);
    EXPECT_GT(car.DeepestIn("body"), whole.DeepestIn("body")) << "the scrapes are there, too";
}

TEST(Damage, WallsDoMoreTheFasterOneIs)
{
    struct {
        float speed;
        bool ajar, bumperGone, cracked;
    } cases[] = {{8, false, false, false}, {10, true, false, false}, {20, true, true, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.speed);
        Wreck car;
        car.Crash(c.speed);
        EXPECT_EQ(car.damage.DentCount(), 1);
        EXPECT_EQ(bool(car.Part("bonnet").loosePanel), c.ajar);
        EXPECT_EQ(car.Part("bumper_front").detached, c.bumperGone);
        EXPECT_EQ(car.Part("windscreen").damage > 0.1f, c.cracked);
        EXPECT_FALSE(car.Part("windscreen").detached);
    }
}

TEST(Damage, PanesCrackAndBurst)
{
    const Vec3 pane{0.78f, 1.15f, 0.1f}, in{-1, 0, 0};
    for (const auto& [speed, damage] : {std::pair(5.9f, 0.f), {12.f, 0.295f}, {19.f, 1.f}}) {
        Wreck car;
        car.Hit(pane, in, speed);
        EXPECT_NEAR(car.Part("glass_front_r").damage, damage, 0.01f) << speed;
        EXPECT_EQ(car.Part("glass_back").damage, 0) << speed;
    }
}

TEST(Damage, NoPaneBreaksInADoorThatIsGone)
{
    Wreck car;
    CityVehicleState state;
    state.parts = {{"door_front_r", 1, {0.8f, 0.7f, 0.3f}, true}};
    car.damage.LoadFrom(state);
    car.Hit({0.78f, 1.15f, 0.1f}, {-1, 0, 0}, 19);
    EXPECT_EQ(car.Part("glass_front_r").damage, 0);
}

TEST(Damage, ALooseBonnetFlapsAndTearsOff)
{
    Wreck car;
    CityVehicleState state;
    state.parts = {{"bonnet", 0.5f, Nose, false}};
    car.damage.LoadFrom(state);
    car.Go({}, 3.f);
    auto& panel = *car.Part("bonnet").loosePanel;
    Within("open at rest, degrees", -panel.Angle(), 11, 17);
    car.car.object.SetPlace({{300, 0, 80}, Turn(90, Up)});    // as the map's edge does
    car.Go({}, 0.5f);
    Within("it comes along, m", Distance(panel.object.Position(), car.car.object.ToWorld().Point(Wreck::Origin("bonnet"))), 0, 0.03f);
    EXPECT_FALSE(car.Part("bonnet").detached);
    car.At(100);
    Within("open at 100 km/h, degrees", -panel.Angle(), 18, 28);

    state.parts[0].damage = 0.8f;
    car.damage.LoadFrom(state);
    EXPECT_FALSE(car.Part("bonnet").detached);
    for (float t = 0; t < 2; t += Driven::Step) {
        car.body.SetVelocity(car.Ahead() * 30);
        car.Go({0, 0.5f});
    }
    EXPECT_TRUE(car.Part("bonnet").detached);
    car.damage.SaveTo(state);
    EXPECT_TRUE(state.parts[0].detached);
}

TEST(Damage, ALooseBonnetLetsAParkedCarSleep)
{
    Wreck car("family-trekker");
    CityVehicleState state;
    state.parts = {{"bonnet", 0.5f, Nose, false}};
    car.damage.LoadFrom(state);
    car.car.driver = {};
    car.Go({}, 20.f);
    EXPECT_TRUE(car.body.Asleep()) << "awake it creeps away";
}

TEST(Damage, IsKeptAndMadeGood)
{
    Wreck car;
    car.Crash(20);
    car.Hit({0.85f, 0.7f, -1}, {-1, 0, 0}, 12);
    CityVehicleState saved, again;
    car.damage.SaveTo(saved);
    const float deep = car.DeepestIn("body");

    Wreck other;
    other.damage.LoadFrom(saved);
    other.damage.SaveTo(again);
    EXPECT_EQ(saved.parts, again.parts);
    EXPECT_EQ(saved.brokenParts, again.brokenParts);
    ASSERT_EQ(saved.dents.size(), again.dents.size());
    EXPECT_NEAR(other.DeepestIn("body"), deep, 0.0005f);

    Wreck third;
    third.damage.LoadFrom(saved);
    third.damage.Repair();    // before the metal has given way
    third.Go({}, 0.1f);
    EXPECT_FALSE(third.damage.CornerNow("body", 0));

    other.damage.Repair();
    other.Go({}, 0.1f);
    EXPECT_EQ(other.car.condition, 1);
    EXPECT_EQ(other.damage.DentCount(), 0);
    EXPECT_FALSE(other.damage.CornerNow("body", 0));
    for (const auto* model : other.car.object.AllBelow<Render::Model>()) EXPECT_TRUE(model->changes.empty()) << model->object.name;
}

TEST(Damage, NonsenseInASaveIsLeftOut)
{
    Wreck car;
    CityVehicleState state;
    const VehicleDent sound{Nose, Back, 0.5f, 4};
    state.dents = {{{0, 0, 10.5f}, Back, 1, 1}, {Nose, {}, 1, 1}, {{NAN, 0, 0}, Back, 1, 1}, sound};
    state.parts = {{"wing", 1, {}, false}, {"bonnet", NAN, {}, false}};
    car.damage.LoadFrom(state);
    car.damage.SaveTo(state);
    ASSERT_EQ(state.dents.size(), 1u);
    EXPECT_EQ(state.dents[0].radius, 2.5f);
    EXPECT_TRUE(state.parts.empty());
}

TEST(Damage, LeavesNothingBehind)
{
    Wreck car;
    const auto things = [&] {
        car.Go({}, 0.05f);
        return std::pair(car.All<Physics::Body>(true).size(), car.All<Render::Visible>(true).size());
    };
    car.Hit(Nose, Back, 20), car.damage.Repair();
    car.Hit({0.8f, 1.1f, 0}, {-1, 0, 0}, 20), car.damage.Repair();
    const auto before = things();
    constexpr int Times = 40;
    for (int i = 0; i < Times; i++) {
        car.Hit(i % 2 ? Nose : Vec3{0.8f, 1.1f, 0}, i % 2 ? Back : Vec3{-1, 0, 0}, 20);
        car.Go({}, 0.05f);
        car.damage.Repair();
    }
    EXPECT_EQ(things(), before);
}

TEST(Damage, OnlyTheMetalStaysAsItWasWhereNoPanelIsListed)
{
    const std::string index = "VehicleDamageSources/index";
    const auto whole = Load<VehicleMeshIndex>(index);
    const auto none = Replace(index, VehicleMeshIndex{});
    {
        Wreck car;
        for (const float condition : {0.874f, 0.748f}) {
            EXPECT_TRUE(car.Hit(Nose, Back, 10));
            EXPECT_NEAR(car.car.condition, condition, 0.001f);
            car.Go({}, 0.25f);
        }
        EXPECT_FALSE(car.damage.DentsPending());
        EXPECT_FALSE(car.damage.CornerNow("body", 0));
        EXPECT_GT(car.Part("bonnet").damage, 0);
    }
    Replace(index, VehicleMeshIndex(*whole));
}

TEST(Damage, TheBuildListsAllPanels)
{
    for (const std::string& id : Cars) {
        SCOPED_TRACE(id);
        Wreck car(id);
        auto& source = VehicleMeshSource::Of(car);
        std::size_t found = 0;
        std::vector<Render::MeshRef> held;    // or each would read the file again
        for (const auto* model : car.car.object.AllBelow<Render::Model>(true))
            for (const std::string& panel : car.damage.panels)
                if (const auto* file = model->File(); file->Find(panel) >= 0 && file->nodes[std::size_t(file->Find(panel))].mesh >= 0) {
                    held.push_back(source.Readable(*model, panel));
                    ASSERT_TRUE(held.back()) << model->model << " " << panel;
                    EXPECT_EQ(source.TryVertex(*model, panel, 0), held.back()->positions[0]);
                    EXPECT_FALSE(source.TryVertex(*model, panel, -1));
                    found++;
                }
        EXPECT_GE(found, car.damage.panels.size());
        EXPECT_GT(source.LoadedCount(), 0);
        held.clear();
        EXPECT_EQ(source.LoadedCount(), 0) << "nobody needs them any more";
    }
}

namespace {

/// Where the metal lies beside a point, from the middle of the car outwards; none where there is none.
std::optional<float> Skin(const Render::Mesh& door, Vec3 at)
{
    const auto& metal = door.parts[0];
    std::optional<float> farthest;
    for (std::size_t i = 0; i + 2 < metal.size(); i += 3) {
        const Vec3 a = door.positions[metal[i]], b = door.positions[metal[i + 1]], c = door.positions[metal[i + 2]];
        const auto area = [](Vec3 p, Vec3 q, Vec3 r) { return (q.y - p.y) * (r.z - p.z) - (q.z - p.z) * (r.y - p.y); };
        const float all = area(a, b, c), u = area(at, b, c) / all, v = area(a, at, c) / all, w = 1 - u - v;
        if (std::fabs(all) < 1e-7f || u < 0 || v < 0 || w < 0) continue;
        farthest = std::max(farthest.value_or(-9), u * a.x + v * b.x + w * c.x);
    }
    return farthest;
}

}

TEST(Damage, HardlyEverBringsTheLiningOfADoorThroughItsMetal)
{
    Random random(5);
    for (const char* id : {"tavren-fortavan", "tavren-velano"})
        for (const char* node : {"door_front_r", "door_rear_r"}) {
            const auto whole = Render::ReadMesh(std::string("models/vehicles/") + id, node);
            float through = 0, all = 0;
            for (int run = 0; run < 12; run++) {
                DentedPanel door(*whole, {});
                for (int blow = 0; blow < 1 + run % 3; blow++) {
                    const Vec3 at = whole->positions[std::size_t(random.Below(int(whole->positions.size())))];
                    const Vec3 inward{-1, random.Between(-0.2f, 0.2f), random.Between(-0.5f, 0.5f)};
                    door.Dent({at, Normal(inward), random.Between(0.4f, 1), random.Between(0.8f, 1.42f)}, 0.32f);
                }
                const Render::Mesh& now = *door.Mesh();
                for (std::size_t i = 0; i + 2 < now.parts[1].size(); i += 3) {
                    const auto middle = [&](const Render::Mesh& mesh) {
                        const auto corner = [&](std::size_t k) { return mesh.positions[mesh.parts[1][i + k]]; };
                        return (corner(0) + corner(1) + corner(2)) / 3;
                    };
                    const auto was = Skin(*whole, middle(*whole)), is = Skin(now, middle(now));
                    if (!was || !is || middle(*whole).x > *was - 0.02f) continue;    // a handle, or past the metal's edge
                    all++, through += middle(now).x > *is;
                }
            }
            ASSERT_GT(all, 500);
            Within(std::string(id) + " " + node, through / all, 0, 0.021f);    // mirrors stand before it, and lining goes on to the pane
        }
}
