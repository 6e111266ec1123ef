#include "game/challenges/cleared_ground.h"

#include "engine/physics/body.h"
#include "game/town/companions/drive_companions.h"
#include "game/town/delivery_space.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Challenges {

using namespace Engine;
using Vehicles::CityVehicle;

namespace {

constexpr float Behind = 7, Ahead = 10, Aside = 6.5f;    // metres from him: the camera's view, and a car's length
constexpr float BeyondTarget = 2;
constexpr float Rows[] = {11, 15, 19}, Columns[] = {0, 4, -4, 8, -8};    // where they wait, behind him
constexpr float Watches = 8;                                             // the same for who came along

void Put(CityVehicle& vehicle, const Place& to)
{
    vehicle.object.SetPlace(to);
    auto& body = *vehicle.object.Get<Physics::Body>();
    body.SetVelocity({}), body.SetSpin({});
}

}

ClearedGround::ClearedGround(const ActivityPoint& spot)
{
    const Object& start = *spot.start;
    const float far = spot.finish ? start.PointToLocal(spot.finish->Position()).z + BeyondTarget : Ahead;
    const auto inTheWay = [&](Vec3 place) {
        const Vec3 at = start.PointToLocal(place);
        return std::fabs(at.x) <= Aside && at.z >= -Behind && at.z <= far;
    };
    auto* companions = start.world.First<Town::DriveCompanions>();
    if (const Object* who = companions ? companions->Company() : nullptr; who && inTheWay(who->Position()))
        companions->StandBeside({start.ToWorld().Point({0, 0, -Watches}), start.Rotation()});
    for (CityVehicle* vehicle : start.world.All<CityVehicle>()) {
        const Place from = vehicle->object.WorldPlace();
        if (vehicle->driver || !inTheWay(from.position)) continue;
        const auto waits = [&]() -> std::optional<Place> {
            for (const float row : Rows)
                for (const float column : Columns) {
                    Place to{start.ToWorld().Point({column, 0, -row}), start.Rotation()};
                    to.position.y = from.position.y;
                    if (Town::ClearDelivery(vehicle->object, to, &vehicle->object)) return to;
                }
            return {};
        }();
        if (!waits) continue;
        Put(*vehicle, *waits);
        moved.push_back({*vehicle, from});
    }
}

ClearedGround::~ClearedGround()
{
    for (const Moved& one : moved)
        if (one.vehicle && !one.vehicle->driver) Put(*one.vehicle, one.from);
}

}
