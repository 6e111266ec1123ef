#pragma once

#include "engine/core/object.h"
#include "engine/maths/rotation.h"

namespace Engine::Physics {
class Walker;
}

namespace KelboGame::Family {

/// Somebody whom one walks past where there is no room for two, in a door or on stairs: both turn their shoulders and
/// keep to their wall.
class Sidling {
public:
    Sidling(const Engine::Object& self, Engine::Physics::Walker& other);

    bool Past(const Engine::Object& self) const;    // they have parted
    void Show() const;                              // in LateFrame

    Engine::Ref<Engine::Physics::Walker> other;

private:
    Engine::Ref<const Engine::Object> self;
    Engine::Vec3 aside;    // from the other to oneself, across the way
    double since = 0;
};

}
