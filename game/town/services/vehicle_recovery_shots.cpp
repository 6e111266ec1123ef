#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/town/services/vehicle_recovery_cinematic.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/tow_points.h"

#include <climits>

/// From where one watches the truck: wherever nothing is in the way.
namespace KelboGame::Town {

using namespace Engine;
using Physics::Collider;
using Physics::Space;

namespace {

// metres from the middle: right, up and ahead of the truck
constexpr Vec3 RoadShots[] = {
    {-10.5f, 3.2f, -10.5f}, {10.5f, 3.2f, 10.5f}, {-10.5f, 3.2f, 10.5f}, {10.5f, 3.2f, -10.5f}, {-5, 2.4f, -14},
    {5, 2.4f, -14},         {-2.5f, 2.2f, -15},   {2.5f, 2.2f, -15},     {-15, 3, 0},           {15, 3, 0},
    {0, 4.5f, 16}};    // narrow streets: from behind
constexpr Vec3 GarageShots[] = {{-15, 1.2f, 4}, {15, 1.2f, 4}, {-8, 1, 13}, {8, 1, 13}, {0, 0.7f, 16}};
constexpr Vec3 Truck{1.55f, 1.5f, 5.65f}, Rear{0, 1.2f, -2.6f}, RearHalf{1.4f, 1.2f, 3};
constexpr Vec3 Boom{0.4f, 0.4f, 0.4f}, Cab{0, 2.2f, 4.3f}, CabHalf{1.2f, 0.8f, 1.2f};    // metres
constexpr float Landscape = 52, Portrait = 66;                                           // degrees
constexpr Vec2 Shares{0.9f, 0.78f};                                                      // of the picture
constexpr float Comes = 2.2f;                                                            // seconds
constexpr float Looks = 0.65f, Stays = 2, Glides = 5;    // seconds between looks and between changes; times a second
constexpr float Lens = 0.25f, Beyond = 0.35f, Wires = 5;
constexpr float Crown = 2.6f, Trunk = 1;    // metres: half of a tree, and of its solid trunk

void AddBox(std::vector<Vec3>& corners, const Affine& place, Vec3 centre, Vec3 half)
{
    for (int i = 0; i < 8; i++) {
        const auto side = [i](int bit) { return i >> bit & 1 ? 1.f : -1.f; };
        corners.push_back(place.Point(centre + half * Vec3{side(0), side(1), side(2)}));
    }
}

Vec3 Middle(std::span<const Vec3> corners)
{
    Vec3 low = corners.front(), high = low;
    for (const Vec3 corner : corners) low = Least(low, corner), high = Most(high, corner);
    return (low + high) * 0.5f;
}

}

std::vector<Vec3> VehicleRecoveryCinematic::Corners() const
{
    std::vector<Vec3> corners;
    const Box hull = run->vehicle->HullBox();
    AddBox(corners, run->vehicle->object.ToWorld(), hull.centre, hull.half);
    const bool works = !run->arrived && run->elapsed > Comes;    // at its rear
    AddBox(corners, truck->object.ToWorld(), works ? Rear : Up * Truck.y, works ? RearHalf : Truck);
    if (run->plan.craneLift && !run->arrived)
        for (const Vec3 end : crane->Boom()) AddBox(corners, {}, end, Boom);
    return corners;
}

Vec3 VehicleRecoveryCinematic::Fitted(std::span<const Vec3> corners, Vec3 middle, Vec3 offset) const
{
    const float aspect = run->view.Aspect();
    const Vec3 towards = Normal(offset);
    const float fits = DistanceToFit(corners, middle, towards, aspect < 1 ? Portrait : Landscape, aspect, Shares);
    Vec3 fitted = towards * (std::max(Length(offset), fits) + Beyond);
    fitted.y = std::min(fitted.y, truck->object.Position().y + Wires - middle.y);
    return fitted;
}

/// What stands before somebody's eyes; where the camera itself is in something, much more.
int VehicleRecoveryCinematic::Between(Vec3 from, Vec3 to) const
{
    const auto other = [this](const Collider& c) {
        return !c.object.IsUnder(run->vehicle->object) && !c.object.Above<Character::ThirdPersonMotor>();
    };
    const auto tree = [](const Collider& c) { return c.object.name.find("tree") != std::string::npos; };
    const Physics::Among among{Physics::AllLayers, false, other}, trees{Physics::AllLayers, false, tree};
    std::array<Physics::Hit, 32> hits;
    std::array<Collider*, 16> found;
    const Space& space = Space::Of(world);
    const Vec3 middle = (from + to) * 0.5f, way = Flat(to - from);
    const Place below{{middle.x, truck->object.Position().y + Trunk, middle.z}, Look(way)};
    return int(space.Rays(from, Normal(to - from), Distance(from, to), among, hits)) +
           3 * int(space.Touching(Physics::Volume::Box(below, {Crown, Trunk, Length(way) / 2}), trees, found)) +
           10 * int(space.Touching(Physics::Volume::Ball(from, Lens), among, found));
}

int VehicleRecoveryCinematic::Hidden(Vec3 from) const
{
    const Affine& stands = truck->object.ToWorld();
    const Box hull = run->vehicle->HullBox();
    const auto vehicle = [&](Vec3 to) {
        const Vec3 eye = truck->object.PointToLocal(from), way = truck->object.PointToLocal(to) - eye;
        bool behindCab = false;
        for (float share = 0; share < 0.98f; share += 0.02f)
            behindCab = behindCab || Box{Cab, CabHalf}.Contains(eye + way * share);
        return Between(from, to) + 4 * behindCab;
    };
    return 2 * (vehicle(run->vehicle->object.Position() + Up * 0.8f) +
                vehicle(run->vehicle->object.ToWorld().Point(hull.centre + Up * hull.half.y))) +
           Between(from, stands.origin + Up * 1.5f) + Between(from, stands.Point({0, 2.8f, 4}));
}

/// A shot stays as long as nothing gets in its way.
void VehicleRecoveryCinematic::ChooseShot(std::span<const Vec3> corners, Vec3 middle)
{
    if (run->elapsed < run->nextChoice) return;
    run->nextChoice = run->elapsed + Looks;
    const int now = run->chosen ? Hidden(middle + Fitted(corners, middle, run->offset)) : INT_MAX;
    if (now == 0) return;
    const Quat heading = run->arrived ? run->plan.destinationRotation : run->plan.truckRotation;
    int least = INT_MAX;
    Vec3 best;
    const auto consider = [&](Vec3 offset) {
        const Vec3 turned = heading * offset;
        const int hidden = least == 0 ? INT_MAX : Hidden(middle + Fitted(corners, middle, turned));
        if (hidden < least) least = hidden, best = turned;
    };
    if (run->arrived)
        for (const Vec3 offset : GarageShots) consider(offset * Vec3{1, std::min(run->view.Aspect(), 1.f), 1});
    else
        for (const Vec3 offset : RoadShots) consider(offset);
    if (run->chosen && (least + 1 >= now || run->elapsed - run->lastChange <= Stays)) return;
    run->offset = best;
    run->lastChange = run->elapsed;
    run->chosen = false;    // a cut: on its way the camera would meet the truck
}

void VehicleRecoveryCinematic::ShowShot(float seconds)
{
    const std::vector<Vec3> corners = Corners();
    const Vec3 middle = Middle(corners);
    ChooseShot(corners, middle);
    const Vec3 wish = middle + Fitted(corners, middle, run->offset);
    const float share = run->chosen ? Ease(Glides, seconds) : 1;
    run->eye = Lerp(run->eye, wish, share);
    run->focus = Lerp(run->focus, middle, share);
    run->chosen = true;
    run->view.Show({run->eye, run->focus, run->view.Aspect() < 1 ? Portrait : Landscape});
}

}
