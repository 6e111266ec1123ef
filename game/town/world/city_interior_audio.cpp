#include "game/town/world/city_interior_audio.h"

#include "engine/data/scene_file.h"
#include "game/character/third_person_motor.h"
#include "game/town/world/city_navigation.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(CityInteriorAudio)

namespace {

constexpr float Easing = 4;                           // walking in or out takes about a second
constexpr float Audible = 0.005f, Indoors = 0.01f;    // volume; blend: below these no filter runs

}

void CityInteriorAudio::LateFrame()
{
    if (Clock().Delta() <= 0 || Audio::Mixer::Of(world).paused) return;
    const bool inside = navigation && navigation->Live() && navigation->Indoors();
    blend = Lerp(blend, inside ? 1 : 0, Ease(Easing, Clock().Delta()));
}

void CityInteriorAudio::Filter(Audio::Sound& sound) const
{
    const auto* listener = navigation ? navigation->player.Get() : nullptr;
    sound.muffled = blend > Indoors && listener && sound.Playing() && sound.volume > Audible &&
                    Distance(sound.object.Position(), listener->object.Position()) < sound.max;
    if (sound.muffled) sound.cutoff = ExteriorCutoff();
}

}
