#include "game/town/world/outdoor_sound.h"

#include "engine/data/scene_file.h"
#include "engine/maths/random.h"
#include "game/base/day_light.h"
#include "game/vehicles/interior_audio.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(OutdoorSound)

namespace {

constexpr float Dawns = 0.5f;    // hours
constexpr float Noon = 12;       // where no day passes

}

float OutdoorSound::HeardAt(float hour, Vec2 hours)
{
    if (hours.x == hours.y) return 1;
    const auto after = [](float from, float until) { return std::fmod(until - from + 24, 24.f); };
    const float length = after(hours.x, hours.y), passed = after(hours.x, hour);
    return passed > length ? 0 : Hold01(std::min(passed, length - passed) / Dawns);
}

void OutdoorSound::Started()
{
    sound = object.Get<Audio::Sound>();
    walls = world.First<Vehicles::InteriorAudio>();
    if (!sound || !sound->clip) return SetEnabled(false);
    volume = sound->volume;
    sound->SetAt(std::int64_t(Dice.Between(0.f, 1.f) * float(sound->clip->Samples())));    // no two places in step
}

void OutdoorSound::LateFrame()
{
    const auto* day = DayLight::Instance.Get();
    sound->volume = volume * HeardAt(day ? day->Hour() : Noon, hours) * (walls ? walls->ExteriorGain() : 1);
    if (walls) walls->Filter(*sound);
}

}
