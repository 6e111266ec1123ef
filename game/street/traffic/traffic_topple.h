#pragma once

#include "engine/physics/body.h"
#include "engine/physics/collider.h"

namespace KelboGame::Street {

/// Lays a two-wheeler of the traffic on its side when it has lost its rider.
class TrafficTopple final : public Engine::Component {
public:
    void Fall(Engine::Vec3 away);    // from the blow
    void GetUp();

    using Needs = Engine::Types<Engine::Physics::Body>;
    static constexpr bool OnePerObject = true;

private:
    void Stand(bool on);
    void AddEnd(Engine::Vec3 at, float radius);

    Engine::Vec3 size, centre;                                   // of its hull while it stands
    std::vector<Engine::Ref<Engine::Physics::Collider>> ends;    // of bars and tyres, on which it falls over and lies
    bool lies = false;
};

}
