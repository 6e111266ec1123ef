#pragma once

#include "engine/core/component.h"
#include "engine/maths/vector.h"

#include <array>

namespace Engine::Render {
class Skin;
}

namespace KelboGame::Character {

/// The face of a person: what others want it to show, with blinks and glances of its own. Far faces rest.
class CharacterFaceControls final : public Engine::Component {
public:
    // set in the scene and by whoever moves the face; 0 to 100
    float blinkLeft = 0, blinkRight = 0;
    float smile = 0, mouthOpen = 0;
    float browRaise = 0, browFrown = 0;
    float speechFV = 0;                  // lower lip against the upper teeth
    float eyeLookX = 0, eyeLookY = 0;    // -1 to 1
    bool automaticBlink = true;
    Engine::Vec2 blinkInterval{3, 6};    // seconds
    bool automaticGlances = true;
    Engine::Vec2 glanceInterval{1.2f, 3.5f};
    float maxDistance = 8;    // metres from the camera

    void Beam(float share) { beams = share; }    // in every frame; it comes and goes softly. Above 1 it laughs

    void ResetExpression();
    void Apply();    // after a change outside of frames

    void Enabled() override;
    void LateFrame() override;

private:
    static constexpr int Shapes = 11;
    static const std::array<const char*, Shapes> Names;
    struct Mask {
        Engine::Ref<Engine::Render::Skin> skin;
        const void* mesh = nullptr;    // that the numbers were looked up in
        std::array<int, Shapes> shapes{};
        std::array<float, Shapes> applied{};
    };

    void Cache();
    static void Refresh(Mask& mask);
    bool Resting() const;
    void Glance();
    float Blink() const;
    float Random01();
    double Later(Engine::Vec2 interval, float least);

    std::vector<Mask> masks;
    double nextBlink = 0, blinkStarted = -1e9, nextGlance = 0, glanceStarted = -1e9;
    Engine::Vec2 glance, glanceFrom, glanceTo;
    float beams = 0, beamsNow = 0;
    bool resting = false;
    std::uint32_t seed = 131;

public:
    FIELDS(CharacterFaceControls, blinkLeft, blinkRight, smile, mouthOpen, browRaise, browFrown, speechFV, eyeLookX,
           eyeLookY, automaticBlink, blinkInterval, automaticGlances, glanceInterval, maxDistance)
};

}
