#include "engine/physics/space.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/street/voices/street_crowd_voice.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/interior_audio.h"

/// How a line sounds where the player is.
namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double BetweenRays = 0.15;

}

/// Neither the speaker himself nor the player and his vehicle are in between.
bool StreetCrowdVoice::Covers(const Physics::Collider& part, const Object& root) const
{
    const auto* vehicle = part.object.Above<Vehicles::CityVehicle>();
    return !part.object.IsUnder(root) && !part.object.IsUnder(*player) && !(vehicle && vehicle->driver);
}

bool StreetCrowdVoice::AudibleFrom(Vec3 eye, Vec3 mouth, const Object& root) const
{
    const auto between = [&](const Physics::Collider& c) { return Covers(c, root); };
    const Vec3 way = mouth - eye;
    return !Physics::Space::Of(world).Ray(eye, Normal(way), Length(way), {Physics::WorldLayers, false, between});
}

bool StreetCrowdVoice::Obstructed() const
{
    return !AudibleFrom(listener->object.Position(), speaker.head->Position(), *speaker.root);
}

void StreetCrowdVoice::Hear(bool atOnce)
{
    if (!listener) return;
    if (Clock().Unscaled() >= nextRay) nextRay = Clock().Unscaled() + BetweenRays, obstructed = Obstructed();
    const float distance = Distance(listener->object.Position(), speaker.head->Position());
    float volume = speaker.enclosed ? 0.72f : 0.87f;
    float cutoff = Engine::Lerp(speaker.enclosed ? 6200 : 15000, 3500, (distance - 4) / 18);    // Hz
    if (obstructed) cutoff = std::min(cutoff, 2300.f), volume *= 0.55f;
    if (environment) volume *= environment->ExteriorGain(), cutoff = std::min(cutoff, environment->ExteriorCutoff());
    const float share = atOnce ? 1 : Ease(12, Clock().UnscaledDelta());
    source->volume += (volume - source->volume) * share;
    source->cutoff += (cutoff - source->cutoff) * share;
}

}
