/*
 * Gives the scene's daylight its hour and lets the player change between device time, day and
 * night. One component at a time holds Instance, and Ready and the polling in Frame depend on
 * holding it. RequestMode only starts the change; Switch carries it out over several frames,
 * taking the player's input, fading to black, setting mode and hour, and fading back. The choice
 * is stored after that, and listeners hear of it last.
 */
#include "game/shell/play/day_night.h"

#include "engine/core/at_start.h"
#include "engine/data/dates.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/shell/mobile_boot.h"
#include "game/shell/play/mobile_game_settings.h"

namespace KelboGame::Shell {

using namespace Engine;

COMPONENT(DayNight)

namespace {

const AtStart reset(AtStart::Reset, [] { DayNightCycle::Instance = nullptr; });

constexpr float NoonHour = 12, NightHour = 22;
// The hour is checked four times a second, but the clock itself is read only about once a second.
constexpr double TickSeconds = 0.25, ClockSeconds = 1;
constexpr float LeastStep = 0.025f / 15;    // hours: a fortieth of a degree of the sun's way
constexpr float AskingSeconds = 0.55f, DarkenSeconds = 0.22f, LightenSeconds = 0.32f;

}

float DayNight::NightAt(float hour)
{
    // Infinity and not-a-number count as day, as no remainder could be taken from them.
    if (!std::isfinite(hour)) return 0;
    const float h = std::fmod(std::fmod(hour, 24.f) + 24, 24.f);
    // Halfway through the morning, at 5:45, the argument is 0.5; the evening reaches the same at
    // 18:00.
    if (h < 12) return 1 - Smooth((h - 5) / 1.5f);
    return Smooth((h - 17) / 2);
}

TimeOfDayMode DayNight::NormalizeMode(int stored)
{
    // Preferences can hold any number, so one that names no mode, such as -1 or 3, falls back to
    // the device's time.
    return stored >= 0 && stored <= int(TimeOfDayMode::Night) ? TimeOfDayMode(stored) : TimeOfDayMode::DeviceTime;
}

float DayNight::Hour() const
{
    if (mode == TimeOfDayMode::Day) return NoonHour;
    if (mode == TimeOfDayMode::Night) return NightHour;
    return float(double(localTime % Dates::Day) / double(Dates::Second) / 3600);
}

std::optional<std::int64_t> DayNight::DeviceDate() const
{
    // A fixed noon or night belongs to no date, so there is none to give then.
    return mode == TimeOfDayMode::DeviceTime ? std::optional(localTime) : std::nullopt;
}

bool DayNight::Ready() const { return Instance.Get() == this && family->Ready() && !MobileBoot::Loading; }

void DayNight::Enabled()
{
    if (started) Begin();
}

void DayNight::Begin()
{
    started = true;
    // Since started is already set, a component refused here tries again when it is next enabled.
    if (Instance || !family || !daylight) return SetEnabled(false);
    Instance = *this;
    if (auto* store = world.Made<Preferences>()) mode = NormalizeMode(store->Number(ModePreferenceKey));
    ReadClock();
    ApplyHour();
}

void DayNight::ReadClock()
{
    localTime = Dates::Local();
    nextClockRead = Clock().Unscaled() + ClockSeconds;
}

void DayNight::ApplyHour() { daylight->hour = appliedHour = Hour(); }

void DayNight::Frame()
{
    if (Clock().Unscaled() < nextTick || !Ready()) return;
    nextTick = Clock().Unscaled() + TickSeconds;
    if (Clock().Unscaled() >= nextClockRead) ReadClock();
    // Compared with the hour last applied, not the one last read, so that small steps add up until
    // they count.
    if (std::fabs(Hour() - appliedHour) > LeastStep) ApplyHour();
}

/// The phone may have travelled meanwhile.
void DayNight::Paused(bool inBackground)
{
    // Only the return to the foreground matters, and only for the component that holds the place.
    if (inBackground || !Live() || Instance.Get() != this) return;
    Dates::ForgetZone();
    ReadClock();
    ApplyHour();
}

void DayNight::Disabled()
{
    StopAll();
    transition = asking = false;
    if (blackout) blackout->object.SetActive(false);
    // A component that was refused in Begin is disabled too, and must not clear the place of the
    // active one.
    if (Instance == Ref<DayNightCycle>(*this)) Instance = nullptr;
}

bool DayNight::RequestMode(TimeOfDayMode wanted)
{
    // Refused during a running change, so there are never two sequences working on the same black
    // picture.
    if (!Ready() || transition || MobileGameSettings::IsOpen || NormalizeMode(int(wanted)) != wanted) return false;
    Start(Switch(wanted));
    return true;
}

Sequence DayNight::Switch(TimeOfDayMode wanted)
{
    const Restore busy(transition, true);
    BuildFade();
    blackout->object.SetActive(true);
    {
        const Ref<Character::PlayerControls> controls = family->player->object.Get<Character::PlayerControls>();
        controls->ResetInput();
        // Puts readDevices back as it was at the end of the block, which is after the second
        // ResetInput; input is thus reset while devices are still unread.
        const Restore held(controls, &Character::PlayerControls::readDevices, false);
        if (wanted == TimeOfDayMode::DeviceTime) {
            asking = true;
            Changed();
            for (float t = 0; t < AskingSeconds; t += Clock().UnscaledDelta()) co_await NextFrame();
        }
        co_await FadeTo(1, DarkenSeconds);
        // From here on Hour answers for the new mode, and the screen is fully dark, so the jump
        // stays hidden.
        mode = wanted;
        ReadClock();
        asking = false;
        ApplyHour();
        co_await NextFrame();
        co_await FadeTo(0, LightenSeconds);
        controls->ResetInput();
    }
    // The picture is kept for the next change and only switched off.
    blackout->object.SetActive(false);
    if (auto* store = world.Made<Preferences>()) {
        store->Set(ModePreferenceKey, int(mode));
        store->Flush(ModePreferenceKey);
    }
    transition = false;    // whoever hears of it may ask for the next one
    Changed();
}

Sequence DayNight::FadeTo(float alpha, float seconds)
{
    const float from = blackout->colour->a;
    for (float t = 0; t < seconds;) {
        co_await NextFrame();
        t += Clock().UnscaledDelta();
        // The alpha depends on time passed, not on frames: 0.11 of 0.22 seconds is halfway,
        // however many frames it took.
        blackout->colour = Colour{0, 0, 0, Lerp(from, alpha, Smooth(t / seconds))};
    }
}

void DayNight::BuildFade()
{
    // Built at the first change only; later ones find it and use it again.
    if (blackout) return;
    auto& canvas = world.Create("Time of day transition", &object).Add<Ui::Canvas>();
    canvas.order = 4000;
    blackout = canvas.box.New("Blackout").Fill().Add<Ui::Picture>();
    blackout->colour = Colour{0, 0, 0, 0};
}

}
