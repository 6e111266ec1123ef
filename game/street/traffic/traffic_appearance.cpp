#include "game/street/traffic/traffic_appearance.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Street {

using Engine::Colour;

COMPONENT(TrafficAppearance)

namespace {

constexpr Colour Colours[] = {    // as they stand in the models' picture
    {0.035f, 0.043f, 0.055f}, {0.035f, 0.14f, 0.31f}, {0.64f, 0.035f, 0.055f}, {0.70f, 0.73f, 0.76f},
    {0.82f, 0.84f, 0.85f},    {0.16f, 0.20f, 0.23f},  {0.045f, 0.25f, 0.19f},  {0.42f, 0.25f, 0.085f}};
constexpr int Paints = std::size(Colours);

}

void TrafficAppearance::Apply(int index)
{
    index = std::max(index, 0);
    paint = (3 * index + index / Paints) % Paints, applied = true;
    for (auto* model : object.AllBelow<Engine::Render::Model>(true))
        model->values.Set("_BaseMap_ST", Colour{1, 1, float(paint) / Paints, 0});
}

/// Each surface has the painted metal first, then its glass.
bool TrafficAppearance::TryColour(const Engine::Render::Model& surface, int material, Colour& colour) const
{
    colour = Colours[paint];
    return applied && material == 0 && surface.object.IsUnder(object);
}

void TrafficAppearance::SeenFrom(float metres)
{
    for (const auto& model : details) model->hidden = metres > detailsTo;
}

}
