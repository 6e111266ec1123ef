#pragma once

#include "engine/core/component.h"

namespace KelboGame::Challenges {

/// Two people who play badminton whenever somebody is near, and the net between them.
class BadmintonCourt final : public Engine::Component {
public:
    FIELDS(BadmintonCourt)
};

}
