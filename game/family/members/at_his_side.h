#pragma once

#include "engine/maths/vector.h"

#include <vector>

namespace KelboGame::Family {

class FamilyNpc;

/// Where a companion stands once he halts: beside him, or behind the view where there is no room. Its head doesn't stay
/// before the lens, and it walks round that.
class AtHisSide {
public:
    explicit AtHisSide(FamilyNpc& member) : npc(member) {}

    bool Come(float dt);                         // in each frame in which he stands; false: it has yet to catch up
    void Wait(Engine::Vec3 facing, float dt);    // where it is
    void Forget();                               // he walks on

private:
    struct View {
        Engine::Vec3 eye, ahead;
        float wide = 0, away = 0;    // degrees from its middle to its rim; metres from him
        bool FullOf(Engine::Vec3 place) const;
    };
    using Way = std::vector<Engine::Vec3>;

    View HisView() const;
    void Decide();
    Way ToHisSide(const View& view) const;
    Way BehindView(const View& view) const;
    Way Round(Engine::Vec3 to, float turn) const;
    bool Free(const Way& steps, const View& view) const;
    bool OnRoad(Engine::Vec3 place) const;
    void WalkOn(float dt);

    FamilyNpc& npc;
    Way way;               // the next step first; none: it stands
    Engine::Vec3 round;    // where he stands
    bool stays = false, arrived = false;
    double looks = 0;
};

}
