#include "game/town/vehicle_speedometer.h"

#include <array>

namespace KelboGame::Town {

using namespace Engine;
using Ui::MeshMaker;

namespace {

constexpr float Fast = 0.9f;    // share of the redline from which the arc warns
constexpr Colour Calm{0.36f, 0.9f, 0.69f, 1}, Warning{1, 0.25f, 0.19f, 1};
constexpr Colour Needle{1, 0.24f, 0.16f, 1}, Hub{0.9f, 0.92f, 0.93f, 1}, Axle{0.16f, 0.18f, 0.2f, 1};
constexpr float FinestSpeed = 0.001f, FinestRpm = 0.002f;    // shares that are worth a new picture

constexpr Vec2 Middle{0, VehicleSpeedometer::Centre};

void Quad(MeshMaker& mesh, const std::array<Vec2, 4>& at, const Colour& colour)
{
    const auto first = mesh.Corner(at[0], colour);
    for (std::size_t i = 1; i < 4; i++) mesh.Corner(at[i], colour);
    mesh.Triangle(first, first + 1, first + 2);
    mesh.Triangle(first, first + 2, first + 3);
}

void Arc(MeshMaker& mesh, float outer, float inner, float start, float end, const Colour& colour, int steps)
{
    const auto at = [&](float radius, int i) {
        return Middle + VehicleSpeedometer::Point(radius, start + (end - start) * float(i) / float(steps));
    };
    for (int i = 0; i < steps; i++)
        Quad(mesh, {at(inner, i), at(inner, i + 1), at(outer, i + 1), at(outer, i)}, colour);
}

}

Vec2 VehicleSpeedometer::Point(float radius, float degrees)
{
    const float a = degrees / DegreesPerRadian;
    return Vec2{std::cos(a), std::sin(a)} * radius;
}

void VehicleSpeedometer::SetValues(float kph, float engineRpm, float redline, float maxSpeed)
{
    const float newSpeed = Hold01(kph / std::max(maxSpeed, 1.f)), newRpm = Hold01(engineRpm / std::max(redline, 1.f));
    if (std::fabs(newSpeed - speed) < FinestSpeed && std::fabs(newRpm - rpm) < FinestRpm && maxSpeed == limit) return;
    speed = newSpeed, rpm = newRpm, limit = maxSpeed;
    Redraw();
}

void VehicleSpeedometer::Fill(MeshMaker& mesh)
{
    if (rpm > 0) Arc(mesh, 103, 100, Angle(0), Angle(rpm), rpm > Fast ? Warning : Calm, 80);
    for (int k = 0; k <= 40; k++) {
        const bool major = k % 5 == 0;
        const float angle = Angle(float(k) / 40);
        const Vec2 side = Point(major ? 0.9f : 0.45f, angle + 90);
        const Vec2 low = Middle + Point(major ? 82 : 87, angle), high = Middle + Point(91, angle);
        Quad(mesh, {low - side, low + side, high + side, high - side}, {0.92f, 0.96f, 0.96f, major ? 0.95f : 0.4f});
    }
    const float angle = Angle(speed);
    const Vec2 back = Middle + Point(-9, angle), side = Point(3, angle + 90);
    const auto first = mesh.Corner(back - side, Needle);
    for (const Vec2 at : {back + side, Middle + Point(83, angle)}) mesh.Corner(at, Needle);
    mesh.Triangle(first, first + 1, first + 2);
    Arc(mesh, 7, 0, 0, 360, Hub, 24);
    Arc(mesh, 4, 0, 0, 360, Axle, 24);
}

}
