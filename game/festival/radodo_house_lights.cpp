/*
 * Gives the bulbs and their halos the colours of one palette entry, darkening the bulbs and hiding
 * the halos when the lamps are off.
 */
#include "game/festival/radodo_house_lights.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Festival {

COMPONENT(RadodoHouseLights)

namespace {

using Tint = Engine::Colour;

struct {
    const char* name;
    Tint tint;
} constexpr Palette[RadodoHouseLights::PaletteCount] = {
    {"Warm white", {1, 0.83f, 0.56f, 1}}, {"Pearl white", {0.87f, 0.94f, 1, 1}}, {"Gold", {1, 0.58f, 0.12f, 1}},
    {"Rose", {1, 0.26f, 0.43f, 1}},       {"Ice blue", {0.27f, 0.68f, 1, 1}},    {"Multicolour", {0.68f, 0.42f, 1, 1}}};
constexpr int Multicolour = 5;

constexpr float Unlit = 0.6f;    // how dark coloured glass is without its light

Tint Shaded(const Tint& tint, float by) { return {tint.r * by, tint.g * by, tint.b * by, tint.a}; }

}

const char* RadodoHouseLights::ColourName(int index)
{
    return Palette[index > 0 && index < PaletteCount ? index : 0].name;
}

Engine::Colour RadodoHouseLights::Colour(int index)
{
    return Palette[index > 0 && index < PaletteCount ? index : 0].tint;
}

void RadodoHouseLights::Apply(bool lit, int index)
{
    on = lit;
    // Clamps where ColourName and Colour fall back to the first entry: 9 becomes 5 here, but means
    // 0 there.
    colour = std::clamp(index, 0, PaletteCount - 1);
    std::vector<Tint> tints{Colour(colour)};
    // The green is no palette entry and exists just in this mixture.
    if (colour == Multicolour) tints = {Colour(2), Colour(3), {0.3f, 0.9f, 0.35f, 1}, Colour(4), Colour(5)};
    if (halos) halos->colours = tints, halos->hidden = !on;
    // The halos already have the full tints, so this darkens the bulbs alone: a red of 1 becomes
    // 0.6, while alpha stays.
    if (!on)
        for (Tint& tint : tints) tint = Shaded(tint, Unlit);
    if (bulbs) bulbs->colours = tints;
}

}
