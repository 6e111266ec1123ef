/*
 * Feeds the daylight an hour that comes from the device's clock or is fixed at noon or night.
 * Begin claims the single place in Instance and reads the stored mode; from then on Frame polls
 * the clock and passes the hour on once it has moved far enough. A request for another mode runs
 * as a sequence that darkens the screen, swaps mode and hour behind the black, lightens again and
 * then stores the choice. Disabling stops that sequence and gives the place up.
 */
#include "game/shell/light/day_night_cycle.h"

#include "engine/core/at_start.h"
#include "engine/core/log.h"
#include "engine/data/dates.h"
#include "engine/data/preferences.h"
#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "game/base/loading.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/ui/layers.h"

namespace KelboGame::Shell {

using namespace Engine;

COMPONENT(DayNightCycle)

namespace {

const AtStart reset(AtStart::Reset, [] { DayLight::Instance = nullptr; });

constexpr float NoonHour = 12, NightHour = 22;
constexpr double DayMinutes = 24 * 60;
constexpr double TickSeconds = 0.25, ClockSeconds = 1;
// That is 6 seconds of clock time, so a reading one second later usually leaves the daylight as it
// is.
constexpr float LeastStep = 0.025f / 15;    // hours: a fortieth of a degree of the sun's way
constexpr float AskingSeconds = 0.55f, DarkenSeconds = 0.22f, LightenSeconds = 0.32f;

}

float DayNightCycle::NightAt(float hour)
{
    if (!std::isfinite(hour)) return 0;
    // The second remainder brings negative hours into the day: -1 stays -1 at first, then becomes
    // 23.
    const float h = std::fmod(std::fmod(hour, 24.f) + 24, 24.f);
    // The morning's argument goes from 0 at 5:00 to 1 at 6:30, the evening's from 0 at 17:00 to 1
    // at 19:00.
    if (h < 12) return 1 - Smooth((h - 5) / 1.5f);
    return Smooth((h - 17) / 2);
}

TimeOfDayMode DayNightCycle::NormalizeMode(int stored)
{
    return stored >= 0 && stored <= int(TimeOfDayMode::Night) ? TimeOfDayMode(stored) : TimeOfDayMode::DeviceTime;
}

double DayNightCycle::SelectHour(double minutes, bool night)
{
    const double now = std::isfinite(minutes) ? std::max(minutes, 0.) : 0;
    // Whole days are kept and only the time within the day is replaced: minute 1500 lies in day 1,
    // so noon gives 2160 and night 2760.
    return std::floor(now / DayMinutes) * DayMinutes + (night ? NightHour : NoonHour) * 60;
}

float DayNightCycle::Hour() const
{
    if (mode == TimeOfDayMode::Day) return NoonHour;
    if (mode == TimeOfDayMode::Night) return NightHour;
    // The remainder is taken in whole ticks, before the division, so the size of the date costs no
    // precision; 18:30 gives 18.5.
    return float(double(localTime % Dates::Day) / double(Dates::Second) / 3600);
}

std::optional<std::int64_t> DayNightCycle::DeviceDate() const
{
    return mode == TimeOfDayMode::DeviceTime ? std::optional(localTime) : std::nullopt;
}

bool DayNightCycle::LeadsClockOf(const Component& household) const { return family.Get() == &household; }

bool DayNightCycle::Ready() const { return Instance.Get() == this && family->Ready() && !Loading; }

void DayNightCycle::Enabled()
{
    // Does nothing until Started has run Begin once; after that it claims the place again whenever
    // the component comes back.
    if (started) Begin();
}

void DayNightCycle::Begin()
{
    started = true;
    // A second component, or one without its scene references, switches itself off, because Ready
    // and ApplyHour use family and daylight without asking.
    if (Instance || !family || !daylight) return SetEnabled(false);
    Instance = *this;
    if (auto* store = world.Made<Preferences>()) mode = NormalizeMode(store->Number(ModePreferenceKey));
    ReadClock();
    ApplyHour();
}

void DayNightCycle::ReadClock()
{
    localTime = Dates::Local();
    nextClockRead = Clock().Unscaled() + ClockSeconds;
}

void DayNightCycle::ApplyHour() { daylight->hour = appliedHour = Hour(); }

void DayNightCycle::Frame()
{
    if (Clock().Unscaled() < nextTick || !Ready()) return;
    nextTick = Clock().Unscaled() + TickSeconds;
    if (Clock().Unscaled() >= nextClockRead) ReadClock();
    if (std::fabs(Hour() - appliedHour) > LeastStep) ApplyHour();
}

/// The phone may have travelled meanwhile.
void DayNightCycle::Paused(bool inBackground)
{
    if (inBackground || !Live() || Instance.Get() != this) return;
    Dates::ForgetZone();
    ReadClock();
    ApplyHour();
}

void DayNightCycle::Disabled()
{
    StopAll();
    // The sequence may have been cut off halfway, with the screen black, so its flags and the
    // picture are put back here.
    transition = asking = false;
    if (blackout) blackout->object.SetActive(false);
    if (Instance == Ref<DayLight>(*this)) Instance = nullptr;
}

bool DayNightCycle::RequestMode(TimeOfDayMode wanted)
{
    using Character::Busy;
    // A number outside the enum normalizes to DeviceTime, no longer equals itself and is refused.
    if (!Ready() || transition || NormalizeMode(int(wanted)) != wanted) return false;
    if (Character::Moment::Of(world).Is(Busy::Settings | Busy::Advertisement)) return false;
    Start(Switch(wanted));
    return true;
}

Sequence DayNightCycle::Switch(TimeOfDayMode wanted)
{
    const Restore busy(transition, true);
    BuildFade();
    blackout->object.SetActive(true);
    {
        auto* controls = family->player->object.Get<Character::PlayerControls>();
        // Held until the inner block ends, so the player gets the controls back once the screen is
        // light again, before the choice is stored.
        const Character::TakenOver held(*controls, Character::TakenOver::Input);
        if (wanted == TimeOfDayMode::DeviceTime) {
            asking = true;
            // Listeners are told already now, so that they can show the asking while it lasts.
            Changed();
            for (float t = 0; t < AskingSeconds; t += Clock().UnscaledDelta()) co_await NextFrame();
        }
        co_await FadeTo(1, DarkenSeconds);
        mode = wanted;
        // The last reading may be up to a second old or older, so the new hour starts from a fresh
        // one.
        ReadClock();
        asking = false;
        ApplyHour();
        // One more frame stays black, so that the jump of the light is not seen.
        co_await NextFrame();
        co_await FadeTo(0, LightenSeconds);
    }
    blackout->object.SetActive(false);
    if (auto* store = world.Made<Preferences>()) {
        store->Set(ModePreferenceKey, int(mode));
        Log::Guarded("The time of day that he chose", [store] { store->Flush(ModePreferenceKey); });
    }
    transition = false;    // whoever hears of it may ask for the next one
    Changed();
}

Sequence DayNightCycle::FadeTo(float alpha, float seconds)
{
    const float from = blackout->colour->a;
    // Starts from whatever alpha is there and counts unscaled time, so a changed pace of the game
    // does not stretch it.
    for (float t = 0; t < seconds;) {
        co_await NextFrame();
        t += Clock().UnscaledDelta();
        blackout->colour = Colour{0, 0, 0, Lerp(from, alpha, Smooth(t / seconds))};
    }
}

void DayNightCycle::BuildFade()
{
    if (blackout) return;
    auto& canvas = world.Create("Time of day transition", &object).Add<Ui::Canvas>();
    canvas.order = Layer::DayChange;
    blackout = canvas.box.New("Blackout").Fill().Add<Ui::Picture>();
    blackout->colour = Colour{0, 0, 0, 0};
}

}
