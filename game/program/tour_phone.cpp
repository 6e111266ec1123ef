#include "engine/core/world.h"
#include "engine/input/input.h"
#include "engine/platform/clipboard.h"
#include "engine/platform/device.h"
#include "game/base/tour_word.h"

/// Words for what happens to the device that the game runs on.
namespace KelboGame {

using namespace Engine;

namespace {

using Words = TourWord::Words;

const TourWord copy("copy", "TEXT, for whoever pastes it", 1, [](World&, const Words& words) {
    Platform::Clipboard::pretended = TourWord::Joined(words);
    return TourWord::Test();
});

const TourWord heat("heat", "0..6", 1, [](World& world, const Words& words) {
    Platform::Device::Of(world).heat = int(TourWord::Number(words[0]));
    return TourWord::Test();
});

const TourWord focus("focus", "on|off", 1, [](World& world, const Words& words) {
    if (words[0] != "on") world.Use<Input>().LoseFocus();
    world.Focus(words[0] == "on");
    return TourWord::Test();
});

const TourWord background("background", "SECONDS", 1, [](World& world, const Words& words) {
    world.Use<Input>().LoseFocus();
    world.Pause(true);
    world.Step(TourWord::Number(words[0]));
    world.Pause(false);
    return TourWord::Test();
});

const TourWord memory("memory", "low", 1, [](World& world, const Words&) {
    world.LowMemory();
    return TourWord::Test();
});

}

}
