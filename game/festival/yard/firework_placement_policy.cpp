#include "game/festival/yard/firework_placement_policy.h"

#include "engine/maths/ground.h"
#include "engine/physics/collider.h"
#include "engine/physics/space.h"
#include "engine/render/interior.h"
#include "game/festival/fireworks/purchased_firework_handle.h"

namespace KelboGame::Festival {

using namespace Engine;

namespace {

constexpr const char* GoOutside = "Go outside to place";
constexpr const char* Uneven = "Choose a clear, flat outdoor spot";
constexpr const char* Ready = "Ready to place";

constexpr float Waist = 0.85f;                             // metres above the feet
constexpr float LeastReach = 0.82f, BeforeHim = 0.55f;     // metres ahead: from him; from him to the firework
constexpr float Aside = 0.12f, Above = 2, Depth = 5;       // metres: towards his right hand; of the ray to the ground
constexpr float LeastUpright = 0.94f;                      // height of the ground's normal
constexpr float Squats = 0.5f;                             // metres above or below his feet that his hand reaches
constexpr float Lift = 0.015f, Margin = 0.025f;            // metres above the ground; round the firework
constexpr float LeastHalf = 0.13f, LeastHeight = 0.15f;    // metres that are tested at least
constexpr float ProbeAbove = 0.25f, ProbeDepth = 0.5f, LargestStep = 0.08f;
constexpr float ArmHeight = 0.35f, ArmHalf = 0.1f;    // metres above the higher ground; his arm's thickness, halved

}

void FireworkPlacementPolicy::Configure(const Object* frame, std::vector<Box> rooms)
{
    houseFrame = frame;
    interiors = std::move(rooms);
}

bool FireworkPlacementPolicy::InsideMainHouse(Vec3 point) const
{
    if (houseFrame) point = houseFrame->PointToLocal(point);
    return std::ranges::any_of(interiors, [&](const Box& room) { return room.Contains(point); });
}

bool FireworkPlacementPolicy::Outdoors(Vec3 feet) const
{
    const Vec3 waist = feet + Up * Waist;
    return !InsideMainHouse(waist) && !InsideShop(waist);
}

bool FireworkPlacementPolicy::InsideShop(Vec3 point) const
{
    if (!houseFrame) return false;
    return std::ranges::any_of(houseFrame->world.All<Render::Interior>(), [&](const Render::Interior* of) {
        return &of->object != houseFrame.Get() && of->rooms && of->rooms->At(point) != Render::Rooms::Outdoors;
    });
}

FireworkPlacementPolicy::Spot FireworkPlacementPolicy::TryGround(const Object& player, Vec3 footprint,
                                                                 float aside) const
{
    const Vec3 here = player.Position();
    if (!Outdoors(here)) return {GoOutside};
    const Quat turn = Turn(aside, Up) * player.Rotation();
    const Vec3 ahead = Normal(Flat(turn * Forward));
    const auto& space = Physics::Space::Of(player.world);
    const auto ground = [](const Physics::Collider& c) { return !c.object.Above<PurchasedFireworkHandle>(); };
    const auto down = [&](Vec3 from, float depth) {
        return space.Ray(from, -Up, depth, {Physics::AllLayers, false, ground});
    };
    const auto level = [](const Physics::Hit& hit) { return hit && hit.normal.y >= LeastUpright; };

    const float reach = std::max(footprint.z / 2 + BeforeHim, LeastReach);
    const Physics::Hit floor = down(here + ahead * reach + turn * Right * Aside + Up * Above, Depth);
    if (!level(floor) || HeightBetween(floor.point, here) > Squats) return {Uneven};    // no counter, no table
    const Vec3 point = floor.point + Up * Lift;

    const Vec3 half{std::max(footprint.x / 2 + Margin, LeastHalf), std::max(footprint.y, LeastHeight) / 2,
                    std::max(footprint.z / 2 + Margin, LeastHalf)};
    for (const float across : {-1.f, 0.f, 1.f})
        for (const float along : {-1.f, 0.f, 1.f}) {
            const Vec3 probe = point + turn * Vec3{half.x * across, 0, half.z * along} + Up * ProbeAbove;
            if (InsideMainHouse(probe)) return {GoOutside};
            const Physics::Hit there = down(probe, ProbeDepth);
            if (!level(there) || HeightBetween(there.point, floor.point) > LargestStep) return {Uneven};
        }

    const auto stands = [&](const Physics::Collider& c) { return &c != floor.collider && !c.object.IsUnder(player); };
    const Place middle{point + Up * (half.y + Lift), turn};
    if (!space.Free(Physics::Volume::Box(middle, half), {Physics::AllLayers, false, stands})) return {Taken};

    // No arm reaches through a wall.
    const float height = std::max(here.y, point.y) + ArmHeight;
    const Vec3 shoulder{here.x, height, here.z}, way = Vec3{point.x, height, point.z} - shoulder;
    const auto stops = [&](const Physics::Collider& c) { return ground(c) && !c.object.IsUnder(player); };
    if (space.Sweep(Physics::Volume::Ball(shoulder, ArmHalf), Normal(way), Length(way),
                    {Physics::AllLayers, false, stops}))
        return {Taken};
    return {Ready, point, true};
}

}
