#include "game/vehicles/bodywork/vehicle_fuel_port.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/bodywork/filler_panel.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Vehicles {

using Engine::Colour;
using Engine::Vec2;
using Engine::Vec3;
using Engine::Render::MadeModel;
using Engine::Render::MaterialRef;

COMPONENT(VehicleFuelPort)

namespace {

constexpr const char* Panel = "body";                 // the node of the drawing in which it lies
constexpr float Mouth = 0.027f;                       // metres from the skin to where the nozzle enters
constexpr float OpensBy = 108, UnscrewsBy = 540;      // degrees
constexpr float FlapDepth = 0.005f, Seam = 0.004f;    // metres: its thickness, and the dark line around it
constexpr float Corner = 0.028f;                      // radius
constexpr float Ajar = 0.05f;                         // from which on one sees what is behind the flap
constexpr float SocketDepth = 0.051f;                 // metres behind a flap of the drawing's own
constexpr float ComesOff = 0.1f;                      // metres, of a cap of its own
constexpr std::size_t TetherPoints = 12;

MaterialRef Surface(const char* name, Colour colour, float metallic, float smoothness)
{
    auto made = std::make_shared<Engine::Render::Material>();
    made->name = name;
    made->values.Set("_BaseColor", colour);
    made->values.Set("_Metallic", metallic);
    made->values.Set("_Smoothness", smoothness);
    return made;
}

std::string Key(const CityVehicle& car)
{
    std::string key = car.offerId + " " + car.object.name;
    for (char& letter : key)
        if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
    return key;
}

}

VehicleFuelPort::Filler VehicleFuelPort::Defaults(const CityVehicle& car)
{
    const std::string key = Key(car);
    const auto any = [&](std::initializer_list<const char*> words) {
        return std::ranges::any_of(words, [&](const char* word) { return key.find(word) != key.npos; });
    };
    const bool sedan = any({"sedan"}), front = any({"porvanta", "boravel"});
    const float side = front || sedan || any({"klc", "k580", "kclass", "ridgeback", "uroxa"}) ? 1.f : -1.f;
    const auto* hull = car.object.Get<Engine::Physics::Collider>();
    const Vec3 size = hull ? hull->Size() : Vec3{1.8f, 1.4f, 4}, centre = hull ? hull->Centre() : Vec3{0, 0.8f, 0};

    Filler filler{.outward = {side, 0, 0}, .paint = {0.83f, 0.85f, 0.85f, 1}};
    filler.position = centre + Vec3{side * (size.x / 2 + 0.035f), 0.2f * size.y, (front ? 0.27f : -0.29f) * size.z};
    if (front) filler.paint = {0.91f, 0.63f, 0.035f, 1};
    else if (any({"k580", "kclass"})) filler.paint = {0.025f, 0.029f, 0.032f, 1};
    else if (any({"marudar"})) filler.paint = {0.62f, 0.025f, 0.035f, 1};
    else if (any({"ridgeback"})) filler.paint = {0.42f, 0.2f, 0.075f, 1};
    if (!sedan) return filler;
    filler.position.y = 0.77f, filler.position.z = -1.63f;
    filler.paint = {0.035f, 0.15f, 0.27f, 1};
    return filler;
}

void VehicleFuelPort::Created()
{
    if (importedScrewCap) {
        cap = importedScrewCap, screw = cap->LocalPlace();
        return;
    }
    if (!fitted) {
        const auto* car = object.Get<CityVehicle>();
        if (!car) return SetEnabled(false);
        const Filler usual = Defaults(*car);
        localPosition = usual.position, localOutward = usual.outward, paintColor = usual.paint;
        roundDoor = Key(*car).find("porvanta") != std::string::npos;
    }
    dark = Surface("Fuel filler rubber", {0.018f, 0.022f, 0.023f, 1}, 0.05f, 0.22f);
    BuildAssembly();
    SetPose(0, 0);
}

void VehicleFuelPort::BuildAssembly()
{
    if (bodyFlapHinge) {
        hinge = bodyFlapHinge, assembly = hinge->Parent();
        return;
    }
    const Vec3 along =
        localOutward.x < 0 ? Engine::Forward : -Engine::Forward;    // its upper edge lies like those of doors
    rest = {localPosition, Engine::Look(localOutward, Cross(localOutward, along))};
    assembly = world.Create("Fuel filler assembly", &object);
    assembly->SetLocalPlace(rest);
    BuildFlap();
}

MadeModel& VehicleFuelPort::Show(Engine::Object& on, const char* name, Engine::Render::MeshRef mesh,
                                 const MaterialRef& wears)
{
    auto& shown = world.Create(name, &on).Add<MadeModel>();
    shown.mesh = std::move(mesh);
    shown.castsShadow = false;    // the body around it does
    shown.SetMaterials({wears});
    return shown;
}

/// The flap turns about its left edge.
void VehicleFuelPort::BuildFlap()
{
    const auto panel = [this](Vec2 size, float depth) {
        if (fittedDoorMesh) return fittedDoorMesh;
        return MakePanel({size, roundDoor ? std::min(size.x, size.y) / 2 : Corner, depth, doorShape, doorSize});
    };
    const auto grown = [this](float by) { return Vec2{doorSize.x + by, doorSize.y + by}; };
    gap = Show(*assembly, "Fuel door panel gap", panel(grown(Seam), 0.002f), dark);
    gap->object.SetLocalPosition({0, 0, fittedDoorMesh ? -0.001f : 0.003f});

    const Vec3 edge{doorSize.x / 2, 0, 0};
    hinge = world.Create("Fuel flap hinge", assembly.Get());
    hinge->SetLocalPosition(-edge + Vec3{0, 0, fittedDoorMesh ? 0 : FlapDepth});
    const MaterialRef paint = Surface("Fuel flap body paint", paintColor, 0.15f, 0.62f);
    flap = Show(*hinge, "Hinged fuel flap", panel(doorSize, FlapDepth), paint);
    flap->object.SetLocalPosition(edge);
    lining = Show(*hinge, "Flap inner lining", panel(grown(-0.012f), 0.002f), dark);
    lining->object.SetLocalPosition(edge - Vec3{0, 0, 0.0035f});
}

/// Only once somebody opens it: most cars are never refuelled.
void VehicleFuelPort::BuildNeck()
{
    alloy = Surface("Fuel filler neck", {0.34f, 0.36f, 0.36f, 1}, 0.8f, 0.5f);
    recess = world.Create("Filler recess hardware", assembly.Get());
    if (bodyFlapHinge) recess->SetLocalPosition({0, 0, -SocketDepth});
    cap = recess;
    Disc("Filler neck rim", 0.015f, 0.035f, 0.016f, alloy);
    Disc("Filler opening", 0.024f, 0.026f, 0.002f, dark);
    cap = world.Create("Fuel cap screw pivot", recess.Get());
    Disc("Fuel cap", 0, 0.037f, 0.018f, dark);
    Engine::Object& grip = Show(*cap, "Cap grip", Engine::Render::MakeBox(), dark).object;
    grip.SetLocalPosition({0, 0, 0.017f});
    grip.SetLocalScale({0.061f, 0.013f, 0.014f});

    tether = world.Create("Cap rubber tether", recess.Get()).Add<Engine::Particles::Line>();
    tether->local = true;
    tether->startWidth = tether->endWidth = 0.006f;
    tether->startColour = tether->endColour = {0.018f, 0.022f, 0.023f, 1};
    tether->points.resize(TetherPoints);
}

void VehicleFuelPort::Disc(const char* name, float ahead, float radius, float thickness, const MaterialRef& wears)
{
    Engine::Object& disc = Show(*cap, name, Engine::Render::MakeCylinder(), wears).object;
    disc.SetLocalPlace({{0, 0, ahead}, Engine::Turn(90, Engine::Right)});
    disc.SetLocalScale({2 * radius, thickness / 2, 2 * radius});
}

Vec3 VehicleFuelPort::Outward() const
{
    return assembly ? assembly->Rotation() * Engine::Forward : Normal(object.Rotation() * localOutward);
}

Vec3 VehicleFuelPort::Port() const
{
    return (assembly ? assembly->Position() : object.ToWorld().Point(localPosition)) +
           Outward() * (bodyFlapHinge ? Mouth - SocketDepth : Mouth);
}

Vec3 VehicleFuelPort::LidTouch() const { return hinge ? hinge->ToWorld().Point({0.82f * doorSize.x, 0, 0}) : Port(); }

Vec3 VehicleFuelPort::CapTouch() const { return cap ? cap->Position() : Port(); }

void VehicleFuelPort::SetPose(float open, float removed)
{
    openAmount = Engine::Hold01(open), capRemoved = Engine::Hold01(removed);
    if (importedScrewCap) return Unscrew();
    if (!assembly) return;
    hinge->SetLocalRotation(Engine::Turn(-OpensBy * openAmount, Engine::Up));
    if (lining) lining->hidden = openAmount == 0;
    if (flap) flap->castsShadow = openAmount > 0 && !fittedDoorMesh;
    if (flap && fittedDoorMesh) flap->hidden = lining->hidden, gap->hidden = openAmount <= 0.025f;
    const bool ajar = openAmount > Ajar;
    if (ajar && !recess) BuildNeck();
    if (!recess) return;
    recess->SetActive(ajar);
    tether->object.SetActive(ajar);
    cap->SetLocalPlace({{0.1f * capRemoved, -0.115f * capRemoved, 0.035f + 0.05f * capRemoved},
                        Engine::Turn(-UnscrewsBy * capRemoved, Engine::Forward)});
    HangTether();
}

/// A whole turn on its way out.
void VehicleFuelPort::Unscrew()
{
    const float share = std::max(openAmount, capRemoved);
    const Vec3 out = cap->Parent() ? cap->Parent()->DirectionToLocal(Outward()) : Outward();
    cap->SetLocalPlace({screw.position + out * (ComesOff * share), Engine::Turn(-360 * share, out) * screw.rotation});
}

void VehicleFuelPort::HangTether()
{
    const Vec3 start = bodyFlapHinge ? Vec3{0.047f, -0.049f, 0.049f} : Vec3{0.07f, -0.06f, 0.025f};
    const Vec3 way = cap->LocalPosition() - start;
    for (std::size_t i = 0; i < TetherPoints; i++) {
        const float along = float(i) / (TetherPoints - 1);
        const float hangs = std::sin(float(M_PI) * along), ahead = bodyFlapHinge ? 0.038f * capRemoved + 0.012f : 0;
        tether->points[i] = start + way * along + Vec3{0, -hangs * (0.045f * capRemoved + 0.02f), hangs * ahead};
    }
}

/// Whoever stands far off sees a plainer body, and no flap.
void VehicleFuelPort::LateFrame()
{
    if (!bodySurface || !assembly || !flap) return;
    if (!fittedDoorMesh) flap->hidden = gap->hidden = openAmount == 0 && !bodySurface->Seen();
    const auto bent = bodySurface->Bent(Panel);
    if (bent == followed && (!bent || bent->Changes() == followedChanges)) return;
    followed = bent, followedChanges = bent ? bent->Changes() : 0;
    FollowBodySurface();
}

void VehicleFuelPort::FollowBodySurface()
{
    if (!followed) return assembly->SetLocalPlace(rest);
    if (!followed->IsReadable() || mountTriangle.size() != 3) return;
    const auto& corners = followed->positions;
    const auto there = [&](std::int32_t i) { return i >= 0 && std::size_t(i) < corners.size(); };
    if (!std::ranges::all_of(mountTriangle, there)) return;
    const auto corner = [&](int i) {
        return bodySurface->object.ToWorld().Point(corners[std::size_t(mountTriangle[std::size_t(i)])]);
    };
    const Vec3 a = corner(0), b = corner(1), c = corner(2);
    Vec3 normal = Normal(Cross(b - a, c - a));
    if (normal == Vec3{}) return;
    if (Dot(normal, object.Rotation() * localOutward) < 0) normal = -normal;
    const Engine::Quat turned = Engine::FromTo(object.Rotation() * mountNormal, normal);
    assembly->SetPlace(
        {a * mountWeights.x + b * mountWeights.y + c * mountWeights.z, turned * object.Rotation() * rest.rotation});
}

void VehicleFuelPort::Disabled() { SetPose(0, 0); }

}
