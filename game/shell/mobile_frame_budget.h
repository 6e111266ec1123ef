#pragma once

#include "engine/core/component.h"

namespace KelboGame::Shell {

/// What others ask of the budget that keeps frames short.
class MobileFrameBudget : public Engine::Component {
public:
    virtual int Revision() const = 0;    // another one after each change of size or pace
};

}
