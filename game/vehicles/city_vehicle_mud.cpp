#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/front_plot_mud.h"

namespace KelboGame::Vehicles {

using Engine::Vec3;
using Engine::Physics::Footing;

namespace {

constexpr float Deep = 0.45f;           // a softness in which wheels spin
constexpr float GripFollows = 0.22f;    // seconds

}

bool CityVehicle::InMud() const { return driver && !bike && profile->mud >= 0; }

void CityVehicle::Wade(std::size_t index, const Footing& ground, float dt)
{
    Engine::Physics::Wheel& wheel = *wheels[index];
    Corner& corner = corners[index];
    corner.softness = ground ? FrontPlotMud::Sample(ground.collider, ground.point, ground.normal) : 0;
    corner.softness = MudContactRules::Unit(corner.softness);
    const Vec3 slide = ground ? Engine::OnPlane(body->VelocityAt(ground.point), ground.normal) : Vec3{};
    const float speed = Length(slide), tread = wheel.Rpm() * wheel.radius * float(M_PI) / 30;
    const MudResponse mud =
        MudContactRules::Evaluate(bool(ground), corner.softness, profile->mud, ground.load, speed, tread);

    corner.mudGrip = MudContactRules::Blend(corner.mudGrip, mud.gripScale, dt, GripFollows);
    if (std::fabs(corner.mudGrip - 1) < 0.0001f) corner.mudGrip = 1;
    wheel.forward.stiffness *= corner.mudGrip, wheel.sideways.stiffness *= corner.mudGrip;
    mudSoftness = std::max(mudSoftness, corner.softness), mudSpray = std::max(mudSpray, mud.spray);
    if (corner.softness > 0 && speed > 0.01f && mud.resistanceNewtons > 0) {
        const float stops = speed * body->Mass() / dt / float(wheels.size());    // this wheel's share
        body->PushAt(ground.point, slide * (-std::min(mud.resistanceNewtons, stops) / speed));
    }
    if (corner.softness < Deep || !Driven(index)) return;
    mudTrial.inMud = true;
    mudTrial.speed = std::max(mudTrial.speed, std::fabs(tread));
}

float CityVehicle::WheelMudSoftness(std::size_t wheel) const
{
    return driver && wheel < corners.size() ? corners[wheel].softness : 0;
}

void CityVehicle::LeaveMud()
{
    for (Corner& corner : corners) corner.softness = 0, corner.mudGrip = 1;
    mudSoftness = mudSpray = 0;
    mudStuck.Reset();
}

}
