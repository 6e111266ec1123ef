#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_house.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/tasks/family_action_tasks.h"
#include "game/family/tasks/family_commands.h"
#include "game/family/tasks/mime.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float Faces = 10;                                                           // degrees
constexpr float Within = 0.35f, AtGoal = 0.2f;                                        // metres
constexpr float RunsFrom = 9;                                                         // metres
constexpr float LooksFrom = 1.8f, BesideWork = 1;                                     // metres
constexpr float LongestWay = 90, LongestQueue = 300;                                  // seconds
constexpr float AtArm = 0.02f, OneStep = 1, StepsInFor = 2;                           // metres; seconds
constexpr float StepsAside[] = {0.5f, 0.9f, 1.3f}, OnStairs = 0.4f, Better = 0.1f;    // metres
constexpr float Looks = 1;                           // seconds between looks for a place near him
constexpr double Echo = 12;                          // seconds
constexpr float Still = 0.1f;                        // m/s
constexpr float FadesIn = 0.25f, FadesOut = 0.3f;    // seconds
constexpr float ArmsSink = 0.4f;                     // seconds
constexpr float WaitGrace = 2, ClipGrace = 3, Slowest = 0.1f;

FamilyTaskQueue& Body(FamilyNpc& member) { return FamilyTaskQueue::Of(member); }

}

FamilyTask& FamilyActionTasks::Go(FamilyTask& t, const std::string& name, Where where, bool run, float stop,
                                  float timeout)
{
    const auto walk = [&t, name, where = std::move(where), run, stop](FamilyNpc& m, float dt) {
        bool failed = false;
        const bool there = Body(m).TaskGo(where(m), dt, failed, stop, run);
        if (failed) t.Fail("no route to " + name);
        return there;
    };
    return t.Then(name, walk, nullptr, nullptr, timeout);
}

/// Whoever finds stove or worktop taken waits beside it. Who only spends his day there makes way.
FamilyTask& FamilyActionTasks::GoToWork(FamilyTask& t, const std::string& name, Vec3 stand, float stop)
{
    struct Queue {
        std::optional<Vec3> spot;
        float walked = 0;    // seconds
    };
    const auto walk = [&t, name, stand, stop, queue = std::make_shared<Queue>()](FamilyNpc& m, float dt) {
        const Vec3 here = m.object.Position();
        const float left = GroundDistance(here, stand);
        bool failed = false;
        if (left > stop && left < LooksFrom && !Body(m).SpotFree(stand)) {
            for (const auto& other : m.life->actors)
                if (other && other.Get() != &m && !other->Led() && GroundDistance(other->object.Position(), stand) < 1)
                    other->TryYield(m, stand - here);
            if (!queue->spot) queue->spot = FreeSpot(m, stand, Normal(Flat(here - stand)), BesideWork);
            Body(m).claimed = queue->spot;
            if (Body(m).TaskGo(*queue->spot, dt, failed, AtGoal)) Body(m).TaskFace(stand, dt);
            return false;
        }
        queue->spot.reset();
        if (left < LooksFrom) Body(m).claimed = stand;
        const bool there = Body(m).TaskGo(stand, dt, failed, stop);
        if (failed) t.Fail("no route to " + name);
        if ((queue->walked += dt) > LongestWay) t.Fail("timeout in " + name);
        return there;
    };
    return t.Then(name, walk, nullptr, nullptr, LongestQueue);
}

/// Ends beside him where nobody else stands: ten who are called stand round him, not in each other.
FamilyTask& FamilyActionTasks::GoToPlayer(FamilyTask& t, float distance, float timeout)
{
    struct Way {
        Vec3 goal;
        float next = 0;
    };
    const auto way = std::make_shared<Way>();
    const auto plan = [way, distance](FamilyNpc& m) {
        const auto chair = BesideHisChair();    // before him stands the table
        *way = {chair ? NearChair(m, *chair) : InFrontOfPlayer(m, distance), Looks};
    };
    const auto walk = [&t, way, plan, distance](FamilyNpc& m, float dt) {
        if ((way->next -= dt) <= 0) plan(m);
        const Vec3 here = m.object.Position(), him = Player(m);
        if (BesideHisChair()) {
            bool failed = false;
            const bool there = Body(m).TaskGo(way->goal, dt, failed, AtGoal);
            if (failed) t.Fail("no route to player");
            return there;
        }
        const float left = GroundDistance(here, him);
        const float enough = std::max(distance, GroundDistance(way->goal, him)) + Within;
        if (left < enough && FamilyHouse::SameFloor(here, him) && Body(m).SpotFree(here)) {
            m.legs.StandStill(dt);
            Body(m).TaskFace(him, dt);
            return Body(m).TaskSpeed() < Still;
        }
        bool failed = false;
        const bool there = Body(m).TaskGo(way->goal, dt, failed, AtGoal, left > RunsFrom);
        if (failed) t.Fail("no route to player");
        return there && left < enough;    // on stairs others stand close
    };
    t.data["to him"] = true;
    return t.Then("go to player", walk, plan, nullptr, timeout);
}

bool FamilyActionTasks::BringsHim(const FamilyTask* task) { return task && task->Get<bool>("to him"); }

/// Right up to somebody, where legs that keep their distance don't go. Metres that are left.
float FamilyActionTasks::StepCloser(FamilyNpc& m, Vec3 to, float distance, float dt)
{
    const Vec3 here = m.object.Position();
    const float left = GroundDistance(here, to) - distance;
    const Vec3 way = left > AtArm ? Normal(Flat(to - here)) * Hold(left * 2, 0.2f, 0.6f) : Vec3{};
    Body(m).TaskFace(to, dt);
    m.motor->Step({way.x, way.z}, false, false, dt);
    return left;
}

FamilyTask& FamilyActionTasks::StepIn(FamilyTask& t, float distance)
{
    return t.Then("step in", [&t, distance](FamilyNpc& m, float dt) {
        const float left = GroundDistance(m.object.Position(), Player(m)) - distance;
        if (left > AtArm && left <= OneStep && t.StepTime() <= StepsInFor)
            return StepCloser(m, Player(m), distance, dt), false;
        m.legs.StandStill(dt);
        Body(m).TaskFace(Player(m), dt);
        return true;
    });
}

/// Arms need room, and two who met on their ways may stand in each other.
FamilyTask& FamilyActionTasks::MakeRoom(FamilyTask& t, float metres)
{
    const auto goal = std::make_shared<Vec3>();
    const auto choose = [goal, metres](FamilyNpc& m) {
        const Vec3 here = *goal = m.object.Position();
        const auto& map = Navigation::Map::Of(m.world);
        float room = Body(m).RoomAt(here);
        for (const float off : StepsAside)
            for (float turn = 0; turn < 360 && room < metres; turn += 45) {
                const auto spot = map.Nearest(here + Turn(turn, Up) * Forward * off, OnStairs, Navigation::Ways);
                if (!spot || HeightBetween(*spot, here) > OnStairs || !map.Clear(here, *spot, Navigation::Ways))
                    continue;
                if (const float there = Body(m).RoomAt(*spot); there > room + Better) room = there, *goal = *spot;
            }
        Body(m).claimed = *goal;
    };
    const auto step = [&t, goal](FamilyNpc& m, float dt) {
        bool ignored = false;
        return Body(m).TaskGo(*goal, dt, ignored, AtGoal / 2) || t.StepTime() > StepsInFor;
    };
    return t.Then("make room", step, choose);
}

FamilyTask& FamilyActionTasks::Face(FamilyTask& t, Where point, float longest)
{
    return t.Then("face", [&t, point = std::move(point), longest](FamilyNpc& m, float dt) {
        const Vec3 there = point(m);
        m.legs.StandStill(dt);
        Body(m).TaskFace(there, dt);
        return Body(m).TaskFacing(there, Faces) || t.StepTime() > longest;
    });
}

FamilyTask& FamilyActionTasks::Wait(FamilyTask& t, float seconds, During during, Where face)
{
    const auto stand = [&t, seconds, during = std::move(during), face = std::move(face)](FamilyNpc& m, float dt) {
        m.legs.StandStill(dt);
        if (face) Body(m).TaskFace(face(m), dt);
        if (during) during(m, t.StepTime());
        return t.StepTime() >= seconds;
    };
    return t.Then("wait", stand, nullptr, nullptr, seconds + WaitGrace);
}

FamilyTask& FamilyActionTasks::Clip(FamilyTask& t, const std::string& id, float seconds, float speed, During during,
                                    Where face, float startAt)
{
    const auto begin = [&t, id, seconds, speed, startAt](FamilyNpc& m) {
        const auto* clip = FamilyActionLibrary::Find(id);
        if (!clip) return t.Fail("missing clip " + id);
        Body(m).Clips().Play(clip, FadesIn, speed, seconds, startAt);
    };
    const auto play = [&t, during = std::move(during), face = std::move(face)](FamilyNpc& m, float dt) {
        m.legs.StandStill(dt);
        if (during) during(m, t.StepTime());
        if (face) Body(m).TaskFace(face(m), dt);
        return Body(m).Clips().Finished() || !Body(m).Clips().Current();
    };
    const auto end = [](FamilyNpc& m) {
        if (Body(m).Clips().Current()) Body(m).Clips().Stop(FadesOut);
    };
    const float length = seconds > 0 ? seconds : ClipLength(id) / std::max(speed, Slowest);
    return t.Then("clip " + id, play, begin, end, length + ClipGrace);
}

FamilyTask& FamilyActionTasks::Show(FamilyTask& t, const std::string& name, float seconds,
                                    std::function<Posture(FamilyNpc&, float)> posture, Where face)
{
    const auto show = [&t, seconds, mime = Mime(), posture = std::move(posture),
                       face = std::move(face)](FamilyNpc& m, float dt) mutable {
        m.legs.StandStill(dt);
        if (face) Body(m).TaskFace(face(m), dt);
        mime.Show(Body(m).Arms(), posture(m, t.StepTime()));
        return t.StepTime() >= seconds;
    };
    const auto end = [](FamilyNpc& m) { Body(m).Arms().ReleaseAll(ArmsSink); };
    return t.Then(name, show, nullptr, end, seconds + ClipGrace);
}

FamilyTask& FamilyActionTasks::Say(FamilyTask& t, const std::string& devanagari, const std::string& romanized)
{
    return t.Do("say", [=](FamilyNpc& m) { Remark(m, devanagari, romanized); });
}

FamilyTask& FamilyActionTasks::LookAround(FamilyTask& t, float seconds)
{
    return Wait(t, seconds, [](FamilyNpc& m, float time) {
        const float turn = 60 * std::sin(1.4f * time);
        m.LookAt(m.object.Position() + Turn(turn, Up) * m.object.Rotation() * Forward * 3 + Up * 1.4f, 0.5f);
    });
}

/// Not by all ten who have run, one after the other.
void FamilyActionTasks::Remark(FamilyNpc& m, const std::string& devanagari, const std::string& romanized)
{
    const double now = m.Clock().Now();
    double& last = FamilyCommands::Of(*m.life).said.try_emplace(romanized, -Echo).first->second;
    if (now - last >= Echo) m.life->SayLine(&m, devanagari, romanized);
    last = now;
}

}
