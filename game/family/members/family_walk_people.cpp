#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/members/family_walk.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float SeesAhead = 2, PlayerRoom = 0.72f;                                    // metres
constexpr float SameFloor = 1.2f;                                                     // metres between two heights
constexpr double PassAfter = 2.5, FollowerPassesAfter = 0.9, BlockForgotten = 2.5;    // seconds
constexpr double PassesPlayerAfter = 1.8;                                             // seconds
constexpr auto Hurried = Occasion::Walk | Occasion::Boarding | Occasion::Task;
constexpr float Squeeze = 0.85f, Taken = 0.6f;    // metres

/// In doors and on stairs, where there is no room to walk round whoever stands there.
void SqueezePast(FamilyNpc& npc, bool relatives)
{
    const auto past = [&npc](const Object& other) {
        auto* body = other.Get<Physics::Walker>();
        const Vec3 there = other.Position(), here = npc.object.Position();    // also some stairs higher
        if (body && GroundDistance(there, here) < Squeeze && HeightBetween(there, here) < SameFloor)
            npc.legs.PassBy(*body);
    };
    if (npc.life->player) past(npc.life->player->object);
    if (!relatives) return;
    for (const auto& other : npc.life->actors)
        if (other && other.Get() != &npc) past(other->object);
}

}

/// False when he stands where it wants to go. Whoever has waited for long slips past.
bool FamilyWalk::GetsPast()
{
    const double heldUp = HeldUp();
    if (heldUp > PassAfter && GoalTaken()) return false;
    const bool waited = heldUp > PassAfter || (npc.IsAt(Occasion::Task) && ProgressAge() > FollowerPassesAfter);
    if (waited || (npc.IsAt(Hurried) && heldUp > FollowerPassesAfter)) SqueezePast(npc, waited);
    return true;
}

/// He stands where it wants to be at something: on its seat, when it has one.
bool FamilyWalk::GoalTaken() const
{
    const auto& player = npc.life->player;
    if (!player || npc.phase != FamilyPhase::Travelling || npc.occasion) return false;
    const Vec3 there = npc.point && npc.point->seated ? npc.point->seat->Position() : pathGoal;
    return GroundDistance(player->object.Position(), there) < Taken &&
           HeightBetween(player->object.Position(), there) < SameFloor;
}

/// Who stands in the way is walked round, on the nearer side; who comes towards one is passed on the left, as cars do
/// here. Where something is on that side too, the other one is taken.
Vec3 FamilyWalk::WalkRound(Vec3 way)
{
    const Vec3 here = npc.object.Position();
    const Vec3 next = detourUntil > 0 ? detourTarget : corner < path.corners.size() ? path.corners[corner] : pathGoal;
    const float left = GroundDistance(next, here);
    Vec3 nearest;
    float distance = SeesAhead, width = 0;
    bool comes = false;
    const auto meet = [&](Vec3 there, float room, bool walks) {
        const Vec3 off = Flat(there - here);
        const float d = Length(off), half = d > room ? std::asin(room / d) * DegreesPerRadian : 90;
        if (d < distance && (walks || d < left) && HeightBetween(there, here) < SameFloor && Angle(off, way) < half)
            nearest = off, distance = d, width = half, comes = walks;
    };
    if (const auto& player = npc.life->player; player && !Passes(player->object.Get<Physics::Walker>()))
        meet(player->object.Position(), PlayerRoom, false);
    for (const auto& other : npc.life->actors) {
        if (!other || other.Get() == &npc || !other->Live() || Passes(other->capsule.Get())) continue;
        const bool walks = !other->Stands() && Dot(other->object.Rotation() * Forward, way) < -0.3f;
        if (walks || other->Stands())
            meet(other->OccupancyPosition(), npc.Clearance() + other->Clearance() + (walks ? 0.1f : 0.2f), walks);
    }
    if (width == 0) return way;

    const double now = npc.Clock().Now();
    if (now >= roundUntil) roundSide = comes || SignedAngle(nearest, way, Up) < 0 ? -1.f : 1.f;
    for (const float side : {roundSide, -roundSide})
        if (const Vec3 beside = Turn(side * width, Up) * Normal(nearest); !Blocked(beside, 0.3f)) {
            roundSide = side;
            roundUntil = now + DetourLasts;
            return beside;
        }
    return way;
}

/// Behind somebody who walks the same way one goes slower, or they end up as one body. 0 to 1.
float FamilyWalk::KeepDistance(Vec3 way) const
{
    float pace = 1;
    for (const auto& other : npc.life->actors) {
        if (!other || other.Get() == &npc || !other->Live() || other->Stands()) continue;
        const Vec3 off = other->object.Position() - npc.object.Position();
        if (std::fabs(off.y) > SameFloor || Length(off) > 1 || Dot(other->object.Rotation() * Forward, way) < 0.5f)
            continue;
        const float lead = Dot(off, way);
        const bool ahead = std::fabs(lead) > 0.05f ? lead > 0 : npc.life->IndexOf(*other) < npc.life->IndexOf(npc);
        if (ahead) pace = std::min(pace, Hold(Length(off) - 0.3f, 0.25f, 1));
    }
    return pace;
}

bool FamilyWalk::PassThrough(const FamilyNpc& other)
{
    if (!other.capsule || Passes(other.capsule.Get())) return true;
    if (BlockedFor(byFamily) < (npc.IsAt(Hurried) ? FollowerPassesAfter : PassAfter)) return false;
    PassBy(*other.capsule);
    return true;
}

bool FamilyWalk::PassThroughPlayer()
{
    auto* body = npc.life->player->object.Get<Physics::Walker>();
    if (!body || Passes(body)) return true;
    if (BlockedFor(byPlayer) < PassesPlayerAfter || GoalTaken()) return false;
    PassBy(*body);
    return true;
}

double FamilyWalk::BlockedFor(Block& block) const
{
    const double now = npc.Clock().Now();
    if (now - block.last > BlockForgotten) block.since = now;
    block.last = now;
    return now - block.since;
}

bool FamilyWalk::Passes(const Physics::Walker* other) const
{
    return std::ranges::any_of(passing, [other](const Sidling& by) { return by.other.Get() == other; });
}

void FamilyWalk::PassBy(Physics::Walker& other)
{
    if (!npc.capsule || Passes(&other)) return;
    Physics::Space::Of(npc.world).Ignore(*npc.capsule, other);
    passing.emplace_back(npc.object, other);
    planned = false;    // the old way led round him, and may end at the frame of a door
    nextPath = detourUntil = 0;
}

void FamilyWalk::UpdatePassing()
{
    std::erase_if(passing, [this](const Sidling& by) {
        if (!by.Past(npc.object)) return false;
        if (by.other) Physics::Space::Of(npc.world).Ignore(*npc.capsule, *by.other, false);
        return true;
    });
}

/// Of two relatives who pass each other one shows it for both.
void FamilyWalk::ShowPassing() const
{
    for (const Sidling& by : passing) {
        const auto* relative = by.other ? by.other->object.Get<FamilyNpc>() : nullptr;
        const bool both = relative && relative->legs.Passes(npc.capsule.Get());
        if (!both || npc.life->IndexOf(npc) < npc.life->IndexOf(*relative)) by.Show();
    }
}

}
