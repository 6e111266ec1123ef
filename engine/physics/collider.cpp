#include "engine/physics/collider.h"

#include "engine/data/scene_file.h"
#include "engine/physics/matter.h"
#include "engine/physics/space.h"

namespace Engine::Physics {

COMPONENT(Collider)

void Surface::Check() const
{
    const auto known = [&](int corner) { return corner >= 0 && std::size_t(corner) < points.size(); };
    if (points.size() < 3 || corners.size() % 3) throw BadData("a surface has three corners for each triangle");
    if (!std::all_of(corners.begin(), corners.end(), known)) throw BadData("a corner of the surface has no point");
}

Collider::Collider() = default;
Collider::~Collider() = default;

void Collider::Enabled()
{
    Matter& matter = *Space::Of(world).matter;
    matter.Changed(matter.Know(*this));
}

void Collider::Disabled() { solid->matter.Leave(*solid); }

/// Whoever says goodbye may still move what goes with him: it must not come back.
void Collider::Moved()
{
    if (solid && Live() && !Leaving() && !solid->matter.Writes(*solid)) solid->matter.Changed(*solid);
}

void Collider::Reshape()
{
    if (solid && Live() && !Leaving()) solid->matter.Changed(*solid);
}

void Collider::SetTrigger(bool on) { trigger = on, Reshape(); }
void Collider::SetMeetsWalkers(bool on) { meetsWalkers = on, Reshape(); }

void Collider::SetBox(Vec3 to, Vec3 middle)
{
    kind = Shape::Box, size = to, centre = middle;
    Reshape();
}

void Collider::SetBall(float to, Vec3 middle)
{
    kind = Shape::Ball, radius = to, centre = middle;
    Reshape();
}

void Collider::SetCapsule(float thick, float high, Vec3 middle)
{
    if (kind != Shape::Walker) kind = Shape::Capsule;
    radius = thick, height = high, centre = middle;
    Reshape();
}

void Collider::SetMesh(Asset<Surface> surface)
{
    kind = Shape::Mesh, mesh = std::move(surface);
    Reshape();
}

void Collider::SetHull(Asset<Surface> surface)
{
    kind = Shape::Hull, mesh = std::move(surface);
    Reshape();
}

Body* Collider::Body() const { return kind == Shape::Walker ? nullptr : object.Above<Physics::Body>(); }

const Solid* Collider::Here() const
{
    if (!solid) return nullptr;
    solid->matter.Refresh();
    return solid->IsFound() ? solid.get() : nullptr;
}

Box Collider::Bounds() const
{
    const Solid* here = Here();
    if (!here) return {object.ToWorld().Point(centre), {}};
    return {Out(here->Reach().Center()), Out(here->Reach().Extents())};
}

Hit Collider::Ray(Vec3 from, Vec3 direction, float length) const
{
    const Solid* here = Here();
    Meeting meeting;
    if (!here || !Pierce(In(from), In(Normal(direction) * length), *here, meeting)) return {};
    return {&solid->owner, Body(), Out(meeting.point), Out(meeting.normal), meeting.time * length, 0};
}

Vec3 Collider::Closest(Vec3 point) const
{
    const Solid* here = Here();
    return here ? Out(Physics::Closest(In(point), *here)) : object.ToWorld().Point(centre);
}

}
