#include "engine/physics/walker.h"

#include "engine/data/scene_file.h"
#include "engine/physics/matter.h"

namespace Engine::Physics {

COMPONENT(Walker)

namespace {

constexpr float gap = 0.01f;           // that it keeps to all it meets
constexpr float longestPush = 0.1f;    // of one move, out of what has moved into it
constexpr float lightBody = 10;        // kg; what weighs less gives way: its body pushes that aside

/// One move, in the library's vectors. The capsule is wider by the gap, so that it stops where it should stand.
class Stride {
public:
    Stride(const Walker& walker, const Solid& self, const V3& ground)
        : ground(ground),
          at(self.pose.getOrigin()),
          walker(walker),
          self(self),
          leastUp(std::cos(walker.slopeLimit / DegreesPerRadian) - 0.001f)
    {}

    void Go(const V3& delta)
    {
        GetFree();
        if (delta.y() > 0) Vertically(delta.y());
        Across(V3(delta.x(), 0, delta.z()));
        if (delta.y() < 0) Vertically(delta.y());
    }

    Sides sides;
    V3 ground;    // its normal
    V3 at;        // the middle of the capsule
    std::size_t count = 0;
    Hit met[16];    // each collider once

private:
    struct Met {
        const Solid* solid = nullptr;
        V3 normal, point;
    };

    RoundBox Capsule() const
    {
        RoundBox capsule = RoundBox::Sphere(at, self.radius + gap);
        capsule.half = self.half;
        return capsule;
    }
    float Feet() const { return at.y() - self.half.y() - self.radius - gap; }
    bool Walkable(const V3& normal) const { return normal.y() >= leastUp; }
    static bool Stands(const Solid& solid)    // neither a person nor a thing that moves freely
    {
        return solid.form.kind != Shape::Walker && (!solid.rigid || solid.rigid->owner.Kinematic());
    }

    bool Stops(const Solid& solid) const
    {
        if (&solid == &self || solid.form.trigger || solid.owner.Leaving()) return false;
        if (solid.rigid && !Stands(solid) && solid.rigid->owner.Mass() < lightBody) return false;
        return self.matter.Meet(self, solid) && !solid.owner.object.IsUnder(walker.object);
    }

    /// The share of the move that is free. An overlap stops only what leads further in.
    float Reach(const V3& move, Met& first) const
    {
        const RoundBox capsule = Capsule();
        Meeting nearest;
        first.solid = nullptr;
        self.matter.Walk(Passage(at, move, capsule.Extent(), nearest.time), [&](const Solid& solid) {
            if (!Stops(solid)) return false;
            Meeting meeting = nearest;
            Way way = Sweep(capsule, move, solid, meeting);
            if (float depth; way == Way::Touching && Leave(capsule, solid, meeting.normal, depth) &&
                             meeting.normal.dot(move) < -Slack) {
                way = Way::Meets;
                meeting.time = 0, meeting.point = at - meeting.normal * self.radius;
            }
            if (way == Way::Meets) nearest = meeting, first.solid = &solid;
            return false;
        });
        if (first.solid) first.normal = nearest.normal, first.point = nearest.point;
        return nearest.time;
    }

    void Notice(const Met& by)
    {
        for (std::size_t i = 0; i < count; i++)
            if (met[i].collider == &by.solid->owner) return;
        if (count == std::size(met)) return;
        met[count++] = {
            &by.solid->owner, by.solid->rigid ? &by.solid->rigid->owner : nullptr, Out(by.point), Out(by.normal), 0, 0};
    }

    /// The round end meets an edge with a slanted normal. What counts is the surface behind the edge.
    bool Carries(const Met& by) const
    {
        if (Walkable(by.normal)) return true;
        if (by.normal.y() < 0.2f) return false;
        const V3 in = V3(-by.normal.x(), 0, -by.normal.z()).normalized();
        Meeting top;
        return Pierce(by.point + in * 0.01f + V3(0, 0.02f, 0), V3(0, -0.05f, 0), *by.solid, top) &&
               Walkable(top.normal);
    }

    /// Out of what has moved in, from floors upwards first. People don't push each other.
    void GetFree()
    {
        float left = longestPush;
        for (int round = 0; round < 4 && left > 0; round++) {
            const RoundBox capsule = Capsule();
            float up = 0;
            V3 away(0, 0, 0);
            const auto push = [&](const Solid& solid) {
                if (solid.form.kind == Shape::Walker || !Stops(solid) || !Touches(capsule, solid)) return false;
                Met by{&solid, {}, at};
                float depth;
                if (!Leave(capsule, solid, by.normal, depth)) return false;
                Notice(by);
                if (Walkable(by.normal)) up = std::max(up, depth / by.normal.y());
                else away += by.normal * depth;
                return false;
            };
            self.matter.Walk(Passage(at, V3(0, 0, 0), capsule.Extent(), 1.f), push);
            V3 out = up > 0 ? V3(0, up, 0) : away;
            const float length = out.length();
            if (length == 0) return;
            if (length > left) out *= left / length;
            at += out, left -= length;
        }
    }

    /// Sideways, along what stands in the way, up and down slopes, and over steps.
    void Across(V3 left)
    {
        walls = 0;
        rises = false;
        for (int round = 0; round < 8 && left.length2() > 1e-10f; round++) {
            V3 way;
            if (!Choose(left, way)) return;
            Met by;
            const float share = Reach(way, by);
            at += way * share;
            left *= 1 - share;
            if (!by.solid) return;
            Notice(by);
            if (share * way.length() > 0.001f) walls = 0;    // it has left those behind
            if (Walkable(by.normal)) {
                ground = by.normal, rises = true;
                continue;
            }
            if (Stands(*by.solid) && by.normal.y() > -0.01f && Climb(left)) continue;
            sides.side = true;
            if (walls < std::size(wall)) wall[walls++] = by.normal;
        }
    }

    /// The way nearest to the wish that leads into no wall. It stays on the ground, so what leans over a slope or out of
    /// a wall below it pushes aside, and not only down or up.
    bool Choose(const V3& wish, V3& way)
    {
        V3 slope = V3(ground.x(), 0, ground.z()) / ground.y();    // down along it
        if (!rises && slope.dot(wish) < 0) slope.setZero();
        V3 normals[std::extent_v<decltype(wall)>];
        for (std::size_t i = 0; i < walls; i++) {
            const V3 flat = V3(wall[i].x(), 0, wall[i].z()) - slope * wall[i].y();
            normals[i] = flat.length2() > 1e-8f ? flat.normalized() : V3(0, 0, 0);
        }
        const auto fits = [&](const V3& v) {
            return std::all_of(normals, normals + walls, [&](const V3& n) { return n.dot(v) > -1e-5f; });
        };
        way.setZero();
        if (fits(wish)) way = wish;
        else
            for (std::size_t i = 0; i < walls; i++) {
                const V3 along = wish - normals[i] * normals[i].dot(wish);
                if (along.length2() > way.length2() && fits(along)) way = along;
            }
        if (way.length2() < 1e-10f) return false;
        way.setY(-slope.dot(way));
        return true;
    }

    bool Climb(V3& left)
    {
        const V3 start = at, ahead = left.length() < 0.01f ? left.normalized() * 0.01f : left;
        const float floor = Feet();
        Met by;
        V3 up(0, walker.stepHeight + 0.001f, 0);
        up *= Reach(up, by);
        at += up;
        const float share = Reach(ahead, by);
        at += ahead * share;
        const float down = Reach(-up, by);
        at -= up * down;
        if (share > 0 && by.solid && Stands(*by.solid) && Carries(by) && at.y() > start.y() &&
            by.point.y() - floor < walker.stepHeight + 0.005f) {
            left *= 1 - share;
            return true;
        }
        at = start;
        return false;
    }

    void Vertically(float way)
    {
        const float start = at.y();
        V3 left(0, way, 0);
        for (int round = 0; round < 4 && left.length2() > 1e-10f; round++) {
            Met by;
            const float share = Reach(left, by);
            at += left * share;
            if (!by.solid) return;
            Notice(by);
            if (way > 0) {
                sides.above = true;
                return;
            }
            if (Carries(by)) {
                sides.below = true;
                ground = Walkable(by.normal) ? by.normal : V3(0, 1, 0);
                return;
            }
            left *= 1 - share;    // too steep to stand on: glide
            left -= by.normal * by.normal.dot(left);
        }
        if (start - at.y() < -way * 0.1f) sides.below = true;    // wedged in
    }

    const Walker& walker;
    const Solid& self;
    const float leastUp;    // of the normals that it can stand on
    V3 wall[6];
    std::size_t walls = 0;
    bool rises = false;    // the ground was met in this move, so it may lead up
};

}

Walker::Walker()
{
    kind = Shape::Walker;
    radius = 0.3f, height = 1.8f;
}

Sides Walker::Move(Vec3 delta)
{
    if (!Live() || !std::isfinite(Dot(delta, delta))) return sides = {};
    Matter& matter = solid->matter;
    matter.Refresh();
    const V3 from = solid->pose.getOrigin();
    Stride stride(*this, *solid, In(sides.below ? ground : Up));
    stride.Go(In(delta));
    sides = stride.sides;
    ground = Out(stride.ground);
    if (stride.at != from) {
        walking = true;
        object.SetPosition(object.Position() + Out(stride.at - from));
        matter.Walked(*solid, In(object.ToWorld().Point(centre)));
        walking = false;
    }
    const Sides reached = sides;
    for (std::size_t i = 0; i < stride.count; i++)
        Tell(object, "Bumped", [&](Listener& listener) { listener.Bumped(stride.met[i]); });
    return reached;
}

void Walker::Moved()
{
    if (!walking) Collider::Moved();
}

}
