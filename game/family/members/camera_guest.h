#pragma once

#include "engine/maths/vector.h"
#include "game/family/members/occasion.h"

#include <optional>

namespace Engine::Render {
class Camera;
}
namespace KelboGame::Character {
class Filming;
}

namespace KelboGame::Family {

/// A member that comes into the picture while the player films, until it has said something.
class CameraGuest final : public Occasion {
public:
    static constexpr Kind Is = Camera;
    CameraGuest(FamilyNpc& member, Engine::Vec3 goal);

    static bool Seen(const Engine::Render::Camera& lens, Engine::Vec3 head);
    /// Where it stands, if that is well in the picture; else the nearer one of the two places beside the middle.
    static std::optional<Engine::Vec3> FindPlace(FamilyNpc& member, const Character::Filming& camera);

    void HasSpoken() { spoken = true; }
    bool Tick(float dt) override;

private:
    Engine::Vec3 goal;
    double until;
    bool spoken = false;
};

}
