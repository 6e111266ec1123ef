#include "engine/platform/advertising_stand_in.h"

#include "engine/input/input.h"

#include <cmath>
#include <thread>

namespace Engine::Platform {

namespace {

constexpr double Updates = 0.3, UpdatesLate = 16, FormComes = 0.5, Starts = 0.4, Loads = 0.8, LoadsSlowly = 20,
                 Lasts = 5;                                   // seconds
constexpr double OpensLate = 6, Glances = 2, Glance = 0.3;    // seconds
constexpr const char *Name = "StandIn", *SaleKey = "IABUSPrivacy_String";

/// As on a phone nobody knows which thread calls, and yet every run is the same.
template<class Call, class... Values> void Tell(const Call& call, const Values&... values)
{
    if (call) std::thread([&] { call(values...); }).join();
}

}

class AdvertisingStandIn::Showable final : public Ad {
public:
    Showable(AdvertisingStandIn& service, Format format) : service(service), format(format) {}

    bool CanShow() const override { return !shown; }
    void Show(Events events) override
    {
        shown = true;
        service.Open(0, [&service = service, format = format, events = std::move(events), ad = std::weak_ptr(lives)] {
            if (ad.expired()) return;
            if (service.device.ads == Facts::Ads::Fail) Tell(events.failed, Failure{2, "The stand-in fails."});
            else service.Show({.format = format, .events = events});
        });
    }

private:
    AdvertisingStandIn& service;
    const Format format;
    const std::shared_ptr<bool> lives = std::make_shared<bool>();
    bool shown = false;
};

void AdvertisingStandIn::After(double seconds, std::function<void()> act)
{
    due.push_back({world.clock.Real() + seconds, std::move(act)});
}

void AdvertisingStandIn::Open(double usuallyAfter, std::function<void()> act)
{
    After(usuallyAfter + opensAfter + (late ? OpensLate : 0), std::move(act));
    if (late) After(Glances, [this] { PullDownNotifications(Glance); });
}

void AdvertisingStandIn::PullDownNotifications(double seconds)
{
    if (sheet) return;
    world.Use<Input>().LoseFocus();
    world.Focus(false);
    After(seconds, [this] {
        if (!sheet) world.Focus(true);
    });
}

void AdvertisingStandIn::UpdateConsent(bool, Answer updated)
{
    After(device.consent == Facts::Consent::Silent ? UpdatesLate : Updates, [this, updated = std::move(updated)] {
        if (device.consent == Facts::Consent::Fails) return Tell(updated, Outcome(Failure{2, "The stand-in fails."}));
        if (status != Consent::Obtained)
            status = device.consent == Facts::Consent::Needed ? Consent::Required : Consent::NotRequired;
        Tell(updated, Outcome());
    });
}

void AdvertisingStandIn::ShowForm(Answer closed)
{
    if (status == Consent::Required) return ShowOptions(std::move(closed));
    After(0, [closed = std::move(closed)] { Tell(closed, Outcome()); });
}

void AdvertisingStandIn::ShowOptions(Answer closed)
{
    Open(FormComes, [this, closed = std::move(closed)] { Show({.form = true, .answered = closed}); });
}

void AdvertisingStandIn::Start(std::function<void(const Adapters&)> started)
{
    After(Starts, [started = std::move(started)] {
        Tell(started, Adapters({{Name, true, std::int64_t(Starts * 1000)}}));
    });
}

void AdvertisingStandIn::Load(Format format, const std::string&, std::function<void(const Loaded&)> loaded)
{
    requests++;
    After(device.ads == Facts::Ads::Hang ? LoadsSlowly : Loads, [this, format, loaded = std::move(loaded)] {
        const bool none = device.ads == Facts::Ads::Empty;
        Loaded answer{.response = Response{none ? "" : Name, {{Name, none ? 3 : 0, std::int64_t(Loads * 1000)}}}};
        if (none) answer.failure = {3, "There is none."};
        else answer.ad = std::make_shared<Showable>(*this, format);
        Tell(loaded, answer);
    });
}

/// The game loses the focus and is paused for a moment, as when another program's window comes before it.
void AdvertisingStandIn::Show(Sheet next)
{
    next.endsAt = world.clock.Real() + Lasts;
    sheet = std::move(next);
    const Restore covering(covers, true);
    world.Use<Input>().LoseFocus();
    world.Focus(false);
    world.Pause(true);
    world.Pause(false);
    Tell(sheet->events.opened);
    Tell(sheet->events.seen);
}

void AdvertisingStandIn::Press(Button button)
{
    if (!sheet) return;
    const Sheet gone = *std::exchange(sheet, {});
    if (gone.form && button != Button::Close) Remember(button == Button::Agree);
    if (device.ads != Facts::Ads::Hang) Tell(gone.events.closed);
    Tell(gone.answered, Outcome());
    world.Focus(true);
}

/// Whoever refuses still gets ads, which know less.
void AdvertisingStandIn::Remember(bool agreed)
{
    status = Consent::Obtained;
    std::erase_if(stored, [](const auto& value) { return value.first == SaleKey; });
    stored.emplace_back(SaleKey, agreed ? "1YNN" : "1YYN");
}

int AdvertisingStandIn::SecondsLeft() const
{
    return sheet ? int(std::ceil(std::max(sheet->endsAt - world.clock.Real(), 0.))) : 0;
}

void AdvertisingStandIn::Sample()
{
    for (std::size_t i = 0; i < due.size();) {    // one may bring others
        if (due[i].at > world.clock.Real()) {
            i++;
            continue;
        }
        const auto act = std::move(due[i].act);
        due.erase(due.begin() + std::ptrdiff_t(i));
        act();
    }
    if (!sheet || sheet->form || sheet->ended || world.clock.Real() < sheet->endsAt) return;
    sheet->ended = true;
    if (sheet->format == Format::Rewarded) Tell(sheet->events.rewarded);
}

void AdvertisingStandIn::Left()
{
    if (!covers) Tell(leaves);
}

}
