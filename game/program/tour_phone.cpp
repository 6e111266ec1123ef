/*
 * Makes the world go through what a phone and its owner can do to it. A word does its work at once
 * and answers with an empty test. Only the swipe lasts: it answers with a closure that carries the
 * finger on from call to call, until it returns no more reason to wait.
 */
#include "engine/core/world.h"
#include "engine/input/input.h"
#include "engine/platform/clipboard.h"
#include "engine/platform/device.h"
#include "engine/ui/screens.h"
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

// Anything but "on" counts as off; then the input loses focus before the world is told.
const TourWord focus("focus", "on|off", 1, [](World& world, const Words& words) {
    if (words[0] != "on") world.Use<Input>().LoseFocus();
    world.Focus(words[0] == "on");
    return TourWord::Test();
});

const TourWord background("background", "SECONDS", 1, [](World& world, const Words& words) {
    world.Use<Input>().LoseFocus();
    world.Pause(true);
    // Stepped between the two pauses, so that these seconds pass while the world is paused.
    world.Step(TourWord::Number(words[0]));
    world.Pause(false);
    return TourWord::Test();
});

const TourWord swipe("swipe", "X Y X2 Y2 SECONDS: a finger glides from here to there; times count anew from its end", 5,
                     [](World& world, const Words& words) -> TourWord::Test {
                         constexpr int Finger = 9;    // no other word's
                         const float height = Ui::Screens::Of(world).Size().y;
                         const auto at = [&](std::size_t i) {
                             // Words count y from the other edge than touches do: with a height of
                             // 720, a Y of 100 becomes 620.
                             return Vec2{TourWord::Number(words[i]), height - TourWord::Number(words[i + 1])};
                         };
                         Input& input = world.Use<Input>();
                         input.FeedTouch(Finger, PointerStep::Kind::Pressed, at(0));
                         // Start and way are copied, since the closure outlives this call.
                         // Unscaled time keeps the glide's length apart from the game's speed:
                         // half a second into two gives a share of 0.25.
                         return [&world, &input, from = at(0), way = at(2) - at(0), began = world.clock.Unscaled(),
                                 seconds = TourWord::Number(words[4])]() -> std::optional<std::string> {
                             const float share = Hold01(float(world.clock.Unscaled() - began) / seconds);
                             input.FeedTouch(Finger, PointerStep::Kind::Moved, from + way * share);
                             if (share < 1) return "the finger is still on its way";
                             input.FeedTouch(Finger, PointerStep::Kind::Lifted, from + way);
                             return {};
                         };
                     });

const TourWord memory("memory", "low", 1, [](World& world, const Words&) {
    world.LowMemory();
    return TourWord::Test();
});

}

}
