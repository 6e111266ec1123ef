#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Family {

/// Puts a dog's figure on the ground: it leans with slopes, each paw takes its own tread, and the head turns to what
/// he attends to. Stands beside the figure, on a child of the dog.
class PetBody final : public Engine::Component {
public:
    Engine::Ref<const Engine::Object> attention;    // none: the head follows the clip
    bool seated = false;                            // no ground is his

    static constexpr int Order = 200;    // after he has walked
    void Created() override;
    void LateFrame() override;

private:
    struct Leg {
        std::vector<Engine::Ref<Engine::Object>> joints;    // from the trunk down
        Engine::Ref<Engine::Object> paw;
        float sole = 0;      // height of the paw's joint over the ground
        float ground = 0;    // under it, followed without a jerk
    };
    float Floor(Engine::Vec3 at, bool treads) const;
    void Lean(float seconds);
    void Stand(Leg& leg, float seconds);
    void TurnHead(float seconds);

    Engine::Ref<Engine::Animation::Figure> figure;
    std::array<Leg, 4> legs;
    bool known = false;    // where the ground was a frame ago
    Engine::Vec3 stood;
    float pitch = 0, pitching = 0, sink = 0, sinking = 0;    // degrees, metres
    Engine::Vec2 gaze, gazing;                               // degrees: yaw and pitch of the head

public:
    FIELDS(PetBody)
};

}
