#pragma once

#include "engine/core/event.h"
#include "engine/render/daylight.h"
#include "engine/ui/picture.h"
#include "game/family/family_life.h"
#include "game/shell/day_night_cycle.h"

namespace KelboGame::Shell {

enum class TimeOfDayMode : std::int32_t { DeviceTime, Day, Night };    // plain numbers in the preferences

/// Lights the scene for one hour: the device's own, or always noon or night if the player likes that better.
class DayNight final : public DayNightCycle {
public:
    // set in the scene
    Engine::Ref<Family::FamilyLife> family;
    Engine::Ref<Engine::Render::Daylight> daylight;

    static constexpr const char* ModePreferenceKey = "KelboGame.TimeOfDay.Mode.v1";

    float Hour() const override;
    const Family::FamilyLife* Household() const override { return family.Get(); }
    std::optional<std::int64_t> DeviceDate() const override;

    TimeOfDayMode Mode() const { return mode; }
    bool RequestMode(TimeOfDayMode wanted);    // behind a short black; false while that can't be
    bool Ready() const override;
    bool Transitioning() const override { return transition; }
    bool GettingDeviceTime() const { return asking; }
    float NightAmount() const { return NightAt(Hour()); }    // 0 day, 1 night
    Engine::Event<> Changed;

    static float NightAt(float hour);
    static TimeOfDayMode NormalizeMode(int stored);

    static constexpr int Order = 200;
    void Started() override { Begin(); }
    void Enabled() override;
    void Frame() override;
    void Paused(bool inBackground) override;
    void Disabled() override;

private:
    void Begin();
    void ReadClock();
    void ApplyHour();
    Engine::Sequence Switch(TimeOfDayMode wanted);
    Engine::Sequence FadeTo(float alpha, float seconds);
    void BuildFade();

    TimeOfDayMode mode = TimeOfDayMode::DeviceTime;
    std::int64_t localTime = 0;    // ticks, as last read
    double nextTick = 0, nextClockRead = 0;
    float appliedHour = -1;
    bool started = false, transition = false, asking = false;
    Engine::Ref<Engine::Ui::Picture> blackout;

public:
    FIELDS(DayNight, family, daylight, Hour, NightAmount)
};

}
