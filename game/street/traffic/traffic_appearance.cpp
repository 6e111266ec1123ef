#include "game/street/traffic/traffic_appearance.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Street {

COMPONENT(TrafficAppearance)

void TrafficAppearance::Apply(int index)
{
    constexpr int Paints = 8;
    index = std::max(index, 0);
    paint = (3 * index + index / Paints) % Paints;
    for (auto* model : object.AllBelow<Engine::Render::Model>(true))
        model->values.Set("_BaseMap_ST", Engine::Colour{1, 1, float(paint) / Paints, 0});
}

void TrafficAppearance::SeenFrom(float metres)
{
    for (const auto& model : details) model->hidden = metres > detailsTo;
}

}
