#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "game/street/people/city_pedestrians.h"

/// What a group does on its way.
namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double Stares = 4.5, BetweenGoals = 0.45, GivesUp = 10;    // seconds
constexpr float Spread = 3.5f, Arrived = 0.75f, NearGoal = 2;        // metres
constexpr float NextRoute = 8;
constexpr float Strays = 0.4f;    // metres that somebody may be ahead of his place

struct Beside {    // the way, from the leader or from the goal; metres
    float ahead, right;
};
constexpr Beside Walking[] = {{0.7f, 0.9f}, {-0.35f, -0.9f}}, Arriving[] = {{-0.8f, 0.6f}, {-1.7f, -0.6f}};

}

Vec3 CityPedestrians::End(const Group& group) const
{
    const Route& route = routes[std::size_t(group.route)];
    return group.reverse ? route.from : route.to;
}

Vec3 CityPedestrians::Way(const Group& group) const
{
    const Route& route = routes[std::size_t(group.route)];
    return Normal(group.reverse ? route.from - route.to : route.to - route.from);
}

void CityPedestrians::Lead(Group& group)
{
    const auto& members = group.members;
    StreetPedestrian* leader = members[0].Get();
    if (leader->Fallen())
        for (const auto& one : members)
            if (one->NavigationAvailable()) {
                leader = one.Get();
                break;
            }
    if (!leader->NavigationAvailable() || MindFallen(group)) return;

    const bool pauses = Pause(group, *leader);
    const bool spread = std::ranges::any_of(members, [&](const auto& one) {
        return one->NavigationAvailable() && !one->Dodging() && one->HeldUp() < StreetPedestrian::Lags &&
               Distance(one->object.Position(), leader->object.Position()) > Spread;
    });
    for (std::size_t i = 0; i < members.size(); i++) {
        StreetPedestrian& one = *members[i];
        one.Rest = pauses || (&one == leader ? spread : LetsThemCome(group, *leader, one));
        one.LookAt = pauses && members.size() > 1 ? &members[(i + 1) % members.size()]->object : nullptr;
        one.Activity = pauses && members.size() > 1 ? PedestrianActivity::Talking : PedestrianActivity::None;
    }
    if (pauses) return;
    TurnBackWhenStuck(group, *leader);
    if (Clock().Now() >= group.nextGoal) SendOn(group, *leader);
}

/// After a turn he is ahead of them all: he needn't walk back to his place, which comes to him.
bool CityPedestrians::LetsThemCome(const Group& group, const StreetPedestrian& leader,
                                   const StreetPedestrian& one) const
{
    const Vec3 off = Flat(one.object.Position() - leader.object.Position());
    return Dot(off, Way(group)) > Walking[0].ahead + Strays && Length(off) < Spread;
}

/// They look at him for a while, once, and walk on.
bool CityPedestrians::MindFallen(Group& group)
{
    const auto victim = std::ranges::find_if(group.members, [](const auto& one) { return one->Fallen(); });
    if (victim == group.members.end()) return false;
    if (group.reactionUntil == 0) group.reactionUntil = Clock().Now() + Stares;
    if (Clock().Now() >= group.reactionUntil) return false;
    for (const auto& one : group.members)
        if (!one->Busy())
            one->Rest = true, one->LookAt = (*victim)->Hips(), one->Activity = PedestrianActivity::Talking;
    return true;
}

/// At the end of a route; then they choose where to go next.
bool CityPedestrians::Pause(Group& group, const StreetPedestrian& leader)
{
    const double now = Clock().Now();
    if (group.pauseUntil == 0 && leader.Reached(End(group), Arrived)) {
        group.reverse = !group.reverse;
        group.pauseUntil = now + 3 + 5 * random.Share();
    }
    if (group.pauseUntil > now) return true;
    if (group.pauseUntil == 0) return false;
    group.pauseUntil = group.nextGoal = 0;
    ChooseContinuation(group, leader);
    return false;
}

void CityPedestrians::ChooseContinuation(Group& group, const StreetPedestrian& leader)
{
    const Vec3 here = leader.object.Position();
    int count = 0, chosen = group.route;
    bool reverse = group.reverse;
    for (int i = 0; i < int(routes.size()); i++) {
        if (i == group.route) continue;
        const auto& [from, to] = routes[std::size_t(i)];
        const bool nearFrom = Distance(here, from) < NextRoute;
        if (!nearFrom && Distance(here, to) >= NextRoute) continue;
        if (Reachable(here, nearFrom ? to : from) && random.Below(++count) == 0) chosen = i, reverse = !nearFrom;
    }
    group.route = chosen, group.reverse = reverse;
}

/// A car may have parked across the only way.
void CityPedestrians::TurnBackWhenStuck(Group& group, const StreetPedestrian& leader)
{
    const double now = Clock().Now();
    if (double(leader.HeldUp()) < GivesUp || now - group.turnedAt < GivesUp) return;
    group.turnedAt = now;
    group.reverse = !group.reverse, group.nextGoal = 0;
}

/// Nobody has to get past the others to walk beside them.
void CityPedestrians::TakeSides(Group& group, const StreetPedestrian& leader)
{
    if (group.members.size() < 2) return;
    const Vec3 right = Cross(Up, Way(group)), off = group.members[1]->object.Position() - leader.object.Position();
    const Vec3 other = group.members.back()->object.Position() - leader.object.Position();
    const float apart = group.members.size() == 2 ? Dot(off, right) : Dot(off - other, right);
    group.side = apart < 0 ? -1.f : 1.f;
}

void CityPedestrians::SendOn(Group& group, StreetPedestrian& leader)
{
    if (std::exchange(group.nextGoal, Clock().Now() + BetweenGoals) == 0) TakeSides(group, leader);
    const Vec3 goal = End(group), here = leader.object.Position(), way = Way(group), right = Cross(Up, way);
    leader.Go(goal);
    const bool arrives = Distance(here, goal) < NearGoal;
    for (std::size_t i = 0; i < group.members.size(); i++) {
        StreetPedestrian& one = *group.members[i];
        if (&one == &leader || !one.NavigationAvailable()) continue;
        const Beside& place = (arrives ? Arriving : Walking)[i == 1 ? 0 : 1];
        const Vec3 target = (arrives ? goal : here) + way * place.ahead + right * (place.right * group.side);
        if (!one.Go(target)) one.Go(here - way * (float(i) * 1.1f));
    }
}

}
