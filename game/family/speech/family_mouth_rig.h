#pragma once

#include "engine/core/component.h"
#include "game/family/speech/family_speech_track.h"

namespace Engine::Render {
class Camera;
class Skin;
}

namespace KelboGame::Family {

/// The mouth of a person who speaks, and the festive smile. Stands beside the figure.
class FamilyMouthRig final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<Engine::Render::Skin>> renderers;    // none: all below
    float articulation = 0.8f;                                   // how far the shapes go
    float maximumDistance = 12;                                  // metres from the camera; beyond it the mouth rests

    static constexpr std::array Names{"SpeechOpen", "SpeechWide", "SpeechRound", "SpeechClosed"};

    void Apply(const MouthPose& pose, const Engine::Render::Camera* view = nullptr);
    void ResetMouth() { Apply({}); }
    void SetCelebrationSmile(bool active);
    const MouthPose& CurrentPose() const { return currentPose; }    // 0 to 100

    void Created() override;
    void Disabled() override { ResetMouth(); }

private:
    struct Mask {
        Engine::Ref<Engine::Render::Skin> skin;
        const void* mesh = nullptr;    // that the shapes were looked up in
        std::array<int, 4> shapes{};
        MouthPose applied{};
    };
    void Cache();
    static void Refresh(Mask& mask);

    Engine::Ref<Engine::Object> head;
    std::vector<Mask> masks;
    MouthPose currentPose{}, speechPose{};
    bool celebrationSmile = false;

public:
    FIELDS(FamilyMouthRig, renderers, articulation, maximumDistance)
};

}
