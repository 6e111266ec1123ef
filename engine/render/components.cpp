#include "engine/data/scene_file.h"
#include "engine/render/board.h"
#include "engine/render/daylight.h"
#include "engine/render/interior.h"
#include "engine/render/light.h"

namespace Engine::Render {

COMPONENT(Board)
COMPONENT(Daylight)
COMPONENT(Interior)
COMPONENT(Light)

}
