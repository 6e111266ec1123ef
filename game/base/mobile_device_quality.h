#pragma once

#include <string>
#include <string_view>

namespace KelboGame {

/// Which of three classes this device belongs to, and what follows from its memory. Sizes in megabytes.
class MobileDeviceQuality {
public:
    enum Tier { Low, Balanced, High };    // plain numbers in saves and settings

    static constexpr int SixGbClassMaxMb = 6656;    // what phones sold with 6 GB report at most
    static constexpr int MaxGraphics = High, MaxFrameRate = 60;

    static int Recommended();    // of this device, the same for the whole run
    static int MemoryMb();
    static void Reset() { cached = -1; }

    static int Classify(int memoryMb, int cores, std::string_view gpu, bool phone);
    static std::string NormalizeGpu(std::string_view gpu);
    static bool UseBasicHardwareProfile(int memoryMb, std::string_view gpu, bool android);

    // What a tier may choose at most. Every device may have everything; the weak ones are warned.
    static int GraphicsLimit(int, bool) { return MaxGraphics; }
    static int FrameRateLimit(int, bool) { return MaxFrameRate; }

    static int RecommendedFrameRate(int tier) { return tier == High ? 60 : 30; }
    static bool NeedsPerformanceWarning() { return Recommended() == Low; }
    static bool WarnForSelection(int tier, int graphics, int frameRate)
    {
        return tier == Low && (graphics > Low || frameRate > 30);
    }

    static float ViewDistance(int memoryMb) { return memoryMb > SixGbClassMaxMb ? 120 : 100; }    // metres
    static float FogStart(float viewDistance) { return 0.4f * viewDistance; }
    static bool SharpTextures(int memoryMb) { return memoryMb > SixGbClassMaxMb; }
    static int LowTextureBudgetMb(int memoryMb) { return memoryMb > SixGbClassMaxMb ? 160 : 64; }

private:
    static inline int cached = -1;
};

}
