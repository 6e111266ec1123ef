#include "game/base/mobile_device_quality.h"

#include "engine/core/at_start.h"
#include "engine/data/text.h"
#include "engine/platform/device.h"

#include <algorithm>

namespace KelboGame {

namespace {

const Engine::AtStart reset(Engine::AtStart::Reset, MobileDeviceQuality::Reset);

constexpr int FewCores = 6;
constexpr int BasicLeastMb = 3073, BasicMostMb = 6144;

constexpr std::string_view Weak[] = {"mali-g52", "mali-g57",  "mali-g51", "powervr",
                                     "adreno5",  "adreno610", "adreno612"};
constexpr std::string_view Strong[] = {"adreno730", "adreno740", "adreno750", "adreno8", "immortalis",
                                       "mali-g715", "mali-g720", "applea17",  "applea18"};
constexpr std::string_view Basic[] = {"adreno610", "adreno612",   "adreno505",   "adreno506",       "adreno508",
                                      "adreno509", "adreno510",   "adreno512",   "mali-g31",        "mali-g51",
                                      "mali-g52",  "mali-g57mc1", "mali-g57mc2", "powervrroguege83"};

bool NamesOneOf(std::span<const std::string_view> parts, const std::string& gpu)
{
    return std::ranges::any_of(parts, [&](std::string_view part) { return gpu.find(part) != gpu.npos; });
}

void RemoveAll(std::string& text, std::string_view part)
{
    for (std::size_t at; (at = text.find(part)) != text.npos;) text.erase(at, part.size());
}

}

int MobileDeviceQuality::MemoryMb() { return Engine::Platform::Device::given.memoryMb; }

int MobileDeviceQuality::Recommended()
{
    const Engine::Platform::Facts& device = Engine::Platform::Device::given;
    if (cached < 0) cached = Classify(device.memoryMb, device.cores, device.gpu, device.phone);
    return cached;
}

int MobileDeviceQuality::Classify(int memoryMb, int cores, std::string_view gpu, bool phone)
{
    if (!phone) return Balanced;
    if (memoryMb <= SixGbClassMaxMb || cores < FewCores) return Low;
    const std::string name = NormalizeGpu(gpu);
    return NamesOneOf(Weak, name) ? Low : NamesOneOf(Strong, name) ? High : Balanced;
}

std::string MobileDeviceQuality::NormalizeGpu(std::string_view gpu)
{
    std::string name = Engine::Text::Lower(gpu);
    RemoveAll(name, "(tm)");
    RemoveAll(name, " ");
    return name;
}

bool MobileDeviceQuality::UseBasicHardwareProfile(int memoryMb, std::string_view gpu, bool android)
{
    return android && memoryMb >= BasicLeastMb && memoryMb <= BasicMostMb && NamesOneOf(Basic, NormalizeGpu(gpu));
}

}
