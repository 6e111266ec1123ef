#pragma once

#include "engine/animation/clip.h"
#include "engine/animation/figure.h"
#include "game/family/actions/family_arm_ik.h"
#include "game/family/actions/to_the_mouth.h"
#include "game/family/tasks/mime.h"
#include "tools/figure_view/sketch.h"

#include <functional>

/// Drives a person through everyday scenes, the way the game's motor, seats and gaze do it.
class Actor final : public Engine::Component {
public:
    using Hands = KelboGame::Family::Actions::FamilyArmIK;
    struct Box {
        Engine::Vec3 low, high;
    };
    struct Act {
        std::string name;
        Engine::Sequence (Actor::*play)();
        float seconds;
        float heading, metresHigh;    // of the eye; the picture is that high
        std::vector<Box> things;
        bool follows = true;            // the eye moves with the person
        const char* thing = nullptr;    // the model of what the right hand takes
        const char* clip = nullptr;     // of its body, while hands follow a posture
        std::function<KelboGame::Family::Posture(Actor&, float)> posture = {};    // at these seconds
    };
    static const std::vector<Act>& Acts();
    static std::vector<Act> Asked();        // what the family does when it is asked
    static Act Doing(const char* state);    // that state alone, where it stands

    void Begin(const Act& act);
    void Rest();                                    // some frames before the next one
    float GroundBelow(Engine::Vec3 point) const;    // floor or the thing under it
    float Seated() const { return seatWeight; }
    const Engine::Object* Thing() const { return thing.Get(); }    // that the act is about
    const Hands::Cup& Cup() const { return cup; }
    void DrawThings(Sketch& sketch) const;    // furniture too
    Engine::Vec3 HandPoint() const { return arms->GripPoint(Hands::Right); }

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
    Engine::Sequence Coffee();
    Engine::Sequence Water();
    Engine::Sequence Eat();
    Engine::Sequence Shapes();
    Engine::Sequence Pass();
    Engine::Sequence Mimes();
    Engine::Sequence Take(bool mug);
    Engine::Sequence Drink();
    Engine::Sequence PutBack();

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

    Engine::Vec3 Tray() const;
    Engine::Quat CupTurned() const;
    void MoveCup(float blend);
    Engine::Ref<Hands> arms;
    Engine::Ref<Engine::Object> thing;
    Hands::Cup cup;
    KelboGame::Family::Actions::Spoon spoon;
    float tilt = 0, yaw = 0;    // degrees, of the cup
    Engine::Vec3 cupAt;

    Engine::Vec3 lookAt;
    float lookWish = 0, lookWeight = 0;
    bool nods = false;
};
