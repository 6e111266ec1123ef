#pragma once

#include "engine/animation/footing.h"
#include "engine/animation/goals.h"
#include "engine/animation/overlay.h"
#include "engine/core/component.h"
#include "engine/render/skeleton.h"

#include <memory>

namespace Engine::Animation {

/// A person or an animal that plays the states of a motion set. Its bones are objects below it, there from Created on.
class Figure final : public Component, public Render::Skeleton {
public:
    static constexpr int Order = -1000;    // whoever measures bones in Created or Started finds them

    // set in the scene
    std::string model;      // "models/people/dadi"
    std::string motions;    // "motions/person"; another set starts afresh, the same again changes nothing
    float rate = 1;         // of all its states
    bool always = false;    // posed while no camera sees it, too

    // States of a layer. A missing one changes nothing and is told once.
    void Fade(std::string_view state, float seconds, int layer = 0, float from = 0);    // from: seconds into its clip
    void Play(std::string_view state, int layer = 0, float at = 0);                     // at: share of its length
    struct Playing {
        std::string_view state;    // empty for none
        double share = 0;          // of its length; counts on past 1
    };
    Playing Now(int layer = 0) const;     // until a fade ends, the state being left
    Playing Next(int layer = 0) const;    // the state that is being entered
    bool Fading(int layer = 0) const { return !Next(layer).state.empty(); }
    float FadeShare(int layer = 0) const;

    bool Has(std::string_view state, int layer = 0) const;
    float ClipLength(std::string_view state) const;    // 0 when there is none
    float Pace(std::string_view state) const;          // metres a second that its steps cover at rate 1, for this body
    int LayerIndex(std::string_view name) const;       // -1 when there is none
    float LayerWeight(int layer) const;
    void SetLayerWeight(int layer, float weight);

    // What the set's states listen to. Unknown names do nothing.
    bool HasNumber(std::string_view name) const;
    float Number(std::string_view name) const;
    void SetNumber(std::string_view name, float value);

    /// Clips that somebody lays over all layers, until he takes them away: he says in each frame how far they are.
    Overlay overlay;

    void Restart();                  // as new: first states, bones at rest
    void Evaluate(float seconds);    // steps and poses in this line, Pose hooks included; not from inside one
    bool Hidden() const;             // no camera has seen it for some frames: its last pose serves
    float Passed() const;            // seconds since the pose before: Pose hooks come less often for who is far away

    void StandOn(FindGround ground);    // feet then follow stairs and slopes; asked twice a frame

    /// Only Pose hooks write these. Meanwhile every bone shows what the clips of this frame say.
    Goals goals;

    // The body. Bones may be written in LateFrame hooks; that lasts until the next frame.
    Object* Bone(Role role) const;
    Object* Bone(std::string_view name) const;    // of a role or of the file
    bool IsPerson() const;
    float BodySize() const;                // height of the hips when standing, about 1 for an adult
    float AnkleHeight(Side side) const;    // of the joint above the sole; times the world's scale

    // for the layer itself
    std::span<const Affine> Joints() override;
    void Seen(float from) override;
    void Coming() override;
    void Created() override;
    Figure();
    ~Figure() override;

private:
    friend class Figures;
    struct Body;
    Body& Current() const;          // with the motions that are set now
    void Animate(float seconds);    // in each frame
    void LetPose(float seconds);

    std::unique_ptr<Body> body;

public:
    FIELDS(Figure, model, motions, rate, always)
};

}
