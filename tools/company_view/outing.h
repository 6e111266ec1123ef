#pragma once

#include "engine/core/ref.h"
#include "engine/maths/vector.h"

#include <string>

namespace Engine {
class World;
}
namespace KelboGame::Family {
class FamilyLife;
class FamilyNpc;
}

/// Tavren walks with somebody, halts, and looks round.
class Outing {
public:
    Outing(Engine::World& world, KelboGame::Family::FamilyLife& life, const std::string& member);
    bool Walk();    // everywhere, with a table; false where a head is before the lens for long

private:
    struct Seen {    // seconds
        double stands = 0, before = 0, hides = 0, unseen = 0, beside = 0, walks = 0, beforeWalking = 0, trembles = 0;
    };
    void GoTo(Engine::Vec3 goal, bool runs, Seen& seen);
    void Halt(float seconds, float turn, Seen& seen);    // degrees that he turns the view in the first second
    void Look(Seen& seen, bool stands);

    Engine::World& world;
    KelboGame::Family::FamilyLife& life;
    KelboGame::Family::FamilyNpc* member = nullptr;
    float heading = 0, turned = 0;    // of the member, a frame ago
};
