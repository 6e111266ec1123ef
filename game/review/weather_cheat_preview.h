#pragma once

#include "engine/audio/sound.h"
#include "engine/maths/random.h"
#include "engine/particles/emitter.h"
#include "engine/particles/line.h"
#include "engine/render/camera.h"
#include "engine/render/drawable.h"
#include "game/review/review_light.h"

namespace KelboGame::WeatherReview {

enum class WeatherPreset : std::int32_t { Clear, Rain, Thunderstorm, Cyclone };

/// Four kinds of weather on a country road: rain, a dark sky, a wet road, lightning, a whirlwind that wanders. Whoever
/// switches it off finds the scene as it was.
class WeatherCheatPreview final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Render::Camera> view;
    Engine::Ref<Engine::Render::Daylight> daylight;    // sun, sky and fog
    Engine::Ref<Engine::Render::Drawable> road;
    Engine::Ref<Engine::Particles::Emitter> rain, splashes, dust;
    Engine::Ref<Engine::Object> funnel;
    Engine::Ref<Engine::Render::Visible> outerCondensation;    // of the funnel; left out on weak phones
    Engine::Ref<Engine::Particles::Line> bolt, branch;
    Engine::Ref<Engine::Audio::Sound> rainAudio, thunderAudio;

    // for the buttons
    void SelectPreset(int index);    // others than the four do nothing
    void SetWeather(WeatherPreset preset);
    void SetLowEffects(bool low);
    void SetView(bool lookoutView);

    WeatherPreset Preset() const { return preset; }
    bool LowEffects() const { return lowEffects; }
    bool LookoutView() const { return wideView; }
    int ActiveParticles() const;
    int ParticleLimit() const;
    bool LightningVisible() const { return bolt && !bolt->hidden; }
    bool CycloneVisible() const { return funnel && funnel->IsActive(); }

    void Enabled() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;

private:
    struct Road {
        Engine::Colour colour;
        float smoothness = 0;
    };

    float Next();    // 0 to 1, the same in every run
    void SetRates();
    void EndLightning();
    void Strike();
    void ShowFlash(float flash);
    void PlaceRain();
    void ApplyAtmosphere(float flash);
    bool Storms() const { return preset == WeatherPreset::Thunderstorm || preset == WeatherPreset::Cyclone; }

    WeatherPreset preset = WeatherPreset::Clear;
    bool lowEffects = false, wideView = false, initialized = false;

    // the scene as it was
    Engine::Asset<Engine::Render::Hours> hours;
    Review::Hour clear;
    float sunStrength = 1;
    Road dry;
    Engine::Vec3 funnelStart;

    float funnelAge = 0;                  // seconds
    float cloudCover = 0, wetness = 0;    // 0 to 1
    double nextStrike = INFINITY, thunderAt = INFINITY;
    float flashRemaining = 0;                                              // seconds
    float previousCloud = -1, previousWetness = -1, previousFlash = -1;    // that the scene shows
    std::uint32_t random = 19573;

public:
    FIELDS(WeatherCheatPreview, view, daylight, road, rain, splashes, dust, funnel, outerCondensation, bolt, branch,
           rainAudio, thunderAudio, Preset, LowEffects, LookoutView, ActiveParticles, ParticleLimit, LightningVisible,
           CycloneVisible)
};

}
