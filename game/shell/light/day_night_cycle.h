#pragma once

#include "engine/core/event.h"
#include "engine/render/daylight.h"
#include "engine/ui/picture.h"
#include "game/base/day_light.h"
#include "game/family/household/family_life.h"

namespace KelboGame::Shell {

/// Lights the scene for one hour: the device's own, or always noon or night if the player likes that better.
class DayNightCycle final : public DayLight {
public:
    // set in the scene
    Engine::Ref<Family::FamilyLife> family;
    Engine::Ref<Engine::Render::Daylight> daylight;

    static constexpr const char* ModePreferenceKey = "KelboGame.TimeOfDay.Mode.v1";

    float Hour() const override;
    bool LeadsClockOf(const Engine::Component& household) const override;
    std::optional<std::int64_t> DeviceDate() const override;

    TimeOfDayMode Mode() const override { return mode; }
    bool RequestMode(TimeOfDayMode wanted) override;
    bool RequestTime(bool night) { return RequestMode(night ? TimeOfDayMode::Night : TimeOfDayMode::Day); }
    bool Ready() const override;
    bool Transitioning() const override { return transition; }
    bool GettingDeviceTime() const override { return asking; }
    float NightAmount() const override { return NightAt(Hour()); }

    static float NightAt(float hour);
    static TimeOfDayMode NormalizeMode(int stored);
    static double SelectHour(double minutes, bool night);    // of that day: the minute of its noon or its night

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
    FIELDS(DayNightCycle, family, daylight, Hour, NightAmount)
};

}
