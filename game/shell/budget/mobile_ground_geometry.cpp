#include "game/shell/budget/mobile_ground_geometry.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Shell {

COMPONENT(MobileGroundGeometry)

void MobileGroundGeometry::SetSimplified(bool on)
{
    simplified = on;
    for (const Binding& binding : bindings)
        if (binding.filter) binding.filter->model = on ? binding.simplified : binding.original;
}

}
