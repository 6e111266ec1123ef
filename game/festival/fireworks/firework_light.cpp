#include "game/festival/fireworks/firework_light.h"

#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/light.h"

namespace KelboGame::Festival {

using namespace Engine;

FireworkLight& FireworkLight::Of(World& world)
{
    if (auto* made = world.First<FireworkLight>()) return *made;
    return world.Create("Light of fireworks").Add<FireworkLight>();
}

void FireworkLight::Created()
{
    lamp = object.Add<Render::Light>();
    lamp->leads = true;
    lamp->SetEnabled(false);
}

float FireworkLight::Left() const
{
    const float left = lamp->IsEnabled() ? 1 - float(Clock().Now() - since) / power.seconds : 0;
    return power.intensity * std::max(left, 0.f) * std::max(left, 0.f);
}

float FireworkLight::Arriving(Vec3 at, float intensity) const
{
    const auto* viewer = Render::Camera::Main(world);
    const Vec3 way = at - (viewer ? viewer->object.Position() : Vec3{});
    return intensity / (1 + Dot(way, way));
}

void FireworkLight::Flash(Vec3 at, Colour colour, const Power& with)
{
    const auto* daylight = world.First<Render::Daylight>();
    if (daylight && daylight->Now().lampLight.x <= 0) return;    // by day nobody would see it
    if (Arriving(at, with.intensity) < Arriving(object.Position(), Left())) return;
    object.SetPosition(at);
    power = with, since = Clock().Now();
    lamp->colour = colour, lamp->reach = with.reach, lamp->intensity = with.intensity;
    lamp->SetEnabled(true);
}

void FireworkLight::LateFrame()
{
    if (!lamp->IsEnabled()) return;
    lamp->intensity = Left();
    if (lamp->intensity <= 0) lamp->SetEnabled(false);
}

}
