#include "game/review/weather_cheat_preview.h"

#include "engine/data/scene_file.h"
#include "engine/platform/device.h"

namespace KelboGame::WeatherReview {

using namespace Engine;
using Particles::Emitter;

COMPONENT(WeatherCheatPreview)

namespace {

constexpr Vec3 Roadside{-0.8f, 2.35f, -14.5f}, Lookout{-13, 6.3f, -11}, Watched{1.5f, 8.75f, 40};
constexpr Colour WetRoad{0.343f, 0.39f, 0.422f, 1};    // reflects 9.5 to 15 % of the light
constexpr float WetSmoothness = 0.62f;

struct Effects {
    int rain, splashes, dust;    // particles at most
    float streak, streakBySpeed;
    float volume;
    float splashRate, dustRate, drizzle, downpour;    // a second
};
constexpr Effects Standard{260, 44, 54, 8, 0.105f, 0.24f, 48, 49, 175, 280};
constexpr Effects Low{120, 16, 24, 6, 0.075f, 0.19f, 18, 22, 95, 143};

constexpr float CloudOf[] = {0, 0.62f, 1, 1}, CloudGathers = 0.62f, RoadDries = 0.55f;     // a second
constexpr double FirstStrike = 2.5, LeastPause = 8.5, MorePause = 5, SoundTakes = 0.85;    // seconds
constexpr float FlashLasts = 0.26f, BoltShows = 0.14f;                                     // seconds; of the flash
constexpr float AheadOfEye = 9;    // metres, of rain and splashes

void Limit(Emitter& emitter, int most)
{
    if (most < emitter.most && emitter.IsPlaying()) emitter.Clear();
    emitter.most = most;
}

void Run(Emitter& emitter, bool on)
{
    if (on) return emitter.Play();
    emitter.Stop();
    emitter.Clear();
}

}

void WeatherCheatPreview::Enabled()
{
    hours = daylight->hours;
    clear = daylight->Now();
    sunStrength = Review::Strength(clear.sunLight);
    const Render::Values& surface = road->Materials()[0]->values;
    const Render::Value colour = surface.Get("_BaseColor").value_or(Colour{});
    dry = {{colour.x, colour.y, colour.z, colour.w}, surface.Get("_Smoothness").value_or(0).x};
    funnelStart = funnel->LocalPosition();
    initialized = true;
    SetView(false);
    SetLowEffects(lowEffects || Platform::Device::Of(world).phone);
    SetWeather(WeatherPreset::Clear);
}

void WeatherCheatPreview::SetView(bool lookoutView)
{
    wideView = lookoutView;
    const Vec3 at = wideView ? Lookout : Roadside;
    view->object.SetPlace({at, Look(Watched - at)});
}

void WeatherCheatPreview::SetLowEffects(bool low)
{
    lowEffects = low;
    const Effects& effects = low ? Low : Standard;
    Limit(*rain, effects.rain), Limit(*splashes, effects.splashes), Limit(*dust, effects.dust);
    rain->lengthBySize = effects.streak, rain->lengthBySpeed = effects.streakBySpeed;
    if (outerCondensation) outerCondensation->hidden = low;
    rainAudio->volume = effects.volume;
    SetRates();
}

void WeatherCheatPreview::SetRates()
{
    const Effects& effects = lowEffects ? Low : Standard;
    splashes->rate = effects.splashRate, dust->rate = effects.dustRate;
    rain->rate = preset == WeatherPreset::Rain ? effects.drizzle : effects.downpour;
}

void WeatherCheatPreview::SelectPreset(int index)
{
    if (index >= 0 && index < int(std::size(CloudOf))) SetWeather(WeatherPreset(index));
}

void WeatherCheatPreview::SetWeather(WeatherPreset to)
{
    preset = to;
    const bool rains = preset != WeatherPreset::Clear, whirls = preset == WeatherPreset::Cyclone;
    if (rains) PlaceRain();
    Run(*rain, rains), Run(*splashes, rains), Run(*dust, whirls);
    if (!whirls) funnelAge = 0, funnel->SetLocalPosition(funnelStart);
    funnel->SetActive(whirls);
    if (!rains) rainAudio->Stop();
    else if (!rainAudio->Playing()) rainAudio->Play();
    SetRates();
    EndLightning();
    if (Storms()) nextStrike = Clock().Now() + FirstStrike;
}

void WeatherCheatPreview::EndLightning()
{
    nextStrike = thunderAt = INFINITY;
    flashRemaining = 0;
    bolt->hidden = branch->hidden = true;
    thunderAudio->Stop();
}

void WeatherCheatPreview::Frame()
{
    const float dt = Clock().Delta();
    cloudCover = Towards(cloudCover, CloudOf[int(preset)], CloudGathers * dt);
    wetness = Towards(wetness, preset == WeatherPreset::Clear ? 0 : 1, RoadDries * dt);
    if (preset == WeatherPreset::Cyclone) {
        funnelAge += dt;
        funnel->SetLocalPosition(funnelStart +
                                 Vec3{3 * std::sin(0.28f * funnelAge), 0, 1.8f * std::sin(0.23f * funnelAge)});
    }
    const double now = Clock().Now();
    if (now >= nextStrike) {
        Strike();
        nextStrike = now + LeastPause + MorePause * double(Next());
        thunderAt = now + SoundTakes;
    }
    if (now >= thunderAt) {
        thunderAudio->Play();
        thunderAt = INFINITY;
    }
    flashRemaining = std::max(flashRemaining - dt, 0.f);
    const float flash = flashRemaining / FlashLasts;
    ShowFlash(flash);
    ApplyAtmosphere(flash);
}

float WeatherCheatPreview::Next()
{
    random ^= random << 13, random ^= random >> 17, random ^= random << 5;
    return float(random & 0xffff) / 65535;
}

void WeatherCheatPreview::Strike()
{
    constexpr int Points = 10, Forks = 3, Twigs = 4;
    const float from = 14 * Next() - 24;
    bolt->points.clear(), branch->points.clear();
    for (int i = 0; i < Points; i++) {
        const float down = float(i) / (Points - 1);
        bolt->points.push_back({from + 5 * down + 3.1f * Next() - 1.55f, 37 - 34.5f * down, 61});
    }
    for (int i = 0; i < Twigs; i++)
        branch->points.push_back(bolt->points[Forks] + Vec3{-1.65f, -2.4f, 0.02f} * float(i));
    flashRemaining = FlashLasts;
}

void WeatherCheatPreview::ShowFlash(float flash)
{
    bolt->hidden = branch->hidden = flash <= BoltShows;
    if (bolt->hidden) return;
    const Colour end{0.78f, 0.86f, 1, std::min(1.5f * flash, 1.f)};
    bolt->startColour = {}, bolt->endColour = branch->startColour = end;
    branch->endColour = {0.68f, 0.78f, 1, 0.15f};
}

void WeatherCheatPreview::LateFrame()
{
    if (preset != WeatherPreset::Clear) PlaceRain();
}

void WeatherCheatPreview::PlaceRain()
{
    const Vec3 eye = view->object.Position(), ahead = view->object.Rotation() * Forward * AheadOfEye;
    rain->object.SetPosition(eye + ahead + Up * AheadOfEye);
    splashes->object.SetPosition({eye.x + ahead.x, 0.12f, eye.z + ahead.z + 3});
}

/// Steady weather costs nothing.
void WeatherCheatPreview::ApplyAtmosphere(float flash)
{
    if (cloudCover != previousCloud || flash != previousFlash)
        daylight->hours = Review::Always(Review::Under({cloudCover, flash, sunStrength}, clear));
    if (wetness != previousWetness) {
        road->values.Set("_BaseColor", Lerp(dry.colour, WetRoad, wetness));
        road->values.Set("_Smoothness", Lerp(dry.smoothness, WetSmoothness, wetness));
    }
    previousCloud = cloudCover, previousFlash = flash, previousWetness = wetness;
}

void WeatherCheatPreview::Disabled()
{
    if (!initialized) return;
    SetWeather(WeatherPreset::Clear);
    cloudCover = wetness = 0;
    daylight->hours = hours;
    for (const char* name : {"_BaseColor", "_Smoothness"}) road->values.Clear(name);
    initialized = false;
    previousCloud = previousWetness = previousFlash = -1;
}

int WeatherCheatPreview::ActiveParticles() const { return rain->Count() + splashes->Count() + dust->Count(); }

int WeatherCheatPreview::ParticleLimit() const
{
    if (preset == WeatherPreset::Clear) return 0;
    return rain->most + splashes->most + (preset == WeatherPreset::Cyclone ? dust->most : 0);
}

}
