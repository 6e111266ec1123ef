#include "engine/data/scene_file.h"
#include "game/street/traffic/traffic_agent.h"
#include "game/street/traffic/traffic_occupant.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/interior_audio.h"

/// What its driver thinks of those who are in his way.
namespace KelboGame::Street {

using namespace Engine;

namespace {

constexpr double Offered = 1.6, Silent = 12;    // seconds in which a line may begin, and after one

}

void TrafficAgent::MindPlayer()
{
    const double now = Clock().Now();
    if (obstaclePlayer && clearance < 10) {
        if (playerBlockedSince < 0) playerBlockedSince = now;
        if (vehicle->SpeedKph() > 12 && clearance < 4) cutInUntil = now + 3;
        if (now - playerBlockedSince > Nature().patience && targetSpeed < 2.5f) {
            if (now >= nextHorn) TryHorn(true);
            QueueDriverSpeech(StreetVoiceEvent::DriverBlocked);
        }
    } else {    // a near miss is told when he has gone, unless it became a collision
        playerBlockedSince = -1;
        if (now < cutInUntil && now > collisionUntil) cutInUntil = 0, QueueDriverSpeech(StreetVoiceEvent::NearMiss);
    }
    if (pendingSpeechUntil <= now || !traffic->Voices()->TrySpeak(*this, pendingSpeech)) return;
    pendingSpeechUntil = 0, linesPlayed++;
    nextDriverVoice = now + Silent + (voiceIdentity & 7);
}

/// What weighs more goes before what still waits.
void TrafficAgent::QueueDriverSpeech(StreetVoiceEvent kind)
{
    const double now = Clock().Now();
    if (!traffic->Voices() || !Driver() || Driver()->Fallen()) return;
    if (kind != StreetVoiceEvent::Collision && now < nextDriverVoice) return;
    if (pendingSpeechUntil > now && kind < pendingSpeech) return;
    pendingSpeech = kind, pendingSpeechUntil = now + Offered;
}

/// Whoever asks has had his turn, heard or not.
void TrafficAgent::TryHorn(bool playerRequest)
{
    nextHorn = Clock().Now() + Nature().hornPause + 8 * chance.Share();
    if (!playerRequest && chance.Share() > Nature().horn) return;
    if (!traffic->CanSoundHorn(object.Position())) return;
    if (!horn) {
        horn = object.Add<Audio::Sound>();
        horn->min = 3, horn->max = 55, horn->falloff = Audio::Sound::Falloff::Linear;
        horn->doppler = 0.25f, horn->priority = 150;
    }
    horn->volume = environment ? environment->ExteriorGain() : 1;
    horn->pitch = vehicle->TwoWheeled() ? 1.2f : 0.92f + 0.15f * float(chance.Share());
    if (environment) environment->Filter(*horn);
    horn->PlayOnce(traffic->hornClip, 0.42f);
    hornsPlayed++;
}

}
