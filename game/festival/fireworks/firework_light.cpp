/*
 * Shares a fixed set of lamps among all flashes in a world. Flash picks a lamp through LampFor and
 * takes it over only if the new light reaches the viewer at least as strongly as what the lamp
 * still gives. LateFrame then fades each lit lamp and switches it off at zero, which frees it for
 * the next flash.
 */
#include "game/festival/fireworks/firework_light.h"

#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/light.h"

namespace KelboGame::Festival {

using namespace Engine;

static constexpr float SamePlace = 1;    // metres

FireworkLight& FireworkLight::Of(World& world)
{
    if (auto* made = world.First<FireworkLight>()) return *made;
    return world.Create("Light of fireworks").Add<FireworkLight>();
}

void FireworkLight::Created()
{
    for (Lamp& lamp : lamps) {
        lamp.light = world.Create("Lamp", &object).Add<Render::Light>();
        lamp.light->leads = true;
        lamp.light->SetEnabled(false);
    }
}

float FireworkLight::Left(const Lamp& lamp) const
{
    // A lamp that is off counts as zero, which also avoids dividing by the zero seconds of one
    // never used. The square makes the fading quick at first: 1500 over 0.7 seconds is down to 375
    // after 0.35.
    const float left = lamp.light->IsEnabled() ? 1 - float(Clock().Now() - lamp.since) / lamp.power.seconds : 0;
    return lamp.power.intensity * std::max(left, 0.f) * std::max(left, 0.f);
}

float FireworkLight::Arriving(Vec3 at, float intensity) const
{
    const auto* viewer = Render::Camera::Main(world);
    const Vec3 way = at - (viewer ? viewer->object.Position() : Vec3{});
    // Nearness can outweigh power: 14 at 5 metres gives 0.54, but 1500 at 100 metres only 0.15.
    return intensity / (1 + Dot(way, way));
}

/// The one that burns there already, else the weakest.
FireworkLight::Lamp& FireworkLight::LampFor(Vec3 at)
{
    const auto weight = [&](const Lamp& lamp) {
        const Vec3 place = lamp.light->object.Position();
        // -1 lies below every other weight, so a flash on the same spot reuses its lamp instead of
        // taking a second. Unlit lamps weigh 0 and go before lit ones.
        return lamp.light->IsEnabled() && Distance(place, at) < SamePlace ? -1 : Arriving(place, Left(lamp));
    };
    return *std::ranges::min_element(lamps, {}, weight);
}

void FireworkLight::Flash(Vec3 at, Colour colour, const Power& power)
{
    const auto* daylight = world.First<Render::Daylight>();
    if (daylight && daylight->Now().lampLight.x <= 0) return;    // by day nobody would see it
    Lamp& lamp = LampFor(at);
    // This holds on the same spot too: a Comet is dropped there until a Shell has faded below 260,
    // after about 0.41 seconds.
    if (Arriving(at, power.intensity) < Arriving(lamp.light->object.Position(), Left(lamp))) return;
    lamp.power = power, lamp.since = Clock().Now();
    lamp.light->object.SetPosition(at);
    lamp.light->colour = colour, lamp.light->reach = power.reach, lamp.light->intensity = power.intensity;
    lamp.light->SetEnabled(true);
}

void FireworkLight::LateFrame()
{
    for (Lamp& lamp : lamps) {
        if (!lamp.light->IsEnabled()) continue;
        lamp.light->intensity = Left(lamp);
        if (lamp.light->intensity <= 0) lamp.light->SetEnabled(false);
    }
}

}
