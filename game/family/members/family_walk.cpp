#include "game/family/members/family_walk.h"

#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr const char* PassageBlocked = "Passage blocked; choosing another task";
constexpr double PlanPause = 0.8, FollowersPlanPause = 0.25, DetourPause = 1.2;    // seconds
constexpr double Hesitation = 1, Doubt = 1.2, Patience = 5.5;    // seconds without progress: detour, new way, give up
constexpr int MostFailedPlans = 4;
constexpr std::size_t MostCorners = 64;
constexpr float OverSteps = 0.36f, SameGoal = 0.632f;    // metres
constexpr float AlongWalls = 0.3f;                       // of a step that is left beside them
constexpr float Glancing = 0.35f, PushesPast = 0.95f;    // of a step goes into the wall
constexpr float Step = 0.05f, Nearer = 0.3f;             // metres that count as progress, and as getting nearer
constexpr float Eyes = 0.85f;                            // metres, looking out for cars
constexpr float Faces = 0.5f;                            // his way: from there on even slow steps turn him

// Metres to the plan's floor: at most; where one can't miss it; where one looks for some, and how near it.
constexpr float OffPlan = 0.7f, OnPlan = 0.2f, Around[] = {0.4f, 0.8f, 1.2f}, Beside = 0.5f;

/// What of somebody may hit a thing. `low`: walls and tables that only reach up to the knees, too.
Physics::Volume Body(const FamilyNpc& npc, const Physics::Walker& capsule, bool low)
{
    const float radius = std::max(0.12f, npc.Clearance() - 0.035f);
    const Vec3 middle = npc.object.ToWorld().Point(capsule.Centre());
    return low ? Physics::Volume::Capsule(npc.object.Position() + Up * (OverSteps + radius), middle, radius)
               : Physics::Volume::Ball(middle, radius);
}

}

std::uint32_t FamilyWalk::Areas() const { return npc.OnDrive() ? Navigation::Anywhere : Navigation::Ways; }

/// Where a way begins. Bodies fit behind an armchair where the plan has no floor: there the nearest floor may lie beyond
/// a table or a wall, and one looks for some that one can get to.
std::optional<Vec3> FamilyWalk::OntoPlan()
{
    const Vec3 here = npc.object.Position();
    const auto& map = Navigation::Map::Of(npc.world);
    const auto nearest = map.Nearest(here, OffPlan, Areas());
    astray = !nearest || !Fits(*nearest);
    if (!astray) return nearest;
    for (const float far : Around)
        for (float turn = 0; turn < 360; turn += 45)
            if (const auto spot = map.Nearest(here + Turn(turn, Up) * Forward * far, Beside, Areas());
                spot && Fits(*spot))
                return spot;
    return nearest;
}

/// All the way there. People don't count: they walk on.
bool FamilyWalk::Fits(Vec3 there) const
{
    const Vec3 way = Flat(there - npc.object.Position());
    if (!npc.capsule || Length(way) < OnPlan) return true;
    const auto counts = [this](const Physics::Collider& c) {
        return !c.object.Get<Physics::Walker>() && !(npc.point && npc.point->IsContact(c));
    };
    return !Physics::Space::Of(npc.world).Sweep(Body(npc, *npc.capsule, true), Normal(way), Length(way),
                                                {Physics::WorldLayers, false, counts});
}

bool FamilyWalk::Reachable(Vec3 goal, bool beyondHome)
{
    if (!beyondHome && !npc.MayRoam() && !npc.life->Inside(goal)) return false;
    auto& map = Navigation::Map::Of(npc.world);
    const auto from = OntoPlan();
    const auto to = map.Nearest(goal, 0.55f, Areas());
    return from && to && HeightBetween(goal, *to) <= 0.4f && map.FindPath(*from, *to, Areas(), probe) &&
           probe.Complete();
}

bool FamilyWalk::Travel(Vec3 goal, float stop, float dt, bool run)
{
    const Vec3 here = npc.object.Position();
    const float left = GroundDistance(here, goal);
    if (left <= stop && HeightBetween(here, goal) < 0.28f) {
        StandStill(dt);
        return npc.motor->GroundSpeed() < 0.04f;
    }
    if (!Replan(goal)) {
        if (npc.phase != FamilyPhase::Waiting) StandStill(dt);
        return false;
    }

    const double now = npc.Clock().Now();
    bool last = false;
    Vec3 way = WayOn(goal, last);
    if (!GetsPast()) {
        npc.FailPath(PassageBlocked);
        return false;
    }
    way = WalkRound(way);
    const float speed = run ? npc.motor->runSpeed : npc.motor->walkSpeed;
    const float sees = speed * dt + 0.1f;
    Vec3 wall;
    bool blocked = !npc.life->MayAdvance(npc, way) || Blocked(way, sees, &wall);
    if (wall != Vec3{} && ProgressAge() <= Hesitation)    // an edge of a door, say
        if (const Vec3 along = Normal(OnPlane(way, wall)); Dot(along, way) > AlongWalls && !Blocked(along, sees))
            way = along, blocked = false;
    if (blocked && ProgressAge() > Hesitation && now >= nextDetour) {
        nextDetour = now + DetourPause;
        if (TryLocalDetour(way)) blocked = false, way = Normal(Flat(detourTarget - here));
    }
    float pace = TurnInto(way, dt);
    if (last) pace *= Hold(left / 0.65f, 0.12f, 1);
    pace *= KeepDistance(way);
    const Vec3 step = blocked ? Vec3{} : way * pace;
    run = run && HeightBetween(here, goal) < 0.45f && Dot(way, npc.object.Rotation() * Forward) > 0.85f;
    npc.motor->Step({step.x, step.z}, run, false, dt);

    if (Distance(npc.object.Position(), progressPosition) > Step) {
        progressPosition = npc.object.Position();
        lastProgressTime = now;
        failedPlans = 0;
    } else if (ProgressAge() > Patience) npc.FailPath(PassageBlocked);
    return false;
}

/// False while there is no way. What gives up ends in another npc.phase.
bool FamilyWalk::Replan(Vec3 goal)
{
    const double now = npc.Clock().Now();
    const bool same = Distance(goal, pathGoal) <= SameGoal;
    if (now < nextPath || (planned && same && ProgressAge() <= Doubt)) return planned;
    if (!same) leastLeft = INFINITY;
    pathGoal = goal;
    nextPath = now + (npc.phase == FamilyPhase::Following ? FollowersPlanPause : PlanPause);
    planned = Reachable(goal);
    if (!planned) {
        if (++failedPlans == MostFailedPlans) npc.FailPath("Destination unreachable");
        return false;
    }
    std::swap(path, probe);
    corner = astray ? 0 : std::min<std::size_t>(1, path.corners.size() - 1);
    if (path.corners.size() >= MostCorners) {
        npc.FailPath("Path too complex");
        return false;
    }
    return true;
}

/// Towards the next corner, or round what stands in the way. `last` when the goal itself comes next.
Vec3 FamilyWalk::WayOn(Vec3 goal, bool& last)
{
    const Vec3 here = npc.object.Position();
    if (detourUntil > 0) {
        if (npc.Clock().Now() < detourUntil && GroundDistance(detourTarget, here) > 0.12f)
            return Normal(Flat(detourTarget - here));
        detourUntil = nextPath = 0;
        planned = false;    // from the next frame on
    }
    const std::vector<Vec3>& corners = path.corners;
    const auto reach = [&] { return corner + 1 == corners.size() ? 0.12f : 0.16f; };
    const auto passed = [&](Vec3 at) {
        return GroundDistance(at, here) < reach() ||
               (npc.OnDrive() && WayRoundCar::Covers(npc.object, at, npc.Clearance(), Eyes));
    };
    while (corner < corners.size() && passed(corners[corner])) corner++;
    last = corner + 1 >= corners.size();
    const Vec3 next = corner < corners.size() ? corners[corner] : goal;    // seats lie beside the mesh
    return Normal(Flat((npc.OnDrive() ? PastCars(next) : next) - here));
}

Vec3 FamilyWalk::PastCars(Vec3 goal) { return roundCar.Next(npc.object, goal, npc.Clearance(), Eyes); }

/// Seconds. Whoever walks up and down before somebody gets on, but no nearer.
double FamilyWalk::HeldUp()
{
    const double now = npc.Clock().Now();
    float left = 0;
    for (std::size_t i = corner; i < path.corners.size(); i++)
        left += Distance(i == corner ? npc.object.Position() : path.corners[i - 1], path.corners[i]);
    if (left < leastLeft - Nearer) leastLeft = left, nearerAt = now;
    return now - nearerAt;
}

float FamilyWalk::TurnInto(Vec3 direction, float dt)
{
    const float facing = Smooth((Dot(direction, npc.object.Rotation() * Forward) - 0.45f) * 2);
    if (facing < Faces && direction != Vec3{})
        npc.object.SetRotation(TurnTowards(npc.object.Rotation(), Engine::Look(direction), npc.motor->turnSpeed * dt));
    return facing;
}

bool FamilyWalk::Blocked(Vec3 direction, float distance, Vec3* wall) const
{
    if (!npc.capsule) return false;
    const auto counts = [this](const Physics::Collider& c) {
        return !c.object.IsUnder(npc.object) && !(npc.point && npc.point->IsContact(c)) &&
               std::ranges::none_of(passing, [&](const Sidling& by) { return by.other.Get() == &c; });
    };
    const bool stuck = npc.IsAt(Occasion::Task) && ProgressAge() > Hesitation;    // in a corner: he pushes his way out
    const float slides = stuck ? PushesPast : Glancing;
    std::array<Physics::Hit, 12> hits;
    const std::size_t count = Physics::Space::Of(npc.world).Sweeps(
        Body(npc, *npc.capsule, npc.OnDrive()), direction, distance, {Physics::WorldLayers, false, counts}, hits);
    return count == hits.size() || std::any_of(hits.begin(), hits.begin() + count, [&](const Physics::Hit& hit) {
               const float into = -Dot(hit.normal, direction);
               const bool person = hit.collider->object.Get<Physics::Walker>();
               if (person) return hit.distance > 0.001f || into >= -0.2f;    // one may walk out of a touch
               if (into > slides && wall) *wall = Normal(Flat(hit.normal));
               return into > slides;    // one slides along walls
           });
}

std::optional<Vec3> FamilyWalk::FreeStep(Vec3 direction, float distance, float reach, float height) const
{
    const Vec3 here = npc.object.Position();
    auto& map = Navigation::Map::Of(npc.world);
    const auto spot = map.Nearest(here + direction * distance, reach, Areas());
    if (!spot || HeightBetween(*spot, here) > height || !map.Clear(here, *spot, Areas())) return {};
    return npc.life->SpaceFree(npc, *spot, npc.MayRoam()) && !Blocked(direction, distance) ? spot : std::nullopt;
}

bool FamilyWalk::TryLocalDetour(Vec3 forward)
{
    const float side = npc.life->IndexOf(npc) % 2 == 0 ? 1 : -1;    // two who meet turn to different sides
    for (const float angle : {65.f, -65.f, 100.f, -100.f, 150.f, -150.f})
        if (const auto spot = FreeStep(Turn(angle * side, Up) * forward, 0.65f, 0.16f, 0.2f)) {
            detourTarget = *spot;
            detourUntil = npc.Clock().Now() + DetourLasts;
            detours++;
            return true;
        }
    return false;
}

void FamilyWalk::StandStill(float dt)
{
    if (npc.motor->IsEnabled()) npc.motor->Step({}, false, false, dt);
}

void FamilyWalk::ForgetPath()
{
    roundCar.Forget();
    planned = false;
    failedPlans = 0;
    nextPath = detourUntil = 0;
    leastLeft = INFINITY;
    progressPosition = npc.object.Position();
    lastProgressTime = npc.Clock().Now();
}

void FamilyWalk::GotOn()
{
    progressPosition = npc.object.Position();
    lastProgressTime = npc.Clock().Now();
}

double FamilyWalk::ProgressAge() const { return npc.Clock().Now() - lastProgressTime; }

}
