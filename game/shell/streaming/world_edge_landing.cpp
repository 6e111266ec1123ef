#include "engine/physics/space.h"
#include "game/shell/streaming/world_edge_recovery.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

/// Where a vehicle lands that comes back from beyond the edge.
namespace KelboGame::Streaming {

using namespace Engine;

namespace {

// metres: from the edge back into the square, to both sides of that line, and along the road beside a return point
constexpr float NearbyDepths[] = {0, 4, 8, 12, 20, 28}, NearbyOffsets[] = {0, 4, -4, 8, -8, 12, -12};
constexpr float RoadsideOffsets[] = {0, 6, -6};
constexpr float Inside = 0.03f;                    // from the edge: he hasn't crossed it
constexpr float RayHeight = 12, RayLength = 15;    // the ground there lies near height 0
constexpr float AboveGround = 0.1f;

float Square(Vec3 v) { return Dot(v, v); }
float GroundSquare(Vec3 v) { return v.x * v.x + v.z * v.z; }

}

WorldEdgeRecovery::Landing WorldEdgeRecovery::TryFindFoothillLanding(const Vehicle& of, const Accepts& accepts) const
{
    const Landing near = TryFindNearbyLanding(of, accepts);
    return near ? near : TryFindRoadsideLanding(of, accepts);
}

WorldEdgeRecovery::Landing WorldEdgeRecovery::TryFindReturnLanding(bool roadVehicle) const
{
    if (roadVehicle)
        if (const Landing near = TryFindNearbyLanding(*vehicle, {})) return near;
    for (std::size_t back = 1; back <= landingCount; back++) {    // the newest first
        const std::size_t i = (nextLanding + recentLandings.size() - back) % recentLandings.size();
        if (const Landing landing = TryGetSupportedLanding(*vehicle, recentLandings[i])) return landing;
    }
    return TryFindRoadsideLanding(*vehicle, {});
}

/// The free spot nearest to it, looking back into the square.
WorldEdgeRecovery::Landing WorldEdgeRecovery::TryFindNearbyLanding(const Vehicle& of, const Accepts& accepts) const
{
    const Vec3 at = of.object.Position();
    const auto hold = [](float v) { return Hold(v, -GroundedRecordingLimit, GroundedRecordingLimit); };
    const Vec3 edge{hold(at.x), 0, hold(at.z)};
    if (GroundSquare(edge - at) < Inside * Inside) return {};
    const Quat inward = Turn(Heading(edge - at), Up);
    Landing found;
    float best = INFINITY;
    for (const float depth : NearbyDepths)
        for (const float offset : NearbyOffsets) {
            const Vec3 spot = edge + inward * Vec3{offset, 0, depth};
            const float square = GroundSquare(spot - at);
            if (square >= best || WorldEdge::Distance(spot) > GroundedRecordingLimit) continue;
            const Landing landing = Touchdown(of, {spot, inward});
            if (!landing || (accepts && !accepts(*landing))) continue;
            found = landing, best = square;
            if (depth == 0 && offset == 0) return found;
        }
    return found;
}

WorldEdgeRecovery::Landing WorldEdgeRecovery::Touchdown(const Vehicle& of, const Place& above) const
{
    const Physics::Hit ground =
        Physics::Space::Of(world).Ray(above.position + Up * RayHeight, -Up, RayLength, {Physics::AllLayers});
    if (!ground || ground.body) return {};
    const Place landing{ground.point + Up * AboveGround, above.rotation};
    return planner && planner->LandingClear(of, landing) ? Landing(landing) : Landing();
}

WorldEdgeRecovery::Landing WorldEdgeRecovery::TryGetSupportedLanding(const Vehicle& of, const Place& seed) const
{
    const auto ground = planner ? planner->Ground(seed.position, of) : std::nullopt;
    if (!ground) return {};
    Place landing = seed;
    landing.position.y = std::max(ground->y + AboveGround, seed.position.y);
    return planner->LandingClear(of, landing) ? Landing(landing) : Landing();
}

WorldEdgeRecovery::Landing WorldEdgeRecovery::TryFindRoadsideLanding(const Vehicle& of, const Accepts& accepts) const
{
    Landing found;
    float best = INFINITY;
    for (const Ref<Object>& point : roadsideReturns) {
        if (!point) continue;
        const float square = Square(point->Position() - of.object.Position());
        if (square >= best) continue;
        for (const float offset : RoadsideOffsets) {
            const Vec3 seed = point->Position() + point->Rotation() * Forward * offset;
            const Landing landing = TryGetSupportedLanding(of, {seed, point->Rotation()});
            if (!landing || (accepts && !accepts(*landing))) continue;
            found = landing, best = square;
            break;
        }
    }
    return found;
}

}
