#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "game/base/phone_notices.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/outings.h"
#include "game/family/household/watched.h"
#include "game/family/pet/family_pet.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"

/// On foot with the player: over floors and pavements where there is a way, straight on where there is none.
namespace KelboGame::Family {

using namespace Engine;
using Vehicles::Bystander;

namespace {

constexpr Vec3 Behind{0.72f, 0, -1.45f};                         // metres from the player, as he looks
constexpr float Close = 1, AtHeel = 0.1f, Hurries = 3.2f;        // metres
constexpr float Round[] = {0, 52, -64, 116, -109, 161, -154};    // degrees from there: anywhere round him
constexpr float PastHisTail = 1.25f;                             // times as far from the player
constexpr float WidestRoad = 12, Tail = 0.4f;                    // metres
constexpr double LeavesRoad = 20, LetsPass = 10;                 // seconds, at most
constexpr float PastPlayer = 60;                                 // degrees
constexpr float Trots = 1.55f;                                   // times his walking speed
constexpr float LongestStep = 0.05f;                             // seconds
constexpr float LooksAhead = 0.22f, Knee = 0.45f, Tread = 0.28f, OffTheGround = 0.015f;    // metres
constexpr float TurnSpeed = 220;                                                           // degrees a second
constexpr float Low = 0.22f, High = 0.48f, Girth = 0.2f, Eyes = 0.4f;                      // metres, of his body
constexpr double PlanPause = 0.33, HomeLookPause = 1;                                      // seconds
constexpr float Away = 18, LeftBehind = 45;                                                // metres from the player
constexpr double HeldUp = 10;                                                              // seconds
constexpr float GetsOn = 0.5f;                                                             // metres
constexpr double Wedged = 2, Passes = 2.5;                                                 // seconds
constexpr float LastSteps = 2;                                                             // metres to his door
constexpr float BesidePlayer = 1.25f;                                                      // metres

constexpr const char *LastSpot = "Pibo is waiting at the last safe spot.", *WentHome = "Pibo has gone home.";

Box BodyAt(Vec3 feet) { return {feet + Up * 0.3f, One * 0.5f}; }

}

bool FamilyPet::CanRequestPetOuting() const
{
    if (!outings || FollowingPlayer()) return false;
    const FamilyPet* company = outings->PetCompanion();
    return !outings->DrivingVehicle() && !outings->DriveCompanion() && (!company || company == this);
}

bool FamilyPet::InviteForRide()
{
    if (!CanTalk() || !CanRequestPetOuting() || !outings->RequestPetDrive(*this)) return false;
    outing.emplace();
    agent->areas = Navigation::Anywhere;
    SetPause(PetActivity::Rest, 0);
    if (conversationOpen) CloseIn(2.7);
    return true;
}

bool FamilyPet::WaitsForCar() const { return FollowingPlayer() && outings && outings->VehicleAtHand(); }

Bystander FamilyPet::Self() const { return {object, Up * Low, Up * High, Girth}; }

void FamilyPet::Tell(const std::string& text) const
{
    if (auto* phone = world.First<PhoneNotices>()) phone->Notify(text);
}

float FamilyPet::Speed() const { return outing && outing->direct ? outing->pace : Length(agent->Velocity()); }

bool FamilyPet::TickOuting()
{
    if (Stays()) return LookAbout(), Animate(), true;
    if (!outing) return false;
    if (outing->ride) KeepRiding();
    else if (outing->boarding) KeepBoarding();
    else FollowPlayer();
    return true;
}

void FamilyPet::FollowPlayer()
{
    if (!outings || !family->player) return EndOuting(true);
    const Object& player = family->player->object;
    LookAbout();
    if (outing->stays) return WaitAlone(), StayHere();
    if (Vehicles::CityVehicle* car = outings->DrivingVehicle()) {
        auto* cabin = car->object.Below<Vehicles::VehicleCabin>();
        if (cabin && Clock().Now() >= outing->nextBoarding && car->SpeedKph() < 2 && BeginPetBoarding(*cabin)) return;
        WaitAlone();
        return GoHomeUnseen();
    }
    if (Character::Moment::Of(world).Is(Character::Busy::Activity)) {    // no place for a dog
        outing->farSince = 0;
        return WaitAlone();
    }
    MoveTo(PlaceBehindPlayer(), MayWaitHere() ? Close : AtHeel);
    CatchUp(player.Position());
}

/// Neither behind a door nor on a road that the player has crossed: he wants to be talked with.
bool FamilyPet::MayWaitHere() const
{
    return SeenWhole(family->player->object) && !LeftOnRoad() && !Hinders(object.Position());
}

bool FamilyPet::LeftOnRoad() const
{
    return outing && !Riding() && Self().OnRoad(object.Position()) && !Self().OnRoad(family->player->object.Position());
}

/// Elsewhere round him when that is on a road: nobody waits where cars drive.
Vec3 FamilyPet::PlaceBehindPlayer() const
{
    const Vec3 his = family->player->object.Position(), behind = family->player->object.Rotation() * Behind;
    const Bystander self = Self();
    const bool anywhere = self.OnRoad(his);
    const auto free = [&](float turn) {
        const Vec3 way = Turn(turn, Up) * behind;
        return (anywhere || !self.OnRoad(his + way * PastHisTail)) && !Hinders(his + way) &&
               self.Clear(his, his + way, Eyes, nullptr);
    };
    const auto* turn = std::ranges::find_if(Round, free);
    return his + Turn(turn == std::end(Round) ? 0 : *turn, Up) * behind;
}

/// Where he is, or on the nearest ground beside the road: no car brakes for ever.
void FamilyPet::WaitAlone()
{
    const Vec3 here = object.Position(), player = Flat(family->player->object.Position() - here);
    const Bystander self = Self();
    if (!StandsOnRoad()) return MoveTo(here, Close);
    const Vec3 refuge = outing->refuge.value_or(here);
    const float left = Distance(here, refuge);
    if (left > AtHeel && left < WidestRoad && !CarsDrive(refuge)) return MoveTo(refuge, AtHeel);
    for (float metres = 1; metres < WidestRoad; metres++)
        for (float turn = 0; turn < 360; turn += 45) {
            const Vec3 way = Turn(turn, Up) * Forward * metres, place = here + way;
            if (Length(player) < metres && Angle(way, player) < PastPlayer) continue;
            if (self.Ground(place, Knee, Knee) && !CarsDrive(place) && self.Clear(here, place, Eyes, nullptr))
                return outing->refuge = place, MoveTo(place, AtHeel);
        }
    MoveTo(here, Close);
}

bool FamilyPet::StandsOnRoad() const
{
    const Vec3 here = object.Position(), tail = here - object.Rotation() * Forward * Tail;
    return CarsDrive(here) || CarsDrive(tail);
}

bool FamilyPet::CarsDrive(Vec3 there) const { return Self().OnRoad(there) || Hinders(there); }

bool FamilyPet::Hinders(Vec3 there) const
{
    if (!outing) return false;
    const Outing::Car& car = outing->car;
    const Vec3 off = Inverse(car.from.rotation) * (there - car.from.position);
    return Clock().Now() < car.until && std::fabs(off.x) < car.reach.x && off.z > 0 && off.z < car.reach.y;
}

/// Also where he was told to stay: then he stays beside its way.
void FamilyPet::LetPass(const Place& car, Vec2 reach)
{
    if (Stays()) {
        outing.emplace();
        outing->stays = Clock().Now() + LeavesRoad;
        agent->areas = Navigation::Anywhere;
    }
    if (outing && !StandsOnRoad()) outing->car = {car, reach, Clock().Now() + LetsPass};    // else he is on his way
}

/// On a road: once he has left it, or found no way to. The player is free to go meanwhile.
void FamilyPet::StayHere()
{
    if (!outing) return;
    const double now = Clock().Now();
    if (!outing->stays) outing->stays = now + LeavesRoad;
    if (!StandsOnRoad() || now >= *outing->stays) EndOuting(false);
    else if (outings) outings->ReleasePetCompanion(*this);
}

/// Whoever has lost him finds him at his heels when he looks round.
void FamilyPet::CatchUp(Vec3 place)
{
    const double now = Clock().Now();
    const Vec3 here = object.Position();
    const float away = Distance(place, here);
    const bool comes = away < Hurries || Distance(here, outing->passed) > GetsOn;    // else a wall stands between them
    if (comes) outing->passed = here;
    if (away < Away && comes) outing->farSince = 0;
    else if (outing->farSince == 0) outing->farSince = now;
    if (outing->farSince == 0 || now - outing->farSince < HeldUp) return;
    const auto* view = Render::Camera::Main(world);
    const bool hidden = view && !Self().Clear(view->object.Position(), here, Eyes, nullptr);
    if (!hidden && Watched(world, BodyAt(here))) return;
    outing->farSince = now;
    StandBeside(place);
    outing->round = {};    // that led there
    outing->nextPlan = 0;
}

/// The first free spot round the player's place, or where he last stood himself.
void FamilyPet::StandBeside(Vec3 place)
{
    const Bystander self = Self();
    std::optional<Vec3> spot;
    for (int i = 0; i < 8 && !spot; i++) {
        const Vec3 there = place + Turn(45 * float(i), Up) * Right * BesidePlayer;
        const auto ground = self.Ground(there, 0.5f, 1);
        if (ground && self.Fits(*ground + Up * OffTheGround) && self.Clear(place, *ground, Eyes, nullptr))
            spot = *ground + Up * OffTheGround;
    }
    agent->SetEnabled(false);
    if (spot) object.SetPosition(*spot);
    else if (outing && outing->lastSafe != Vec3{}) {
        object.SetPosition(outing->lastSafe);
        Tell(LastSpot);
    }
    FindFloor();
}

float FamilyPet::OutingSpeed(float left) const
{
    if (!outing->boarding) return left > Hurries ? runSpeed : walkSpeed * Trots;
    const float fast = std::min(3 * runCycleSpeed, 2.7f), slow = std::min(fast, 1.4f);
    return Lerp(slow, fast, Hold01((left - 0.48f) / 1.12f));
}

void FamilyPet::MoveTo(Vec3 goal, float stop)
{
    const float left = Distance(goal, object.Position()), speed = OutingSpeed(left);
    if (left < stop) {
        agent->ClearPath();
        agent->stopped = true;
        outing->pace = 0;
        return Animate();
    }
    if (Clock().Now() >= outing->nextPlan) {
        const bool squeezes = Squeezes();
        outing->nextPlan = Clock().Now() + PlanPause;
        const bool atCar = outing->boarding && left < LastSteps;    // on floors it keeps everybody off
        if (!outing->direct && SolidInPath()) outing->round.Next(object, goal, Girth, Eyes);
        const bool plans = !atCar && !squeezes && !outing->round.Leads() && FindFloor();
        outing->direct = !plans || !PlanWay(goal);
        if (outing->direct) agent->SetEnabled(false);
    }
    if (outing->direct) StepTowards(goal, speed);
    else {
        agent->speed = speed;
        agent->stopped = SolidInPath() || PersonInPath();
    }
    Animate();
}

/// Who lies on a pavement may leave a gap that is too narrow for a crowd, and wide enough for a dog.
bool FamilyPet::Squeezes()
{
    const double now = Clock().Now();
    const Vec3 here = object.Position();
    const bool rested = now > outing->nextPlan + 1;
    if (rested || Distance(here, outing->was) > GetsOn || family->Inside(here)) outing->was = here, outing->gotOn = now;
    if (now - outing->gotOn > Wedged) outing->squeezes = now + Passes;
    return now < outing->squeezes;
}

bool FamilyPet::PlanWay(Vec3 goal)
{
    auto& map = Navigation::Map::Of(world);
    const auto floor = map.Nearest(goal, 1, agent->areas);
    return floor && HeightBetween(*floor, goal) < 0.7f && map.FindPath(object.Position(), *floor, agent->areas, path) &&
           path.Complete() && agent->SetPath(path);
}

/// Onto the nearest floor, where he can step there from here.
bool FamilyPet::FindFloor()
{
    if (agent->IsEnabled() && agent->OnMesh()) return true;
    const Vec3 here = object.Position();
    const auto floor = Navigation::Map::Of(world).Nearest(here, 0.6f, agent->areas);
    if (!floor || HeightBetween(*floor, here) > Tread) return false;
    const Vec3 way = Flat(*floor - here);
    if (Length(way) > 0.1f && SolidInDirection(way, Length(way))) return false;
    agent->SetEnabled(true);
    if (agent->Warp(*floor)) return true;
    agent->SetEnabled(false);
    return false;
}

void FamilyPet::StepTowards(Vec3 goal, float speed)
{
    const Vec3 here = object.Position();
    const Vec3 way = Normal(Flat(outing->round.Next(object, goal, Girth, Eyes) - here));
    const float seconds = std::min(Clock().Delta(), LongestStep), step = speed * seconds;
    outing->pace = 0;
    if (way == Vec3{}) return;
    for (const float angle : {0.f, 55.f, -55.f, 100.f, -100.f}) {
        const Vec3 heading = Turn(angle, Up) * way;
        if (SolidInDirection(heading, step + LooksAhead)) continue;
        const auto ground = Self().Ground(here + heading * step, Knee, 1);
        if (!ground || HeightBetween(*ground, here) > Tread) continue;
        object.SetPlace(
            {*ground + Up * OffTheGround, TurnTowards(object.Rotation(), Look(heading), TurnSpeed * seconds)});
        outing->pace = speed;
        return;
    }
}

/// Left in town, he is at home when the player looks for him there.
void FamilyPet::GoHomeUnseen()
{
    if (Clock().Now() < nextHomeLook || !family || !family->player) return;
    nextHomeLook = Clock().Now() + HomeLookPause;
    if (!outing) FindFloor();
    if (family->Inside(object.Position())) return;
    if (PlayerWithin(LeftBehind) || Watched(world, BodyAt(object.Position()))) return;
    for (const Ref<Object>& place : homePoints) {
        if (!place || Watched(world, BodyAt(place->Position()))) continue;
        EndOuting(true);
        object.SetPosition(place->Position());
        agent->SetEnabled(true);
        if (!agent->OnMesh()) agent->Warp(place->Position());
        SetPause(PetActivity::Rest, 3);
        return Tell(WentHome);
    }
}

/// He stays where he is, on his own floor if there is any.
void FamilyPet::EndOuting(bool closeConversation)
{
    if (!outing) return;
    if (outing->ride) ExitPetVehicle(true);
    if (closeConversation) ClosePetConversation();
    outing.reset();
    if (outings) outings->ReleasePetCompanion(*this);
    agent->areas = Navigation::Household;
    agent->SetEnabled(false);
    FindFloor();
    SetPause(PetActivity::Rest, 3);
    currentAnimation = {};
}

}
