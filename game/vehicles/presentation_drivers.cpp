#include "game/vehicles/presentation_drivers.h"

#include "engine/data/scene_file.h"
#include "game/character/player_controls.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"
#include "game/vehicles/vehicle_occupant_pose.h"

namespace KelboGame::Vehicles {

using Engine::Up;
using Engine::Vec3;
using Engine::Animation::Role;
using Engine::Render::Drawable;

COMPONENT(PresentationGhostCar)
COMPONENT(PresentationRoofDriver)

void PresentationGhostCar::Created()
{
    vehicle = object.Get<CityVehicle>();
    if (!vehicle) return SetEnabled(false);
    for (const auto& wheel : vehicle->wheelVisuals) wheels.push_back(wheel->LocalPlace());
}

void PresentationGhostCar::LateFrame()
{
    for (std::size_t i = 0; freezeWheels && i < wheels.size(); i++)
        if (vehicle->wheelVisuals[i]) vehicle->wheelVisuals[i]->SetLocalPlace(wheels[i]);
    const auto wanted = hideDriver ? vehicle->driver : Engine::Ref<Character::PlayerControls>();
    if (hidden == wanted) return;
    hidden = wanted;
    hidden ? veil.Cover(hidden->object.AllBelow<Drawable>(true)) : veil.Lift();
}

void PresentationGhostCar::Disabled()
{
    hidden = {};
    veil.Lift();
}

void PresentationRoofDriver::Created()
{
    pose = object.Get<VehicleOccupantPose>();
    figure = object.Get<Engine::Animation::Figure>();
    if (!pose || !figure || !figure->IsPerson() || !figure->Bone(Role::Neck)) SetEnabled(false);
}

/// The bones are posed anew in each frame, so nothing has to be given back.
void PresentationRoofDriver::LateFrame()
{
    VehicleCabin* now = pose->Seated() && pose->IsDriver() ? pose->Cabin() : nullptr;
    if (now && now->Vehicle()->bike) now = nullptr;
    if (cabin.Get() != now) {
        cabin = now;
        roofHeight = now ? FindRoof(*now) : 0;
    }
    if (!now) return;
    const Vec3 up = now->object.Rotation() * Up;
    const float head = Dot(figure->Bone(Role::Head)->Position() - now->object.Position(), up);
    Engine::Object& neck = *figure->Bone(Role::Neck);
    neck.SetPosition(neck.Position() +
                     up * Engine::Hold(roofHeight + headAboveRoof - head, minimumStretch, maximumStretch));
}

float PresentationRoofDriver::FindRoof(const VehicleCabin& cabin)
{
    const Vec3 up = cabin.object.Rotation() * Up, from = cabin.object.Position();
    float top = 0;
    for (const Drawable* part : cabin.object.AllBelow<Drawable>()) {
        const Engine::Box box = part->Bounds();
        const Vec3 reach{std::fabs(up.x), std::fabs(up.y), std::fabs(up.z)};
        top = std::max(top, Dot(box.centre - from, up) + Dot(box.half, reach));
    }
    return top;
}

}
