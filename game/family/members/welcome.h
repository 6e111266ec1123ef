#pragma once

#include "engine/maths/vector.h"
#include "game/family/members/occasion.h"

namespace KelboGame::Family {

/// A member that comes to the player as he comes home, and talks with him.
class Welcome final : public Occasion {
public:
    static constexpr Kind Is = Welcoming;
    Welcome(FamilyNpc& member, Engine::Vec3 goal);

    bool Tick(float dt) override;

private:
    bool Over() const;
    bool BesideHim() const;

    Engine::Vec3 goal;
    double until;
};

}
