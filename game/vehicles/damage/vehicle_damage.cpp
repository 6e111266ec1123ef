#include "game/vehicles/damage/vehicle_damage.h"

#include "engine/data/scene_file.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_loose_panel.h"
#include "game/vehicles/damage/vehicle_mesh_source.h"

/// A blow from its arrival to the moment in which the metal gives way.
namespace KelboGame::Vehicles {

using Engine::Hold01;
using Engine::Vec3;

COMPONENT(VehicleDamage)

namespace {

constexpr float Harmless = 3, Hardest = 21;      // m/s: no dent at all, and the strongest
constexpr float Wear = 0.018f;                   // of the condition, for each m/s beyond
constexpr double Pause = 0.2;                    // seconds in which one blow is one
constexpr float Heavy = 0.5f, Steams = 0.55f;    // strengths
constexpr double Puffs = 0.1;                    // seconds between them: a driving car leaves a trail, not dots
constexpr float NoseDepth = 0.46f;               // metres
constexpr float Shatters = 8;                    // m/s from which lamps break off

bool Finite(Vec3 v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); }

}

void VehicleDamage::Created()
{
    vehicle = object.Get<CityVehicle>();
    body = object.Get<Engine::Physics::Body>();
    if (engineBay) engineBay->SetActive(false);
    VehicleMeshSource::Of(world);    // blows come while the world's systems work: none may be added then
}

void VehicleDamage::Enabled()
{
    for (VehicleImpactPart& part : impactParts)
        if (part.damage > 0) ApplyPart(part);    // what hung loose had gone with it
    GiveWay();
}

void VehicleDamage::Disabled()
{
    ClearDebris();
    for (VehicleImpactPart& part : impactParts)
        if (part.loosePanel && !part.detached) Destroy(Engine::Ref(part.loosePanel->object));
    if (!DentsPending()) sources.clear();
    if (sound) sound->Stop();
    effects.Stop();
}

bool VehicleDamage::Impact(Vec3 point, Vec3 inward, float metresPerSecond)
{
    const double now = Clock().Now();
    if (!(metresPerSecond > Harmless) || !std::isfinite(metresPerSecond) || now < nextImpact || !vehicle) return false;
    if (!Finite(point) || !Finite(inward) || Dot(inward, inward) < 0.001f) return false;
    nextImpact = now + Pause;
    lastImpact = metresPerSecond;
    inward = Normal(inward);
    const float strength = Hold01((metresPerSecond - Harmless) / (Hardest - Harmless));
    vehicle->condition = Hold01(vehicle->condition - (metresPerSecond - Harmless) * Wear);

    Blow blow{object.PointToLocal(point), object.DirectionToLocal(inward), metresPerSecond, strength, {}};
    blow.dent = PlaceFor(strength);
    if (blow.dent) dents[*blow.dent] = {blow.point, blow.inward, strength, dentRadius * (0.45f + 0.9f * strength)};
    if (!DentsPending() && (!blow.dent || DentReady(dents[*blow.dent]))) {
        Apply(blow);
        Rest();
    } else {
        pending.push_back(blow);
    }
    GiveWay();

    effects.Strike(point, inward, strength);
    Steam(blow, point);
    PlayImpact(strength);
    Impacted(point, strength);
    SurfaceChanged();
    return true;
}

/// Once there are as many as are kept, a harder one takes the place of the weakest: scrapes make no car proof against
/// crashes. None for a weaker one.
std::optional<std::size_t> VehicleDamage::PlaceFor(float strength)
{
    if (dents.size() < MaxDents) return dents.emplace_back(), dents.size() - 1;
    const auto weakest = std::ranges::min_element(dents, {}, &VehicleDent::strength);
    if (weakest->strength >= strength) return {};
    const auto place = std::size_t(weakest - dents.begin());
    for (Blow& blow : pending)
        if (blow.dent == place) blow.dent.reset();    // it would make the new one twice
    return place;
}

void VehicleDamage::GiveWay()
{
    if (!DentsPending()) FitToMetal();
    else if (!applying.Running()) applying = Start(ApplyPending());
}

/// In the order in which they came: one that waits for its panels holds up the others.
Engine::Sequence VehicleDamage::ApplyPending()
{
    if (!earlier.empty()) co_await BendEarlier();
    while (!pending.empty()) {
        if (pending.front().dent && !DentReady(dents[*pending.front().dent])) {
            co_await Engine::NextFrame();
            continue;
        }
        const Blow blow = pending.front();
        pending.pop_front();
        Apply(blow);
    }
    FitToMetal();
    SurfaceChanged();
    Rest();
}

/// One blow seldom comes alone.
void VehicleDamage::Rest()
{
    resting.Stop();
    resting = Start(LetGo());
}

Engine::Sequence VehicleDamage::LetGo()
{
    co_await Engine::Seconds(8);
    sources.clear();
}

void VehicleDamage::Apply(Blow blow)
{
    if (blow.dent) {
        VehicleDent& dent = dents[*blow.dent];
        blow.point = dent.point = OnSkin(dent.point);    // what was hit is the box around the vehicle
        ApplyDent(dent);
    }
    if (blow.speed >= Shatters)
        for (int i = 0; i < (blow.strength > 0.75f ? 3 : 1); i++) BreakNearest(blow);
    AffectParts(blow);
}

bool VehicleDamage::HitsFront(Vec3 point, Vec3 inward) const
{
    return ventedCompartment && point.z >= fittedFrontZ - NoseDepth && inward.z < -0.45f;
}

void VehicleDamage::PlayImpact(float strength)
{
    Play("sounds/vehicles/metal-impact", 0.45f + 0.55f * strength);
    sound->pitch = Engine::Dice.Between(0.9f, 1.08f);
    if (strength > Heavy) Play("sounds/vehicles/heavy-impact", 0.55f * strength);
}

void VehicleDamage::Play(const char* clip, float volume)
{
    if (!sound) {
        sound = world.Create("Impacts", &object).Add<Engine::Audio::Sound>();
        sound->min = 12, sound->max = 90;    // metres
    }
    sound->PlayOnce(Engine::Load<Engine::Audio::Clip>(clip), volume);
}

void VehicleDamage::Steam(const Blow& blow, Vec3 at)
{
    const bool frontal = HitsFront(blow.point, blow.inward);
    if (blow.strength <= Steams || (ventedCompartment && !frontal)) return;
    smokeUntil = Clock().Now() + blow.strength * 6 + 2;
    effects.Smoke(frontal ? object.ToWorld().Point(engineSmokeAnchor) : at, 6, ventedCompartment);
    if (!smoking.Running()) smoking = Start(SteamOn());
}

/// Out of an engine that one can see.
Engine::Sequence VehicleDamage::SteamOn()
{
    while (Clock().Now() < smokeUntil) {
        co_await Engine::Seconds(Puffs);
        if (engineBay && engineBay->IsActive())
            effects.Smoke(object.ToWorld().Point(engineSmokeAnchor) + Engine::Up * 0.12f, 1, ventedCompartment);
    }
}

float VehicleDamage::LocalDamage(Vec3 point) const
{
    float sum = 0;
    for (const VehicleDent& dent : dents)
        sum += dent.strength * Hold01(1 - Distance(point, dent.point) / (dent.radius > 0 ? dent.radius : dentRadius));
    return Hold01(sum);
}

int VehicleDamage::Damaged(VehicleImpactKind kind) const
{
    return int(std::ranges::count_if(
        impactParts, [kind](const VehicleImpactPart& part) { return part.kind == kind && part.damage > 0; }));
}

int VehicleDamage::LooseParts() const
{
    return int(std::ranges::count_if(impactParts,
                                     [](const VehicleImpactPart& part) { return part.loosePanel && !part.detached; }));
}

int VehicleDamage::MissingParts() const
{
    return int(std::ranges::count(impactParts, true, &VehicleImpactPart::detached));
}

}
