#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "engine/render/camera.h"
#include "game/character/orbit_camera.h"
#include "game/character/pavement_walker.h"
#include "game/character/posts.h"
#include "game/character/third_person_motor.h"

#include <array>

/// What stands between the camera and whom it follows, and whom it must not see from too near.
namespace KelboGame::Character {

using Engine::Ease;
using Engine::Vec3;
using Engine::Physics::Collider;
using Engine::Physics::Hit;
using Engine::Physics::Shape;
using Engine::Physics::Space;
using Engine::Physics::Volume;
using Engine::Render::Drawable;

namespace {

constexpr std::uint32_t Solids = Engine::Physics::VisibleLayers & ~(1u << PostLayer);
constexpr float KeepsOff = 0.08f;                      // metres
constexpr float Glimpse = 0.08f, Foresight = 0.41f;    // seconds
constexpr float Stands = 0.02f, Rests = 0.5f;          // metres and degrees a second
constexpr float DrawsIn = 5, DrawsInGently = 1;        // metres a second
constexpr float Along = -0.05f;                        // of a way that leads along a wall: part of it into that
constexpr float BeforeSight = 1.3f;                    // metres round it, where somebody's head would hide a sight
constexpr float Slight = 0.05f;                        // metres of a rise that isn't worth it
constexpr float SideGives = 0.055f;                    // metres for each degree that something is off the line of sight

}

/// What is in the way now counts at once. What will be there in a moment, or may be after a turn, draws the camera in
/// before, so that it doesn't jump at every door frame and corner. People only draw it in gently: most of them just pass.
void OrbitCamera::KeepClear()
{
    const float dt = Clock().Delta(), allowed = Room(followPivot, Back(yaw));
    float soon = allowed;
    const bool moves = Length(pivotSpeed) > Stands || std::fabs(yawSpeed) > Rests;
    for (float ahead = Glimpse; moves && ahead < Foresight; ahead += Glimpse)
        soon = std::min(soon, Room(PivotIn(ahead), Back(yaw + yawSpeed * ahead)) + DrawsIn * (ahead - Glimpse));
    for (const float side : {-25.f, -12.f, 12.f, 25.f})
        if (!Lies()) soon = std::min(soon, Room(followPivot, Back(yaw + side)) + SideGives * std::fabs(side));
    const float beforePeople = Room(followPivot, Back(yaw), true);
    if (soon < currentDistance) currentDistance = std::max(soon, currentDistance - DrawsIn * dt);
    else if (beforePeople < currentDistance)
        currentDistance = std::max(beforePeople, currentDistance - DrawsInGently * dt);
    else currentDistance += (std::min(soon, beforePeople) - currentDistance) * Ease(8, dt);
    currentDistance = std::min(currentDistance, allowed);
}

float OrbitCamera::Room(Vec3 pivot, Vec3 back, bool people) const
{
    const float free = ClearWay(pivot, back, framingDistance, people);
    return free < framingDistance ? std::max(free - KeepsOff, NearestView) : framingDistance;
}

/// How far a ball comes before it meets something that isn't the target's own.
float OrbitCamera::ClearWay(Vec3 from, Vec3 direction, float length, bool people) const
{
    std::array<Hit, 32> hits;
    const auto other = [&](const Collider& collider) {
        return !IsOwn(collider.object) && (people || collider.Form() != Shape::Walker) &&
               (!collider.Trigger() || collider.object.layer == LeafLayer);
    };
    const std::size_t count =
        Space::Of(world).Sweeps(Volume::Ball(from, radius), direction, length, {Solids, true, other}, hits);
    for (std::size_t i = 0; i < count; i++) {
        const bool leaves =
            hits[i].depth > 0 && Dot(direction, hits[i].normal) > Along;    // it only touches what is behind or beside
        if (!leaves) length = std::min(length, hits[i].distance);
    }
    return length;
}

/// How much of that rise leaves him in view, when he stands beyond a door.
float OrbitCamera::BelowLintel(Vec3 eye, float rise) const
{
    const auto hides = [&](const Collider& other) { return !IsOwn(other.object) && other.Form() != Shape::Walker; };
    for (int tries = 0; tries < 3 && rise > Slight; tries++, rise /= 2) {
        const Vec3 way = eye + Engine::Up * rise - followPivot;
        if (!Space::Of(world).Ray(followPivot, Engine::Normal(way), Length(way), {Solids, false, hides})) return rise;
    }
    return 0;
}

/// Where he will be if he goes on like this. Open doors don't stop him.
Vec3 OrbitCamera::PivotIn(float seconds) const
{
    const Vec3 way = pivotSpeed * seconds;
    const auto stops = [&](const Collider& other) { return !IsOwn(other.object) && other.Form() != Shape::Walker; };
    const Hit wall = Space::Of(world).Sweep(Volume::Ball(followPivot, radius), Engine::Normal(way), Length(way),
                                            {Solids, false, stops});
    return followPivot + Engine::Normal(way) * (wall ? wall.distance : Length(way));
}

bool OrbitCamera::IsOwn(const Engine::Object& other) const
{
    return other.IsUnder(*target) || (motor && other.IsUnder(motor->object));
}

void OrbitCamera::UpdateTargetVisibility()
{
    if (vehicle) return own.Lift();
    const float hide = std::max(avatarHideDistance, 0.1f), reveal = std::max(avatarRevealDistance, hide + 0.1f);
    const bool under = pitch < -65 && head && Engine::Distance(head->Position(), object.Position()) < 0.8f;
    const float apart = Engine::Distance(object.Position(), followPivot);
    if (!under && apart >= (own.Covers() ? reveal : hide)) return own.Lift();
    if (own.Covers() && Clock().Unscaled() < nextVisibilityScan) return;
    own.Cover(target->AllBelow<Drawable>(true));
    nextVisibilityScan = Clock().Unscaled() + 0.25;    // clothes may change meanwhile
}

/// Whoever the camera passes through isn't there for that moment: nobody wants to see a head from within.
void OrbitCamera::HideWhoHoldsTheCamera()
{
    const float keeps = radius + KeepsOff + (shown && shown->to.farther > 0 ? BeforeSight : 0);
    std::array<Collider*, 8> near;
    const auto person = [this](const Collider& other) {
        const bool somebody = other.Form() == Shape::Walker || other.object.Get<PavementWalker>();
        return somebody && !IsOwn(other.object);
    };
    const std::size_t count = Space::Of(world).Touching(Volume::Ball(object.Position(), keeps),
                                                        {Engine::Physics::AllLayers, true, person}, near);
    std::vector<Drawable*> bodies;
    for (Collider* collider : std::span(near).first(count)) {
        const auto body = collider->object.AllBelow<Drawable>();
        bodies.insert(bodies.end(), body.begin(), body.end());
    }
    others.Cover(bodies);
}

/// In a cabin the eye is where his head is. Only whoever films him meanwhile sees it.
void OrbitCamera::HideHead()
{
    if (head && Engine::Render::Camera::Drawing(world).size() == 1) head->SetLocalScale(Engine::One * NoHead);
    if (own.Covers() || !motor) return;
    std::vector<Drawable*> drawables = motor->object.AllBelow<Drawable>();
    std::erase_if(drawables, [this](const Drawable* drawable) {
        std::string name = drawable->object.name;
        for (char& letter : name) letter = char(std::tolower(static_cast<unsigned char>(letter)));
        const auto has = [&](const char* part) { return name.find(part) != name.npos; };
        return !(head && drawable->object.IsUnder(*head)) && !has("head") && !has("hair") && !has("glasses");
    });
    own.Cover(drawables);
}

}
