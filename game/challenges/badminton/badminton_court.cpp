#include "game/challenges/badminton/badminton_court.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Challenges {

COMPONENT(BadmintonCourt)

}
