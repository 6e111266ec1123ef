#pragma once

#include "game/challenges/poses/footwork.h"
#include "game/challenges/poses/sports_motions.h"

namespace KelboGame::Challenges {

/// Somebody who plays badminton: the racket in his right hand meets the shuttle, his feet follow wherever the game moves
/// him, his eyes are on the shuttle. It stands beside his figure and brings racket and motions along.
class SportsRacketPose final : public Engine::Component {
public:
    static constexpr float WholeSwing = 0.42f;    // seconds until the racket meets the shuttle
    static constexpr float QuickSwing = 0.12f;    // once it is back

    // set by whoever adds it
    Engine::Ref<Engine::Object> shuttle;    // that he looks at
    std::string racketPrefab;               // a template, by its scene

    /// Takes the racket back, for a shuttle that comes there. `from`: where he will stand then.
    void Await(Engine::Vec3 point, const Engine::Place& from);
    void Stroke(Engine::Vec3 point, const Engine::Place& from, float seconds);    // meets it there, so much later
    void PrepareServe();                                                          // the shuttle in the other hand
    void Serve(float seconds);                                                    // until he hits it
    void Meet(Engine::Vec3 point) { meets = point; }                              // it comes elsewhere than he thought
    void Relax();                                                                 // it doesn't come at all

    float Strain(Engine::Vec3 point, const Engine::Place& from) const;    // metres that he must stretch to hit there
    Engine::Vec3 ServePoint() const;    // where the racket meets a shuttle that he serves
    Engine::Vec3 FreeHand() const;      // between thumb and fingers of the other hand
    Engine::Vec3 RacketHead() const;    // the middle of the strings

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override { animator = object.Get<Engine::Animation::Figure>(); }
    void Enabled() override;
    void Started() override;
    void Frame() override;
    void Pose(int layer) override;
    void Disabled() override;
    void Destroyed() override { Destroy(racket); }

private:
    struct Swing;    // a way to hit
    static const Swing Swings[], Serving;
    Engine::Vec3 Reached(const Swing& by) const;    // in his own space
    const Swing& Best(Engine::Vec3 own) const;
    void Begin(const Swing& next, float from, float fade);
    void Hit(const Swing& next, float seconds);
    Engine::Vec3 Lunge() const;    // metres that the body goes along, in his own space
    void LeadHand(Engine::Vec3 lunge) const;

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Engine::Object> racket;
    SportsMotions motions;
    Footwork feet;
    const Swing* swing = nullptr;    // none: he is ready
    float time = 0;                  // seconds into its clip
    bool waits = false;              // with the racket back
    Engine::Vec3 meets;

public:
    FIELDS(SportsRacketPose, shuttle, racketPrefab)
};

}
