#include "tools/company_view/outing.h"

#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "tools/by_stick.h"
#include "tools/filled.h"

#include <iomanip>
#include <iostream>

using namespace Engine;
using namespace KelboGame;

namespace {

constexpr struct {
    const char* name;
    Vec3 from, to;
} Ways[] = {{"hall", {9.8f, 0.5f, 3.1f}, {7.1f, 0.5f, 7.2f}},   {"corridor", {6.9f, 4, 8}, {6.9f, 4, 19}},
            {"lounge", {7.2f, 4, 3}, {4.2f, 4, 6.4f}},          {"terrace", {2, 7.5f, 9}, {2.6f, 7.5f, 15}},
            {"yard", {9.6f, 0.05f, -10.4f}, {5, 0.05f, -6}},    {"gate", {5, 0.05f, -6}, {2, 0.05f, -12.9f}},
            {"pavement", {108, 0.05f, -14}, {120, 0.05f, -14}}, {"kerb", {108, 0.05f, -14}, {119, 0.05f, -16}}};

constexpr float Frame = 1 / 60.f;
constexpr int LongestWalk = 1200;                  // frames
constexpr float Close = 1.1f, TooMuch = 0.06f;     // metres; share of the picture that somebody so near fills
constexpr float Hides = 0.22f;                     // metres beside the line to his head
constexpr float Beside = 55, WithHim = 2;          // degrees off the line to the lens; metres
constexpr float MostBefore = 3;                    // seconds a minute
constexpr float Views[] = {0, 90, 0, -150, 60};    // degrees by which he turns the view, at each halt

/// The share of the picture that head and trunk fill, roughly. From farther off they are in nobody's way.
float FilledBy(const Animation::Figure& figure, const Render::Camera& camera)
{
    using Animation::Role;
    constexpr int Balls = 5;
    const Vec3 head = figure.Bone(Role::Head)->Position();
    if (Distance(camera.object.Position(), head) > Close) return 0;
    std::vector<std::pair<Vec3, float>> body{{head + Up * 0.08f, 0.14f}};
    for (int i = 0; i <= Balls; i++) {
        const float share = float(i) / Balls;
        body.emplace_back(Lerp(figure.Bone(Role::Hips)->Position(), figure.Bone(Role::Neck)->Position(), share), 0.15f);
        for (const Role arm : {Role::LeftUpperArm, Role::RightUpperArm})
            body.emplace_back(Lerp(figure.Bone(arm)->Position(), figure.Bone(Role::Neck)->Position(), share), 0.07f);
    }
    return Filled(camera, body);
}

}

Outing::Outing(World& world, Family::FamilyLife& life, const std::string& name) : world(world), life(life)
{
    for (const auto& actor : life.actors)
        if (actor->profile->actorId == name) member = actor.Get();
        else actor->object.SetActive(false);
    if (!member) throw std::runtime_error("nobody is called " + name);
}

bool Outing::Walk()
{
    std::cout
        << "where       s a minute: head before the lens   hides him   too near to draw   beside him   trembles   "
           "and walking: head before the lens\n"
        << std::fixed << std::setprecision(1) << std::left;
    bool fine = true;
    for (const auto& way : Ways) {
        life.player->object.SetPlace({way.from, {}});
        member->object.SetPlace({way.from - Forward, {}});
        for (int i = 0; i < 180; i++) world.Step(Frame);    // until the street is there
        if (!member->ResumeLongDrive()) throw std::runtime_error("the member doesn't come along");
        Seen seen;
        for (const float turn : Views) {
            GoTo(way.to, false, seen);
            Halt(7, 0, seen);
            if (turn != 0) Halt(6, turn, seen);
            GoTo(way.from, true, seen);
            Halt(7, 0, seen);
        }
        const auto share = [](double some, double of) { return 60 * some / std::max(of, 1.); };
        std::cout << std::setw(35) << way.name << std::setw(15) << share(seen.before, seen.stands) << std::setw(15)
                  << share(seen.hides, seen.stands) << std::setw(16) << share(seen.unseen, seen.stands) << std::setw(13)
                  << share(seen.beside, seen.stands) << std::setw(11) << share(seen.trembles, seen.stands)
                  << share(seen.beforeWalking, seen.walks) << std::endl;
        fine &= share(seen.before + seen.hides, seen.stands) < MostBefore;
    }
    return fine;
}

void Outing::GoTo(Vec3 goal, bool runs, Seen& seen)
{
    GoByStick(*life.player, goal, Navigation::Ways, runs, LongestWalk, [&] { Look(seen, false); });
}

void Outing::Halt(float seconds, float turn, Seen& seen)
{
    for (float t = 0; t < seconds; t += Frame) {
        if (t < 1 && turn != 0) life.player->orbit->input->AddLook({turn * Frame, 0});
        world.Step(Frame);
        Look(seen, true);
    }
}

void Outing::Look(Seen& seen, bool stands)
{
    const Character::OrbitCamera& orbit = *life.player->orbit;
    const auto& camera = *orbit.object.Get<Render::Camera>();
    const Vec3 eye = orbit.object.Position(), his = life.player->animator->Bone(Animation::Role::Head)->Position();
    const Vec3 way = member->Head()->Position() - eye, line = his - eye;
    bool drawn = true;
    orbit.HiddenOthers().Each([&](const Render::Visible& other) { drawn &= !other.object.IsUnder(member->object); });
    const float along = Dot(way, Normal(line));
    const bool hides = along > 0 && along < Length(line) - Hides && Length(way - Normal(line) * along) < Hides;
    const bool shows = FilledBy(*member->motor->animator, camera) > TooMuch, before = drawn && shows;
    if (!stands) {
        seen.walks += Frame;
        seen.beforeWalking += before * Frame;
        return;
    }
    const Vec3 here = life.player->object.Position(), off = Flat(member->object.Position() - here);
    seen.stands += Frame;
    seen.before += before * Frame;
    seen.hides += (drawn && !before && hides) * Frame;
    seen.unseen += (shows && !drawn) * Frame;
    seen.beside += (Length(off) < WithHim && Angle(off, Flat(eye - here)) > Beside) * Frame;
    const float faces = Heading(member->object.Rotation() * Forward),
                turn = Wrap(faces - std::exchange(heading, faces));
    const float last = std::exchange(turned, turn);
    seen.trembles += (turn * last < 0 && std::min(std::fabs(turn), std::fabs(last)) > 0.5f) * Frame;
}
