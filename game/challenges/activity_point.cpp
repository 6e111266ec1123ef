#include "game/challenges/activity_point.h"

#include "engine/data/scene_file.h"
#include "game/challenges/badminton/badminton_court.h"

namespace KelboGame::Challenges {

COMPONENT(ActivityPoint)

}
