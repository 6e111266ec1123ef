#pragma once

#include "game/base/mobile_device_quality.h"

namespace Engine {
class World;
}

namespace KelboGame::Shell {

/// What a phone's memory allows before the player's settings are applied.
struct MobileMemoryPolicy {
    static constexpr int QuarterTurns = 4;    // that the camera makes behind the loading screen

    static bool UseConservativeRenderer(int memoryMb, int cores, std::string_view gpu)
    {
        return MobileDeviceQuality::Classify(memoryMb, cores, gpu, true) < MobileDeviceQuality::High;
    }
    static int WarmupQuarterTurns(int memoryMb, int cores, std::string_view gpu)
    {
        return UseConservativeRenderer(memoryMb, cores, gpu) ? 0 : QuarterTurns;
    }

    /// Decompressed shaders that a phone may keep at once, in the pieces that they are packed in.
    static int ShaderChunkLimit(int memoryMb, bool entryLevelGpu)
    {
        return entryLevelGpu || memoryMb <= MobileDeviceQuality::SixGbClassMaxMb ? 2 : 8;
    }

    /// The first scene comes with coarser pictures on its models; what comes later follows the settings.
    static void ApplyStartupTextureBudget(Engine::World& world);

    /// What loading needed and nobody needs any more goes back to the system, which else ends games in the background.
    static void ReturnUnused();

    struct Held {
        double allocated = 0, heap = 0;    // MiB that the program has from the system, and that it uses of them
    };
    static Held HeldNow();
};

}
