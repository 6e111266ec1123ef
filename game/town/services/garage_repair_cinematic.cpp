#include "game/town/services/garage_repair_cinematic.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/town/city_commerce.h"
#include "game/town/services/garage_technician_pose.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using namespace Engine;
using Physics::Collider;
using Physics::Space;
using Vehicles::CityVehicle;

COMPONENT(GarageRepairCinematic)

namespace {

constexpr std::size_t Crew = 2;
constexpr float ZoneRadius = 16;                             // metres
constexpr float Along[] = {0.27f, -0.09f}, Beside = 0.4f;    // shares of the car's length; metres off its flank
constexpr const char* Metal[] = {"Workshop wing", "Workshop door"};    // parts of a car that measured its skin
constexpr float Low = 0.65f, Waist = 0.8f, Chest = 1.2f;               // metres
constexpr float Landscape = 49, Portrait = 62, Farther = 1.48f;        // degrees; times as far on an upright screen
constexpr Vec2 Shares{0.86f, 0.72f};                                   // of the picture

/// The ground beside a car.
float GroundAt(const CityVehicle& car, Vec3 point, float otherwise)
{
    constexpr float Above = 2, Deep = 5, Level = 0.65f, Over = 0.008f;
    const auto other = [&car](const Collider& c) { return !c.object.IsUnder(car.object); };
    std::array<Physics::Hit, 16> hits;
    const std::size_t count =
        Space::Of(car.world).Rays(point + Up * Above, -Up, Deep, {Physics::AllLayers, false, other}, hits);
    for (std::size_t i = 0; i < count; i++)
        if (hits[i].normal.y > Level) return hits[i].point.y + Over;
    return otherwise;
}

Box Standing(Vec3 feet, float girth) { return Between(feet - Vec3{girth, 0, girth}, feet + Vec3{girth, 2, girth}); }

}

GarageRepairCinematic::Run::Run(CityVehicle& car, Render::Camera& camera)
    : car(car),
      view(camera),
      still(car.object.Get<Physics::Body>()),
      brake(car, "repair"),
      zone(car.world, ZoneRadius, {car.object.Position()})
{}

bool GarageRepairCinematic::Ready() const
{
    return Live() && technicians.size() == Crew &&
           std::ranges::all_of(technicians, [this](const std::string& one) { return world.scenes.CanOpen(one); });
}

float GarageRepairCinematic::Progress() const { return run ? Hold01(run->elapsed / duration) : 0; }

bool GarageRepairCinematic::Begin(CityVehicle& car, Render::Camera& camera, std::span<const Ref<Object>> observers,
                                  const Object* hidden)
{
    if (run || !Ready() || car.SpeedKph() >= CityCommerce::SlowKph || !car.Hull()) return false;
    bool begun = false;
    Log::Guarded("the mechanics", [&] {
        run.emplace(car, camera);
        if (hidden) run->actor.Cover(hidden->AllBelow<Render::Drawable>(true));
        crew.resize(Crew);
        for (std::size_t i = 0; i < Crew; i++) Place(i);
        ChooseShots(observers);
        ShowShot();
        begun = true;
    });
    if (!begun) End();
    return begun;
}

/// On the car's left, the first one at its front wing.
void GarageRepairCinematic::Place(std::size_t technician)
{
    Ref<Object>& one = crew[technician];
    if (!one) one = world.Copy(world.scenes.Template(technicians[technician]), &object);
    one->SetActive(true);
    const Collider& hull = *run->car->Hull();
    const Vec3 size = hull.Size(), centre = hull.Centre();
    const Affine& car = run->car->object.ToWorld();
    const float z = centre.z + Along[technician] * size.z, flank = centre.x - size.x / 2;
    const Box bounds = hull.Bounds();
    Vec3 feet = car.Point({flank - Beside, 0, z});
    feet.y = GroundAt(*run->car, feet, bounds.centre.y - bounds.half.y);
    Vec3 way = car.Point({0, 0, z}) - feet;
    way.y = 0;
    one->SetPlace({feet, Look(way)});
    const Object* metal = run->car->object.Child(Metal[technician]);
    const float height = technician == 0 ? Hold(centre.y + 0.1f, Waist, Chest) : Low;
    if (auto* pose = one->Below<GarageTechnicianPose>())
        pose->Configure(metal ? metal->WorldPlace() : Engine::Place{car.Point({flank, height, z}), Look(way)});
}

/// From ahead of the car on its left, with everybody in the picture.
void GarageRepairCinematic::ChooseShots(std::span<const Ref<Object>> observers)
{
    const Collider& hull = *run->car->Hull();
    const float length = std::max(hull.Size().z, 4.f), aspect = run->view.Aspect();
    const float fieldOfView = aspect < 1 ? Portrait : Landscape;
    const Vec3 look = hull.Bounds().centre + Up * 0.2f;
    Box group = hull.Bounds();
    for (const Ref<Object>& one : observers)
        if (one) group = Joined(group, Standing(one->Position(), 0.45f));
    for (const Ref<Object>& one : crew) group = Joined(group, Standing(one->Position(), 0.6f));

    const auto shot = [&](Vec3 own) {
        Vec3 way = run->car->object.ToWorld().Point(own) - look;
        if (aspect < 1) way = way * Farther;
        const Vec3 towards = Normal(way);
        const float fits = DistanceToFit(group, group.centre, towards, fieldOfView, aspect, Shares);
        const float distance = std::max(Length(way), fits) + 0.2f;
        return BeforeWalls(world, group.centre, group.centre + towards * distance, fieldOfView);
    };
    run->first = shot({-0.95f * length, 2.6f, 0.98f * length});
    run->last = shot({-0.82f * length, 2.4f, 1.08f * length});
}

void GarageRepairCinematic::ShowShot()
{
    const float share = Smooth(run->elapsed / duration);
    const auto& [first, last] = std::tie(run->first, run->last);
    run->view.Show({Lerp(first.from, last.from, share), Lerp(first.at, last.at, share),
                    Lerp(first.fieldOfView, last.fieldOfView, share)});
}

bool GarageRepairCinematic::Tick(float seconds)
{
    if (!run) return false;
    if (!run->car || !run->car->Live() || run->view.Lost()) return End(), false;
    run->elapsed += std::max(seconds, 0.f);
    ShowShot();
    return run->elapsed >= duration;
}

void GarageRepairCinematic::End()
{
    if (!run) return;
    for (const Ref<Object>& one : crew)
        if (one) one->SetActive(false);
    run->actor.Lift();
    run.reset();
}

void GarageRepairCinematic::Destroyed()
{
    End();
    for (const Ref<Object>& one : crew)
        if (one) Destroy(one);
}

}
