#include "game/street/voices/street_crowd_voice.h"

#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "game/base/loading.h"
#include "game/family/family_dialogue_voice.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/street/traffic/traffic_occupant.h"
#include "game/vehicles/interior_audio.h"

namespace KelboGame::Street {

using namespace Engine;

COMPONENT(StreetCrowdVoice)

namespace {

constexpr std::size_t Kinds = 8;    // that have several lines
constexpr float Reach = 24;         // metres from the player
constexpr double Breath = 1.2;      // seconds after a line
constexpr double BetweenRays = 0.15;

}

void StreetCrowdVoice::Created()
{
    if (!IsThere<StreetVoiceBank>("voices/street")) return SetEnabled(false);    // a machine without voices
    bank = Load<StreetVoiceBank>("voices/street");
    if (!bank) return SetEnabled(false);
    turns.resize(bank->profiles.size() * Kinds);
    source = object.Add<Audio::Sound>();
    source->min = 2, source->max = 30, source->falloff = Audio::Sound::Falloff::Linear;
    source->muffled = true;
}

void StreetCrowdVoice::Started()
{
    traffic = world.First<CityTraffic>();
    family = world.First<Family::FamilyDialogueVoice>();
    environment = world.First<Vehicles::InteriorAudio>();
    listener = world.First<Audio::Listener>();
}

bool StreetCrowdVoice::MaySpeak() const
{
    return Live() && traffic && !Shell::Loading && Clock().scale > 0 && !(family && family->Active()) &&
           !traffic->InWorkZone(traffic->player->Position());
}

bool StreetCrowdVoice::TrySpeak(TrafficAgent& agent, StreetVoiceEvent kind)
{
    const TrafficOccupant* person = agent.Driver();
    if (!Live() || !agent.object.InPlay() || agent.CinematicHeld() || !person || !person->Ready()) return false;
    const int profile = bank->SelectProfile(agent.VoiceIdentity(), person->feminineVoice);
    if (!Play(profile, kind, {person->VoiceHead(), agent.object, !agent.Vehicle().TwoWheeled()})) return false;
    driver = agent;
    return true;
}

/// A line that isn't loaded yet is chosen already, and played when it is asked for again.
bool StreetCrowdVoice::Play(int profile, StreetVoiceEvent kind, const Mouth& mouth)
{
    const StreetVoiceBank::Clips* lines = bank->Lines(profile, kind);
    if (!lines || lines->empty() || !MaySpeak() || !mouth.head || Clock().Now() < nextVoice) return false;
    if (Distance(mouth.head->Position(), traffic->player->Position()) > Reach) return false;
    Turn& turn = turns[std::size_t(profile) * Kinds + std::size_t(kind)];
    const int count = int(lines->size());
    if (turn.next < 0) turn.next = Dice.Below(count);
    if (turn.next == turn.last) turn.next = (turn.next + 1) % count;
    const Asset<Audio::Clip>& clip = (*lines)[std::size_t(turn.next)];
    if (!clip || clip->Now() == Audio::Clip::State::Failed) return turn.next = (turn.next + 1) % count, false;
    if (clip->Now() != Audio::Clip::State::Loaded) return clip->Load(), false;

    turn.last = std::exchange(turn.next, -1);
    speaker = mouth, lastEvent = kind, played++;
    nextVoice = Clock().Now() + clip->Length() + Breath;
    obstructed = false, nextRay = 0;
    object.SetPosition(speaker.head->Position());
    Hear(true);
    source->clip = clip;
    source->Play();
    return true;
}

void StreetCrowdVoice::LateFrame()
{
    if (!speaker.head && !source->clip) return;
    const bool gone = !speaker.head || !driver || !driver->object.InPlay() || driver->CinematicHeld();
    if (gone || (Clock().scale > 0 && !MaySpeak()) ||
        Distance(speaker.head->Position(), traffic->player->Position()) > Reach)
        return Stop();
    const bool stands = Clock().scale <= 0;
    if (std::exchange(paused, stands) != stands) stands ? source->Pause() : source->Resume();
    if (stands) return;
    if (!source->Playing()) return Stop();
    object.SetPosition(speaker.head->Position());
    Hear(false);
}

void StreetCrowdVoice::Stop()
{
    if (source) source->Stop(), source->clip = {};
    speaker = {}, driver = {}, paused = false;
}

bool StreetCrowdVoice::Obstructed() const
{
    const Vec3 ear = listener->object.Position(), way = speaker.head->Position() - ear;
    const auto others = [&](const Physics::Collider& c) {
        const auto* vehicle = c.object.Above<Vehicles::CityVehicle>();
        return !c.object.IsUnder(*speaker.root) && !c.object.IsUnder(*traffic->player) && !(vehicle && vehicle->driver);
    };
    return bool(Physics::Space::Of(world).Ray(ear, Normal(way), Length(way), {Physics::AllLayers, false, others}));
}

void StreetCrowdVoice::Hear(bool atOnce)
{
    if (!listener) return;
    if (Clock().Unscaled() >= nextRay) nextRay = Clock().Unscaled() + BetweenRays, obstructed = Obstructed();
    const float distance = Distance(listener->object.Position(), speaker.head->Position());
    float volume = speaker.enclosed ? 0.72f : 0.87f;
    float cutoff = Engine::Lerp(speaker.enclosed ? 6200 : 15000, 3500, (distance - 4) / 18);    // Hz
    if (obstructed) cutoff = std::min(cutoff, 2300.f), volume *= 0.55f;
    if (environment) volume *= environment->ExteriorGain();
    const float share = atOnce ? 1 : Ease(12, Clock().UnscaledDelta());
    source->volume += (volume - source->volume) * share;
    source->cutoff += (cutoff - source->cutoff) * share;
}

}
