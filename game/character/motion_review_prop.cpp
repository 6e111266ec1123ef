#include "game/character/motion_review_prop.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Character {

COMPONENT(MotionReviewProp)

void MotionReviewProp::LateFrame()
{
    if (animator && seat) seat->SetActive(animator->Now().state == "Sit" || animator->Next().state == "Sit");
}

}
