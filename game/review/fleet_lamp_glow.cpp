/*
 * Draws a sprite turned to the viewer over each burning lamp. Started measures the glass of the
 * lamps once and keeps a halo for each in the car's space; LateFrame then gives the halos their
 * colours, and Draw places them for the eye it is given. A halo and its lamp share an index, so
 * the list of lamps must keep its length and order after Started. Strength 0 marks a halo that is
 * not drawn.
 */
#include "game/review/fleet_lamp_glow.h"

#include "engine/data/scene_file.h"
#include "engine/render/model.h"
#include "engine/render/sprites.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_mesh_source.h"
#include "game/vehicles/lights/vehicle_lights.h"

namespace KelboGame::Review {

using namespace Engine;
using Vehicles::VehicleLamp;
using Vehicles::VehicleSignal;

COMPONENT(FleetLampGlow)

namespace {

constexpr float SeenFrom = 50;                                  // metres
constexpr float Outwards = 0.012f;                              // metres from the glass
// Of unit length, since Draw takes its dot product with the way to the eye as a cosine. Started
// mirrors x for the left side and z for the rear.
constexpr Vec3 Leans{0.32167214f, 0.037843782f, 0.9460946f};    // of a front lamp on the right
constexpr float Reaches = 4;                                    // metres from the car's middle, with all halos
constexpr float DarkFrom = 0.1f;                                // night
constexpr std::uint8_t Amber[] = {255, 86, 5}, White[] = {211, 228, 255}, Red[] = {255, 41, 20};

FleetLampGlow::Bytes Of(const std::uint8_t (&colour)[3], int strength)
{
    return {colour[0], colour[1], colour[2], std::uint8_t(strength)};
}

}

Vec3 FleetLampGlow::LensCenter(const Render::Mesh& glass)
{
    // Walks the triangles with their middle and area. Adding to i, not subtracting from the
    // unsigned size, keeps a part of fewer than three indices from wrapping round.
    const auto each = [&glass](auto&& visit) {
        for (const auto& part : glass.parts)
            for (std::size_t i = 0; i + 2 < part.size(); i += 3) {
                const Vec3 a = glass.positions[part[i]], b = glass.positions[part[i + 1]],
                           c = glass.positions[part[i + 2]];
                visit((a + b + c) / 3, Length(Cross(b - a, c - a)) / 2);
            }
    };
    Vec3 sum;
    float area = 0;
    each([&](Vec3 middle, float size) { sum += middle * size, area += size; });
    // Weighted by area: a triangle of size 1 at x = 0 and one of size 3 at x = 4 give 3, and the
    // nearest middle is then 4. Glass without area falls back on its box, and without triangles
    // that centre is the result.
    const Vec3 centre = area > 0 ? sum / area : glass.Bounds().centre;
    Vec3 nearest = centre;
    float least = INFINITY;
    each([&](Vec3 middle, float) {
        if (const float away = Distance(middle, centre); away < least) least = away, nearest = middle;
    });
    return nearest;
}

void FleetLampGlow::Started()
{
    car = object.Get<Vehicles::CityVehicle>(), lights = object.Get<Vehicles::VehicleLights>();
    viewer = Render::Camera::Main(world);
    film = Load<Render::Film>("Lighting/HeadlightLED");
    auto& sources = Vehicles::VehicleMeshSource::Of(world);
    for (const VehicleLamp& lamp : lights->lamps) {
        const auto& glass = dynamic_cast<const Render::Model&>(*lamp.surfaces.at(0));
        const Render::MeshRef mesh = sources.Readable(glass, glass.part);
        if (!mesh) throw BadData(glass.model + ": the lamp " + glass.part + " has no glass");
        const Vec3 normal{lamp.right ? Leans.x : -Leans.x, Leans.y, lamp.front ? Leans.z : -Leans.z};
        // The centre goes from the glass's space through the world into the car's; the half size
        // stays in the mesh's own units.
        const Vec3 half = mesh->Bounds().half,
                   at = object.PointToLocal(glass.object.ToWorld().Point(LensCenter(*mesh)));
        halos.push_back(
            {at + normal * Outwards, normal, {Hold(half.x + 0.12f, 0.15f, 0.29f), Hold(half.y + 0.11f, 0.13f, 0.19f)}});
    }
}

FleetLampGlow::Bytes FleetLampGlow::ColourOf(const VehicleLamp& lamp, const Moment& now)
{
    // The order decides. An indicator is amber wherever it sits, and a front lamp never gets as
    // far as the brakes. While the indicator on its side burns, a front lamp falls to 64, from 175
    // at night or 100 by day.
    if (lamp.indicator) return Of(Amber, now.night ? 240 : 160);
    if (lamp.front && now.blinks) return Of(White, 64);
    if (lamp.front || lamp.reverseOnly) return Of(White, now.night ? 175 : 100);
    return Of(Red, !now.braking ? 83 : now.night ? 220 : 148);
}

void FleetLampGlow::LateFrame()
{
    // Hidden until a lamp glows. Beyond the distance it stays so, and the old colours do no harm.
    hidden = true;
    if (viewer && Distance(viewer->object.Position(), object.Position()) > SeenFrom) return;
    Moment now{lights->LocalNightAmount > DarkFrom, car->ServiceBrake() || car->Braking() || car->Handbraking()};
    for (std::size_t i = 0; i < halos.size(); i++) {
        const VehicleLamp& lamp = lights->lamps[i];
        const VehicleSignal side = lamp.right ? VehicleSignal::Right : VehicleSignal::Left;
        now.blinks = lights->BlinkOn() && (lights->Signal == VehicleSignal::Hazard || lights->Signal == side);
        const auto& glass = *lamp.surfaces[0];
        const bool glows = lamp.Lit && glass.IsEnabled() && !glass.hidden;
        halos[i].colour = glows ? ColourOf(lamp, now) : Bytes{};
        hidden &= !glows;
    }
}

Box FleetLampGlow::Bounds() const { return {object.Position(), One * Reaches}; }

void FleetLampGlow::Draw(Render::Sprites& to) const
{
    constexpr float Nearer = 0.15f;    // metres than the glass, or the bodywork would cut it
    const Render::Sprites::Viewer& eye = to.For();
    for (const Halo& halo : halos) {
        const Vec3 at = object.ToWorld().Point(halo.at), way = eye.eye.position - at;
        const float distance = Length(way);
        const float facing = Hold01(Dot(object.Rotation() * halo.normal, way) / std::max(distance, 0.01f));
        if (!halo.colour[3] || facing <= 0 || distance < Nearer * 2) continue;
        // Moves the halo towards the eye and shrinks it alike, so it covers the same part of the
        // view: from 0.6 metres away the factor is 0.75 and it stands at 0.45. The limit of 0.3
        // above keeps the factor over a half.
        const float nearer = 1 - Nearer / distance;
        Bytes shown = halo.colour;
        shown[3] = std::uint8_t(float(shown[3]) * facing);
        to.Add(eye.eye.position - way * nearer, eye.right * (halo.size.x * nearer), eye.up * (halo.size.y * nearer),
               shown, Render::Sprites::Facing(0, 0, 1), 0);
    }
}

}
