#include "game/shell/streaming/world_edge_recovery.h"

#include "engine/data/scene_file.h"
#include "game/base/phone_notices.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/town/companions/drive_companions.h"
#include "game/town/errands.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "game/vehicles/vehicle_lift.h"

namespace KelboGame::Streaming {

using namespace Engine;

COMPONENT(WorldEdgeRecovery)

namespace {

// What the phone says.
constexpr const char *ahead = "Map edge ahead. Turn back.", *returned = "Returned to safe ground.";

constexpr double CheckInterval = 0.2;           // seconds
constexpr float Rearmed = 8;                    // metres inside the line from which a warning may come again
constexpr float Fallen = -10;                   // height below which nobody is on the ground any more
constexpr float BetweenLandings = 12;           // metres
constexpr float Upright = 0.9f;                 // cosine of the tilt
constexpr int CarWheels = 3, BikeWheels = 2;    // on the ground at least

}

void WorldEdgeRecovery::Started()
{
    errands = world.First<Town::Errands>();
    phone = world.First<PhoneNotices>();
    planner = world.First<Vehicles::VehicleRecoveryPlanner>();
}

void WorldEdgeRecovery::LateFrame()
{
    const double now = Clock().Unscaled();
    if (!player || Clock().scale <= 0 || now < nextCheck) return;
    nextCheck = now + CheckInterval;
    using Character::Busy;
    if (Character::Moment::Of(world).Is(Busy::Activity | Busy::Recovery | Busy::Repair)) return;
    Follow(errands ? errands->DrivingVehicle() : nullptr);
    Check();
}

void WorldEdgeRecovery::Follow(Vehicle* driven)
{
    if (vehicle.Get() == driven) return;
    vehicle = driven;
    body = driven ? driven->object.Get<Physics::Body>() : nullptr;
    lift = driven ? driven->object.Get<Vehicles::VehicleLift>() : nullptr;
    nextLanding = landingCount = 0;
    warned = false;
}

void WorldEdgeRecovery::Check()
{
    if (body ? body->Kinematic() : !player->Live()) return;
    const bool road = body && !(lift && lift->Boosting());
    const Vec3 at = body ? body->object.Position() : player->object.Position();
    const float edge = WorldEdge::Distance(at);
    Warn(edge, road ? std::min(warningDistance, RoadWarningDistance) : warningDistance);
    const float line = road ? std::min(returnDistance, WorldEdge::FoothillStart) : returnDistance;
    const bool fallen = at.y < Fallen && (body || edge > GroundedRecordingLimit);    // walkers see to it themselves
    if (edge >= line || fallen) {
        if (Return(road)) Notify(returned);
    } else if (body && edge < GroundedRecordingLimit) {
        const bool stands = vehicle->GroundedWheels() >= (vehicle->bike ? BikeWheels : CarWheels);
        if (stands && (body->object.Rotation() * Up).y > Upright) RememberLanding();
    }
}

void WorldEdgeRecovery::Warn(float edge, float line)
{
    if (edge < line - Rearmed) warned = false;
    if (warned || edge < line) return;
    warned = true;
    Notify(ahead);
}

bool WorldEdgeRecovery::Return(bool roadVehicle)
{
    if (!body) {
        player->Respawn();
        if (auto* companions = world.First<Town::DriveCompanions>())
            companions->StandBeside(player->object.WorldPlace());
        return true;
    }
    const Landing landing = TryFindReturnLanding(roadVehicle);
    if (!landing) return false;
    Vehicles::VehicleRecoveryPlanner::MoveVehicleToLanding(*vehicle, *landing);
    auto* orbit = player->orbit.Get();
    if (orbit && !orbit->InCabin()) orbit->SetHeading(Heading(landing->rotation * Forward), orbit->Pitch());
    errands->ClearRoadsideSuggestion();
    return true;
}

void WorldEdgeRecovery::RememberLanding()
{
    const Place now = body->object.WorldPlace();
    const std::size_t newest = (nextLanding + recentLandings.size() - 1) % recentLandings.size();
    if (landingCount > 0 && Distance(recentLandings[newest].position, now.position) < BetweenLandings) return;
    recentLandings[nextLanding] = {now.position, Turn(Heading(now.rotation * Forward), Up)};
    nextLanding = (nextLanding + 1) % recentLandings.size();
    landingCount = std::min(landingCount + 1, recentLandings.size());
}

void WorldEdgeRecovery::Notify(const char* text)
{
    notice = text;
    if (phone) phone->Notify(notice);
}

}
