#include "game/vehicles/front_plot_mud.h"

#include "engine/core/at_start.h"

#include <optional>
#include <stdexcept>

namespace KelboGame::Vehicles {

using Engine::Vec3;

namespace {

constexpr MudSurfaceMap::Area Field{-21, -82, 35.85f, 59.75f};
constexpr float Steep = 0.45f;    // of a normal's y: walls and banks hold no mud

struct Mud {
    Engine::Asset<FrontPlotMudSurface> surface;
    MudSurfaceMap map;
};

std::optional<Mud> mud;
bool attempted = false;    // once in a run, at the first question

const Engine::AtStart reset(Engine::AtStart::Reset, FrontPlotMud::Reset);

const Mud* Find()
{
    if (std::exchange(attempted, true)) return mud ? &*mud : nullptr;
    if (const auto surface = Engine::Load<FrontPlotMudSurface>("Offroad/FrontPlotMud"))
        mud.emplace(surface, MudSurfaceMap(surface->softness->bytes, FrontPlotMud::Width, FrontPlotMud::Height, Field));
    else Engine::Log::Warning("Front plot mud definition missing; normal vehicle handling retained.");
    return mud ? &*mud : nullptr;
}

struct Contact {
    const Mud* mud = nullptr;
    Vec3 local;
    float softness = 0;
};

Contact Touch(const Engine::Physics::Collider* collider, Vec3 point, Vec3 normal)
{
    if (!collider || !(normal.y > Steep) || !collider->Mesh() || collider->Body()) return {};
    const Mud* found = Find();
    if (!found || collider->Mesh().Get() != found->surface->ground.Get()) return {};
    const Vec3 local = collider->object.PointToLocal(point);
    return {found, local, found->map.Sample(local.x, local.z)};
}

}

MudSurfaceMap::MudSurfaceMap(std::string values, int width, int height, const Area& area)
    : values(std::move(values)), width(width), height(height), area(area)
{
    const auto sound = [](int side) { return side >= 2 && side <= 4096; };
    const auto finite = std::isfinite(area.minimumX) && std::isfinite(area.minimumZ) && std::isfinite(area.sizeX) &&
                        std::isfinite(area.sizeZ);
    if (!sound(width) || !sound(height) || this->values.size() != std::size_t(width) * std::size_t(height) || !finite ||
        area.sizeX <= 0 || area.sizeZ <= 0)
        throw std::invalid_argument("Invalid mud surface map");
}

float MudSurfaceMap::Sample(float x, float z) const
{
    const float u = (x - area.minimumX) / area.sizeX, v = (z - area.minimumZ) / area.sizeZ;
    if (!(u >= 0 && u <= 1 && v >= 0 && v <= 1)) return 0;    // nor for what is no number
    const float column = u * float(width - 1), row = v * float(height - 1);
    const int i = std::min(int(column), width - 2), j = std::min(int(row), height - 2);
    const float across = column - float(i), along = row - float(j);
    const float near = At(i, j) + across * (At(i + 1, j) - At(i, j));
    const float far = At(i, j + 1) + across * (At(i + 1, j + 1) - At(i, j + 1));
    return (near + along * (far - near)) / 255;
}

void FrontPlotMudSurface::Check()
{
    if (!ground) throw Engine::BadData("ground: there is none");
    if (!softness || softness->bytes.size() != std::size_t(FrontPlotMud::Width * FrontPlotMud::Height))
        throw Engine::BadData("softness: it must have " + std::to_string(FrontPlotMud::Width * FrontPlotMud::Height) +
                              " bytes");
    if (!std::isfinite(wetSurfaceHeight)) wetSurfaceHeight = FrontPlotMudSurface().wetSurfaceHeight;
}

float FrontPlotMud::Sample(const Engine::Physics::Collider* collider, Vec3 point, Vec3 normal)
{
    return Touch(collider, point, normal).softness;
}

Vec3 FrontPlotMud::SurfacePoint(const Engine::Physics::Hit& hit)
{
    Contact contact = Touch(hit.collider, hit.point, hit.normal);
    if (contact.softness <= 0) return hit.point;
    contact.local.y = std::max(contact.local.y + 0.03f, contact.mud->surface->wetSurfaceHeight + 0.015f);
    return hit.collider->object.ToWorld().Point(contact.local);
}

void FrontPlotMud::Reset()
{
    mud.reset();
    attempted = false;
}

}
