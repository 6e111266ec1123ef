#include "game/family/actions/family_dining_table.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/family/actions/leftover.h"
#include "game/family/actions/passed_on.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

COMPONENT(FamilyDiningTable)

namespace {

constexpr float SameFloor = 0.65f;                  // metres between player and chair
constexpr float PlateWide = 0.3f, Aside = 0.34f;    // metres that an old one goes towards the others

Ref<FamilyDiningTable> current;

}

bool FamilyDiningTable::Seat::Available() const
{
    return approach && sit && place && serve && (!familySeat || familySeat->AvailableToPlayer());
}

FamilyDiningTable* FamilyDiningTable::Current() { return current.Get(); }

void FamilyDiningTable::Enabled() { current = *this; }

void FamilyDiningTable::Disabled()
{
    ReleasePlayer();
    if (current == Ref(*this)) current = nullptr;
}

int FamilyDiningTable::NearestSeat(Vec3 position, float farthest) const
{
    int nearest = -1;
    for (int i = 0; i < std::ssize(seats); i++) {
        const Seat& seat = seats[std::size_t(i)];
        if (!seat.Available()) continue;
        const Vec3 approach = seat.approach->Position();
        const float distance = GroundDistance(position, approach);
        if (HeightBetween(position, approach) > SameFloor || distance >= farthest) continue;
        farthest = distance;
        nearest = i;
    }
    return nearest;
}

bool FamilyDiningTable::TrySeatPlayer(int seat)
{
    if (seat < 0 || seat >= std::ssize(seats) || playerSeat >= 0) return false;
    const Seat& wanted = seats[std::size_t(seat)];
    if (!wanted.Available() || (wanted.familySeat && !wanted.familySeat->TrySeatPlayer())) return false;
    playerSeat = seat;
    return true;
}

void FamilyDiningTable::ReleasePlayer()
{
    if (playerSeat < 0) return;
    const Seat& seat = seats[std::size_t(std::exchange(playerSeat, -1))];
    if (seat.familySeat) seat.familySeat->ReleasePlayer();
}

int FamilyDiningTable::TargetSeat(Vec3 player) const
{
    return playerSeat >= 0 ? playerSeat : std::max(NearestSeat(player, INFINITY), 0);
}

int FamilyDiningTable::FreeSeat(Vec3 player) const
{
    if (const int target = TargetSeat(player); !TakenFromHim(target)) return target;
    const auto free = std::ranges::find_if(seats, &Seat::Available);
    return free == seats.end() ? -1 : int(free - seats.begin());
}

bool FamilyDiningTable::TakenFromHim(int seat) const
{
    return seat != playerSeat && !seats.at(std::size_t(seat)).Available();
}

Vec3 FamilyDiningTable::Middle() const
{
    Vec3 middle;
    for (const Seat& seat : seats) middle += seat.place->Position() / float(seats.size());
    return middle;
}

Vec3 FamilyDiningTable::FrontOf(int seat) const
{
    const Seat& chair = seats.at(std::size_t(seat));
    const bool hasExit = chair.familySeat && chair.familySeat->exit;
    return (hasExit ? chair.familySeat->exit : chair.approach)->Position();
}

void FamilyDiningTable::ClearPlate(int seat)
{
    if (seat < 0 || seat >= std::ssize(seats)) return;
    Seat& chair = seats[std::size_t(seat)];
    if (const Ref<Object> plate = std::exchange(chair.plate, nullptr)) Leftover::Leave(*plate, 0);
    chair.eaten = false;
}

void FamilyDiningTable::MakeRoom(int seat)
{
    ClearPlate(seat);
    const Vec3 place = seats.at(std::size_t(seat)).place->Position(), middle = Middle();
    for (auto* old : world.All<Leftover>()) {
        if (Distance(old->object.Position(), place) > PlateWide / 2) continue;
        PassedOn::From(old->object);
        old->object.SetPosition(place + Normal(Flat(middle - place)) * Aside);
    }
}

}
