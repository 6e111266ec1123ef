/*
 * Carries out what the player does away from the stalls: setting a firework down, lighting one or
 * all, following the map to a shop and changing the house lamps. A deed with fireworks first asks
 * whether they are busy or he is driving, then lowers the phone, then acts. LightAll goes through
 * an advertisement, whose callbacks end in LightTogether. Where the phone may come back,
 * ReturnPhone runs as the flow phoneReturn, which the next LowerPhone stops.
 */
#include "game/base/advertisements.h"
#include "game/base/phone_notices.h"
#include "game/festival/radodo_event.h"
#include "game/town/phone_in_car.h"
#include "game/town/world/city_navigation.h"

namespace KelboGame::Festival {

using namespace Engine;

namespace {

constexpr const char *NotNow = "Move close to a prepared firework and let earlier effects finish.",
                     *NotTogether = "Move outside and wait for your placed fireworks to be ready.";

}

/// Whatever he does, his hands are free for it. True: it comes back afterwards, if he asks for that.
bool RadodoEvent::LowerPhone()
{
    // An earlier return may still be waiting for the fireworks; left running, it could raise the
    // phone in the middle of this deed.
    phoneReturn.Stop();
    if (phone->SuspendFirecrackersPhone()) return true;
    if (auto* inHand = world.First<Town::PhoneInCar>()) inHand->ClosePhone();
    return false;
}

Sequence RadodoEvent::ReturnPhone()
{
    // The body runs before the test, so at least one frame passes even if nothing is busy.
    do co_await NextFrame();
    while (fireworks && fireworks->Busy());
    if (!Character::Moment::Of(world).Is(Character::Busy::Talk)) phone->ResumeFirecrackersPhone();
}

bool RadodoEvent::Place(const std::string& product)
{
    if (!fireworks || fireworks->Busy() || Character::Moment::Of(world).Is(Character::Busy::Driving)) return false;
    const bool lowered = LowerPhone();
    if (Character::Moment::Of(world).Is(Character::Busy::Phone)) return false;    // its tripod has his hands
    const bool placed = fireworks->TryPlace(product);
    // The phone comes back whether or not the placing worked; in Light a refusal alone brings it
    // back.
    if (lowered) phoneReturn = Start(ReturnPhone());
    Refresh();
    return placed;
}

/// Once one burns he watches it, without the phone.
bool RadodoEvent::Light(std::int32_t unit)
{
    if (!fireworks || fireworks->Busy() || Character::Moment::Of(world).Is(Character::Busy::Driving)) return false;
    const bool lowered = LowerPhone();
    if (fireworks->FlameSingle(unit)) return true;
    if (lowered) phoneReturn = Start(ReturnPhone());
    Notify(NotNow);
    return false;
}

bool RadodoEvent::AllStandReady() const
{
    return fireworks && !fireworks->Busy() && fireworks->AllPrepared() && fireworks->QueuedCount() == 0 &&
           !Character::Moment::Of(world).Is(Character::Busy::Driving);
}

bool RadodoEvent::LightsAll() const { return ads && ads->Supported(); }
// LightsAll must stand before ads->Busy(), since it is what rules out a missing ads.
bool RadodoEvent::CanLightAll() const { return AllStandReady() && LightsAll() && !ads->Busy(); }

/// They are lit once it is over, also when none came.
bool RadodoEvent::LightAll()
{
    if (!CanLightAll()) return false;
    // The answer to the offer can come later, when he may be driving or a firework may be busy, so
    // the conditions are asked again. The Ref lets the callbacks notice that the component is
    // gone.
    const auto may = [hub = Ref(*this)] { return hub && hub->Live() && hub->AllStandReady(); };
    const auto light = [may, hub = Ref(*this)] {
        if (may()) hub->LightTogether();
    };
    ads->Offer({.text = "Light all placed fireworks",
                .placement = "radodo_light_all",
                .grant = may,
                .completed = light,
                .unavailable = light});
    // True means that the offer was made, not that anything burns yet.
    return true;
}

void RadodoEvent::LightTogether()
{
    const bool lowered = LowerPhone();
    if (fireworks->FlameAll()) return;
    if (lowered) phoneReturn = Start(ReturnPhone());
    Notify(NotTogether);
}

void RadodoEvent::NavigateToShop()
{
    auto* navigation = world.First<Town::CityNavigation>();
    if (!Ready() || !navigation || !navigation->data) return;
    if (auto* inHand = world.First<Town::PhoneInCar>()) inHand->ClosePhone();
    const Town::CityMapLocation* nearest = nullptr;
    const auto distance = [from = navigation->Position()](const auto& place) { return Length(place.position - from); };
    // Of two places equally far away the first in the list stays, because the comparison is
    // strict.
    for (const auto& place : navigation->data->locations)
        if (place.icon == "radodo-fireworks" && (!nearest || distance(place) < distance(*nearest))) nearest = &place;
    if (!nearest) return;
    navigation->SetDestination(*nearest);
    Notify("Follow the map to " + nearest->title + ".");
}

/// Only a refusal needs words: what he chose he sees.
void RadodoEvent::SetHouseLights(bool on, int colour)
{
    if (!Ready() || !houseLights) return;
    const auto answer = economy->SetHouseLights(on, colour);
    if (!answer) return Notify(answer.message);
    // The lamps get what the economy holds now, not the arguments.
    houseLights->Apply(economy->HouseLightsOn(), economy->HouseLightColour());
    Refresh();
}

}
