#pragma once

#include "engine/core/log.h"
#include "engine/data/preferences.h"
#include "engine/platform/haptics.h"

namespace KelboGame {

/// Whether gamepad and phone may vibrate. Settings and challenges have a switch for it.
class Vibration {
public:
    static bool On(Engine::World& world)
    {
        auto* store = world.Made<Engine::Preferences>();
        return !store || store->Number(Key, 1) != 0;
    }
    static void Set(Engine::World& world, bool on)
    {
        auto* store = world.Made<Engine::Preferences>();
        if (!store) return;
        store->Set(Key, std::int32_t(on));
        Engine::Log::Guarded("Whether the phone may vibrate", [store] { store->Flush(Key); });
    }

    /// Unless he has switched it off.
    static void Give(Engine::World& world, const Engine::Platform::Haptics::Pulse& pulse)
    {
        if (On(world)) Engine::Platform::Haptics::Of(world).Give(pulse);
    }

private:
    static constexpr const char* Key = "SportsHaptics";
};

}
