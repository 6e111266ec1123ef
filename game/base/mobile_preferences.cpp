#include "game/base/mobile_preferences.h"

#include "engine/core/at_start.h"
#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/data/preferences.h"
#include "engine/data/record.h"
#include "game/base/mobile_device_quality.h"

namespace KelboGame {

using Quality = MobileDeviceQuality;

namespace {

constexpr int NewestDisplay = 1;
constexpr int SixGb = 6144;
constexpr float LeastLook = 0.35f, MostLook = 2.5f;

}

struct MobilePreferences::Run final : Engine::System {
    Engine::World& world;
    std::optional<Values> data;

    explicit Run(Engine::World& world) : world(world) { current = this; }
    ~Run() override
    {
        if (current == this) current = nullptr;
    }
    static Run& Of()
    {
        if (!current) throw std::logic_error("the player's preferences belong to a world, and there is none");
        return *current;
    }
    Values Read() const;

    static inline Run* current = nullptr;
    static inline const Engine::AtStart begin{Engine::AtStart::Reset,
                                              [](Engine::World& world) { world.Use<Run>(world); }};
};

MobilePreferences::Values MobilePreferences::Run::Read() const
{
    Values values;
    try {
        auto* store = world.Made<Engine::Preferences>();
        if (store && Engine::Read(store->Text(Key), values)) return values;
    } catch (const Engine::BadData& e) {
        Engine::Log::Warning(std::string("The settings start anew: ") + e.what());
    }
    return DeviceDefaults();
}

MobilePreferences::Values& MobilePreferences::Current()
{
    auto& data = Run::Of().data;
    if (data) return *data;
    data = Run::Of().Read();
    const bool old = UpgradeDisplay(*data, Quality::Recommended());
    Validate(*data);
    if (old) Save();
    return *data;
}

void MobilePreferences::Save()
{
    Validate(Current());
    auto* store = Run::Of().world.Made<Engine::Preferences>();
    if (!store) return;
    try {
        store->Set(Key, Engine::Write(Current()));
        store->Flush();
    } catch (const Engine::IoError& e) {
        Engine::Log::Error(std::string("The settings can't be kept: ") + e.what());
    }
}

int MobilePreferences::EffectiveGraphics()
{
    const Values& values = Current();
    return std::clamp(values.autoGraphics ? Quality::Recommended() : values.graphics, 0, Quality::MaxGraphics);
}

void MobilePreferences::Defaults()
{
    Run::Of().data = DeviceDefaults();
    Save();
}

void MobilePreferences::UseRecommendedDisplay()
{
    RecommendedDisplay(Current(), Quality::Recommended());
    Save();
}

float MobilePreferences::Finite(float value, float least, float most, float otherwise)
{
    return std::isfinite(value) ? std::clamp(value, least, most) : otherwise;
}

void MobilePreferences::Validate(Values& values)
{
    const Values usual;
    values.look = Finite(values.look, LeastLook, MostLook, usual.look);
    values.drivingLook = Finite(values.drivingLook, LeastLook, MostLook, usual.drivingLook);
    values.cameraDistance = Finite(values.cameraDistance, 0.8f, 1.25f, usual.cameraDistance);
    values.volume = Finite(values.volume, 0, 1, usual.volume);
    values.brightness = Finite(values.brightness, -0.35f, 0.35f, usual.brightness);
    values.graphics = std::clamp(values.graphics, 0, Quality::MaxGraphics);
    if (values.frameRate != Quality::MaxFrameRate) values.frameRate = 30;
}

MobilePreferences::Values MobilePreferences::DeviceDefaults()
{
    Values values;
    const int tier = Quality::Recommended();
    RecommendedDisplay(values, tier);
    values.msaa2x = tier > Quality::Low;
    return values;
}

int MobilePreferences::DefaultGraphics(int memoryMb, bool phone)
{
    return phone && memoryMb > 0 && memoryMb <= SixGb ? Quality::Low : Quality::Balanced;
}

void MobilePreferences::RecommendedDisplay(Values& values, int tier)
{
    values.autoGraphics = true;
    values.graphics = tier;
    values.frameRate = Quality::RecommendedFrameRate(tier);
    values.msaa2x = false;
    values.displayVersion = NewestDisplay;
}

bool MobilePreferences::UpgradeDisplay(Values& values, int tier)
{
    if (values.displayVersion > 0) return false;
    values.displayVersion = NewestDisplay;
    values.msaa2x = tier > Quality::Low;
    if (tier == Quality::Low) RecommendedDisplay(values, tier);
    return true;
}

}
