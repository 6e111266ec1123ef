#include "game/town/services/stage_hold.h"

#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::Town {

using namespace Engine;

float DistanceToFit(std::span<const Vec3> corners, Vec3 middle, Vec3 towards, float fieldOfView, float aspect,
                    Vec2 shares)
{
    const Vec3 right = Normal(Cross(towards, Up)), up = Cross(right, towards);
    const float half = std::tan(fieldOfView / DegreesPerRadian / 2);
    float distance = 0;
    for (const Vec3 corner : corners) {
        const Vec3 way = corner - middle;
        distance = std::max({distance, std::fabs(Dot(way, right)) / (half * aspect * shares.x) + Dot(way, towards),
                             std::fabs(Dot(way, up)) / (half * shares.y) + Dot(way, towards)});
    }
    return distance;
}

float DistanceToFit(const Box& thing, Vec3 middle, Vec3 towards, float fieldOfView, float aspect, Vec2 shares)
{
    std::array<Vec3, 8> corners;
    for (std::size_t i = 0; i < corners.size(); i++) {
        const auto side = [i](int bit) { return i >> bit & 1 ? 1.f : -1.f; };
        corners[i] = thing.centre + thing.half * Vec3{side(0), side(1), side(2)};
    }
    return DistanceToFit(corners, middle, towards, fieldOfView, aspect, shares);
}

BorrowedView::Shot BeforeWalls(World& world, Vec3 at, Vec3 from, float fieldOfView)
{
    constexpr float Off = 0.3f, Nearest = 1.2f, Widest = 78;    // metres from the wall; from what is seen; degrees
    const auto wall = [](const Physics::Collider& c) {
        return !c.Body() && !c.object.Above<Character::ThirdPersonMotor>();
    };
    const float distance = Distance(at, from);
    const Vec3 way = Normal(from - at);
    const Physics::Hit hit = Physics::Space::Of(world).Ray(at, way, distance + Off, {Physics::AllLayers, false, wall});
    if (!hit) return {from, at, fieldOfView};
    const float left = std::max(hit.distance - Off, Nearest);
    const float half = std::tan(fieldOfView / DegreesPerRadian / 2) * distance / left;
    return {at + way * left, at, std::min(2 * std::atan(half) * DegreesPerRadian, std::max(Widest, fieldOfView))};
}

}
