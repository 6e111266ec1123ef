#include "engine/maths/random.h"
#include "game/vehicles/falls/traffic_rider_fall.h"
#include "tests/vehicles/driven.h"

using namespace Engine;
using namespace KelboGame::Vehicles;
using Animation::Role;

namespace {

constexpr std::pair<Role, Role> Limbs[] = {{Role::LeftUpperArm, Role::LeftLowerArm}, {Role::LeftLowerArm, Role::LeftHand},
                                           {Role::LeftUpperLeg, Role::LeftLowerLeg}, {Role::LeftLowerLeg, Role::LeftFoot}};

/// Somebody of the street in a walled yard, thin walls on all sides.
struct Yard : TestWorld {
    Yard()
    {
        Physics::Space::Of(*this);
        Solid({0, -0.1f, 0}, {300, 0.2f, 300});
        for (const float side : {-1.f, 1.f}) Solid({5 * side, 1.5f, 0}, {0.2f, 3, 11}), Solid({0, 1.5f, 5 * side}, {11, 3, 0.2f});
        man.SetPosition({1, 0.01f, 2});
        figure.model = "models/street/fitter", figure.motions = "motions/person";
        man.SetActive(true);
        Run(0.2);
    }
    Object& Solid(Vec3 middle, Vec3 size)
    {
        Object& box = Create("Wall");
        box.SetPosition(middle);
        box.Add<Physics::Collider>().SetBox(size);
        return box;
    }
    Object& Hidden()
    {
        Object& object = Create("Fitter");
        return object.SetActive(false), object;
    }
    Vec3 At(Role role) const { return figure.Bone(role)->Position(); }
    std::vector<float> Lengths() const
    {
        std::vector<float> all;
        for (const auto& [from, to] : Limbs)
            for (int side = 0; side < 2; side++) all.push_back(Distance(At(from + side), At(to + side)));
        return all;
    }
    std::vector<Place> Pose() const
    {
        std::vector<Place> all;
        for (int role = 0; role < int(Role::Count); role++)
            if (const Object* bone = figure.Bone(Role(role))) all.push_back(bone->WorldPlace());
        return all;
    }
    /// Degrees that the worst knee is bent forwards.
    float WrongWay() const
    {
        float worst = 0;
        for (int side = 0; side < 2; side++) {
            const Object& thigh = *figure.Bone(Role::LeftUpperLeg + side);
            const Vec3 shin = thigh.DirectionToLocal(At(Role::LeftFoot + side) - At(Role::LeftLowerLeg + side));
            worst = std::max(worst, std::atan2(shin.z, -shin.y) * DegreesPerRadian);
        }
        return worst;
    }

    Object& man = Hidden();
    Animation::Figure& figure = man.Add<Animation::Figure>();
    TrafficRiderFall& fall = man.Add<TrafficRiderFall>();
};

void Same(const std::vector<Place>& a, const std::vector<Place>& b)
{
    ASSERT_EQ(a.size(), b.size());
    for (std::size_t i = 0; i < a.size(); i++) {
        EXPECT_LT(Distance(a[i].position, b[i].position), 0.001f) << i;
        EXPECT_LT(Angle(a[i].rotation, b[i].rotation), 0.1f) << i;
    }
}

}

TEST(TrafficRiderFall, EndsLyingStillWhereverHeIsThrown)
{
    for (int way = 0; way < 20; way++) {
        SCOPED_TRACE(way);
        Yard yard;
        const std::vector<float> lengths = yard.Lengths();
        const std::vector<Place> before = yard.Pose();
        const float speed = 2 + float(way);
        ASSERT_TRUE(yard.fall.BeginPedestrian(Turn(float(way) * 47, Up) * Vec3{0, 0.5f + speed * 0.12f, speed}));
        yard.Run(8, [&](double) {
            const std::vector<float> now = yard.Lengths();
            for (std::size_t i = 0; i < now.size(); i++) ASSERT_NEAR(now[i], lengths[i], 0.001f);
            EXPECT_LT(yard.WrongWay(), 12);
        });
        EXPECT_LT(yard.fall.Speed(), 0.001f);
        for (int role = 0; role < int(Role::LeftToes); role++) {
            const Vec3 at = yard.At(Role(role));
            EXPECT_GT(at.y, 0) << Animation::NameOf(Role(role));
            EXPECT_LT(std::max(std::fabs(at.x), std::fabs(at.z)), 4.92f) << Animation::NameOf(Role(role));
        }
        EXPECT_LT(yard.At(Role::Head).y, 0.6f) << "he still stands";
        EXPECT_GT(Angle(yard.fall.HeadRotation(), yard.man.Rotation()), 30);
        yard.fall.Restore();
        Same(yard.Pose(), before);
        EXPECT_EQ(yard.Find("Falls"), nullptr);
    }
}

TEST(TrafficRiderFall, LeavesNoFasterThanItMay)
{
    Yard yard;
    EXPECT_FALSE(yard.fall.Begin(Forward)) << "he rides nothing";
    EXPECT_EQ(yard.fall.Speed(), 0);
    EXPECT_EQ(yard.fall.Centre(), yard.man.Position());
    EXPECT_EQ(yard.fall.BodyCount(), 0);
    yard.fall.BeginPedestrian({0, 0, 30});
    EXPECT_EQ(yard.fall.BodyCount(), 11);
    EXPECT_NEAR(yard.fall.Speed(), 24, 0.01f);
    EXPECT_FALSE(yard.fall.BeginPedestrian(Forward)) << "he falls already";
}

TEST(TrafficRiderFall, FliesOffHisVehicleAndSitsOnItAgain)
{
    Yard yard;
    Object& machine = yard.Solid({1, 0.6f, 2}, {0.5f, 0.8f, 1.8f});
    machine.Add<Physics::Body>().SetMass(180);
    auto& vehicle = machine.Add<CityVehicle>();
    yard.man.SetParent(&machine);
    const Place seat = yard.man.LocalPlace();
    yard.fall.vehicle = vehicle;
    ASSERT_TRUE(yard.fall.Begin({0, 2, -30}));
    EXPECT_NEAR(yard.fall.Speed(), 17, 0.01f);
    EXPECT_EQ(yard.man.Parent(), nullptr);
    yard.Run(0.15);
    EXPECT_LT(Distance(machine.Position(), {1, 0.6f, 2}), 0.2f) << "he took it along";
    EXPECT_EQ(vehicle.condition, 1);

    yard.fall.Hold(true);
    yard.Run(0.1);
    const std::vector<Place> frozen = yard.Pose();
    yard.Run(1);
    Same(yard.Pose(), frozen);
    yard.fall.Hold(false);
    yard.Run(2);
    EXPECT_LT(yard.fall.Centre().y, 0.4f);
    yard.fall.Restore();
    EXPECT_EQ(yard.man.Parent(), &machine);
    EXPECT_LT(Distance(yard.man.LocalPosition(), seat.position), 0.0001f);
}

TEST(TrafficRiderFall, TurnsNoCarOverThatDrivesOverHim)
{
    for (const char* id : {"family-trekker", "tavren-velano"}) {
        SCOPED_TRACE(id);
        Driven road(id);
        road.At(40);
        Object& man = road.Create("Fitter");
        man.SetActive(false);
        man.SetPlace({road.At() + Vec3{0.7f, 0.01f, 40}, Turn(90, Up)});    // where a wheel will be
        auto& figure = man.Add<Animation::Figure>();
        figure.model = "models/street/fitter", figure.motions = "motions/person";
        man.SetActive(true);
        man.Add<TrafficRiderFall>().BeginPedestrian({0, 0, 0.3f});
        Worst worst;
        for (int i = 0; i < 300; i++) road.Go({0, road.Hold(40)}), worst.See(road);
        EXPECT_GT(road.At().z, man.Position().z + 5);
        EXPECT_GT(road.Kph(), 37);
        EXPECT_LT(worst.lean, 4);
        EXPECT_EQ(road.car.condition, 1);
    }
}
