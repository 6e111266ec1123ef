#include "game/town/services/recovery_crane.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/tow_points.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::VehicleRecoveryPlanner;
namespace TowPoints = Vehicles::TowPoints;

COMPONENT(RecoveryCrane)

namespace {

constexpr float Unfolds = 1.2f, Straps = 1.2f, LetsGo = 0.45f, Folds = 0.55f;    // seconds
constexpr Vec3 Stowed{0, 0.5f, 3.3f};                                            // from the boom's foot to its tip
constexpr float MainShare = 0.57f, RamShare = 0.35f, BarrelShare = 0.55f;
constexpr float Luffs = 30;                             // degrees higher while it swings round
constexpr float OverHook = 0.85f, BelowHook = 0.32f;    // metres: the tip; the spreader
constexpr Vec3 RamFoot{0, -0.36f, 0.44f};               // on the turret
constexpr float Beside = 0.16f, BikeBeside = 0.26f;     // metres from its flank, or from its middle

void Draw(const Ref<Particles::Line>& line, Vec3 from, Vec3 to) { line->points = {from, to}; }

}

void RecoveryCrane::Strut::Lay(Vec3 from, Vec3 to) const
{
    const Quat along = Look(to - from);
    shaft->SetPlace({from, along});
    shaft->SetLocalScale({1, 1, std::max(Distance(from, to), 0.001f)});
    if (start) start->SetPlace({from, along});
    if (end) end->SetPlace({to, along});
}

RecoveryCrane::Strut RecoveryCrane::Find(const std::string& name) const
{
    const auto part = [&](const std::string& called) {
        for (auto* model : object.AllBelow<Component>(true))
            if (model->object.name == called) return Ref<Object>(model->object);
        return Ref<Object>();
    };
    return {part(name), part(name + " start"), part(name + " end")};
}

void RecoveryCrane::Created()
{
    const auto line = [this](const std::string& name) { return Ref(*Find(name).shaft->Get<Particles::Line>()); };
    const auto numbered = [](const char* name, std::size_t i) {
        return std::string(name) + " " + std::to_string(i + 1);
    };
    main = Find("Boom"), extension = Find("Extension"), barrel = Find("Barrel"), rod = Find("Rod");
    turret = Find("Turret").shaft;
    for (std::size_t i = 0; i < 4; i++) {
        outriggers[i] = Find(numbered("Outrigger", i)), legs[i] = Find(numbered("Leg", i));
        pads[i] = Find(numbered("Pad", i)).shaft;
        straps[i] = line(numbered("Strap", i)), bridles[i] = line(numbered("Bridle", i));
    }
    for (std::size_t i = 0; i < 2; i++)
        crossbars[i] = Find(numbered("Crossbar", i)), axleSlings[i] = line(numbered("Axle sling", i));
    spreader = Find("Spreader"), block = Find("Block").shaft, hoist = line("Hoist");
    tackle = object.Child("Tackle");
}

void RecoveryCrane::Work(const Job& job)
{
    const float t = job.seconds, landed = job.plan.Landed();
    const float out = Smooth(t / Unfolds) * (1 - Smooth((t - landed - LetsGo) / Folds));
    const float held = Smooth((t - Unfolds) / Straps) * (1 - Smooth((t - landed) / LetsGo));
    const Vec3 hook = TowPoints::Above(job.vehicle, job.vehicle.object.WorldPlace());
    Stand(job, out);
    Raise(out, hook + Up * OverHook);
    tackle->SetActive(t > Unfolds && t < landed + LetsGo + Folds);
    if (tackle->IsActive()) Sling(job, held, hook);
}

/// Its four feet, the rear pair first.
void RecoveryCrane::Stand(const Job& job, float out)
{
    constexpr float Inner = 0.9f, Outer = 1.25f, Extends = 1.4f, Height = 0.65f, Folded = 0.1f, Thick = 0.1f;
    const Object& truck = *object.Parent();
    for (std::size_t i = 0; i < 4; i++) {
        const float side = i % 2 ? 1.f : -1.f, along = i < 2 ? -3.9f : 1.3f;
        const Vec3 end = truck.ToWorld().Point({side * (Outer + Extends * out), Height, along});
        outriggers[i].Lay(truck.ToWorld().Point({side * Inner, Height, along}), end);
        const auto ground = out > 0 ? job.planner.Ground(end, job.vehicle) : std::nullopt;
        const float low = ground ? ground->y - VehicleRecoveryPlanner::Lifted : truck.Position().y;
        const Vec3 foot{end.x, Lerp(end.y - Folded, low, out), end.z};
        pads[i]->SetPlace({foot, truck.Rotation()});
        legs[i].Lay(end, foot + Up * Thick);
    }
}

/// It swings round on its own side of the truck, not over the deck.
void RecoveryCrane::Raise(float out, Vec3 over)
{
    const Place foot = object.WorldPlace();
    const Vec3 way = Inverse(foot.rotation) * (over - foot.position);
    const auto rises = [](Vec3 v) { return std::atan2(v.y, Length(Flat(v))) * DegreesPerRadian; };
    float heading = Heading(way);
    if (heading > 90) heading -= 360;
    const float swung = heading * out, bow = Luffs * std::sin(out * 180 / DegreesPerRadian);
    const float angle = Lerp(rises(Stowed), rises(way), out) + bow, length = Lerp(Length(Stowed), Length(way), out);
    const Quat turned = foot.rotation * Turn(swung, Up);
    const Vec3 tip = foot.position + turned * Turn(-angle, Right) * Forward * length;
    const auto at = [&](float share) { return Lerp(foot.position, tip, share); };
    turret->SetPlace({foot.position, turned});
    main.Lay(foot.position, at(MainShare));
    extension.Lay(at(MainShare), tip);
    const Vec3 ram = foot.position + turned * RamFoot, held = at(RamShare);
    barrel.Lay(ram, Lerp(ram, held, BarrelShare));
    rod.Lay(Lerp(ram, held, BarrelShare), held);
    boom = {foot.position, tip};
}

/// A spreader along the vehicle, and straps that reach under its axles.
void RecoveryCrane::Sling(const Job& job, float held, Vec3 hook)
{
    const Vehicles::CityVehicle& vehicle = job.vehicle;
    const Affine& body = vehicle.object.ToWorld();
    const Box size = vehicle.HullBox();
    Vec3 axis = Normal(Flat(body.z));
    if (axis == Vec3{}) axis = job.plan.vehicleRotation * Forward;
    const Vec3 side = Normal(Cross(Up, axis));
    const TowPoints::Frame frame = vehicle.bike ? TowPoints::Lift(vehicle) : TowPoints::Frame{};
    const float length = vehicle.bike ? frame.yoke.z - frame.subframe.z + 0.2f : 0.68f * 2 * size.half.z;
    const auto reach = [&](Vec3 axis, float half) { return std::fabs(Dot(axis, side)) * half; };
    const float wide = vehicle.bike ? BikeBeside
                                    : reach(Normal(body.x), size.half.x) + reach(Normal(body.y), size.half.y) +
                                          reach(Normal(body.z), size.half.z) + Beside;

    const Vec3 end = Lerp(boom[1], hook, held), middle = end - Up * BelowHook;
    Draw(hoist, boom[1], end);
    block->SetPlace({end, Look(axis)});
    spreader.Lay(middle - axis * (length / 2), middle + axis * (length / 2));
    const float turned = Dot(body.x, side) < 0 ? -1.f : 1.f;    // on its roof its right is on the other side
    Vec3 above[4], below[4];
    for (std::size_t k = 0; k < 4; k++) {    // first both at its rear
        const float ahead = k < 2 ? -1.f : 1.f, right = k % 2 ? 1.f : -1.f;
        const Vec3 tip = middle + axis * (ahead * length / 2);
        Vec3 holds{size.centre.x + turned * right * (size.half.x + Beside), 0.3f,
                   size.centre.z + ahead * 0.68f * size.half.z};
        if (vehicle.bike) holds = (k < 2 ? frame.subframe : frame.yoke) * Vec3{turned * right, 1, 1};
        above[k] = tip + side * (wide * right);
        below[k] = Lerp(above[k], body.Point(holds), held);
        Draw(bridles[k], end, tip);
        Draw(straps[k], above[k], below[k]);
    }
    for (std::size_t i = 0; i < 2; i++) {
        crossbars[i].Lay(above[2 * i], above[2 * i + 1]);
        Draw(axleSlings[i], below[2 * i], below[2 * i + 1]);
        axleSlings[i]->hidden = held < 0.98f;
    }
}

const char* RecoveryCrane::Stage(const Job& job)
{
    const float aside = job.plan.LiftClearanceDuration();
    const struct {
        float until;
        const char* text;
    } stages[] = {{1.2f, "Deploying stabilizers"},
                  {2.4f, job.vehicle.bike ? "Strapping top yoke and rear frame" : "Securing chassis lifting straps"},
                  {5, "Lifting clear of nearby vehicles"},
                  {aside + 5, "Moving clear of nearby obstacles"},
                  {aside + 7.4f, "Turning towards recovery truck"},
                  {aside + 10.6f, "Moving suspended vehicle"},
                  {aside + 13, "Lowering onto clear ground"},
                  {INFINITY, "Releasing lifting straps"}};
    return std::ranges::find_if(stages, [&](const auto& stage) { return job.seconds < stage.until; })->text;
}

}
