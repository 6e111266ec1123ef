#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/data/files.h"
#include "engine/maths/random.h"
#include "engine/physics/walker.h"
#include "game/base/day_light.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/members/walk_along.h"
#include "tools/household/pet_diary.h"
#include "tools/household/wishes.h"
#include "tools/unseen_house.h"

#include <iomanip>
#include <iostream>

using namespace Engine;
using namespace KelboGame;
using Family::FamilyPhase;

namespace {

constexpr const char* Help = R"(A part of a day in the house, as fast as it goes: who does what, where and why.
    household HOURS [START [SEED [WISHES]]]
With so many wishes an hour Tavren is among them, and it fails when somebody gets stuck.
)";

std::string ClockTime(double minutes)
{
    const int m = int(minutes) % 1440;
    char text[8];
    std::snprintf(text, sizeof text, "%02d:%02d", m / 60, m % 60);
    return text;
}

/// What one sees who follows a member for a day.
struct Diary {
    Ref<Family::FamilyNpc> member;
    std::string doing, why;
    int places = 0;
    float crowding = 0;     // seconds too near to somebody
    float trembling = 0;    // seconds of turning to and fro
    float tired = 0;        // seconds too tired to come along
    float lastTurn = 0, lastHeading = 0;
};

}

int main(int count, char** arguments)
{
    if (count < 2 || arguments[1][0] == '-') return std::cerr << Help, 2;
    const double hours = std::stod(arguments[1]), start = count > 2 ? std::stod(arguments[2]) : 6;
    Dice = Random(count > 3 ? std::stoul(arguments[3]) : 1);
    UnseenHouse world(start);
    auto* life = world.First<Family::FamilyLife>();
    if (!life) return std::cerr << "the scene has no household\n", 1;
    if (auto* cycle = world.First<DayLight>()) cycle->SetEnabled(false);    // days of its own
    life->gameMinutes = start * 60;

    std::vector<Diary> diaries;
    for (const auto& actor : life->actors) diaries.push_back({actor});
    std::optional<Wishes> wishes;
    if (count > 4) wishes.emplace(world, *life, std::stof(arguments[4]));
    PetDiary dog(world, *life, !wishes);
    const double end = life->gameMinutes + hours * 60;
    double worst = 0, total = 0;
    int steps = 0;
    while (life->gameMinutes < end) {
        const auto before = std::chrono::steady_clock::now();
        world.Step(1 / 60.);
        const double took =
            std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - before).count();
        worst = std::max(worst, took), total += took, steps++;
        dog.Write(ClockTime(life->gameMinutes));
        if (wishes) wishes->Live();
        for (Diary& d : diaries) {
            const auto& m = *d.member;
            const Vec3 at = m.object.Position();
            const std::string doing = m.Status();
            if (doing != d.doing || m.LastRecovery() != d.why) {
                d.doing = doing;
                std::cout << ClockTime(life->gameMinutes) << "  " << std::left << std::setw(9) << m.profile->actorId
                          << std::setw(26) << (m.Point() ? m.Point()->pointId : "-") << std::setw(28) << doing
                          << std::fixed << std::setprecision(2) << at.x << ", " << at.y << ", " << at.z;
                if (m.LastRecovery() != d.why) std::cout << "   " << (d.why = m.LastRecovery());
                std::cout << "\n";
            }
            const float heading = Heading(m.object.Rotation() * Forward), turn = Wrap(heading - d.lastHeading);
            if (turn * d.lastTurn < 0 && std::min(std::fabs(turn), std::fabs(d.lastTurn)) > 0.5f)
                d.trembling += 1 / 60.f;
            d.lastTurn = turn, d.lastHeading = heading;
            if (m.Energy() < Family::WalkAlong::Exhausted) d.tired += 1 / 60.f;
            for (const Diary& other : diaries) {
                const auto& o = *other.member;
                if (&o == &m) continue;
                const Vec3 way = o.OccupancyPosition() - m.OccupancyPosition();
                if (std::fabs(way.y) < 1.2f && std::hypot(way.x, way.z) < 0.4f) d.crowding += 1 / 60.f;
            }
        }
    }
    std::cout << "\nmember    done  failed  yielded  detours  crowded s  trembled s  tired s\n";
    for (const Diary& d : diaries) {
        const auto& m = *d.member;
        std::cout << std::left << std::setw(10) << m.profile->actorId << std::setw(6) << m.CompletedActivities()
                  << std::setw(8) << m.PathFailures() << std::setw(9) << m.YieldCount() << std::setw(9)
                  << m.LocalRecoveries() << std::setw(11) << d.crowding << std::setw(12) << d.trembling << d.tired
                  << "\n";
    }
    dog.Sum();
    for (const auto& [name, times] : Marker::all)
        std::cout << std::setw(22) << name << " " << times.Mean() << " ms, at most " << times.worst << "\n";
    std::cout << "a step took " << total / steps << " ms, at most " << worst << "\n";
    return wishes && !wishes->Sum();
}
