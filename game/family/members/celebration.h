#pragma once

#include "game/family/members/festive_gestures.h"
#include "game/family/members/occasion.h"

#include "engine/core/ref.h"

namespace Engine::Animation {
class Figure;
}

namespace KelboGame::Family {

class FamilyActivityPoint;

/// A member that is invited to the fireworks, beyond the gate too: it goes to its place there and stays.
class Celebration final : public Occasion {
public:
    static constexpr Kind Is = Fireworks;
    Celebration(FamilyNpc& member, FamilyActivityPoint& place);

    static bool Join(FamilyNpc& member, FamilyActivityPoint& place);    // false when it can't

    const FamilyActivityPoint* Place() const { return place.Get(); }
    void PlaceMoved();          // it goes there
    void Settle();              // the place has moved to where it stands
    void Cheer(float after);    // seconds until there is something to cheer
    void Pose();                // in its figure's pose pass

    bool Leads() const override { return false; }
    bool Tick(float dt) override;
    void End() override;
    bool Resumed() override;

private:
    void Beam(bool on);

    Engine::Ref<FamilyActivityPoint> place;
    Engine::Ref<Engine::Animation::Figure> figure;
    bool beams = false;
    float smileBefore = 0;    // of its face
    FestiveGestures gestures;
};

}
