#include "engine/render/air.h"

#include "engine/render/lamp_map.h"
#include "engine/render/pieces.h"
#include "engine/render/sun_map.h"

#include <algorithm>

namespace Engine::Render {

namespace {

constexpr std::size_t MostLamps = 8;                 // that the surface takes
constexpr float DarkSun = 0.02f, WeakSun = 0.15f;    // casts no shadows below that: out of doors, in rooms
constexpr float LargeThing = 5;                      // metres from which it takes the lamps of four: rooms and streets
constexpr float AllSides = 0.36f;                    // of a lamp's light, over everything that faces anywhere
constexpr float Softness = 0.8f;                     // pixels of a map that an edge is wide
constexpr float Unnoticed = 0.01f;                   // of a lamp's light
constexpr float Pleasant = 0.7f;                     // light of rooms that eyes needn't get used to
constexpr float FromNextDoor = 0.12f;                // of its lamplight that a room keeps when its lamps are out
constexpr float SkinTakes = 0.6f, FacesShow = 0.6f;    // of the colour around it; in the dark
// How far eyes make up for the dark on people, the light that needs none of that, and the share of the night's violet.
constexpr float FacesOutside = 0.6f, FacesInside = 0.4f, FacesInDark = 0.6f, ReadableFace = 0.6f, OfTheNight = 0.3f;
constexpr float DayStored = 2, LampsStored = 4;    // what 1 in a lightmap stands for

float Strength(Vec3 light) { return std::max({light.x, light.y, light.z}); }

}

float3 Linear(Value v)
{
    const float most = std::max({v.x, v.y, v.z, 1.f});
    const auto decoded = [&](float part) { return std::pow(std::max(part, 0.f) / most, 2.2f) * most; };
    return {decoded(v.x), decoded(v.y), decoded(v.z)};
}

namespace {

/// What a lamp gives to a thing on average.
float3 Spread(const Burning& lamp, const Box& box)
{
    const Vec3 off = box.centre - lamp.at;
    const float square = Dot(off, off) + Dot(box.half, box.half) / 3;
    const float fade = std::max(1 - square / (lamp.reach * lamp.reach), 0.f);
    return lamp.colour * (AllSides * fade * fade / (lamp.size + square));
}

/// The share of its light that the map of streets doesn't give.
float Own(const Burning& lamp, float unmapped) { return lamp.street ? unmapped : 1; }

/// Hands over the brightest lamps, brightest first. What the others give comes back: it arrives from all sides.
/// Out of doors the map has the light of streets: of their lamps only what shines takes the nearest, for its glints.
float3 Shine(F::MaterialInstance& surface, const Air& air, const Spot& spot)
{
    const int room = spot.room;
    const Box& box = spot.box;
    const float unmapped = spot.baked ? 1 : spot.inside;
    const float unknown = spot.baked ? 0 : 1 - spot.arriving.share;
    struct Choice {
        float brightness, share;
        const Burning* lamp;
    };
    std::array<Choice, MostLamps + 1> chosen;
    const bool large = std::max({box.half.x, box.half.y, box.half.z}) * 2 > LargeThing;
    const std::size_t most = std::min(std::size_t(air.profile.lamps) * (large ? 4 : 1), MostLamps);
    std::size_t count = 0;
    float3 rest{0};
    for (const Burning& lamp : air.lamps) {
        const float distance = Distance(box, lamp.at), square = distance * distance;
        const float share = lamp.known ? unknown : 1;
        if (share < Unnoticed || distance > lamp.reach || (large && lamp.street && unmapped == 0) ||
            (room > Rooms::Between && !air.buildings->Shines(lamp.at, lamp.reach, lamp.room, room)))
            continue;
        const float fade = 1 - square / (lamp.reach * lamp.reach);
        const float strength = share * std::max({lamp.colour.x, lamp.colour.y, lamp.colour.z});
        const Choice choice{strength * fade * fade / (lamp.size + square) * (lamp.leads ? 1000 : 1), share, &lamp};
        std::size_t at = count;
        for (; at > 0 && chosen[at - 1].brightness < choice.brightness; at--) chosen[at] = chosen[at - 1];
        chosen[at] = choice;
        if (count < most) count++;
        else rest += Spread(*chosen[most].lamp, box) * (chosen[most].share * Own(*chosen[most].lamp, unmapped));
    }
    std::array<float4, MostLamps> places{};
    std::array<float4, MostLamps> colours{};
    for (std::size_t i = 0; i < count; i++) {
        const Burning& lamp = *chosen[i].lamp;
        const float own = Own(lamp, unmapped);
        places[i] = float4(ToNumbers(lamp.at), 1 / (lamp.reach * lamp.reach));
        colours[i] = float4(lamp.colour * (chosen[i].share * (own > 0 ? own : 1)), own > 0 ? lamp.size : -lamp.size);
    }
    surface.setParameter("lampCount", float(count));
    surface.setParameter("lamps", places.data(), MostLamps);
    surface.setParameter("lampLight", colours.data(), MostLamps);
    return rest;
}

}

void Grade(F::MaterialInstance& surface, const Hour& hour, const Finish& finish)
{
    const Vec3 tint{1 + finish.warmth / 400, 1, 1 - finish.warmth / 250};
    surface.setParameter("grade", float4(ToNumbers(hour.filter * tint * (hour.exposure * std::exp2(finish.exposure))),
                                         hour.saturation * (1 + finish.saturation / 100)));
    surface.setParameter("contrast", hour.contrast * (1 + finish.contrast / 100) - 1);
}

void Haze(F::MaterialInstance& surface, const Hour& hour, const Finish& finish)
{
    surface.setParameter("fog", float4(ToNumbers(hour.fogColour), hour.fogShare));
    surface.setParameter("fogRange", float2{hour.fogStart, hour.fogEnd} * finish.clear);
}

/// As surfaces do it with their lightmaps.
static float3 Eased(float3 light, float3 eased)
{
    const float bright = dot(light, float3(0.3f, 0.6f, 0.1f)) + 0.0001f;
    return mix(float3(bright), light, eased.x) * std::pow(eased.z / bright, eased.y);
}

namespace {

/// The light of the hour, as a thing there has it.
struct Ambience {
    float3 daylight, lamplight, eased;
    std::array<float3, Sides.size()> around;

    Ambience(const Air& air, const Spot& spot)
    {
        const Hour& h = air.hour;
        const auto blend = [&](Vec3 open, Vec3 indoors) { return ToNumbers(open + (indoors - open) * spot.inside); };
        const float lamps = air.buildings->IsDark(spot.room) ? FromNextDoor : 1;
        daylight = blend(h.outdoorsAbove, h.roomDay), lamplight = blend(h.lampLight, h.roomLamps * lamps);
        const float colour = h.roomColour * (spot.person ? SkinTakes : 1);
        const float evenness = h.roomEvenness + air.buildings->Evenness(spot.room);
        const float even = spot.person && lamps == 1 ? Lerp(evenness, 1, FacesShow) : evenness;
        eased = mix(float3(1, 0, 1), float3(colour, even, Pleasant), spot.inside);
        for (std::size_t i = 0; i < Sides.size(); i++) {
            const float up = Sides[i].y / 2 + 0.5f, sunward = std::max(Dot(Sides[i], h.toSun) * 0.6f + 0.4f, 0.f);
            const float3 open = blend(Lerp(h.outdoorsBelow, h.outdoorsAbove, up) + h.outdoorsSunward * sunward,
                                      Lerp(h.indoorsBelow, h.indoorsAbove, up) * lamps);
            const Arriving::Side& side = spot.arriving.sides[i];
            const float3 known = Eased(ToNumbers(side.day) * daylight + lamplight * side.lamps, eased);
            around[i] = mix(open, known, spot.arriving.share);
        }
    }
};

}

float3 AllAround(const Air& air, const Arriving& arriving, int room)
{
    const Ambience light(air, {room, room >= 0 ? 1.f : 0.f, arriving, {}, false, false});
    float3 sum{0};
    for (const float3 side : light.around) sum += side / float(light.around.size());
    return sum;
}

float3 FromLamps(const Air& air, const Arriving& arriving, int room, const Box& box)
{
    float3 sum{0};
    for (const Burning& lamp : air.lamps) {
        const float share = lamp.known ? 1 - arriving.share : 1;
        if (share < Unnoticed || Distance(box, lamp.at) > lamp.reach ||
            (room > Rooms::Between && !air.buildings->Shines(lamp.at, lamp.reach, lamp.room, room)))
            continue;
        sum += Spread(lamp, box) * share;
    }
    return sum;
}

bool HasSun(const Air& air, int room)
{
    const float strength = Strength(air.hour.sunLight);
    return room >= 0 ? strength > WeakSun && air.buildings->GetsSun(room, air.hour.toSun) : strength > DarkSun;
}

void Dress(F::MaterialInstance& surface, const Air& air, const Spot& spot)
{
    const Hour& h = air.hour;
    const int room = spot.room;
    const auto blend = [&](Vec3 open, Vec3 indoors) { return ToNumbers(open + (indoors - open) * spot.inside); };
    const bool sunny = HasSun(air, room);
    const RenderProfile& profile = air.profile;
    const SunMaps& maps = *air.maps;
    const SunMap& widest = maps.far.IsUsed() ? maps.far : maps.near;
    surface.setParameter("toSun", ToNumbers(h.toSun));
    surface.setParameter("sunLight", room >= 0 && !sunny ? float3(0) : ToNumbers(h.sunLight));
    surface.setParameter("shadow", float3(sunny && maps.near.IsUsed() ? float(profile.shadowSamples) : 0,
                                          profile.shadowSamples > 1 ? Softness / float(profile.shadowMap) : 0,
                                          room >= 0 ? 1 : profile.shadowStrength));    // walls hold all of it back
    const float3 rest = Shine(surface, air, spot);
    Ambience light(air, spot);
    for (float3& side : light.around) side += rest;
    surface.setParameter("around", light.around.data(), light.around.size());
    surface.setParameter("daylight", light.daylight * DayStored);
    surface.setParameter("lamplight", light.lamplight * LampsStored);
    const float readable = ReadableFace / h.exposure;    // what a room gives somebody is eased already
    const float eyesDo = air.buildings->IsDark(room) ? FacesInDark : FacesInside;
    const float3 outside{OfTheNight, FacesOutside, readable}, inside{1, eyesDo, readable};
    surface.setParameter("eased", spot.person ? mix(outside, inside, spot.inside) : light.eased);
    surface.setParameter("mirrorAbove", blend(h.zenith * h.reflections, h.indoorsAbove * 0.6f));
    surface.setParameter("mirrorLevel", blend(h.horizon * h.reflections, h.indoorsBelow * 0.35f));
    surface.setParameter("mirrorBelow", blend(h.below * h.reflections, h.indoorsBelow * 0.25f));
    if (!spot.baked) {
        float4 streets = air.streets->Place();
        streets.w *= 1 - spot.inside;
        surface.setParameter("streets", streets);
    }
    static constexpr std::array<float4, 3> nowhere{};
    surface.setParameter("toNear", maps.near.Rows().data(), 3);
    surface.setParameter("toFar", widest.Rows().data(), 3);
    surface.setParameter("toAbove", (maps.above.IsUsed() ? maps.above.Rows() : nowhere).data(), 3);
    surface.setParameter("toMoving", (air.movers ? maps.moving.Rows() : nowhere).data(), 3);
}

}
