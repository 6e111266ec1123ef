#pragma once

#include "engine/animation/figure.h"

#include <functional>

/// Drives a person through everyday scenes, the way the game's motor, seats and gaze do it.
class Actor final : public Engine::Component {
public:
    struct Box {
        Engine::Vec3 low, high;
    };
    struct Act {
        const char* name;
        Engine::Sequence (Actor::*play)();
        float seconds;
        float heading, metresHigh;    // of the eye; the picture is that high
        std::vector<Box> things;
        bool follows = true;    // the eye moves with the person
    };
    static const std::vector<Act>& Acts();

    void Begin(const Act& act);
    float GroundBelow(Engine::Vec3 point) const;    // floor or the thing under it
    float Seated() const { return seatWeight; }

    void Frame() override;
    void Pose(int) override;

private:
    Engine::Sequence Stroll();
    Engine::Sequence Amble();
    Engine::Sequence Sprint();
    Engine::Sequence TurnRound();
    Engine::Sequence Sitting();
    Engine::Sequence Bed();
    Engine::Sequence LookAtYou();
    Engine::Sequence Talk();
    Engine::Sequence Gestures();
    Engine::Sequence Upstairs();
    Engine::Sequence Downstairs();

    Engine::Sequence GoTo(Engine::Vec3 place, float speed);
    Engine::Sequence Face(float heading);
    Engine::Sequence Sit(Engine::Vec3 seat, bool lying);
    Engine::Sequence Rise();
    bool OnStairs() const { return act->play == &Actor::Upstairs || act->play == &Actor::Downstairs; }
    void PoseSeated();
    void Play(const char* state, float fade);

    const Act* act = nullptr;
    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Vec3 wish, speed;    // m/s
    float groundSpeed = 0;
    std::string motion;

    Engine::Place approach;
    Engine::Vec3 seat;
    float seatWeight = 0;
    bool lying = false;

    Engine::Vec3 lookAt;
    float lookWish = 0, lookWeight = 0;
    bool nods = false;
};
