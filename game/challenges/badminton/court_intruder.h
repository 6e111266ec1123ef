#pragma once

#include "engine/core/object.h"
#include "game/challenges/badminton/court_lines.h"

namespace KelboGame::Challenges {

/// Whoever stands on a court, or drives over it, while others want to play there.
class CourtIntruder {
public:
    void Look(Engine::World& world, const CourtLines& lines);    // in each frame
    const Engine::Object* Who() const { return who.Get(); }      // none: they can play
    bool Drives() const { return who && drives; }

private:
    Engine::Ref<Engine::Object> who;
    bool drives = false;
    double looksAgain = 0;
};

}
