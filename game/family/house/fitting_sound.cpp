#include "game/family/house/fitting_sound.h"

#include "engine/data/scene_file.h"

namespace KelboGame::House {

using namespace Engine;

COMPONENT(FittingSound)

namespace {

constexpr float Rests = 0.01f, Still = 1;    // metres and degrees a second
constexpr float Swells = 6;                  // shares of the volume a second

}

void FittingSound::Started()
{
    sound = object.Get<Audio::Sound>();
    if (!sound || !part) return SetEnabled(false);
    volume = std::exchange(sound->volume, 0.f);
    position = part->LocalPosition(), rotation = part->LocalRotation();
}

bool FittingSound::Moves()
{
    const Vec3 before = std::exchange(position, part->LocalPosition());
    const Quat turned = std::exchange(rotation, part->LocalRotation());
    const float seconds = Clock().Delta();
    return Distance(before, position) > Rests * seconds || Angle(turned, rotation) > Still * seconds;
}

void FittingSound::LateFrame()
{
    if (!part) return SetEnabled(false);
    if (Clock().Delta() <= 0) return;
    const float before = std::exchange(moves, Towards(moves, Moves() ? 1 : 0, Swells * Clock().Delta()));
    sound->volume = volume * moves;
    if (before == 0 && moves > 0) sound->Play();
    if (before > 0 && moves == 0) {
        sound->Stop();
        sound->volume = volume;
        sound->PlayOnce(stops);
    }
}

}
