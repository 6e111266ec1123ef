#include "engine/core/log.h"
#include "engine/maths/ground.h"
#include "engine/maths/random.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"
#include "game/program/tour.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/vehicles/city_vehicle.h"
#include "tools/unseen_house.h"

#include <cstdio>
#include <iostream>

using namespace Engine;
using namespace KelboGame;
using Family::FamilyNpc;
using Family::FamilyPet;

namespace {

constexpr const char* Help =
    R"(Tavren asks somebody along, runs to his car and gets in, wherever it stands. Who is left behind?
    outings WHO [PLACE]
WHO is a member of the family, pibo, or "all" for some of them. With a PLACE it tells the way there.
It fails when somebody doesn't come along.
)";

struct Spot {
    const char* name;
    Vec3 from;          // where the two set out
    const char* way;    // that he runs, as a tour says it, up to the car
    Vec3 car;
    float yaw;
    const char* vehicle = "family-trekker";
};
constexpr Vec3 Home{7.2f, 0.55f, 4};
constexpr Spot Spots[] = {
    {"yard", Home, "go 9.6 0.05 -10.4 running", {11.9f, 0.15f, -10.4f}, 180},
    {"garage", Home, "go 5 -2.8 7.6 running", {3.2f, -2.7f, 5.9f}, 90, "family-ridgeback"},
    {"court",
     Home,
     "go 2 0.05 -12.9 running\n go -12.7 0.05 -13.5 running\n go -14.2 0.05 -5 straight running",
     {-15.6f, 0.1f, -3.8f},
     180},
    {"court's front",
     Home,
     "go 2 0.05 -12.9 running\n go -8.4 0.05 -13.5 running\n go -8.8 0.05 -12.1 straight running",
     {-10.5f, 0.1f, -12.1f},
     180},
    {"across the lane", Home, "go 2 0.05 -12.9 running\n go 4 0.05 -22.3 straight running", {6.5f, 0.1f, -24.2f}, 90},
    {"lawn", Home, "go 2 0.05 -12.9 running\n go 4 0.05 -36 straight running", {6, 0.2f, -36}, 0},
    {"car showroom",
     {205, 0.05f, 124},
     "go 205 0.05 136 straight running\n go 221 0.05 142.4 straight running",
     {222, 0.1f, 144.5f},
     90},
    {"motorcycle showroom", {-172, 0.05f, 264}, "go -172 0.05 282.8 straight running", {-172, 0.1f, 285}, 90},
    {"pump", {166, 0.05f, 124}, "go 169 0.05 150 straight running", {166.6f, 0.1f, 152}, 180},
    {"south pump", {152, 0.05f, -290}, "go 172.2 0.05 -316 straight running", {174.6f, 0.1f, -316}, 180},
    {"repair bay", {144, 0.05f, 30}, "go 187 0.05 32.2 straight running", {189, 0.1f, 30}, 90},
    {"clothes shop",
     {265, 0.05f, 101},
     "go 265 0.05 124 running\n go 262 0.05 134 straight running",
     {262, 0.1f, 136.2f},
     90},
    {"garden plot", {-291, 0.05f, 140}, "go -291 0.05 200 straight running", {-293, 0.1f, 201}, 0},
    {"sports ground", {-376, 0.05f, 126}, "go -376 0.05 160 straight running", {-374, 0.1f, 161}, 0},
    {"park",
     {-20, 0.05f, 124},
     "go -20 0.05 100 straight running\n go -34 0.05 88 straight running",
     {-36, 0.1f, 89},
     0},
};
constexpr const char* Some[] = {"dorwenna", "dadi", "pibo"};

constexpr double Frame = 1 / 60., Settles = 2, Asks = 25, Boards = 30;    // seconds

/// A day on which he goes out again and again.
class Day {
public:
    Day()
    {
        life->AutoConversations = false;
        pet = world.First<FamilyPet>();
        Run(Settles);
    }

    bool Try(const Spot& spot, const std::string& who, bool tells)
    {
        std::printf("%-20s %-9s ", spot.name, who.c_str());
        const std::string wrong = ComesAlong(spot, who, tells);
        std::printf("%s\n", wrong.empty() ? aboard.c_str() : wrong.c_str());
        std::fflush(stdout);
        EndIt();
        return wrong.empty();
    }

private:
    std::string ComesAlong(const Spot& spot, const std::string& who, bool tells)
    {
        Object* car = world.Find(spot.vehicle);
        Put(*car, {spot.car, Turn(spot.yaw, Up)});
        member = nullptr;
        for (const auto& actor : life->actors)
            if (actor->profile->actorId == who) member = actor;
        Object& company = member ? member->object : pet->object;
        const auto asks = [&] {    // at the desk or wherever it is
            const Vec3 beside = Turn(90 * float(int(world.clock.Now()) % 4), Up) * Forward * 1.2f;
            Put(Player(), {company.Position() + beside, {}});
            return Comes() || Ask();
        };
        if (!Run(Asks, asks))
            return "doesn't want to: " +
                   (member ? member->Status() + ", " + std::to_string(member->Energy()) + " " + member->LastRecovery()
                           : "");
        Run(Asks, [&] { return !member || member->Phase() == Family::FamilyPhase::Following; });
        Put(company, {spot.from + Vec3{0, 0, 1.2f}, {}});
        Put(Player(), {spot.from, {}});
        for (const bool stands : {true, false}) {    // until there is a floor
            life->player->SetEnabled(!stands);
            Run(Settles);
        }

        float farthest = 0;
        double next = 0;
        const auto watch = [&] {
            farthest = std::max(farthest, Distance(company.Position(), Player().Position()));
            if (tells && world.clock.Now() >= next) {
                next = world.clock.Now() + 0.5;
                const Vec3 he = Player().Position(), she = company.Position();
                std::printf("\n  he %7.2f %5.2f %7.2f   %s %7.2f %5.2f %7.2f  %s", he.x, he.y, he.z, who.c_str(), she.x,
                            she.y, she.z, member ? (member->Status() + " " + member->LastRecovery()).c_str() : "");
            }
        };
        Tour tour(world, spot.way, spot.name);
        try {
            while (!tour.Over()) {
                tour.Play();
                world.Step(Frame);
                watch();
            }
        } catch (const Tour::Failed& failed) {
            return failed.what();
        }
        const double since = world.clock.Now();
        const bool in = Run(Boards, [&] { return watch(), town->TryEnterVehicle(*car->Get<Vehicles::CityVehicle>()); });
        if (!in) return "he can't get in";
        const double waits = world.clock.Now() - since;
        Run(Boards, [&] { return watch(), Rides() || !Comes(); });
        char text[160];
        const Vec3 at = company.Position();
        std::snprintf(text, sizeof text, "%s after %.1f s, %.0f m behind at most; he got in after %.1f s",
                      Rides() ? "comes along" : "LEFT BEHIND", world.clock.Now() - since, double(farthest), waits);
        aboard = text;
        if (Rides()) return "";
        std::snprintf(text, sizeof text, " at %.1f, %.1f, %.1f", double(at.x), double(at.y), double(at.z));
        return aboard + text + (member ? ": " + member->LastRecovery() : "");
    }

    void EndIt()
    {
        if (town->DrivingVehicle() && !Run(Settles, [&] { return town->TryExitVehicle(); }))
            std::printf("    and he can't get out again\n");
        if (member) member->CancelFollow();
        else pet->ExitPetVehicle(false);
        Run(Settles);
    }

    Object& Player() const { return life->player->object; }
    bool Ask() { return member ? along->RequestLongDrive(*member) : pet->InviteForRide(); }
    bool Comes() const { return member ? along->DriveCompanion() == member.Get() : pet->FollowingPlayer(); }
    bool Rides() const { return member ? member->Riding() : pet->Riding(); }
    static void Put(Object& what, const Place& there) { what.SetPlace(there); }

    bool Run(
        double seconds, const std::function<bool()>& until = [] { return false; })
    {
        for (double left = seconds; left > 0; left -= Frame) {
            if (until()) return true;
            world.Step(Frame);
        }
        return false;
    }

    UnseenHouse world;
    Family::FamilyLife* life = world.First<Family::FamilyLife>();
    Town::CityCommerce* town = world.First<Town::CityCommerce>();
    Town::DriveCompanions* along = world.First<Town::DriveCompanions>();
    FamilyPet* pet = nullptr;
    Ref<FamilyNpc> member;
    std::string aboard;
};

}

int main(int count, char** arguments)
{
    if (count < 2 || arguments[1][0] == '-') return std::cerr << Help, 2;
    std::vector<std::string> who{arguments[1]};
    if (who[0] == "all") who.assign(std::begin(Some), std::end(Some));
    const std::string place = count > 2 ? arguments[2] : "";
    Dice = Random(1);
    Day day;
    int left = 0;
    for (const Spot& spot : Spots)
        for (const std::string& name : who)
            if (place.empty() || place == spot.name) left += !day.Try(spot, name, !place.empty());
    std::printf("%d left behind\n", left);
    return left > 0;
}
