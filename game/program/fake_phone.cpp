#include "game/program/fake_phone.h"

#include "engine/core/log.h"
#include "engine/platform/device.h"

namespace KelboGame {

using namespace Engine;

namespace {

constexpr double Away = 10;    // seconds

struct Screen {
    Vec2 size;
    float notch;
};
constexpr Screen screens[] = {{{1280, 720}, 0}, {{2400, 1080}, 80}, {{1600, 720}, 60}, {{1024, 768}, 0}};

Platform::Device& DeviceOf(World& world) { return Platform::Device::Of(world); }

}

const FakePhone::Act FakePhone::acts[] = {
    {"ten seconds in the background",
     [](FakePhone& phone) {
         phone.returns = phone.now + Away;
         phone.world.Use<Input>().LoseFocus();
         phone.world.Pause(true);
     }},
    {"focus lost and regained",
     [](FakePhone& phone) {
         phone.world.Use<Input>().LoseFocus();
         phone.world.Focus(!phone.world.HasFocus());
     }},
    {"the system is short of memory", [](FakePhone& phone) { phone.world.LowMemory(); }},
    {"hotter, from 6 back to 0",
     [](FakePhone& phone) {
         int& heat = DeviceOf(phone.world).heat;
         heat = (heat + 1) % 7;
         Log::Message("heat " + std::to_string(heat));
     }},
    {"the store answers otherwise",
     [](FakePhone& phone) {
         auto& store = DeviceOf(phone.world).store;
         store = Platform::Facts::Store((int(store) + 1) % 3);
     }},
    {"another screen",
     [](FakePhone& phone) {
         phone.screen = (phone.screen + 1) % std::size(screens);
         phone.notch = screens[phone.screen].notch;
         phone.window.Resize(screens[phone.screen].size);
     }},
};

std::string FakePhone::Help()
{
    std::string text = "Keys with --phone or --development:\n";
    for (std::size_t i = 0; i < std::size(acts); i++) text += "  F" + std::to_string(i + 1) + " " + acts[i].help + "\n";
    return text;
}

void FakePhone::Listen(double realSeconds)
{
    now = realSeconds;
    if (returns > 0 && now >= returns) {
        returns = 0;
        world.Pause(false);
    }
    const auto key = std::size_t(window.TakeFunctionKey());
    if (key > 0 && key <= std::size(acts)) acts[key - 1].run(*this);
}

}
