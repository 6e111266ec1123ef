#include "game/street/people/street_market_life.h"

#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/base/loading.h"

/// Which stalls have people.
namespace KelboGame::Street {

using namespace Engine;

COMPONENT(StreetMarketLife)

namespace {

constexpr double BetweenThoughts = 0.2;
constexpr int AfterStreet = 300;        // their numbers follow those of the groups
constexpr int Vendors[] = {1, 2, 5};    // among the templates

// metres
constexpr float Comes = 95, ComesUnseen = 25, Goes = 110, FallenGoes = 40;
constexpr float BarrowComes = 45, BarrowGoes = 55;    // unseen: who sells on the way is needed at the market
constexpr float Shown = 1.5f, StallShown = 2.5f;      // half of the space that one of them takes up in a picture
constexpr float AtCounter = 0.59f;
constexpr float Reach = 0.5f;    // over the counter

}

bool StreetMarketLife::Shop::Fallen() const
{
    return vendor->Fallen() || std::ranges::any_of(customers, [](const auto& one) { return one.actor->Fallen(); });
}

void StreetMarketLife::Started()
{
    city = object.Get<CityPedestrians>();
    started = true;
    Start(Build());
}

void StreetMarketLife::Enabled()
{
    if (started) Start(Build());
}

void StreetMarketLife::Disabled()
{
    for (Shop& shop : shops) Deactivate(shop);
}

std::vector<Vec3> StreetMarketLife::CustomerSpots() const
{
    std::vector<Vec3> spots;
    for (const Stall& stall : stalls)
        if (stall.prop && !stall.cover) spots.push_back(stall.customer);
    return spots;
}

int StreetMarketLife::ActiveStalls() const
{
    return int(std::ranges::count_if(shops, [](const Shop& shop) { return shop.stall >= 0; }));
}

Sequence StreetMarketLife::Build()
{
    if (!city->Live() || city->templates.empty()) co_return;
    while (Loading && !city->IsRead()) co_await NextFrame();
    for (int i = 0; i < activeStallLimit; i++) {
        if (shops.size() == std::size_t(i)) shops.emplace_back();
        if (!shops[std::size_t(i)].vendor) {
            shops[std::size_t(i)].vendor = Create(3 * i, true);
            co_await NextFrame();
        }
        for (int j = 0; j < 2; j++) {
            if (shops[std::size_t(i)].customers[std::size_t(j)].actor) continue;
            shops[std::size_t(i)].customers[std::size_t(j)].actor = Create(3 * i + 1 + j, false);
            co_await NextFrame();
        }
    }
}

StreetPedestrian& StreetMarketLife::Create(int index, bool vendor)
{
    const int number = vendor ? Vendors[index / 3 % 3] : index + 2;
    StreetPedestrian& one = city->Make(std::size_t(number), index + AfterStreet, object);
    actors.push_back(one);
    return one;
}

void StreetMarketLife::Frame()
{
    if (!city || !city->Live()) {
        for (Shop& shop : shops)
            if (shop.stall >= 0) Deactivate(shop);
    } else if (city->player && Clock().Now() >= nextThink) Think();
}

void StreetMarketLife::Think()
{
    const Marker timing("Kelbo.Market");
    nextThink = Clock().Now() + BetweenThoughts;
    onlookers.Look(world);
    for (Shop& shop : shops) {
        if (!shop.Made()) continue;
        if (shop.stall < 0) {
            ActivateNearby(shop);
            continue;
        }
        const Stall& stall = stalls[std::size_t(shop.stall)];
        const float distance = Distance(stall.customer, city->player->Position());
        const bool mayGo = distance > FallenGoes && (shop.Fallen() || (stall.cover && distance > BarrowGoes));
        if (distance > Goes || (mayGo && !Visible(shop))) Deactivate(shop);
        else if (!city->Traffic() || !city->Traffic()->InWorkZone(stall.customer)) Serve(shop, stall);
    }
}

bool StreetMarketLife::Visible(const StreetPedestrian& one) const
{
    return one.object.InPlay() && onlookers.See(one.WorldPosition() + Up, Shown);
}

bool StreetMarketLife::Visible(const Shop& shop) const
{
    return Visible(*shop.vendor) || Visible(*shop.customers[0].actor) || Visible(*shop.customers[1].actor);
}

bool StreetMarketLife::MayAppear(Vec3 place, bool unseen) const
{
    return !(unseen && onlookers.See(place + Up, StallShown)) &&
           std::ranges::none_of(city->Vehicles().Now(), [&](const auto& one) { return one.Threatens(place); });
}

/// The nearest free one. Near the player nobody appears before his eyes, and nowhere under a car.
int StreetMarketLife::ChooseStall() const
{
    int best = -1;
    float nearest = Comes;
    for (int i = 0; i < int(stalls.size()); i++) {
        const Stall& stall = stalls[std::size_t(i)];
        const float distance = Distance(stall.customer, city->player->Position());
        const bool taken = std::ranges::any_of(shops, [i](const Shop& shop) { return shop.stall == i; });
        if (!stall.prop || taken || distance >= nearest || (stall.cover && distance > BarrowComes)) continue;
        const auto free = [&](Vec3 place) { return MayAppear(place, distance < ComesUnseen); };
        if (!free(stall.vendor) || !free(stall.entry) || !free(stall.queue)) continue;
        best = i, nearest = distance;
    }
    return best;
}

void StreetMarketLife::ActivateNearby(Shop& shop)
{
    if (city->Traffic() && city->Traffic()->WorkZoneCount()) return;
    shop.stall = ChooseStall(), shop.serving = -1;
    if (shop.stall < 0) return;
    const Stall& stall = stalls[std::size_t(shop.stall)];
    if (stall.cover) stall.cover->SetActive(false);
    const Vec3 over = Flat(stall.vendor - stall.customer);
    shop.vendor->Begin(stall.vendor, -over, 1.05f);
    shop.vendor->Rest = true;
    for (int j = 0; j < 2; j++) {
        Customer& customer = shop.customers[std::size_t(j)];
        customer.visit = Visit::Home;
        if (!StaysHome(customer)) Bring(shop, j, j == 0 ? stall.entry : stall.queue, stall);
    }
}

void StreetMarketLife::Deactivate(Shop& shop)
{
    for (StreetPedestrian* one : {shop.vendor.Get(), shop.customers[0].actor.Get(), shop.customers[1].actor.Get()})
        if (one) one->object.SetActive(false);
    if (shop.stall >= 0)
        if (Object* cover = stalls[std::size_t(shop.stall)].cover.Get()) cover->SetActive(true);
    shop.stall = shop.serving = -1;
}

void StreetMarketLife::Serve(Shop& shop, const Stall& stall)
{
    StreetPedestrian& vendor = *shop.vendor;
    if (!vendor.Busy()) {
        vendor.Rest = vendor.Reached(stall.vendor, AtCounter);
        if (!vendor.Rest) vendor.Go(stall.vendor);
        const bool serves = shop.serving >= 0;
        vendor.Activity = serves ? PedestrianActivity::Serving : PedestrianActivity::Browsing;
        vendor.LookAt = serves ? &shop.customers[std::size_t(shop.serving)].actor->object : stall.prop.Get();
        vendor.ActivityTarget = stall.vendor + Normal(stall.customer - stall.vendor) * Reach + Up * stall.counterHeight;
    }
    for (int j = 0; j < 2; j++) Tick(shop, j, stall);
}

}
