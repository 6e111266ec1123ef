#pragma once

#include "engine/core/component.h"
#include "game/family/members/family_activity_point.h"

namespace KelboGame::Family::Actions {

/// The family's dining table. The player and the members share its chairs: each is somebody's or free.
class FamilyDiningTable final : public Engine::Component {
public:
    struct Seat {
        Engine::Ref<Engine::Object> approach;           // before the chair; one is put back here without a family point
        Engine::Ref<Engine::Object> sit;                // the middle of the seat, turned as one sits
        Engine::Ref<Engine::Object> place;              // of the plate, on the table
        Engine::Ref<Engine::Object> serve;              // where somebody stands who serves
        Engine::Ref<FamilyActivityPoint> familySeat;    // the same chair for the members, may be none
        Engine::Ref<Engine::Object> plate;              // may be none
        bool eaten = false;

        bool Available() const;
        FIELDS(Seat, approach, sit, place, serve, familySeat, plate, eaten)
    };

    // set in the scene
    std::vector<Seat> seats;

    static FamilyDiningTable* Current();    // the one that came last, may be none

    int PlayerSeat() const { return playerSeat; }                    // -1: he doesn't sit here
    int NearestSeat(Engine::Vec3 position, float farthest) const;    // that is free; -1: none
    bool TrySeatPlayer(int seat);
    void ReleasePlayer();
    int TargetSeat(Engine::Vec3 player) const;    // where he is served
    int FreeSeat(Engine::Vec3 player) const;      // the same, unless somebody else sits there; -1: all are taken
    bool TakenFromHim(int seat) const;            // by somebody else
    Engine::Vec3 Middle() const;                  // of the table's top
    Engine::Vec3 FrontOf(int seat) const;         // where he stands after getting up
    void ClearPlate(int seat);                    // it goes when nobody looks
    void MakeRoom(int seat);                      // for another one: what stands there is pushed to the middle

    void Enabled() override;
    void Disabled() override;

private:
    int playerSeat = -1;

public:
    FIELDS(FamilyDiningTable, seats, PlayerSeat)
};

}
