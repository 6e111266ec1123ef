#include "game/vehicles/bodywork/vehicle_convertible_roof.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Vehicles {

using Engine::Right;
using Engine::Turn;
using Engine::Vec3;

COMPONENT(VehicleConvertibleRoof)

void VehicleConvertibleRoof::Learn()
{
    rear = rearBow->LocalPlace(), front = frontBow->LocalPlace(), windows = sideWindows->LocalPosition();
    const Vec3 way = rearBow->PointToLocal(frontBow->Position());
    for (auto* surface : rearBow->AllBelow<Engine::Render::Drawable>())
        roofSurfaces.push_back(*surface);    // far ones, too
    for (auto* pane : sideWindows->AllBelow<Engine::Render::Drawable>()) panes.push_back(*pane);
    bowLength = Engine::Hold(std::hypot(way.y, way.z), 0.35f, 1);
}

void VehicleConvertibleRoof::Arrange(float progress) const
{
    constexpr float WindowsDrop = 0.37f;                    // metres
    constexpr float Lifts = 8, Opens = 27, Swings = 135;    // degrees
    const float down = Stage(progress, 0, 0.2f), unlatch = Stage(progress, 0.14f, 0.3f);
    const float fold = Stage(progress, 0.26f, 0.82f), swing = Stage(progress, 0.29f, 0.72f);
    const float stow = Stage(progress, 0.68f, 1);

    sideWindows->SetLocalPosition(windows - Engine::Up * (WindowsDrop * down));
    const float rearTurn = (foldedBowAngles.x + Lifts) * fold - Lifts * unlatch;
    const float frontTurn = (foldedBowAngles.y + Opens + Swings) * stow - Opens * unlatch - Swings * swing;
    const float rise = stow * stowedTravel.x + (1 - stow) * unlatch * bowLength * 0.14f;
    const float back = (0.45f * fold + 0.55f * stow) * stowedTravel.y;
    rearBow->SetLocalPlace({rear.position + Vec3{0, rise, back}, rear.rotation * Turn(rearTurn, Right)});
    frontBow->SetLocalRotation(front.rotation * Turn(frontTurn, Right));
    const auto hide = [](const auto& surfaces, bool on) {
        for (const auto& surface : surfaces)
            if (surface) surface->hidden = on;
    };
    hide(panes, down == 1);    // the doors are thinner than they
    hide(roofSurfaces, progress > 0.995f);
}

}
