#include "game/vehicles/tyre_surface.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Vehicles {

COMPONENT(TyreSurface)

namespace {

constexpr std::string_view LooseStarts[] = {"ground_", "ground tile"};
constexpr std::string_view Loose[] = {"uneven ground", "grass", "lawn",  "gravel", "shoulder", "muddy",
                                      "dirt",          "sand",  "verge", "meadow", "outfield", "cricket pitch"};
constexpr std::string_view Paved[] = {
    "asphalt",         "concrete",       "paved",      "paving",  "forecourt", "street",    "road",
    "approach",        "floor",          "slab",       "court",   "walk",      "path",      "apron",
    "frontage",        "threshold",      "tarmac",     "parking", "pavement",  "plinth",    "riding surface",
    "playing surface", "safety surface", "foundation", "helipad", "circuit",   "bridge",    "runoff",
    "runout",          "entrance",       "entry",      "access",  "gali",      "bus stand", "atrium"};

}

TyreSurfaceKind TyreSurface::Named(std::string_view name)
{
    std::string text(name);
    for (char& letter : text)
        if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
    const auto has = [&](std::string_view word) { return text.find(word) != text.npos; };
    const auto starts = [&](std::string_view word) { return text.starts_with(word); };
    if (std::ranges::any_of(LooseStarts, starts) || std::ranges::any_of(Loose, has)) return TyreSurfaceKind::Loose;
    return std::ranges::any_of(Paved, has) ? TyreSurfaceKind::Paved : TyreSurfaceKind::Unknown;
}

TyreSurfaceKind TyreSurface::Classify(const Engine::Physics::Collider& ground)
{
    if (ground.Trigger() || ground.Body()) return TyreSurfaceKind::Unknown;
    const auto* told = ground.object.Get<TyreSurface>();
    return told ? told->kind : Named(ground.object.name);
}

bool TyreSurface::IsRoad(const Engine::Physics::Collider& ground)
{
    return ground.object.name.find("asphalt road") != std::string::npos;
}

}
