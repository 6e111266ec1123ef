#include "engine/physics/space.h"

#include "engine/core/log.h"
#include "engine/physics/joint.h"
#include "engine/physics/matter.h"
#include "engine/physics/watchers.h"

namespace Engine::Physics {

namespace {

constexpr float whole = 1;

RoundBox In(const Volume& volume)
{
    RoundBox box = RoundBox::Box(Physics::In(volume.place), Physics::In(volume.half));
    box.radius = volume.radius;
    return box;
}

bool Takes(const Among& among, const Solid& solid)
{
    const Collider& collider = solid.owner;
    return among.layers >> (collider.object.layer & 31) & 1 && (among.triggers || !solid.form.trigger) &&
           !collider.Leaving() && among.filter.Takes(collider);
}

Hit Found(const Solid& solid, const Meeting& meeting, float length)
{
    return {&solid.owner,          solid.rigid ? &solid.rigid->owner : nullptr,
            Out(meeting.point),    Out(meeting.normal),
            meeting.time * length, 0};
}

template<class F> void Walk(const Matter& matter, const Among& among, const Passage& passage, const F& visit)
{
    if (!matter.Walk(passage, visit) && among.triggers) matter.triggers.Walk(passage, visit);
}

/// What a sweep touches before it starts: the way out counts, and how far.
Hit Touched(const RoundBox& volume, const Solid& solid)
{
    Hit hit = Found(solid, {0, V3(0, 1, 0), Closest(volume.centre, solid)}, 0);
    V3 out(0, 1, 0);
    Leave(volume, solid, out, hit.depth);
    hit.normal = Out(out);
    return hit;
}

/// Keeps the nearest hits that fit, in their order.
class Nearest {
public:
    explicit Nearest(std::span<Hit> hits) : hits(hits) {}

    void Add(const Hit& hit, float& limit, float length)
    {
        if (count == hits.size() && hit.distance >= hits[count - 1].distance) return;
        std::size_t place = count < hits.size() ? count++ : count - 1;
        for (; place > 0 && hits[place - 1].distance > hit.distance; place--) hits[place] = hits[place - 1];
        hits[place] = hit;
        if (count == hits.size()) limit = std::min(limit, hits[count - 1].distance / length);
    }
    std::size_t count = 0;

private:
    std::span<Hit> hits;
};

}

Space::Space(World& world) : world(world), matter(std::make_unique<Matter>()) {}
Space::~Space() = default;

Hit Space::Ray(Vec3 from, Vec3 direction, float length, const Among& among) const
{
    matter->Refresh();
    const V3 start = Physics::In(from), move = Physics::In(Normal(direction) * length);
    Meeting nearest;
    const Solid* met = nullptr;
    Walk(*matter, among, Passage(start, move, V3(0, 0, 0), nearest.time), [&](const Solid& solid) {
        if (Takes(among, solid) && Pierce(start, move, solid, nearest)) met = &solid;
        return false;
    });
    return met ? Found(*met, nearest, length) : Hit{};
}

std::size_t Space::Rays(Vec3 from, Vec3 direction, float length, const Among& among, std::span<Hit> found) const
{
    if (found.empty()) return 0;
    matter->Refresh();
    const V3 start = Physics::In(from), move = Physics::In(Normal(direction) * length);
    Nearest nearest(found);
    float limit = 1;
    Walk(*matter, among, Passage(start, move, V3(0, 0, 0), limit), [&](const Solid& solid) {
        Meeting meeting{limit, {}, {}};
        if (Takes(among, solid) && Pierce(start, move, solid, meeting))
            nearest.Add(Found(solid, meeting, length), limit, length);
        return false;
    });
    return nearest.count;
}

void Space::Rays(Vec3 from, Vec3 direction, float length, const Among& among, std::vector<Hit>& all) const
{
    std::size_t count = all.size();
    do all.resize(std::max<std::size_t>(16, count * 2));
    while ((count = Rays(from, direction, length, among, std::span(all))) == all.size());
    all.resize(count);
}

Hit Space::Sweep(const Volume& volume, Vec3 direction, float length, const Among& among) const
{
    matter->Refresh();
    const RoundBox start = In(volume);
    const V3 move = Physics::In(Normal(direction) * length);
    Meeting nearest;
    const Solid* met = nullptr;
    Walk(*matter, among, Passage(start.centre, move, start.Extent(), nearest.time), [&](const Solid& solid) {
        Meeting meeting = nearest;
        if (Takes(among, solid) && Physics::Sweep(start, move, solid, meeting) == Way::Meets)
            nearest = meeting, met = &solid;
        return false;
    });
    return met ? Found(*met, nearest, length) : Hit{};
}

std::size_t Space::Sweeps(const Volume& volume, Vec3 direction, float length, const Among& among,
                          std::span<Hit> found) const
{
    if (found.empty()) return 0;
    matter->Refresh();
    const RoundBox start = In(volume);
    const V3 move = Physics::In(Normal(direction) * length);
    Nearest nearest(found);
    float limit = 1;
    Walk(*matter, among, Passage(start.centre, move, start.Extent(), limit), [&](const Solid& solid) {
        Meeting meeting{limit, {}, {}};
        if (!Takes(among, solid)) return false;
        const Way way = Physics::Sweep(start, move, solid, meeting);
        if (way == Way::Touching) nearest.Add(Touched(start, solid), limit, length);
        if (way == Way::Meets) nearest.Add(Found(solid, meeting, length), limit, length);
        return false;
    });
    return nearest.count;
}

std::size_t Space::Touching(const Volume& volume, const Among& among, std::span<Collider*> found) const
{
    if (found.empty()) return 0;
    matter->Refresh();
    const RoundBox core = In(volume);
    std::size_t count = 0;
    Walk(*matter, among, Passage(core.centre, V3(0, 0, 0), core.Extent(), whole), [&](const Solid& solid) {
        if (Takes(among, solid) && Touches(core, solid)) found[count++] = &solid.owner;
        return count == found.size();
    });
    return count;
}

bool Space::Free(const Volume& volume, const Among& among) const
{
    Collider* any;
    return Touching(volume, among, {&any, 1}) == 0;
}

WayOut Space::Separation(const Collider& a, const Place& placeOfA, const Collider& b, const Place& placeOfB) const
{
    matter->Refresh();
    if (!a.solid || !b.solid) return {};    // neither has ever been in play
    const auto moved = [](const Solid& solid, const Place& place) {
        const btTransform inObject = Physics::In(solid.owner.object.WorldPlace()).inverseTimes(solid.pose);
        return Physics::In(place) * inObject;
    };
    const btTransform there = b.solid->pose;
    b.solid->pose = moved(*b.solid, placeOfB);
    WayOut way;
    V3 direction(0, 0, 0);
    if (Leave(a.solid->Core(moved(*a.solid, placeOfA)), *b.solid, direction, way.depth)) way.direction = Out(direction);
    b.solid->pose = there;
    return way;
}

void Space::Ignore(Collider& a, Collider& b, bool on) { matter->Ignore(matter->Know(a), matter->Know(b), on); }

bool Space::Ignored(const Collider& a, const Collider& b) const
{
    if (a.solid && b.solid) return !matter->Meet(*a.solid, *b.solid);
    return !(matter->layers[a.object.layer & 31] >> (b.object.layer & 31) & 1);
}

void Space::LayersMeet(int a, int b, bool on)
{
    for (const auto& [x, y] : {std::pair(a, b), std::pair(b, a)})
        on ? matter->layers[x] |= 1u << y : matter->layers[x] &= ~(1u << y);
}

/// Hooks of the coming steps see the true places again.
void Space::Sample()
{
    matter->Refresh();
    matter->MeasurePace(std::exchange(frame, world.clock.Delta()));
    if (world.clock.Physics() + Clocks::StepLength > world.clock.Now()) return;
    matter->drawn = 1;
    for (Rigid* rigid : matter->Bodies())
        if (!(rigid->before == rigid->now)) matter->Write(*rigid, rigid->now);
}

void Space::Interpolate()
{
    matter->Refresh();
    const float share = matter->drawn = float((world.clock.Now() - world.clock.Physics()) / Clocks::StepLength);
    for (Rigid* rigid : matter->Bodies()) {
        if (!rigid->owner.interpolated || rigid->before == rigid->now) continue;
        const Place before = Out(rigid->before), now = Out(rigid->now);
        matter->Write(*rigid, Physics::In(Place{Lerp(before.position, now.position, share),
                                                Slerp(before.rotation, now.rotation, share)}));
    }
}

namespace {

void Report(const Touch& touch, const Touch::Side& own, const Touch::Side& other, float sign)
{
    if (!own.collider || !other.collider) return;    // one of them is gone by now
    Contact::Point points[std::extent_v<decltype(touch.points)>];
    for (std::size_t i = 0; i < touch.count; i++) points[i] = {touch.points[i].point, touch.points[i].normal * sign};
    const Contact contact{
        *own.collider, *other.collider, other.body.Get(), touch.velocity * sign, {points, touch.count}};
    Tell(own.body ? own.body->object : own.collider->object, "Touched",
         [&](Listener& listener) { listener.Touched(contact); });
}

}

void Space::Solve()
{
    if (const auto* watchers = world.Made<Watchers>()) matter->watchers = watchers->eyes;
    matter->Step(Physics::In(gravity));
    for (const Touch& touch : matter->Touches()) {
        Report(touch, touch.first, touch.second, 1);
        Report(touch, touch.second, touch.first, -1);
    }
    const std::vector<Ref<Joint>> broken(matter->Broken().begin(), matter->Broken().end());
    for (const Ref<Joint>& joint : broken)
        if (joint) Tell(joint->object, "JointBroken", [&](Listener& listener) { listener.JointBroken(*joint); });
    TellTriggers();
}

void Space::TellTriggers()
{
    std::vector<std::pair<Ref<Collider>, Ref<Collider>>> inside;
    const auto hears = [](const auto& component) { return dynamic_cast<Listener*>(component.get()); };
    for (const Rigid* rigid : matter->Bodies()) {    // there are far fewer of them than triggers
        if (rigid->owner.Kinematic()) continue;
        for (const Solid* solid : rigid->solids) {
            if (!solid->shape || !solid->IsFound()) continue;
            const Passage passage(solid->Reach().Center(), V3(0, 0, 0), solid->Reach().Extents(), whole);
            matter->triggers.Walk(passage, [&](const Solid& trigger) {
                if (!matter->Meet(trigger, *solid)) return false;
                if (std::ranges::none_of(trigger.owner.object.Components(), hears)) return false;
                if (trigger.Plain() ? Touches(trigger.Core(trigger.pose), *solid)
                                    : Touches(solid->Core(solid->pose), trigger))
                    inside.emplace_back(trigger.owner, solid->owner);
                return false;
            });
        }
    }
    for (const auto& [trigger, other] : inside)
        if (trigger && other) {
            Collider& who = *other;
            Tell(trigger->object, "Inside", [&](Listener& listener) { listener.Inside(who); });
        }
}

}
