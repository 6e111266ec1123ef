#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr std::size_t MostCorners = 48;                      // a longer way is too much for a dog
constexpr float VisitsWithin = 16, BesideVisitor = 1.35f;    // metres
constexpr float DetourLength = 0.95f;                        // metres
constexpr double AvoidsFor = 45;                             // seconds, a place that he didn't reach
constexpr float HearsWithin = 9, FarEnough = 14;             // metres from a firework
constexpr double HidesFor = 25;                              // seconds

}

bool FamilyPet::TryRoam()
{
    const double now = Clock().Now();
    const Vec3 here = object.Position();
    const int count = int(homePoints.size()), first = Dice.Below(count);
    for (int i = 0; i < count; i++) {
        const int index = (first + i) % count;
        const Object* point = homePoints[std::size_t(index)].Get();
        if (!point || std::ranges::count(recentPoints, index) || routeBlockedUntil[std::size_t(index)] > now) continue;
        if (HeightBetween(point->Position(), here) > 1.4f && Dice.Between(0, 1) < 0.45f) continue;
        const Vec2 aside = Dice.InDisc() * 0.35f;
        const auto place = Sample(point->Position() + Vec3{aside.x, 0, aside.y});
        if (!place || !ClearOfPeople(*place) || Distance(*place, here) < 1.5f) continue;
        const bool runs = HeightBetween(*place, here) < 0.2f && Dice.Between(0, 1) < 0.24f;
        if (!Navigate(*place, runs ? runSpeed : walkSpeed)) continue;
        recentPoints[recentCursor++ % recentPoints.size()] = routeIndex = index;
        visitor = nullptr, visitingFamily = nullptr;
        activity = runs ? PetActivity::Play : PetActivity::Wander;
        activityUntil = now + Hold(path.Length() / agent->speed + 8, 22, 120);
        return true;
    }
    return false;
}

bool FamilyPet::HideFrom(Vec3 bang)
{
    const double now = Clock().Now();
    const auto near = [&](Vec3 place, float distance) { return Distance(place, bang) < distance; };
    if (!ready || suspended || outing || conversationOpen || !near(object.Position(), HearsWithin) ||
        (!arrived && !near(destination, FarEnough)))
        return false;
    std::vector<const Object*> places;
    for (const auto& point : homePoints)
        if (point && !near(point->Position(), FarEnough)) places.push_back(point.Get());
    std::ranges::sort(places, {}, [this](const Object* p) { return Distance(p->Position(), object.Position()); });
    for (const Object* place : places) {
        if (!Navigate(place->Position(), runSpeed)) continue;
        visitor = nullptr, visitingFamily = nullptr;
        routeIndex = -1;
        detouring = false;
        activity = PetActivity::Wander;
        activityUntil = now + path.Length() / runSpeed + HidesFor;
        nextAttention = activityUntil;
        return true;
    }
    return false;
}

/// No member: the player.
bool FamilyPet::TryVisit(Object& target, FamilyNpc* member)
{
    const Vec3 there = target.Position();
    if (!family->Inside(there) || Distance(there, object.Position()) > VisitsWithin) return false;
    const auto beside = VisitDestination(target);
    if (!beside || !Navigate(*beside, walkSpeed)) return false;
    const double now = Clock().Now();
    visitor = target, visitingFamily = member;
    detouring = false;
    routeIndex = -1;
    activity = PetActivity::Approach;
    activityUntil = now + Hold(path.Length() / walkSpeed + 8, 18, 100);
    nextAttention = now + attentionCooldown + Dice.Between(0, 30);
    nextPath = now + 0.8;
    return true;
}

bool FamilyPet::VisitorAvailable() const
{
    if (!visitor || !visitor->InPlay() || !family->Inside(visitor->Position())) return false;
    if (visitingFamily) return visitingFamily->Live() && !visitingFamily->IsPrivate();
    return !family->PlayerInteractionBlocked() && !family->ConversationActor();
}

std::optional<Vec3> FamilyPet::VisitDestination(const Object& target) const
{
    for (const float angle : {35.f, 125.f, 215.f, 305.f}) {
        const Vec3 way = Normal(Flat(Turn(angle, Up) * target.Rotation() * Forward));
        const auto place = Sample(target.Position() + way * BesideVisitor);
        if (place && ClearOfPeople(*place)) return place;
    }
    return std::nullopt;
}

/// The floor there, when it is his.
std::optional<Vec3> FamilyPet::Sample(Vec3 candidate) const
{
    if (!family->Inside(candidate)) return std::nullopt;
    const auto floor = Navigation::Map::Of(world).Nearest(candidate, 0.6f, agent->areas);
    return floor && HeightBetween(*floor, candidate) <= 0.45f && family->Inside(*floor) ? floor : std::nullopt;
}

bool FamilyPet::Navigate(Vec3 target, float speed)
{
    const Vec3 here = object.Position();
    if (!Navigation::Map::Of(world).FindPath(here, target, agent->areas, path) || !path.Complete()) return false;
    if (path.corners.size() >= MostCorners ||
        !std::ranges::all_of(path.corners, [&](Vec3 corner) { return family->Inside(corner); }) ||
        !agent->SetPath(path))
        return false;
    if (arrived || Distance(target, destination) > 0.77f) {
        progressTime = Clock().Now();
        lastProgress = here;
    }
    destination = target;
    agent->speed = speed;
    agent->stopped = arrived = false;
    return true;
}

void FamilyPet::AbandonRoute()
{
    if (routeIndex >= 0) routeBlockedUntil[std::size_t(routeIndex)] = Clock().Now() + AvoidsFor;
    SetPause(PetActivity::Sniff, Dice.Between(1.5f, 3));
}

bool FamilyPet::TryDetour()
{
    const Vec3 here = object.Position(), ahead = Flat(agent->NextCorner() - here);
    if (Length(ahead) < 0.1f) return false;
    const Navigation::Map& map = Navigation::Map::Of(world);
    for (const float angle : {70.f, -70.f, 110.f, -110.f, 160.f, -160.f}) {
        const Vec3 way = Turn(angle, Up) * Normal(ahead);
        const auto place = Sample(here + way * DetourLength);
        if (!place || HeightBetween(*place, here) > 0.2f || !map.Clear(here, *place, agent->areas) ||
            !ClearOfPeople(*place) || SolidInDirection(way, DetourLength))
            continue;
        const Vec3 goal = destination;
        if (!Navigate(*place, walkSpeed)) continue;
        resumeDestination = goal;
        detouring = true;
        detourUntil = Clock().Now() + 3.5;
        return true;
    }
    return false;
}

/// Where there is no way round, as on stairs, he keeps to the wall until they are past.
bool FamilyPet::StepAside()
{
    const auto* person = WhoComesTowardsHim();
    if (!person) return false;
    const Vec3 here = object.Position(), there = person->object.Position();
    const Vec3 ahead = Flat(person->object.Rotation() * Forward), goal = destination;
    const auto off = [&](Vec3 place) { return Length(OnPlane(Flat(place - there), ahead)); };
    Vec3 best = here;
    for (const float angle : {90.f, -90.f})
        for (const float length : {0.25f, 0.45f, 0.65f}) {
            const auto place = Sample(here + Turn(angle, Up) * ahead * length);
            if (place && off(*place) > off(best) + 0.05f &&
                Navigation::Map::Of(world).Clear(here, *place, agent->areas))
                best = *place;
        }
    if (best == here || !Navigate(best, runSpeed)) return false;
    resumeDestination = goal;
    detouring = aside = true;
    detourUntil = Clock().Now() + 3.5;
    return true;
}

/// People look over him, so he gets out from under their feet.
bool FamilyPet::MakeWay()
{
    const auto* person = WhoComesTowardsHim();
    if (!person) return false;
    const Vec3 here = object.Position(), ahead = Flat(person->object.Rotation() * Forward);
    const float side = Dot(Cross(ahead, here - person->object.Position()), Up) < 0 ? -1.f : 1.f;    // where he stands
    for (const float angle : {90.f, 60.f, -90.f, -60.f, 20.f}) {
        const auto place = Sample(here + Turn(side * angle, Up) * ahead * 0.75f);
        if (!place || !ClearOfPeople(*place) || !Navigation::Map::Of(world).Clear(here, *place, agent->areas) ||
            !Navigate(*place, runSpeed))
            continue;
        visitor = nullptr, visitingFamily = nullptr;
        routeIndex = -1;
        activity = PetActivity::Wander;
        activityUntil = Clock().Now() + 4;
        nextDetour = Clock().Now() + 1.5;
        return true;
    }
    return false;
}

}
