#include "game/family/family_npc.h"

#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/family_activity_point.h"
#include "game/family/family_life.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double PlanPause = 0.8, FollowersPlanPause = 0.25, DetourPause = 1.2, DetourLasts = 2.2;    // seconds
constexpr double Hesitation = 1, Doubt = 1.2, Patience = 5.5;    // seconds without progress: detour, new way, give up
constexpr double FailedFor = 45, BlockedFor = 70;                // seconds
constexpr int MostFailedPlans = 4;
constexpr std::size_t MostCorners = 64;
constexpr float SeesAhead = 2, PlayerRoom = 0.72f;                                    // metres
constexpr float OverSteps = 0.36f;                                                    // metres
constexpr float Glancing = 0.35f;                                                     // of a step goes into the wall
constexpr float Step = 0.05f;                                                         // metres that count as progress
constexpr double PassAfter = 2.5, FollowerPassesAfter = 0.9, BlockForgotten = 2.5;    // seconds
constexpr float PassedBy = 1.1f;                                                      // metres

}

bool FamilyNpc::GoTo(FamilyActivityPoint* to)
{
    if (!initialized || riding || !to || !to->Allows(this) || !life->CanReserve(*this, *to)) return false;
    const bool gettingUp = phase == FamilyPhase::Leaving;
    if (seatWeight > 0 && to == point.Get() && !gettingUp) return true;    // sits there already
    if (!Reachable(to->approach->Position(), to == celebration.Get()) || !to->Reserve(*this)) return false;
    if (seatWeight > 0 || gettingUp) {
        if (pending.Get() != to) ReleasePending();
        pending = to;
        if (!gettingUp) Leave(to);
        return true;
    }
    ReleasePoint();
    ReleasePending();
    to->Reserve(*this);
    point = to;
    to->SetContactCollision(*this, true);

    const Vec2 stay = profile->DurationFor(to->activity, to->duration, point == home);
    remaining = Dice.Between(stay.x, stay.y);
    if (!to->seated && to->activity == FamilyActivity::Walk) remaining = std::min(remaining, float(Dice.FromTo(4, 8)));
    else if (!to->seated && to->activity != FamilyActivity::Privacy)
        remaining = std::min(remaining, float(Dice.FromTo(14, 31)));
    lately.lastActivityKind = to->activity;
    ForgetPath();
    yieldAttempts = 0;
    motor->SetEnabled(true);
    SetPhase(FamilyPhase::Travelling);
    if (Distance(object.Position(), to->approach->Position()) < 0.122f) {
        motor->SetEnabled(false);
        BeginInteraction();
    }
    return true;
}

bool FamilyNpc::Reachable(Vec3 goal, bool beyondHome)
{
    if (!beyondHome && !longDrive && !Celebrating() && !life->Inside(goal)) return false;
    auto& map = Navigation::Map::Of(world);
    const auto from = map.Nearest(object.Position(), 0.7f, Navigation::AllAreas);
    const auto to = map.Nearest(goal, 0.55f, Navigation::AllAreas);
    return from && to && HeightBetween(goal, *to) <= 0.4f && map.FindPath(*from, *to, Navigation::AllAreas, probe) &&
           probe.Complete();
}

bool FamilyNpc::Travel(Vec3 goal, float stop, float dt, bool run)
{
    const Vec3 here = object.Position();
    const float left = GroundDistance(here, goal);
    if (left <= stop && HeightBetween(here, goal) < 0.28f) {
        StandStill(dt);
        return motor->GroundSpeed() < 0.04f;
    }
    if (!Replan(goal)) {
        if (phase != FamilyPhase::Waiting) StandStill(dt);
        return false;
    }

    const double now = Clock().Now();
    bool last = false;
    Vec3 way = WalkRound(WayOn(goal, last));
    const float speed = run ? motor->runSpeed : motor->walkSpeed;
    bool blocked = !life->MayAdvance(*this, way) || Blocked(way, speed * dt + 0.1f);
    if (blocked && ProgressAge() > Hesitation && now >= nextDetour) {
        nextDetour = now + DetourPause;
        if (TryLocalDetour(way)) blocked = false, way = Normal(Flat(detourTarget - here));
    }
    float pace = TurnInto(way, dt);
    if (last) pace *= Hold(left / 0.65f, 0.12f, 1);
    pace *= KeepDistance(way);
    const Vec3 step = blocked ? Vec3{} : way * pace;
    run = run && HeightBetween(here, goal) < 0.45f && Dot(way, object.Rotation() * Forward) > 0.85f;
    motor->Step({step.x, step.z}, run, false, dt);

    if (Distance(object.Position(), progressPosition) > Step) {
        progressPosition = object.Position();
        lastProgressTime = now;
        failedPlans = 0;
    } else if (ProgressAge() > Patience) FailPath("Passage blocked; choosing another task");
    return false;
}

/// False while there is no way. What gives up ends in another phase.
bool FamilyNpc::Replan(Vec3 goal)
{
    const double now = Clock().Now();
    if (now < nextPath || (planned && Distance(goal, pathGoal) <= 0.632f && ProgressAge() <= Doubt)) return planned;
    pathGoal = goal;
    nextPath = now + (phase == FamilyPhase::Following ? FollowersPlanPause : PlanPause);
    planned = Reachable(goal);
    if (!planned) {
        if (++failedPlans == MostFailedPlans) FailPath("Destination unreachable");
        return false;
    }
    std::swap(path, probe);
    corner = std::min<std::size_t>(1, path.corners.size() - 1);
    if (path.corners.size() >= MostCorners) {
        FailPath("Path too complex");
        return false;
    }
    return true;
}

/// Towards the next corner, or round what stands in the way. `last` when the goal itself comes next.
Vec3 FamilyNpc::WayOn(Vec3 goal, bool& last)
{
    const Vec3 here = object.Position();
    if (detourUntil > 0) {
        if (Clock().Now() < detourUntil && GroundDistance(detourTarget, here) > 0.12f)
            return Normal(Flat(detourTarget - here));
        detourUntil = nextPath = 0;
        planned = false;    // from the next frame on
    }
    const std::vector<Vec3>& corners = path.corners;
    const auto reach = [&] { return corner + 1 == corners.size() ? 0.12f : 0.16f; };
    while (corner < corners.size() && GroundDistance(corners[corner], here) < reach()) corner++;
    last = corner + 1 >= corners.size();
    return Normal(Flat((corner < corners.size() ? corners[corner] : goal) - here));    // seats lie beside the mesh
}

/// Who stands in the way is walked round, on the nearer side; who comes towards one is passed on the left, as cars do
/// here. Where something is on that side too, the other one is taken.
Vec3 FamilyNpc::WalkRound(Vec3 way)
{
    const Vec3 here = object.Position();
    const Vec3 next = detourUntil > 0 ? detourTarget : corner < path.corners.size() ? path.corners[corner] : pathGoal;
    const float left = GroundDistance(next, here);
    Vec3 nearest;
    float distance = SeesAhead, width = 0;
    bool comes = false;
    const auto meet = [&](Vec3 there, float room, bool walks) {
        const Vec3 off = Flat(there - here);
        const float d = Length(off), half = d > room ? std::asin(room / d) * DegreesPerRadian : 90;
        if (d < distance && (walks || d < left) && HeightBetween(there, here) < 1.2f && Angle(off, way) < half)
            nearest = off, distance = d, width = half, comes = walks;
    };
    if (life->player) meet(life->player->object.Position(), PlayerRoom, false);
    for (const auto& other : life->actors) {
        if (!other || other.Get() == this || !other->Live() || std::ranges::count(passing, other->capsule)) continue;
        const bool walks = !other->Stands() && Dot(other->object.Rotation() * Forward, way) < -0.3f;
        if (walks || other->Stands())
            meet(other->OccupancyPosition(), Clearance() + other->Clearance() + (walks ? 0.1f : 0.2f), walks);
    }
    if (width == 0) return way;

    const double now = Clock().Now();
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
float FamilyNpc::KeepDistance(Vec3 way) const
{
    float pace = 1;
    for (const auto& other : life->actors) {
        if (!other || other.Get() == this || !other->Live() || other->Stands()) continue;
        const Vec3 off = other->object.Position() - object.Position();
        if (std::fabs(off.y) > 1.2f || Length(off) > 1 || Dot(other->object.Rotation() * Forward, way) < 0.5f) continue;
        const float lead = Dot(off, way);
        const bool ahead = std::fabs(lead) > 0.05f ? lead > 0 : life->IndexOf(*other) < life->IndexOf(*this);
        if (ahead) pace = std::min(pace, Hold(Length(off) - 0.3f, 0.25f, 1));
    }
    return pace;
}

float FamilyNpc::TurnInto(Vec3 direction, float dt)
{
    const float facing = Smooth((Dot(direction, object.Rotation() * Forward) - 0.45f) * 2);
    if (facing <= 0.05f && direction != Vec3{})
        object.SetRotation(TurnTowards(object.Rotation(), Engine::Look(direction), motor->turnSpeed * dt));
    return facing;
}

bool FamilyNpc::Blocked(Vec3 direction, float distance) const
{
    if (!capsule) return false;
    const auto counts = [this](const Physics::Collider& c) {
        return !c.object.IsUnder(object) && !(point && point->IsContact(c)) &&
               std::ranges::none_of(passing, [&](const auto& other) { return other.Get() == &c; });
    };
    const float radius = std::max(0.12f, Clearance() - 0.035f);
    const Vec3 middle = object.ToWorld().Point(capsule->Centre());
    const auto volume = longDrive    // in town there are low walls, too
                            ? Physics::Volume::Capsule(object.Position() + Up * (OverSteps + radius), middle, radius)
                            : Physics::Volume::Ball(middle, radius);
    std::array<Physics::Hit, 12> hits;
    const std::size_t count =
        Physics::Space::Of(world).Sweeps(volume, direction, distance, {Physics::WorldLayers, false, counts}, hits);
    return count == hits.size() || std::any_of(hits.begin(), hits.begin() + count, [&](const Physics::Hit& hit) {
               const float into = -Dot(hit.normal, direction);
               if (!hit.collider->object.Get<Physics::Walker>()) return into > Glancing;    // one slides along walls
               return hit.distance > 0.001f || into >= -0.2f;    // but may walk out of a touch
           });
}

bool FamilyNpc::MayRoam() const { return longDrive || Celebrating() || !life->Inside(object.Position()); }

std::optional<Vec3> FamilyNpc::FreeStep(Vec3 direction, float distance, float reach, float height) const
{
    const Vec3 here = object.Position();
    auto& map = Navigation::Map::Of(world);
    const auto spot = map.Nearest(here + direction * distance, reach, Navigation::AllAreas);
    if (!spot || HeightBetween(*spot, here) > height || !map.Clear(here, *spot, Navigation::AllAreas)) return {};
    return life->SpaceFree(*this, *spot, MayRoam()) && !Blocked(direction, distance) ? spot : std::nullopt;
}

bool FamilyNpc::TryLocalDetour(Vec3 forward)
{
    const float side = life->IndexOf(*this) % 2 == 0 ? 1 : -1;    // two who meet turn to different sides
    for (const float angle : {65.f, -65.f, 100.f, -100.f, 150.f, -150.f})
        if (const auto spot = FreeStep(Turn(angle * side, Up) * forward, 0.65f, 0.16f, 0.2f)) {
            detourTarget = *spot;
            detourUntil = Clock().Now() + DetourLasts;
            localRecoveries++;
            return true;
        }
    return false;
}

bool FamilyNpc::Stands() const
{
    return phase == FamilyPhase::Active || phase == FamilyPhase::Waiting || phase == FamilyPhase::Talking ||
           (phase == FamilyPhase::Yielding && yieldArrived);
}

void FamilyNpc::StandStill(float dt)
{
    if (motor->IsEnabled()) motor->Step({}, false, false, dt);
}

void FamilyNpc::ForgetPath()
{
    planned = false;
    failedPlans = 0;
    nextPath = detourUntil = 0;
    progressPosition = object.Position();
    lastProgressTime = Clock().Now();
}

void FamilyNpc::FailPath(const std::string& reason)
{
    const double now = Clock().Now();
    if (point) {
        failedPointId = point->pointId;
        failedUntil = now + FailedFor;
        blockedTasks[point->pointId] = now + BlockedFor;
    }
    pathFailures++;
    CancelFollow();    // or nobody else could follow any more
    Wait(reason);
}

bool FamilyNpc::PassThrough(const FamilyNpc& other)
{
    if (!other.capsule || std::ranges::count(passing, other.capsule)) return true;
    const double now = Clock().Now();
    if (now - lastFamilyBlock > BlockForgotten) familyBlockedSince = now;
    lastFamilyBlock = now;
    if (now - familyBlockedSince < (Following() ? FollowerPassesAfter : PassAfter)) return false;
    PassBy(*other.capsule);
    return true;
}

void FamilyNpc::PassBy(Physics::Walker& other)
{
    if (!capsule || std::ranges::count(passing, Ref(other))) return;
    Physics::Space::Of(world).Ignore(*capsule, other);
    passing.push_back(other);
}

void FamilyNpc::UpdatePassing()
{
    std::erase_if(passing, [this](const Ref<Physics::Walker>& other) {
        if (other && Distance(other->object.Position(), object.Position()) <= PassedBy) return false;
        if (other) Physics::Space::Of(world).Ignore(*capsule, *other, false);
        return true;
    });
}

}
