#pragma once

#include "engine/core/component.h"
#include "engine/maths/rotation.h"
#include "game/family/members/family_activity.h"

namespace Engine::Animation {
class Figure;
}
namespace Engine::Physics {
class Collider;
}

namespace KelboGame::Family {

class FamilyNpc;

/// A place in the house where one member at a time does one thing. Whoever holds it renews his lease in every frame.
class FamilyActivityPoint final : public Engine::Component {
public:
    // set in the scene
    std::string pointId;
    std::string label;               // "Going to " + label
    std::string exclusiveActorId;    // empty: everybody's
    FamilyActivity activity = FamilyActivity::Desk;
    bool adultsOnly = false;
    Engine::Ref<Engine::Object> approach;    // where one stands on arrival; looks where the sitter looks
    Engine::Ref<Engine::Object> seat;        // the middle of the seat or bed
    Engine::Ref<Engine::Object> look;        // what one looks at here
    Engine::Ref<Engine::Object> exit;        // where one walks after getting up, may be none
    bool seated = false, reclined = false;
    float seatStandDistance = 0.33f;    // metres in front of a sofa before one sits down, 0.18 to 0.45
    Engine::Vec2 duration{25, 50};      // seconds of a stay, from and to
    std::string householdZone;          // so that nobody chooses the same room again and again
    Engine::Vec2 availableHours;        // may cross midnight; equal ones: always
    std::vector<Engine::Ref<Engine::Physics::Collider>> contactColliders;    // furniture that the holder walks through
    std::string motion;      // what one does here; empty: as each sits or stands
    bool handsOn = false;    // on what lies here: short arms must meet it, too

    /// Seen while somebody is busy here. What a bone carries has its place in that bone.
    struct Thing {
        Engine::Ref<Engine::Object> object;
        std::string bone;    // empty: it lies here
        FIELDS(Thing, object, bone)
    };
    std::vector<Thing> things;

    static constexpr float Lease = 30;    // seconds

    bool Supported() const;                        // members never eat or drink at points
    bool Allows(const FamilyNpc* member) const;    // whoever else may hold it now
    bool AvailableAt(float hour) const;
    Engine::Quat Facing() const;    // that one takes here

    FamilyNpc* Owner() const;    // none once the lease has lapsed
    bool Reserve(FamilyNpc& member);
    void Refresh(const FamilyNpc& member);
    void Release(const FamilyNpc& member);

    void HandOut(const Engine::Animation::Figure* to);    // the things; none: they are put away

    bool IsContact(const Engine::Physics::Collider& collider) const;
    void SetContactCollision(const FamilyNpc& member, bool ignore);

    bool AvailableToPlayer() const;
    bool TrySeatPlayer();
    void ReleasePlayer() { playerSeated = false; }

    void Disabled() override;

private:
    void Vacate();

    Engine::Ref<FamilyNpc> owner;
    double leaseUntil = 0;
    bool playerSeated = false;

public:
    FIELDS(FamilyActivityPoint, pointId, label, exclusiveActorId, activity, adultsOnly, approach, seat, look, exit,
           seated, reclined, seatStandDistance, duration, householdZone, availableHours, contactColliders, motion,
           handsOn, things)
};

}
