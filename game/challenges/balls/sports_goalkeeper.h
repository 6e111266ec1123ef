#pragma once

#include "engine/animation/figure.h"
#include "engine/physics/body.h"

namespace KelboGame::Challenges {

/// Guards a goal: he sways on his line, and some moments after a shot goes where he expects the ball, jumps and reaches
/// for it. Whether that saves it is up to the ball, which meets his body and hands. He stands beside his figure.
class SportsGoalkeeper final : public Engine::Component {
public:
    /// It stands on the middle of the line and looks into the goal.
    void Initialize(const Engine::Object& goal);
    void ResetKeeper();                         // back on his line
    void React(Engine::Physics::Body& ball);    // which has just been shot

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;
    void Pose(int layer) override;

private:
    using Side = Engine::Animation::Side;
    struct Foot {    // planted, or on its way from one place to the next
        Engine::Vec3 at, from, to;
        float step = 1;    // share of its step; 1: it is planted
    };

    void MakeSolid();
    void Expect(const Engine::Physics::Body& ball);
    float Dive() const;    // how much of it there is now, 0 to 1
    float Fall() const;    // how far he lies, to the side: -1 to 1
    void Stand();
    void StepFeet(float speed);    // to the side, m/s
    Engine::Vec3 FootHome(int foot) const;
    Engine::Vec3 Across() const { return goal.rotation * Engine::Right; }    // the goal, to the right of who shoots
    Engine::Vec3 Inwards() const { return goal.rotation * Engine::Forward; }
    void Crouch(float fall) const;
    void Kick(float fall) const;
    void ReachOut(Side side) const;
    void BeReady(Side side) const;

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Place goal;
    Engine::Place base;    // where he stands, and how
    bool stands = false;

    Engine::Ref<Engine::Physics::Body> shot;    // that he watches
    float timer = -1;                           // seconds since it was shot; below 0 there is none
    float reaction = 0;                         // seconds until he moves
    float leap = 0;                             // metres from where he stood to there
    float targetX = 0, reachHeight = 1;         // where he expects it; metres to the side and up
    float offset = 0, airborne = 0;             // where he is by now
    float idleTarget = 0;
    double nextIdle = 0;

    Foot feet[2];    // by Side
    int nextFoot = 0;
    float footHeight = 0, stepDuration = 0.22f;

public:
    FIELDS(SportsGoalkeeper)
};

}
