#pragma once

#include "game/devices/device_save.h"

namespace KelboGame::Devices {

/// What the quick settings switch with one tap.
struct QuickSwitch {
    const char *name, *icon;
    bool (*on)(const DeviceSave&);
    void (*toggle)(DeviceSave&);
};

inline constexpr float UsualVolume = 0.7f;

inline constexpr QuickSwitch QuickSwitches[] = {
    {"Wi-Fi", "wifi", [](const DeviceSave& d) { return d.Online(); }, [](DeviceSave& d) { d.wifi = !d.wifi; }},
    {"Flight mode", "plane", [](const DeviceSave& d) { return d.airplane; },
     [](DeviceSave& d) { d.airplane = !d.airplane; }},
    {"Sound", "volume-2", [](const DeviceSave& d) { return d.volume > 0; },
     [](DeviceSave& d) { d.volume = d.volume > 0 ? 0 : UsualVolume; }},
    {"Dark mode", "moon", [](const DeviceSave& d) { return d.dark; }, [](DeviceSave& d) { d.dark = !d.dark; }},
};

}
