#pragma once

#include "engine/physics/listener.h"
#include "game/challenges/balls/sports_net.h"

namespace KelboGame::Challenges {

/// Whoever decides himself what becomes of something that flies into a net.
class NetReferee {
public:
    virtual ~NetReferee() = default;
    virtual bool NetContact(Engine::Physics::Body& body, Engine::Vec3 point) = 0;    // false: it is none of his
};

/// A net's collider: what hits it makes the net ripple, and a challenge's ball drops there instead of bouncing off.
class SportsNetSurface final : public Engine::Component, public Engine::Physics::Listener {
public:
    // set in the scene, or by whoever plays there
    Engine::Ref<SportsNet> net;
    Engine::Ref<NetReferee> badminton;

    void Touched(const Engine::Physics::Contact& contact) override;

    FIELDS(SportsNetSurface, net)
};

}
