#include "game/challenges/kinds.h"

#include "game/challenges/badminton/badminton_match.h"
#include "game/challenges/balls/basketball.h"
#include "game/challenges/balls/penalties.h"
#include "game/challenges/race/race.h"
#include "game/challenges/stunt_run.h"

#include <stdexcept>

namespace KelboGame::Challenges {

std::unique_ptr<Challenge> Begin(Round& round)
{
    switch (round.spot.kind) {
    case ActivityKind::Circuit: return std::make_unique<Race>(round);
    case ActivityKind::Penalties: return std::make_unique<Penalties>(round);
    case ActivityKind::Basketball: return std::make_unique<Basketball>(round);
    case ActivityKind::StuntRun: return std::make_unique<StuntRun>(round);
    case ActivityKind::Badminton: return std::make_unique<BadmintonMatch>(round);
    default: throw std::runtime_error("Nobody knows the rules of " + round.spot.title);
    }
}

}
