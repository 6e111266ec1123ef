#include "game/street/people/city_pedestrians.h"

#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "engine/render/reading.h"
#include "game/base/loading.h"
#include "game/character/street_look.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/vehicles/interior_audio.h"

/// Who is out on the street.
namespace KelboGame::Street {

using namespace Engine;
using Navigation::Map;
using Navigation::Pedestrians;

COMPONENT(CityPedestrians)

namespace {

constexpr int Limits[] = {9, 13, 17};    // groups on devices of each tier
constexpr int LargestGroup = 3;
constexpr int MadeWhileLoading = 4;                           // people a frame
constexpr double BetweenThoughts = 0.2, RoundPlayer = 1.5;    // seconds
constexpr int Tries = 20, TriesAhead = 15;
constexpr float ChildrensHours[] = {6, 20};    // that they are out
constexpr float Jump = 0.2f;                   // hours

// metres
constexpr float NearestSpawn = 22, FarthestSpawn = 145, BetweenGroups = 12;
constexpr float Retires = 180, FallenRetires = 35, SurplusRetires = 40;
constexpr float Abreast = 1.1f;
constexpr float CompanyRoom = 0.35f;
constexpr float HeardIndoors = 8;
constexpr float Shown = 1.5f;    // half of the space that one takes up in a picture

// m/s of groups of one, two and three
constexpr float Paces[] = {0.82f, 1.15f, 1.55f};
constexpr float Varies = 0.16f, Followers = 0.12f;

}

void CityPedestrians::Created() { vehicles.emplace(world); }

void CityPedestrians::Started()
{
    traffic = world.First<CityTraffic>(), budget = world.First<LifeBudget>();
    voices = world.First<WalkerVoices>(), walls = world.First<Vehicles::InteriorAudio>(),
    household = world.First<Family::FamilyLife>();
    if (household) hour = household->Hour();
    if (!player || templates.empty() || routes.empty()) return SetEnabled(false);
    IsRead();    // sets workers to it
    copies.assign(templates.size(), 0);
    ChooseFirst();
    started = true;
    Start(BuildPool());
}

/// All who walk alone are like the first one. If that were a child, they would all stay at home in the evening.
void CityPedestrians::ChooseFirst()
{
    std::vector<std::size_t> grownUp;
    for (std::size_t i = 0; i < templates.size(); i++)
        if (!world.scenes.Template(templates[i]).Get<StreetPedestrian>()->child) grownUp.push_back(i);
    if (!grownUp.empty()) firstAppearance = grownUp[std::size_t(Dice.Below(int(grownUp.size())))];
}

void CityPedestrians::Enabled()
{
    if (started) Start(BuildPool());
}

void CityPedestrians::Disabled()
{
    building = false;
    for (const auto& one : people)
        if (one) one->object.SetActive(false);
    for (Group& group : groups) group.active = false;
}

int CityPedestrians::BudgetGroups() const
{
    const int tier = budget ? budget->Tier() : -1;
    return tier < 0 ? groupLimit : std::min(groupLimit, Limits[std::clamp(tier, 0, 2)]);
}

int CityPedestrians::ActiveGroups() const { return int(std::ranges::count_if(groups, &Group::active)); }

bool CityPedestrians::StartupReady() const
{
    if (!Live()) return true;
    return started && Made() && std::ranges::count_if(groups, &Group::spawnAttempted) >= BudgetGroups();
}

bool CityPedestrians::IsRead() const
{
    bool all = true;
    for (const std::string& name : templates) all &= Render::AreRead(world.scenes.Template(name));    // asks for each
    return all;
}

StreetPedestrian& CityPedestrians::Make(std::size_t number, int index, Object& below)
{
    const std::size_t which = number % templates.size();
    Object& made = world.Copy(world.scenes.Template(templates[which]), &below);
    made.name += " " + std::to_string(index);
    if (auto* look = made.Below<Character::StreetLook>(true)) look->look = copies[which]++ % 3;
    auto& one = *made.Get<StreetPedestrian>();
    one.Configure(*this, index);
    made.SetActive(true);    // makes its bones now and not when it first comes out
    made.SetActive(false);
    return one;
}

Sequence CityPedestrians::BuildPool()
{
    if (building) co_return;
    building = true;
    while (Loading && !IsRead()) co_await NextFrame();
    int made = 0;
    for (std::size_t i = 0; i < std::size_t(BudgetGroups()); i++) {
        if (groups.size() == i) groups.push_back({}), groups[i].all.resize(i % LargestGroup + 1);
        for (std::size_t j = 0; j < groups[i].all.size(); j++) {
            if (groups[i].all[j]) continue;
            StreetPedestrian& one = Make(firstAppearance + people.size(), int(i) * LargestGroup + int(j), object);
            groups[i].all[j] = one;
            people.push_back(one);
            if (!Loading || ++made % MadeWhileLoading == 0) co_await NextFrame();
        }
    }
    building = false;
}

void CityPedestrians::Frame()
{
    const Marker timing("Kelbo.People");
    if (!started) return;
    MindHour();
    if (Clock().Now() >= nextThink) Think();
}

/// The clock only jumps while nobody looks: the game was in the background, or its screen is dark. Who belongs home by
/// now went there meanwhile.
void CityPedestrians::MindHour()
{
    if (!household) return;
    const float passed = std::fabs(household->Hour() - std::exchange(hour, household->Hour()));
    if (std::min(passed, 24 - passed) < Jump) return;
    for (Group& group : groups)
        if (group.active && group.Made() && ShouldBeHome(group)) SendHome(group);
    if (ChildrenOut()) return;
    for (StreetPedestrian* one : std::vector(out))    // at the market too
        if (one->child) one->object.SetActive(false);
}

void CityPedestrians::SendHome(Group& group)
{
    for (const auto& one : group.members) one->object.SetActive(false);
    group.active = false;
}

void CityPedestrians::Think()
{
    nextThink = Clock().Now() + BetweenThoughts;
    if (groups.size() < std::size_t(BudgetGroups()) && !building) Start(BuildPool());
    onlookers.Look(world);
    if (ActiveGroups() < BudgetGroups() && !(traffic && traffic->WorkZoneCount())) Spawn();
    for (Group& group : groups)
        if (group.active && group.Made() && !Retire(group)) Lead(group);
    ShowFromAfar();
    MeetCompany();
}

void CityPedestrians::ShowFromAfar()
{
    const bool indoors = walls && walls->ExteriorGain() < CityTraffic::Muffled;
    const std::vector<Vec3> eyes = Render::Camera::Eyes(world);
    for (StreetPedestrian* one : out) {
        float nearest = eyes.empty() ? 0 : INFINITY;
        for (const Vec3 eye : eyes) nearest = std::min(nearest, Distance(eye, one->object.Position()));
        one->SeenFrom(nearest);
        one->Notice(!indoors || nearest < HeardIndoors);
    }
}

void CityPedestrians::WalkRoundPlayer() { roundPlayerUntil = Clock().Now() + RoundPlayer; }

/// Whoever of the family is out with the player is walked round, and so is he when he stays in the way.
void CityPedestrians::MeetCompany()
{
    const auto meet = [this](std::uint32_t name, const Object* who) {
        const Map::Circle body{who ? who->Position() : Vec3{}, CompanyRoom};
        Map::Of(world).SetObstacle(name, {&body, who ? 1u : 0u});
    };
    const Family::FamilyNpc* follower = household ? household->Follower() : nullptr;
    meet(object.Id(), follower && !household->Inside(follower->object.Position()) ? &follower->object : nullptr);
    meet(player->Id(), Clock().Now() < roundPlayerUntil ? player.Get() : nullptr);
}

/// One try at most.
void CityPedestrians::Spawn()
{
    for (std::size_t i = 0; i < groups.size(); i++) {
        nextSpawnGroup = (nextSpawnGroup + 1) % groups.size();
        Group& group = groups[nextSpawnGroup];
        if (group.active || !group.Made()) continue;
        group.active = TryStart(group);
        group.spawnAttempted = true;
        return;
    }
}

bool CityPedestrians::ChildrenOut() const
{
    return !household || Family::HoursHold(ChildrensHours[0], ChildrensHours[1], household->Hour());
}

bool CityPedestrians::ShouldBeHome(const Group& group) const
{
    return !ChildrenOut() && std::ranges::any_of(group.members, [](const auto& one) { return one->child; });
}

bool CityPedestrians::Retire(Group& group)
{
    const float distance = Distance(group.members[0]->WorldPosition(), player->Position());
    const bool fallen = std::ranges::any_of(group.members, [](const auto& one) { return one->Fallen(); });
    const bool due = distance > Retires || (fallen && distance > FallenRetires) ||
                     (distance > SurplusRetires && ActiveGroups() > BudgetGroups()) ||
                     (distance > NearestSpawn && ShouldBeHome(group));
    if (!due || VisibleGroup(group)) return false;
    SendHome(group);
    return true;
}

bool CityPedestrians::VisibleGroup(const Group& group) const
{
    return std::ranges::any_of(group.members, [this](const auto& one) { return Seen(one->WorldPosition()); });
}

bool CityPedestrians::Seen(Vec3 place) const { return onlookers.SeePast(world, place + Up, Shown); }

bool CityPedestrians::Reachable(Vec3 from, Vec3 to)
{
    return Map::Of(world).FindPath(from, to, Pedestrians, spawnPath) && spawnPath.Complete();
}

/// First where they come out from behind a house before the player's eyes: whoever runs along a street would leave all
/// others behind him.
bool CityPedestrians::TryStart(Group& group)
{
    group.members = group.all;
    if (!ChildrenOut()) std::erase_if(group.members, [](const auto& one) { return one->child; });
    if (group.members.empty()) return false;
    group.spawnPoints.resize(group.members.size());
    for (int i = 0; i < Tries; i++) {
        const int route = random.Below(int(routes.size()));
        const bool meets = i < TriesAhead;
        if (!ChoosePlaces(group, route, meets)) continue;
        const auto away = [&](Vec3 end) { return Distance(end, player->Position()); };
        const auto& [from, to] = routes[std::size_t(route)];
        group.route = route, group.reverse = meets ? away(from) < away(to) : random.Below(2) == 0;
        group.pauseUntil = group.nextGoal = group.reactionUntil = 0;
        group.turnedAt = Clock().Now();
        const Vec3 way = Normal(to - from);
        float speed = Paces[group.members[0]->GroupId() % 3] + Varies * float(random.Share());
        if (group.reverse) std::ranges::reverse(group.spawnPoints);    // the leader goes first
        for (std::size_t j = 0; j < group.members.size(); j++)
            group.members[j]->Begin(group.spawnPoints[j], group.reverse ? -way : way, speed + (j ? Followers : 0));
        return true;
    }
    return false;
}

/// Somewhere in the middle half of a route, in a row.
bool CityPedestrians::ChoosePlaces(Group& group, int route, bool ahead)
{
    const auto& [from, to] = routes[std::size_t(route)];
    const Vec3 at = Lerp(from, to, 0.25f + 0.5f * float(random.Share()));
    const float distance = Distance(at, player->Position());
    if (distance < NearestSpawn || distance > FarthestSpawn || Seen(at)) return false;
    if (ahead && !onlookers.See(at + Up, Shown)) return false;
    for (const Group& other : groups)
        if (other.active && Distance(other.members[0]->WorldPosition(), at) < BetweenGroups) return false;

    const Map& map = Map::Of(world);
    const auto floor = map.Nearest(at, 1, Pedestrians);
    if (!floor || !Reachable(*floor, from) || !Reachable(*floor, to)) return false;
    for (std::size_t j = 0; j < group.members.size(); j++) {
        const auto place = map.Nearest(*floor - Normal(to - from) * (float(j) * Abreast), 0.8f, Pedestrians);
        if (!place || !Reachable(*place, *floor)) return false;
        group.spawnPoints[j] = *place;
    }
    return true;
}

}
