#include "game/challenges/badminton/badminton_court.h"

#include "engine/data/scene_file.h"
#include "engine/physics/walker.h"
#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "game/vehicles/city_vehicle.h"

/// Who is there, and a match's beginning and end.
namespace KelboGame::Challenges {

using namespace Engine;

COMPONENT(BadmintonCourt)

namespace {

constexpr float Court = 8;         // metres from home to home
constexpr float Near = 65;         // metres from the camera
constexpr float NetIsNear = 2;     // metres from the middle of the court
constexpr float FirstServe = 1;    // seconds

constexpr double BetweenLooks = 0.2;      // seconds
constexpr float Wide = 3.6f, Long = 7;    // metres from the court's middle: there one is in the way
constexpr float Bumper = 2;               // metres from a car's middle
constexpr float TooNear = 7, Away = 6;    // metres
constexpr float Flees = 5;                // m/s

}

Vec3 BadmintonCourt::Home(int side) const
{
    return point->start->Position() + point->start->Rotation() * Forward * (side == 1 ? Court : 0);
}

Vec3 BadmintonCourt::Across(float metres) const { return point->start->Rotation() * Right * metres; }
float BadmintonCourt::Aside(Vec3 at) const { return Dot(at - Home(0), Across(1)); }

float BadmintonCourt::BeyondNet(Vec3 at) const
{
    return Dot(at - Home(0), point->start->Rotation() * Forward) - Court / 2;
}

void BadmintonCourt::Started()
{
    if (!point || !point->start || playerPrefabs.size() != 2 || racketPrefab.empty() || shuttlePrefab.empty())
        SetEnabled(false);
}

bool BadmintonCourt::Awake()
{
    const auto* camera = Render::Camera::Main(world);
    const bool near = match || !camera || Distance(camera->object.Position(), object.Position()) <= Near;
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
        for (const auto* drawable : world.scenes.Template(name).AllBelow<Render::Drawable>(true))
            all &= drawable->IsRead();
    return all;
}

void BadmintonCourt::Make()
{
    root = world.Create("Badminton players and shuttle", &object);
    shuttle.Make(world.scenes.Template(shuttlePrefab), *root);
    shuttle.Hold(Home(1) + Across(0.4f));
    for (const int side : {0, 1}) {
        const Quat across = point->start->Rotation() * Turn(side == 0 ? 0 : 180, Up);
        Object& body =
            world.Copy(world.scenes.Template(playerPrefabs[std::size_t(side)]), {Home(side), across}, root.Get());
        for (const Object* one : {&body, &shuttle.Thing()}) one->Get<Physics::Body>()->SetGroup(object.Id());
        auto& pose = body.Add<SportsRacketPose>();
        pose.racketPrefab = racketPrefab;
        pose.shuttle = shuttle.Thing();
        players[side] = {body, pose};
    }
}

/// It comes with the street, and may go and come again.
void BadmintonCourt::FindNet()
{
    if (net) return;
    const Vec3 middle = (Home(0) + Home(1)) / 2;
    for (SportsNetSurface* surface : world.All<SportsNetSurface>()) {
        if (Distance(surface->object.Position(), middle) > NetIsNear) continue;
        surface->badminton = *this;
        net = surface;
    }
}

bool BadmintonCourt::Begin(Object& player, Animation::Figure& animator, Umpire& umpire)
{
    if (match || !Live() || !point || !point->start) return false;
    if (!root) Make();
    root->SetActive(true);
    points[0] = points[1] = 0;
    aim = 0;
    player.SetPlace({Home(0), point->start->Rotation()});
    players[0].body->SetActive(false);
    auto& pose = animator.object.Add<SportsRacketPose>();
    pose.racketPrefab = racketPrefab;
    pose.shuttle = shuttle.Thing();
    match.emplace(Game{{player, pose}, umpire});
    Watch(true);
    swingCooldown = 0;
    Serve(FirstServe);
    return true;
}

void BadmintonCourt::End()
{
    if (!match) return;
    if (match->user.pose) match->user.pose->SetEnabled(false);    // at once: he walks in this frame
    Destroy(match->user.pose);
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

/// Everybody but the two, and Pibo too.
void BadmintonCourt::LookAround()
{
    if (Clock().Now() < looksAgain) return;
    looksAgain = Clock().Now() + BetweenLooks;
    intruder = {};
    const auto comes = [&](const Object& one) {
        return std::fabs(Aside(one.Position())) < Wide && std::fabs(BeyondNet(one.Position())) < Long;
    };
    for (auto* vehicle : world.All<Vehicles::CityVehicle>())
        if (comes(vehicle->object)) intruder = vehicle->object;
    drives = bool(intruder);
    for (auto* walker : world.All<Physics::Walker>())
        if (!intruder && comes(walker->object)) intruder = walker->object;
    for (const Object* solid : {players[0].body.Get(), players[1].body.Get(), net ? &net->object : nullptr})
        if (auto* part = solid ? solid->Get<Physics::Collider>() : nullptr)
            part->SetTrigger(drives);    // no wall to a car
    if (drives && net && net->net && std::fabs(BeyondNet(intruder->Position())) < Bumper)
        net->net->Touch(intruder->Position() + Up, intruder->Get<Physics::Body>()->Velocity());
}

/// Nobody serves before the court is free again. Whoever is in a car's way makes room.
bool BadmintonCourt::Interrupted()
{
    if (match) return false;
    LookAround();
    if (!intruder) return false;
    if (serveDelay < FirstServe) Serve(FirstServe);
    for (Player& player : players) {
        const float aside = Aside(player.body->Position()), from = Aside(intruder->Position());
        if (drives && Distance(player.body->Position(), intruder->Position()) < TooNear)
            Run(player, aside < from ? -Away : Away, Flees);
    }
    return true;
}

void BadmintonCourt::Run(Player& who, float aside, float speed) const
{
    const float now = Aside(who.body->Position());
    who.body->SetPosition(who.body->Position() + Across(Towards(now, aside, speed * Clock().Delta()) - now));
}

}
