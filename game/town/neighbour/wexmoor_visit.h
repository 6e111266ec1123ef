#pragma once

#include "game/character/turn_key.h"
#include "game/town/neighbour/wexmoor_house.h"
#include "game/town/neighbour/wexmoor_visit_view.h"

namespace KelboGame::Character {
class PlayerControls;
}
namespace KelboGame::Town {
class Errands;
}

namespace KelboGame::Environment {

/// Whoever comes to the neighbour's door may call him, and learns that he isn't at home yet.
class WexmoorVisit final : public Engine::Component, public Character::TurnKeyOwner {
public:
    // set in the scene
    Engine::Ref<WexmoorHouse> house;                // none: the one beside it
    std::string portrait;                           // a picture of him
    Engine::Vec3 entrance{6, 0, -5.2f};             // from the middle of the house
    float showDistance = 14, leaveDistance = 18;    // metres from there

    bool Available() const;
    void CallWexmoor();
    void Dismiss();
    bool OfferVisible() const { return Wanted() && !notice; }
    bool OwnsTurnKey() const override { return called || OfferVisible(); }
    bool NoticeVisible() const { return Wanted() && notice; }

    static constexpr int Order = -300;    // before all others who listen to its keys
    void Started() override;
    void Frame() override;
    void Disabled() override;

private:
    bool Wanted() const { return near && (!dismissed || notice) && Available(); }
    void Scan();
    void ListenToKeys(bool driving);

    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<Town::Errands> commerce;
    std::optional<WexmoorVisitView> view;    // once it is wanted
    bool near = false, dismissed = false, notice = false, drove = false;
    bool called = false;                     // with the key that is still down
    double nextScan = 0, noticeUntil = 0;    // unscaled

public:
    FIELDS(WexmoorVisit, house, portrait, entrance, showDistance, leaveDistance, OfferVisible, NoticeVisible)
};

}
