#include "game/town/city_showroom_floor_detail.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "game/character/orbit_camera.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(CityShowroomFloorDetail)

namespace {

constexpr double BetweenChecks = 0.1;    // seconds
constexpr float EyeHeight = 1.5f;        // metres
constexpr float Near = 6;                // metres from the walls, up to which one looks in

}

void CityShowroomFloorDetail::Floor::SetWeight(float weight, float indoors)
{
    if (authored.empty())
        for (const auto& car : cars) authored.push_back(car ? car->beyond : 0);
    if (weight == lastWeight) return;
    lastWeight = weight;
    for (std::size_t i = 0; i < cars.size(); i++)
        if (cars[i]) cars[i]->beyond = Lerp(authored[i], std::max(authored[i], indoors), Hold01(weight));
}

CityShowroomFloorDetail::Weights CityShowroomFloorDetail::FloorWeights(Vec3 at) const
{
    const Vec3 from = at - footprint.centre;
    const float away = std::hypot(std::max(std::fabs(from.x) - footprint.half.x, 0.f),
                                  std::max(std::fabs(from.z) - footprint.half.z, 0.f));
    const float inside = (1 - Smooth(away / Near)) * Hold01((at.y + 2.5f) / 2) * (1 - Hold01((at.y - 6.5f) / 2));
    if (mezzanine.cars.empty()) return {inside * (1 - Hold01((at.y - 3.5f) / 1.25f)), 0};
    return {inside * (1 - Hold01((at.y - 2.55f) / 1.8f)), inside * Hold01((at.y - 1.2f) / 1.65f)};
}

void CityShowroomFloorDetail::LateFrame()
{
    if (Clock().Unscaled() < nextCheck) return;
    nextCheck = Clock().Unscaled() + BetweenChecks;
    const auto* camera = Render::Camera::Main(world);
    if (!camera) return;
    const Vec3 eye = object.PointToLocal(camera->object.Position() - Up * EyeHeight);
    const auto* orbit = camera->object.Get<Character::OrbitCamera>();
    Weights weights = FloorWeights(orbit && orbit->target ? object.PointToLocal(orbit->target->Position()) : eye);
    if (orbit && !orbit->Live()) {    // a shop shows its goods
        const Weights seen = FloorWeights(eye);
        weights = {std::max(weights.ground, seen.ground), std::max(weights.mezzanine, seen.mezzanine)};
    }
    groundFloor.SetWeight(weights.ground, indoorWorldSize);
    mezzanine.SetWeight(weights.mezzanine, indoorWorldSize);
}

void CityShowroomFloorDetail::Disabled()
{
    groundFloor.SetWeight(0, indoorWorldSize);
    mezzanine.SetWeight(0, indoorWorldSize);
}

}
