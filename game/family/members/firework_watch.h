#pragma once

#include "engine/maths/vector.h"

#include <optional>

namespace KelboGame::Family {

class FamilyNpc;

/// Whoever is near a firework steps back and looks at it. That interrupts all else, which then goes on.
class FireworkWatch {
public:
    explicit FireworkWatch(FamilyNpc& member) : npc(member) {}

    bool On() const { return sight.has_value(); }
    Engine::Vec3 Spot() const;    // from where; where it stands when there is nothing to see
    Engine::Vec3 Look() const { return sight->look; }
    bool MayWatch() const;
    bool CanReach(Engine::Vec3 spot) const;    // straight on
    void Watch(Engine::Vec3 spot, Engine::Vec3 look);
    void Stop();
    void Forget() { sight.reset(); }    // it is gone itself
    void Tick(float dt);

private:
    struct Sight {
        Engine::Vec3 spot, look;    // from where; at what
        bool motorBefore = false;
    };

    FamilyNpc& npc;
    std::optional<Sight> sight;
};

}
