/*
 * Decides whether the court sleeps, plays by itself or hosts a match. Awake makes the two players
 * and the shuttle when a camera comes near, switches them off farther away and destroys them
 * beyond that. Begin puts the player in the place of the near one, who is merely deactivated, and
 * End gives it back; both restart the rally through Serve. Interrupted holds the serve back while
 * somebody is on the court. The rest relies on court, which Started sets if the scene has named
 * everything.
 */
#include "game/challenges/badminton/badminton_court.h"

#include "engine/data/scene_file.h"
#include "engine/render/camera.h"
#include "engine/render/reading.h"

/// Who is there, and a match's beginning and end.
namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(BadmintonCourt)

namespace {

constexpr float Near = 65;         // metres from the nearest camera
constexpr float Gone = 200;        // and from there on they take no memory
constexpr float NetIsNear = 2;     // metres from the middle of the court
constexpr float FirstServe = 1;    // seconds

constexpr float TooNear = 7, Away = 6;    // metres
constexpr float Flees = 5;                // m/s

}

void BadmintonCourt::Started()
{
    if (!point || !point->start || playerPrefabs.size() != 2 || racketPrefab.empty() || shuttlePrefab.empty())
        return SetEnabled(false);
    court = {point->start->WorldPlace()};
}

bool BadmintonCourt::Awake()
{
    const std::vector<Vec3> eyes = Render::Camera::Eyes(world);    // a drone's too
    // A match counts as distance 0, so the court stays awake however far the cameras are; the same
    // goes for a world without cameras.
    float nearest = eyes.empty() || match ? 0 : INFINITY;
    for (const Vec3 eye : eyes) nearest = std::min(nearest, Distance(eye, object.Position()));
    const bool near = nearest <= Near;
    // Between 65 and 200 metres the things are kept but inactive, so going back and forth at the
    // nearer border doesn't make them anew.
    if (root && nearest > Gone) {
        Destroy(root);
        root = {};
    }
    // Leaves if the state fits already. Past this line it changes: a near court has to wake, or an
    // active one has to sleep, and that one has a root, since Dormant is true without it.
    if (near != Dormant()) return near;
    if (near && !root) {
        if (!IsRead()) return false;
        Make();
    }
    root->SetActive(near);
    Serve(FirstServe);
    return near;
}

/// Workers do it while somebody comes nearer.
bool BadmintonCourt::IsRead() const
{
    bool all = true;
    for (const std::string& name : {playerPrefabs[0], playerPrefabs[1], racketPrefab, shuttlePrefab})
        all &= Render::AreRead(world.scenes.Template(name));
    return all;
}

void BadmintonCourt::Make()
{
    root = world.Create("Badminton players and shuttle", &object);
    shuttle.Make(world.scenes.Template(shuttlePrefab), *root);
    shuttle.Hold(court->Home(1) + court->Across(0.4f));
    for (const int side : {0, 1}) {
        const Quat across = court->near.rotation * Turn(side == 0 ? 0 : 180, Up);
        Object& body = world.Copy(world.scenes.Template(playerPrefabs[std::size_t(side)]), {court->Home(side), across},
                                  root.Get());
        for (const Object* one : {&body, &shuttle.Thing()}) one->Get<Physics::Body>()->SetGroup(object.Id());
        players[side] = {body, body.Add<SportsRacketPose>()};
        Equip(players[side]);
    }
}

void BadmintonCourt::Equip(const Player& who) const
{
    who.pose->racketPrefab = racketPrefab;
    who.pose->shuttle = shuttle.Thing();
}

/// It comes with the street, and may go and come again.
void BadmintonCourt::FindNet()
{
    if (net) return;
    for (SportsNetSurface* surface : world.All<SportsNetSurface>()) {
        if (Distance(surface->object.Position(), court->Middle()) > NetIsNear) continue;
        surface->badminton = *this;
        net = surface;
    }
}

bool BadmintonCourt::Begin(Object& player, Animation::Figure& animator, Umpire& umpire)
{
    if (match || !Live() || !court) return false;
    // Unlike Awake, this doesn't wait for IsRead.
    if (!root) Make();
    root->SetActive(true);
    points[0] = points[1] = 0;
    aim = 0;
    player.SetPlace(court->near);
    players[0].body->SetActive(false);
    // From here on On(0) gives the player instead of the near one. Equip needs the pose that is
    // lent here, and Serve has to relax the right people, so both come later.
    match.emplace(player, animator, umpire);
    Equip(match->user);
    Watch(true);
    swingCooldown = 0;
    Serve(FirstServe);
    return true;
}

void BadmintonCourt::End()
{
    if (!match) return;
    match.reset();
    if (!root) return;
    Watch(false);
    players[0].body->SetActive(true);
    Serve(FirstServe);
}

/// Whoever plays against him looks closely, also at somebody so far away.
void BadmintonCourt::Watch(bool closely)
{
    shuttle.bold = closely;
    if (auto* rival = players[1].body->Get<Animation::Figure>()) rival->always = closely;
}

/// Nobody serves before the court is free again.
bool BadmintonCourt::Interrupted()
{
    if (match) return false;
    intruder.Look(world, *court);
    for (const Object* solid : {players[0].body.Get(), players[1].body.Get(), net ? &net->object : nullptr}) {
        auto* part = solid ? solid->Get<Physics::Collider>() : nullptr;
        if (part && part->Trigger() != intruder.Drives())
            part->SetTrigger(intruder.Drives());    // or it would be a wall
    }
    if (!intruder.Who()) return false;
    // A rally in the air has a delay of 0, so it is broken off too. While somebody stays, Frame
    // ends before the countdown, and the full second is left once he goes.
    if (serveDelay < FirstServe) Serve(FirstServe);
    if (intruder.Drives()) MakeWay();
    return true;
}

void BadmintonCourt::MakeWay()
{
    const Vec3 car = intruder.Who()->Position();
    // Each flees to the side of the car on which he stands already: with the car at 1 metre aside
    // and him at 0, he runs to -6 and doesn't cross its way.
    for (Player& player : players)
        if (const Vec3 stands = player.body->Position(); Distance(stands, car) < TooNear)
            Run(player, court->Aside(stands) < court->Aside(car) ? -Away : Away, Flees);
}

void BadmintonCourt::Run(Player& who, float aside, float speed) const
{
    const float now = court->Aside(who.body->Position());
    // Moves him along the net line alone; his distance from the net stays as it is. At 5 m/s a
    // frame of 0.02 seconds brings him 0.1 metres.
    who.body->SetPosition(who.body->Position() + court->Across(Towards(now, aside, speed * Clock().Delta()) - now));
}

}
