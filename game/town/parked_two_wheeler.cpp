#include "game/town/parked_two_wheeler.h"

#include "engine/data/scene_file.h"
#include "engine/physics/body.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "game/family/household/watched.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using namespace Engine;
using Physics::Space;

COMPONENT(ParkedTwoWheeler)
COMPONENT(ParkedInTheWay)

namespace {

constexpr const char* Looks = "models/town/parked";
constexpr float Slim = 0.7f;          // share of its width on which it stands, so that it falls
constexpr float Heavy = 0.35f;        // share of its height at which its weight lies
constexpr float Vanishes = 60;        // metres from which the row isn't drawn
constexpr double Patience = 4;        // seconds between two looks round
constexpr float Ahead = 0.3f;         // seconds of a vehicle's way
constexpr float Margin = 0.15f;       // metres round it
constexpr float Neighbours = 0.6f;    // metres between those that fall against each other
constexpr float Slowest = 0.2f;       // m/s

void Loosen(World& world, const Physics::Volume& where)
{
    std::array<Physics::Collider*, 16> found;
    const auto parked = [](const Physics::Collider& c) { return c.object.Get<ParkedTwoWheeler>(); };
    const std::size_t count = Space::Of(world).Touching(where, {Physics::AllLayers, false, parked}, found);
    for (std::size_t i = 0; i < count; i++) found[i]->object.Get<ParkedTwoWheeler>()->GiveWay();
}

}

/// Its box lies along the axes.
Vec3 ParkedTwoWheeler::Size() const
{
    const Vec3 size = object.Get<Physics::Collider>()->Size();
    const bool across = std::fabs((Turn(yaw, Up) * Forward).x) > 0.7f;
    return across ? Vec3{size.z, size.y, size.x} : size;
}

/// A car may have been left here when it had pushed this away.
void ParkedTwoWheeler::Started()
{
    const auto car = [](const Physics::Collider& c) { return c.object.Above<Vehicles::CityVehicle>(); };
    const Physics::Volume place = Physics::Volume::Box({object.Position(), Turn(yaw, Up)}, Size() / 2);
    if (!Space::Of(world).Free(place, {Physics::AllLayers, false, car})) Leave();
}

void ParkedTwoWheeler::Leave()
{
    if (!row) return;
    object.Get<Physics::Collider>()->SetEnabled(false);
    row->changes.push_back({.node = one, .hidden = true});
    Start(StandUp());
}

void ParkedTwoWheeler::GiveWay()
{
    if (loose || !row) return;
    const Vec3 size = Size();
    Leave();
    loose = world.Create(look, &object);
    loose->SetRotation(Turn(yaw, Up));
    auto& body = loose->Add<Physics::Body>();
    body.SetMass(mass);
    body.SetGroup(loose->Id());    // wheels pass over limbs and this, or cars would turn over on it
    loose->Add<Physics::Collider>().SetBox({size.x * Slim, size.y, size.z});
    body.SetCentre(Up * (Heavy - 0.5f) * size.y);
    auto& shown = world.Create("Look", loose.Get()).Add<Render::Model>();
    shown.model = Looks, shown.part = look;
    shown.object.SetLocalPosition(Up * (-size.y / 2));
    Loosen(world, Physics::Volume::Box({object.Position(), Turn(yaw, Up)}, size / 2 + One * Neighbours));
}

Sequence ParkedTwoWheeler::StandUp()
{
    auto* own = object.Get<Physics::Collider>();
    const Vec3 half = Size() / 2;
    const Place home{object.Position(), Turn(yaw, Up)};
    const auto others = [this](const Physics::Collider& c) { return !c.object.IsUnder(object); };
    do co_await Seconds(Patience);
    while (Seen({home.position, half}) || (loose && Seen({loose->Position(), half})) ||
           !Space::Of(world).Free(Physics::Volume::Box(home, half * 0.9f), {Physics::AllLayers, false, others}));
    Destroy(loose);
    loose = {};
    own->SetEnabled(true);
    std::erase_if(row->changes, [this](const Render::NodeChange& change) { return change.node == one; });
}

bool ParkedTwoWheeler::Seen(const Box& where) const
{
    const std::vector<Vec3> eyes = Render::Camera::Eyes(world);
    const auto near = [&](Vec3 eye) { return Distance(eye, where.centre) < Vanishes; };
    return std::ranges::any_of(eyes, near) && Family::Watched(world, where);
}

void ParkedInTheWay::Started() { town = world.First<CityCommerce>(); }

void ParkedInTheWay::PhysicsStep()
{
    const Vehicles::CityVehicle* vehicle = town ? town->DrivingVehicle() : nullptr;
    const auto* body = vehicle ? vehicle->object.Get<Physics::Body>() : nullptr;
    if (!body || !vehicle->Hull() || (Length(body->Velocity()) < Slowest && vehicle->DriveInput().y == 0)) return;
    const Place at = vehicle->object.WorldPlace();
    const Vec3 way = Inverse(at.rotation) * body->Velocity() * Ahead, half = vehicle->HullBox().half + One * Margin;
    const Vec3 reach = half + Vec3{std::fabs(way.x), std::fabs(way.y), std::fabs(way.z)} / 2;
    const Place middle{at.position + at.rotation * (vehicle->HullBox().centre + way / 2), at.rotation};
    Loosen(world, Physics::Volume::Box(middle, reach));
}

}
