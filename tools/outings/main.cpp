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
    Vec3 car;
    float yaw;
    Vec3 from;               // where the two set out
    std::string_view way;    // corners of it, as tours say them
    const char* vehicle = "family-trekker";
};
constexpr Vec3 Home{7.2f, 0.55f, 4};
constexpr Spot Spots[] = {
    {"yard", {11.9f, 0.15f, -10.4f}, 180, Home, "9.6 0.05 -10.4"},
    {"garage", {3.2f, -2.7f, 5.9f}, 90, Home, "5 -2.8 7.6", "family-ridgeback"},
    {"court", {-15.6f, 0.1f, -3.8f}, 180, Home, "2 0.05 -12.9, -12.7 0.05 -13.5, -14.2 0.05 -5 straight"},
    {"court's front", {-10.5f, 0.1f, -12.1f}, 180, Home, "2 0.05 -12.9, -8.4 0.05 -13.5, -8.8 0.05 -12.1 straight"},
    {"across the lane", {6.5f, 0.1f, -24.2f}, 90, Home, "2 0.05 -12.9, 4 0.05 -22.3 straight"},
    {"ramp",
     {20, 0.1f, -18.8f},
     90,
     {8, -2.8f, 5},
     "16.8 -2.8 4, 16.8 0.05 -15.3, 16 0.05 -20.7 straight, 20 0.05 -20.7 straight"},
    {"beside a wall",
     {-4.6f, 0.1f, 1.3f},
     180,
     Home,
     "2 0.05 -12.9, -8 0.05 -13.5, -8 0.05 1 straight, -6 0.05 1 straight"},
    {"between scooters", {72, 0.1f, -17.9f}, 90, {60, 0.05f, -15.3f}, "68 0.05 -19.9 straight, 72 0.05 -19.9 straight"},
    {"lawn", {6, 0.2f, -36}, 0, Home, "2 0.05 -12.9, 4 0.05 -36 straight"},
    {"car showroom", {222, 0.1f, 144.5f}, 90, {205, 0.05f, 124}, "205 0.05 136 straight, 221 0.05 142.4 straight"},
    {"motorcycle showroom", {-172, 0.1f, 285}, 90, {-172, 0.05f, 264}, "-172 0.05 282.8 straight"},
    {"pump", {166.6f, 0.1f, 152}, 180, {166, 0.05f, 124}, "169 0.05 150 straight"},
    {"south pump", {174.6f, 0.1f, -316}, 180, {152, 0.05f, -290}, "172.2 0.05 -316 straight"},
    {"repair bay", {189, 0.1f, 30}, 90, {144, 0.05f, 30}, "187 0.05 32.2 straight"},
    {"clothes shop", {262, 0.1f, 136.2f}, 90, {265, 0.05f, 101}, "265 0.05 124, 262 0.05 134 straight"},
    {"garden plot", {-293, 0.1f, 201}, 0, {-291, 0.05f, 140}, "-291 0.05 200 straight"},
    {"sports ground", {-374, 0.1f, 161}, 0, {-376, 0.05f, 126}, "-376 0.05 160 straight"},
    {"park", {-36, 0.1f, 89}, 0, {-20, 0.05f, 124}, "-20 0.05 100 straight, -34 0.05 88 straight"},
    {"far away",
     {262, 0.1f, 136.2f},
     90,
     Home,
     "2 0.05 -12.9, 144 0.05 -14, 156 0.05 100, 262 0.05 124, 262 0.05 134 straight"},
};
constexpr const char* Some[] = {"dorwenna", "dadi", "pibo"};

constexpr double Frame = 1 / 60., Settles = 2, Asks = 25, Boards = 30;    // seconds

std::string AsTour(std::string_view way)
{
    std::string tour;
    for (std::size_t end = 0; end != way.npos; way.remove_prefix(end == way.npos ? 0 : end + 1)) {
        end = way.find(',');
        tour += "go " + std::string(way.substr(0, end)) + " running\n";
    }
    return tour;
}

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
        Tour tour(world, AsTour(spot.way), spot.name);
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
