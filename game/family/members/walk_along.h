#pragma once

#include "engine/core/ref.h"
#include "engine/maths/vector.h"
#include "game/family/members/at_his_side.h"
#include "game/family/members/occasion.h"

#include <optional>

namespace KelboGame::Family {

/// A member that walks along with the player: for some time about the house, or on a drive wherever he goes, up to the
/// door of his car. It rests during a talk.
class WalkAlong final : public Occasion {
public:
    static constexpr Kind Is = Walk;
    static constexpr float Exhausted = 0.15f;    // of its energy: it goes on no walk, and ends one

    WalkAlong(FamilyNpc& member, double after);    // seconds until it gets up

    void SetOut(bool waits = false);    // waits: until he walks away
    void ComeOnDrive();                 // beyond the gate, too
    bool OnDrive() const { return drive.has_value(); }
    bool GoToDoor(Engine::Vec3 place);    // beside his car; false when it is on no drive

    bool Leads() const override { return false; }
    bool Tick(float dt) override;
    void End() override;
    bool Resumed() override;

private:
    struct Drive {
        Drive() {}    // or clang finds no emplace() for it in here
        std::optional<Engine::Vec3> door;
        double nextLook = 0, straightUntil = 0;
    };

    bool Follow(float dt);
    Engine::Vec3 PlaceBehindPlayer() const;
    void ComeAfter(Engine::Vec3 goal, float left, float dt);
    void SteerTo(Engine::Vec3 goal, float left, float dt);
    Engine::Vec3 OpenWay(Engine::Vec3 way, float step) const;

    double getsUp, until = 0;
    bool paused = false, runs = false;
    AtHisSide beside{npc};
    std::optional<Drive> drive;
};

}
