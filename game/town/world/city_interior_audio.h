#pragma once

#include "engine/audio/sound.h"
#include "game/vehicles/interior_audio.h"

namespace KelboGame::Town {

class CityNavigation;

/// Walls keep the town out: in the house its sounds are quieter, and without their high tones.
class CityInteriorAudio final : public Engine::Component, public Vehicles::InteriorAudio {
public:
    // set in the scene
    Engine::Ref<CityNavigation> navigation;

    float InteriorBlend() const { return blend; }    // 0 in the open, 1 in the house
    float ExteriorGain() const override { return 1 - 0.88f * blend; }
    float ExteriorCutoff() const override { return 22'000 - 20'500 * blend; }    // Hz
    void Filter(Engine::Audio::Sound& sound) const override;

    static constexpr int Order = 140;
    static constexpr bool OnePerObject = true;
    void LateFrame() override;
    void Disabled() override { blend = 0; }

private:
    float blend = 0;

public:
    FIELDS(CityInteriorAudio, navigation, InteriorBlend)
};

}
