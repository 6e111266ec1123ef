#include "engine/render/made_model.h"
#include "engine/render/model.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/riding/bike_ride.h"

namespace KelboGame::Vehicles {

namespace {

void Cover(Engine::Render::Drawable& part, float share)
{
    constexpr Engine::Colour Dust{0.24f, 0.22f, 0.19f};
    const auto materials = part.Materials();
    for (std::size_t slot = 0; slot < materials.size(); slot++) {
        const auto own = materials[slot]->values.Get("_BaseColor").value_or(Engine::Colour{});
        const Engine::Colour paint{own.x, own.y, own.z, own.w};
        const Engine::Colour dusty{Engine::Lerp(paint.r, Dust.r, share), Engine::Lerp(paint.g, Dust.g, share),
                                   Engine::Lerp(paint.b, Dust.b, share), paint.a};
        part.values.Set("_BaseColor", dusty, int(slot));
    }
}

}

/// What is painted goes a little towards the colour of dust.
void CityVehicle::ApplyAppearance()
{
    constexpr float Dirtiest = 0.55f;    // of the way to it
    if (std::fabs(previousDirt - dirt) < 0.01f) return;
    const bool untouched = previousDirt < 0 && dirt == 0;
    previousDirt = dirt;
    if (untouched) return;
    const float share = Engine::Hold01(dirt * Dirtiest);
    for (auto* part : object.AllBelow<Engine::Render::Model>()) {
        if (part->IsRead()) Cover(*part, share);
        else previousDirt = -1;    // a worker reads it now: it takes its turn in a second
    }
    for (auto* part : object.AllBelow<Engine::Render::MadeModel>()) Cover(*part, share);    // such as the fuel flap
    if (damage) damage->RefreshLooseAppearance();
}

/// On the plane of its wheels, since the body leans and dives. Not while it flies.
void CityVehicle::ShadeGround()
{
    using Engine::Vec3;
    constexpr float Fades = 6;    // times a second
    shade = Engine::Towards(shade, groundedWheels > 0 ? 1 : 0, Fades * Clock().Delta());
    for (const auto& [part, most] : shading) part->shades = most * shade;
    if (ride && ride->Grounded())
        for (const auto& [part, most] : shading) part->ground = ride->Road();
    if (corners.size() != 4 || groundedWheels < 4) return;
    const Vec3 &a = corners[0].point, &b = corners[1].point, &c = corners[2].point, &d = corners[3].point;
    const Vec3 normal = Normal(Cross(b - c, d - a)), origin = object.Position();
    const Vec3 middle = (a + b + c + d) * 0.25f, way = Engine::OnPlane(object.Rotation() * Engine::Forward, normal);
    const Engine::Place ground{origin - normal * Dot(origin - middle, normal), Engine::Look(way, normal)};
    for (const auto& [part, most] : shading) part->ground = ground;
}

void CityVehicle::LateFrame()
{
    if (recoveryHeld || body->Asleep()) return;
    ShadeGround();
    for (std::size_t i = 0; i < wheelVisuals.size() && i < visualWheelIndices.size(); i++) {
        const auto index = std::size_t(visualWheelIndices[i]);
        if (index >= wheels.size() || !wheelVisuals[i]) continue;
        const Engine::Place pose = wheels[index]->Pose();
        wheelVisuals[i]->SetPlace({pose.position, pose.rotation * visualOffsets[i]});
    }
}

}
