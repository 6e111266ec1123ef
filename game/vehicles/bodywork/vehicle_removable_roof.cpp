#include "game/vehicles/bodywork/vehicle_removable_roof.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Vehicles {

COMPONENT(VehicleRemovableRoof)

void VehicleRemovableRoof::Arrange(float progress) const
{
    constexpr float NoseUp = 6;    // degrees, while it hangs
    const float up = Stage(progress, 0, 0.27f), way = Stage(progress, 0.22f, 0.8f), down = Stage(progress, 0.76f, 1);
    const float pitch = way * storedPitch - NoseUp * up * (1 - way);
    panel->SetLocalPlace({closed.position + storedOffset * way + Engine::Up * ((1 - down) * up * lift),
                          closed.rotation * Engine::Turn(pitch, Engine::Right)});
}

}
