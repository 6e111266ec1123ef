#include "engine/render/camera.h"
#include "engine/render/daylight.h"
#include "engine/render/light.h"
#include "engine/render/model.h"
#include "engine/render/stage.h"

namespace Engine::Render {

namespace {

constexpr float WindowReach = 9;
constexpr float LampsAhead = 8, LampStep = 2, LampsEnd = 45, LampsFade = 15;    // metres, out of doors
constexpr float FarLight = 1.4f;      // of its reach a lamp's last light comes to
constexpr float LampPower = 0.05f;    // what reaches far shines strongly: a bulb of 4 m with 1.6 times the hour's light

}

/// What the game has switched off by name.
void Picture::Stage::Listen(const Values& globals, const Switches& names)
{
    const auto on = [&](const std::string& name) { return globals.Get(name).value_or(0).x > 0; };
    if (const bool open = on(names.openNooks); open != openNooks) {
        openNooks = open;
        for (Surroundings& around : surroundings) Fit(around);
    }
    const bool matte = on(names.matte), leaves = on(names.matteLeaves);
    if (matte == shop.matte && leaves == shop.matteLeaves) return;
    shop.matte = matte, shop.matteLeaves = leaves;
    // each takes its new surface when it is next seen: all at once are too many for the library
    for (Surroundings& around : surroundings) around.air.version = gpu->Stamp();
}

void Picture::Stage::Light()
{
    const Daylight* daylight = world.First<Daylight>();
    Listen(Of(world).globals, daylight && daylight->switches ? *daylight->switches : Switches{});
    const Vec3 now = daylight ? Vec3{daylight->hour, daylight->fogStart, daylight->fogEnd} : Vec3{12, 0, 0};
    const Asset<Hours> by = daylight ? daylight->hours : Asset<Hours>();
    const bool same = std::exchange(lit, now) == now && litBy.Get() == by.Get();
    litBy = by;    // held, so that no other record can have its address
    if (same) return;
    const Hour hour = daylight ? daylight->Now() : Hour{};
    for (Surroundings& around : surroundings) {
        around.air.hour = hour;
        around.air.version = gpu->Stamp();
        around.newLamps = true;
    }
    Paint(hour);
}

void Picture::Stage::Paint(const Hour& h)
{
    skySurface->setParameter("zenith", ToNumbers(h.zenith));
    skySurface->setParameter("horizon", ToNumbers(h.horizon));
    skySurface->setParameter("ground", ToNumbers(Lerp(h.below, h.fogColour, h.fogShare)));    // what is farthest away
    skySurface->setParameter("cloud", ToNumbers(h.cloud));
    skySurface->setParameter("toSun", ToNumbers(h.toSun));
    skySurface->setParameter("sunLight", ToNumbers(h.sunLight));
    skySurface->setParameter("stars", h.stars);
    Grade(*skySurface, h, skyFinish);
}

void Picture::Stage::Enlighten(Surroundings& around, const Place& eye, bool waits)
{
    LightStreets(around, eye.position, waits);
    LightLamps(around, eye);
    Aim(around, eye);
}

void Picture::Stage::LightStreets(Surroundings& around, Vec3 eye, bool waits)
{
    around.streets.stale |= around.newLamps;
    do {    // one may still be on its way that doesn't know of the latest lamps
        if (around.streets.IsWanted(eye)) around.streets.Draw(eye, StreetLamps(around.air, eye));
        if (around.streets.Take(waits)) around.air.version = gpu->Stamp();
    } while (waits && around.streets.IsWanted(eye));
}

void Picture::Stage::LightLamps(Surroundings& around, const Place& eye)
{
    Air& air = around.air;
    Vec3& lampsFrom = around.lampsFrom;
    const std::vector<Render::Light*> lights = world.All<Render::Light>();
    const Vec3 focus = eye.position + eye.rotation * Forward * LampsAhead;
    if (Distance(focus, lampsFrom) > LampStep) lampsFrom = focus, around.newLamps = true;
    if (around.newLamps) around.standing = StandingLamps(air, lampsFrom);
    if (!std::exchange(around.newLamps, false) && lights.empty()) return;
    const float3 house = ToNumbers(air.hour.lampLight);
    std::vector<Burning> lamps = around.standing;
    for (const Render::Light* light : lights) {
        const Vec3 at = light->object.Position();
        const float3 colour = Linear(light->colour) * light->intensity;
        lamps.push_back({.at = at,
                         .reach = light->reach,
                         .colour = light->afterDark ? colour * house : colour,
                         .room = shop.buildings.At(at),
                         .leads = light->leads});
    }
    if (lamps == air.lamps) return;
    air.lamps = std::move(lamps);
    air.version = gpu->Stamp();
}

namespace {

float3 LightOf(const FileLamp& lamp, float3 house)
{
    const float3 white = float3(0.86f, 1, 1.18f) * dot(house, float3(0.3f, 0.6f, 0.1f));
    return mix(house, white, lamp.cool) * (std::pow(lamp.reach, 2.5f) * LampPower);
}

}

/// Those that no map of light knows.
std::vector<Burning> Picture::Stage::StreetLamps(const Air& air, Vec3 eye) const
{
    const float3 house = ToNumbers(air.hour.lampLight);
    std::vector<Burning> lamps;
    if (house.x <= 0) return lamps;
    for (const Body* body : bodies.Lamps()) {
        if (body->model->lamps <= 0 || body->Lightmap()) continue;
        for (const FileLamp& lamp : body->lamps)
            if (std::max(std::fabs(lamp.at.x - eye.x), std::fabs(lamp.at.z - eye.z)) <
                    LampMap::Width / 2 + lamp.reach &&
                shop.buildings.At(lamp.at) == Rooms::Outdoors)
                lamps.push_back(
                    {lamp.at, lamp.reach * FarLight, LightOf(lamp, house) * body->model->lamps, Rooms::Outdoors});
    }
    return lamps;
}

/// Those of models, and windows.
std::vector<Burning> Picture::Stage::StandingLamps(const Air& air, Vec3 from) const
{
    const float3 house = ToNumbers(air.hour.lampLight), day = ToNumbers(air.hour.windowLight);
    std::vector<Burning> lamps;
    for (const Body* body : house.x > 0 ? bodies.Lamps() : std::span<Body* const>{}) {
        if (body->model->lamps <= 0) continue;
        for (const FileLamp& lamp : body->lamps) {
            // far streets shine by their lamps' own glow: the ground takes only the nearest ones
            const float near = Hold01((LampsEnd - Distance(lamp.at, from)) / LampsFade);
            if (near <= 0) continue;
            const int room = shop.buildings.At(lamp.at);
            if (shop.buildings.IsDark(room)) continue;
            const bool known = body->Lightmap();
            lamps.push_back({.at = lamp.at,
                             .reach = lamp.reach * FarLight,
                             .colour = LightOf(lamp, house) * (body->model->lamps * near),
                             .room = room,
                             .known = known,
                             .street = !known && room == Rooms::Outdoors});
        }
    }
    for (const BuildingRef& building : day.x > 0 ? shop.buildings.All() : std::span<const BuildingRef>{})
        for (const Passages::Window& window : building->passages.Windows())
            lamps.push_back({window.at, WindowReach, day * window.area, building->Number(window.room),
                             0.5f + window.area / 2, true});
    return lamps;
}

}
