#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Character {

/// For whoever looks at motions: a seat that is there only while somebody sits on it.
class MotionReviewProp final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Engine::Object> seat;

    void LateFrame() override;

    FIELDS(MotionReviewProp, animator, seat)
};

}
