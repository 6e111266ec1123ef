#include "engine/animation/figure.h"
#include "game/street/people/city_pedestrians.h"

/// What a group does on its way.
namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double Stares = 4.5, BetweenGoals = 0.45, GivesUp = 10;    // seconds
constexpr float Spread = 3.5f, Arrived = 0.75f, NearGoal = 2;        // metres
constexpr float NextRoute = 8, GetsOn = 0.5f;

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
        return one->NavigationAvailable() && !one->Dodging() &&
               Distance(one->object.Position(), leader->object.Position()) > Spread;
    });
    for (std::size_t i = 0; i < members.size(); i++) {
        StreetPedestrian& one = *members[i];
        one.Rest = pauses || (&one == leader && spread);
        one.LookAt = pauses && members.size() > 1 ? &members[(i + 1) % members.size()]->object : nullptr;
        one.Activity = pauses && members.size() > 1 ? PedestrianActivity::Talking : PedestrianActivity::None;
    }
    if (pauses) return;
    TurnBackWhenStuck(group, *leader);
    if (Clock().Now() >= group.nextGoal) SendOn(group, *leader);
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
    if (group.pauseUntil == 0 && Distance(leader.object.Position(), End(group)) < Arrived) {
        group.reverse = !group.reverse;
        group.pauseUntil = now + 3 + 5 * random.Share();
    }
    if (group.pauseUntil > now) return true;
    if (group.pauseUntil == 0) return false;
    group.pauseUntil = group.nextGoal = 0;
    group.place = leader.object.Position(), group.placeSince = now;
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
    if (Distance(leader.object.Position(), group.place) > GetsOn)
        group.place = leader.object.Position(), group.placeSince = now;
    if (now - group.placeSince < GivesUp) return;
    group.placeSince = now;
    group.reverse = !group.reverse, group.nextGoal = 0;
}

void CityPedestrians::SendOn(Group& group, StreetPedestrian& leader)
{
    group.nextGoal = Clock().Now() + BetweenGoals;
    const Route& route = routes[std::size_t(group.route)];
    const Vec3 goal = End(group), here = leader.object.Position();
    const Vec3 way = Normal(goal - (group.reverse ? route.to : route.from)), right = Cross(Up, way);
    leader.Go(goal);
    const bool arrives = Distance(here, goal) < NearGoal;
    for (std::size_t i = 0; i < group.members.size(); i++) {
        StreetPedestrian& one = *group.members[i];
        if (&one == &leader || !one.NavigationAvailable()) continue;
        const Beside& place = (arrives ? Arriving : Walking)[i == 1 ? 0 : 1];
        const Vec3 target = (arrives ? goal : here) + way * place.ahead + right * place.right;
        if (!one.Go(target)) one.Go(here - way * (float(i) * 1.1f));
    }
}

}
