#pragma once

#include "engine/render/camera.h"
#include "game/challenges/balls/aim_mark.h"
#include "game/challenges/balls/sports_ball_flight.h"
#include "game/challenges/balls/sports_feedback.h"
#include "game/challenges/balls/sports_swipe_path.h"
#include "game/challenges/challenge.h"

namespace KelboGame::Challenges {

class ActivitySwipe;

/// What penalties and throws have in common: five shots, each aimed by a swipe, by keys or by stick; a swing of the player,
/// a ball that flies to where he sent it, and a camera that stands still.
class BallGame : public Challenge {
public:
    static constexpr int Tries = 5;

    ~BallGame() override;
    void Tick(float seconds) final;
    void After(float seconds) final;
    bool CanShoot() const final { return !round.result && !flying && windUp <= 0; }
    void Shoot() final { Queue({round.aim, rules.buttonPower}); }
    void Queue(const Shot& wanted);
    Engine::Vec3 AimTarget() const final;
    int CopyShotPreview(std::span<Engine::Vec3> points) const final;

protected:
    struct Rules {
        const char *phase, *scored, *result;    // "Penalties", "GOALS", "goals"
        float buttonPower;                      // of a shot by the button, which flies straight
        float windUp, watched;                  // seconds until the ball leaves him; until the next shot
        float swerve;                           // metres to the side half way, of a full curve
        float zoom;                             // degrees that the view narrows while the ball flies
        float kickShake;                        // seconds
    };
    struct View {
        Engine::Vec3 from, at;
        float fieldOfView;
    };
    struct Plan {    // of a flight
        Engine::Vec3 from, target;
        float seconds;
    };
    BallGame(Round& round, const Rules& rules, const View& view);
    void Begin();    // the first shot, once the rules are ready for it

    virtual Plan PlanOf(const Shot& shot) const = 0;
    virtual void Prepare() = 0;    // for the next shot: where the ball lies, who stands where
    virtual void Swing() = 0;      // he begins to
    virtual void Holds() {}        // the ball until it flies, in each frame
    virtual void Launched(const Shot& shot) = 0;
    virtual void Flew(Engine::Vec3 from, Engine::Vec3 to) = 0;    // in this frame
    virtual void Met(Engine::Physics::Collider&) {}               // the ball did
    virtual bool Decided() const { return scored; }               // nobody has to be told that it missed

    bool Flying() const { return flying; }
    void Score(const char* text, Engine::Vec3 point);
    void Say(const char* text) { round.words.push_back({text}); }
    void Rest(Engine::Vec3 at);    // the ball, until somebody sends it off

    Round& round;
    const Engine::Place start, finish;
    Engine::Ref<Engine::Physics::Body> ball;
    bool scored = false;

private:
    void AddBall();
    void AddSwipes();
    void EndSwipes();
    void Reset();
    void Aim(float seconds);
    void Launch();
    void Follow(float seconds);
    Engine::Vec3 BendOf(const Shot& shot, float seconds) const;    // m/s²
    Engine::Vec3 Passes(const Shot& shot) const;

    const Rules rules;
    const View view;
    Engine::Ref<Engine::Render::Camera> camera;
    Engine::Ref<ActivitySwipe> swipe;
    Engine::Ref<SportsBallFlight> flight;

    AimMark mark;
    bool byKeys = false;    // he aims

    Shot shot;
    float windUp = 0;    // seconds left of it
    bool flying = false;
    float clock = 0;        // seconds that it has flown
    Engine::Vec3 before;    // where the ball was a frame ago
    int shots = 0, points = 0;
    float shake = 0;    // seconds left of it
};

}
