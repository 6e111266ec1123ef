#pragma once

#include "engine/physics/listener.h"
#include "game/challenges/balls/sports_feedback.h"

#include <functional>

namespace KelboGame::Challenges {

/// A ball of a challenge: its touches are heard, and some of them count.
class SportsBallContact final : public Engine::Component, public Engine::Physics::Listener {
public:
    // set by the challenge
    Engine::Ref<SportsFeedback> feedback;
    std::function<void(Engine::Physics::Collider&)> met;

    void Touched(const Engine::Physics::Contact& contact) override;

    FIELDS(SportsBallContact)
};

}
