#pragma once

#include "game/challenges/challenge.h"

#include <memory>

namespace KelboGame::Challenges {

/// The rules that a spot is played by, begun. Throws when something of it is broken.
std::unique_ptr<Challenge> Begin(Round& round);

}
