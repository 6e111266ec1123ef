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
        float sole = 0;       // height of the paw's joint over the ground
        Engine::Vec3 spot;    // where it stands, or is on its way
        Engine::Vec3 away;    // from where the clip has it
        float tread = 0;      // height of the ground that it stands on or will come down on
        float ground = 0;     // the same, followed without a jerk
        float lift = 0;       // over that, as the clip has it
        float length = 0;     // while he stands
        float lacks = 0;      // metres to the ground that it must reach
    };
    float Floor(Engine::Vec3 at, bool treads) const;
    void Lean(float seconds);
    Engine::Vec3 Tread(Leg& leg, Engine::Vec3 paw, float lift, float seconds) const;
    void Stand(Leg& leg, float seconds);
    void TurnHead(float seconds);

    Engine::Ref<Engine::Animation::Figure> figure;
    std::array<Leg, 4> legs;
    bool known = false;    // where the ground was a frame ago
    Engine::Vec3 stood;
    float pitch = 0, pitching = 0, sink = 0, sinking = 0, crouch = 0, crouching = 0;    // degrees, metres
    Engine::Vec2 gaze, gazing;    // degrees: yaw and pitch of the head

public:
    FIELDS(PetBody)
};

}
