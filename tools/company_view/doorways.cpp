#include "tools/company_view/doorways.h"

#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"

#include <iomanip>
#include <iostream>

using namespace Engine;
using namespace KelboGame;

namespace {

constexpr float Frame = 1 / 60.f;
constexpr float Narrowest = 0.5f, Widest = 1.25f;    // metres between the jambs
constexpr float Apart = 1.5f;                        // metres between two doors
constexpr float Begins = 2.5f, Beyond = 1.2f;        // metres before and after him
constexpr float Sampled = 0.1f;                      // metres along a way
constexpr double Longest = 130, TooLong = 6;         // seconds
constexpr Vec3 Elsewhere{9.6f, 0.05f, -10.4f};

}

float Doorways::Width(Vec3 at, Vec3 along) const
{
    const auto wall = [](const Physics::Collider& c) { return c.Form() != Physics::Shape::Walker; };
    const Vec3 across = Cross(Up, along);
    float width = 0;
    for (const float side : {-1.f, 1.f}) {
        const auto hit =
            Physics::Space::Of(world).Ray(at + Up * 1.4f, across * side, Widest, {Physics::WorldLayers, false, wall});
        width += hit ? hit.distance : Widest;
    }
    return width;
}

/// The first narrow place that has room on both sides.
std::optional<Doorways::Door> Doorways::DoorOn(std::span<const Vec3> corners) const
{
    std::vector<Vec3> way;
    for (std::size_t i = 1; i < corners.size(); i++)
        for (float done = 0; done < Distance(corners[i - 1], corners[i]); done += Sampled)
            way.push_back(corners[i - 1] + Normal(corners[i] - corners[i - 1]) * done);
    const auto steps = std::size_t(Begins / Sampled);
    for (std::size_t i = steps; i + steps < way.size(); i++) {
        const float width = Width(way[i], Normal(Flat(way[i + 1] - way[i - 1])));
        if (width > Narrowest && width < Widest && HeightBetween(way[i - steps], way[i + steps]) < 0.1f)
            return Door{way[i], way[i - steps]};
    }
    return {};
}

bool Doorways::Pass()
{
    for (const auto& actor : life.actors) actor->object.SetActive(false);
    std::vector<Vec3> doors;
    double most = 0, total = 0;
    std::size_t next = 0;
    std::cout << "\ndoor                  who       s that he costs\n"
              << std::right << std::fixed << std::setprecision(1);
    for (const auto& from : life.points)
        for (const auto& to : life.points) {
            if (!from || !to || from == to || !from->approach || !to->approach) continue;
            const Vec3 a = from->approach->Position(), b = to->approach->Position();
            Navigation::Path path;
            if (HeightBetween(a, b) > 0.5f || !life.Inside(a) || !life.Inside(b) ||
                !Navigation::Map::Of(world).FindPath(a, b, Navigation::Household, path) || !path.Complete())
                continue;
            const auto door = DoorOn(path.corners);
            if (!door || std::ranges::any_of(doors, [&](Vec3 d) { return Distance(d, door->at) < Apart; })) continue;
            Family::FamilyNpc& member = *life.actors[next++ % life.actors.size()];
            const double free = Takes(member, *door, *to, false);
            if (free < 0 || free >= Longest) continue;
            const double took = Takes(member, *door, *to, true) - free;
            doors.push_back(door->at);
            most = std::max(most, took), total += took;
            std::cout << std::setw(6) << door->at.x << std::setw(6) << door->at.y << std::setw(6) << door->at.z
                      << "    " << std::left << std::setw(10) << member.profile->actorId << std::right << took
                      << std::endl;
        }
    std::cout << doors.size() << " doors, " << total / double(std::max<std::size_t>(doors.size(), 1))
              << " s on average, at most " << most << "\n";
    return !doors.empty() && most < TooLong;
}

/// Seconds until it is through; negative when it doesn't want to go there.
double Doorways::Takes(Family::FamilyNpc& member, const Door& door, Family::FamilyActivityPoint& goal, bool stands)
{
    life.player->object.SetPlace({stands ? door.at : Elsewhere, Look(door.before - door.at)});
    member.object.SetPlace({door.before, Look(door.at - door.before)});
    member.object.SetActive(true);
    for (int i = 0; i < 20; i++) world.Step(Frame);
    member.Wait("");
    double took = -1;
    if (member.GoTo(&goal)) {
        const Vec3 way = Normal(Flat(door.at - door.before));
        for (took = 0; took < Longest; took += Frame) {
            world.Step(Frame);
            if (member.Point() != &goal) member.GoTo(&goal);    // it gave up
            if (Dot(member.object.Position() - door.at, way) > Beyond) break;
        }
    }
    member.Wait("");
    member.object.SetActive(false);
    return took;
}
