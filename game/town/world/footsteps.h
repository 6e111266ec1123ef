#pragma once

#include "engine/animation/figure.h"
#include "engine/audio/sound.h"

namespace KelboGame::Town {

/// What one hears of somebody's feet whenever one of them lands, by the ground that lies there. Beside his figure.
class Footsteps final : public Engine::Component {
public:
    float weight = 1;    // of his steps' volume

    static constexpr int Order = 210;    // he stands where one sees him
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Frame() override;

    int Steps() const { return steps; }
    const std::string& Ground() const { return ground; }    // of the last one

private:
    void Land(float volume);
    const char* GroundBelow() const;

    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<Engine::Audio::Sound> sound;    // made by the first step that somebody hears
    std::string gait;                           // empty: he doesn't walk
    int landed = 0;                             // half turns of it
    bool inAir = false;
    int last = 0;    // clip of the ground, so that no two in a row are the same
    int steps = 0;
    std::string ground;

public:
    FIELDS(Footsteps, weight, Steps, Ground)
};

}
