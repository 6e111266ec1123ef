#include "game/character/moment.h"

#include "engine/audio/mixer.h"
#include "engine/input/input.h"
#include "game/base/loading.h"
#include "game/character/third_person_motor.h"

namespace KelboGame::Character {

using namespace Engine;

namespace {

template<class Lent, class T, class Set> void Hold(Lent& lent, const T& now, Set set)
{
    if (lent.holders++ > 0) return;
    lent.found = now;
    set();
}

/// True for the last one who held it.
template<class Lent> bool LetGo(Lent& lent) { return --lent.holders == 0; }

}

bool Moment::Is(Busy facts) const
{
    const auto asked = [facts](Busy fact) { return (std::uint32_t(facts) & std::uint32_t(fact)) != 0; };
    if (asked(Busy::Loading) && Loading) return true;
    if (asked(Busy::Stopped) && world.clock.scale <= 0) return true;
    return std::ranges::any_of(sources, [&](const Source& s) { return asked(s.fact) && s.hub && s.holds(); });
}

void Moment::Ask(const Component& hub, Busy fact, std::function<bool()> holds)
{
    std::erase_if(sources, [](const Source& s) { return !s.hub; });
    sources.push_back({const_cast<Component&>(hub), fact, std::move(holds)});
}

void Moment::Sample() { best = std::exchange(coming, {}); }

bool Moment::Offers(const Component& thing, float distance)
{
    if (!coming.thing || distance < coming.distance) coming = {&thing, distance};
    if (best.thing != &thing) return false;
    const auto& devices = world.Use<Input>();
    return devices.Pressed(Key::E) || devices.Pressed(Key::PadWest);
}

TakenOver::TakenOver(PlayerControls& player, int what) : moment(Moment::Of(player.world)), controls(player), what(what)
{
    if (auto* motor = player.object.Get<ThirdPersonMotor>()) orbit = motor->orbit;
    if (what & Input) {
        Hold(moment.input, player.readDevices, [&] { player.readDevices = false; });
        Hold(moment.look, player.AllowLockedCameraLook, [&] { player.AllowLockedCameraLook = false; });
        player.ResetInput();
    }
    if (what & Camera)
        Hold(moment.camera, orbit && orbit->IsEnabled(), [&] {
            if (orbit) orbit->SetEnabled(false);
        });
    if (what & Time) Hold(moment.time, player.Clock().scale, [&] { player.Clock().scale = 0; });
    bool& paused = Audio::Mixer::Of(player.world).paused;
    if (what & Sound) Hold(moment.sound, paused, [&] { paused = true; });
}

TakenOver::~TakenOver()
{
    if (what & Input) {
        const bool input = LetGo(moment.input), look = LetGo(moment.look);
        if (controls) {
            controls->ResetInput(input && moment.input.found && controls->AllowLockedCameraLook);
            if (input) controls->readDevices = moment.input.found;
            if (look) controls->AllowLockedCameraLook = moment.look.found;
        }
    }
    if (what & Camera && LetGo(moment.camera) && orbit) orbit->SetEnabled(moment.camera.found);
    if (what & Time && LetGo(moment.time)) moment.world.clock.scale = moment.time.found;
    if (what & Sound && LetGo(moment.sound)) Audio::Mixer::Of(moment.world).paused = moment.sound.found;
}

}
