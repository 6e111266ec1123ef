#include "game/street/traffic/traffic_agent.h"
#include "game/vehicles/lights/vehicle_lights.h"

/// What it tells others with its lamps. Headlights and brakes need nobody.
namespace KelboGame::Street {

using namespace Engine;
using Vehicles::VehicleSignal;

namespace {

constexpr float Announces = 18;    // metres before the end of a lane
constexpr float Turn = 22;         // degrees; less is straight on

}

void TrafficAgent::PickSignal() { signalsThisTurn = chance.Share() < Nature().signals; }

void TrafficAgent::UpdateSignal()
{
    if (state == TrafficState::CollisionStop) return Signal(VehicleSignal::Hazard);
    if (!signalsThisTurn || exitLane < 0 || (!joining && LeftOnLane() >= Announces)) return Signal(VehicleSignal::Off);
    const Vec3 now = Lane().Sample(Lane().Length()).forward, next = traffic->Lane(exitLane).Sample(0).forward;
    const float angle = SignedAngle(now, next, Up);
    Signal(angle > Turn ? VehicleSignal::Right : angle < -Turn ? VehicleSignal::Left : VehicleSignal::Off);
}

void TrafficAgent::Signal(VehicleSignal wanted)
{
    if (lamps && lamps->Signal != wanted) lamps->SetSignal(wanted);
}

}
