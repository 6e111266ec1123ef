#pragma once

namespace KelboGame::Family {

class FamilyNpc;
class FamilyRideConversation;

/// What the family asks about drives with the player. A component.
class Outings {
public:
    virtual ~Outings() = default;
    virtual FamilyNpc* DriveCompanion() const = 0;
    virtual FamilyRideConversation* RideConversation() const = 0;    // with a member on board
    virtual bool RequestLongDrive(FamilyNpc& member) = 0;            // of the companion: calls it off
};

}
