#include "game/street/people/street_market_life.h"

/// How a customer buys something.
namespace KelboGame::Street {

using namespace Engine;

namespace {

// metres from where one wants to be
constexpr float AtQueue = 0.67f, AtCounter = 0.71f, AtEntry = 0.77f;
constexpr float Reach = 0.5f;    // over the counter

// seconds
constexpr double Waits = 1, GivesUp = 15, Chooses = 3.5, ChoosesLonger = 1.3, Pays = 2.5, Leaves = 18;

}

void StreetMarketLife::Bring(Shop& shop, int number, Vec3 at, const Stall& stall)
{
    Customer& customer = shop.customers[std::size_t(number)];
    customer.actor->Begin(at, Flat(stall.vendor - stall.customer), 0.9f + 0.18f * float((shop.stall + number) % 5));
    customer.visit = Visit::Queue, customer.until = Clock().Now() + Waits + 3 * number;
}

/// Children come and go in daylight, where nobody looks.
void StreetMarketLife::MindHour(Shop& shop, int number, const Stall& stall)
{
    Customer& customer = shop.customers[std::size_t(number)];
    if (customer.visit == Visit::Home) {
        if (!StaysHome(customer) && MayAppear(stall.entry, true)) Bring(shop, number, stall.entry, stall);
        return;
    }
    if (!StaysHome(customer)) return;
    const double now = Clock().Now();
    if (!Visible(*customer.actor)) {
        if (shop.serving == number) shop.serving = -1;
        customer.visit = Visit::Home;
        customer.actor->object.SetActive(false);
    } else if (customer.visit == Visit::Queue) customer.visit = Visit::Leave, customer.until = now + Leaves;
    else if (customer.visit == Visit::Away) customer.until = now + Waits;
}

void StreetMarketLife::Tick(Shop& shop, int number, const Stall& stall)
{
    Customer& customer = shop.customers[std::size_t(number)];
    MindHour(shop, number, stall);
    if (customer.actor->Busy()) return;
    if (shop.vendor->Fallen() && customer.visit != Visit::Leave && customer.visit != Visit::Away)
        customer.visit = Visit::Leave, shop.serving = -1, customer.until = Clock().Now() + GivesUp;
    switch (customer.visit) {
    case Visit::Queue: return Queue(shop, number, stall);
    case Visit::Approach: return Approach(shop, number, stall);
    case Visit::Browse:
    case Visit::Pay: return Buy(shop, number, stall);
    case Visit::Leave:
    case Visit::Away: return Leave(customer, number, shop, stall);
    case Visit::Home: return;
    }
}

void StreetMarketLife::Queue(Shop& shop, int number, const Stall& stall)
{
    Customer& customer = shop.customers[std::size_t(number)];
    StreetPedestrian& actor = *customer.actor;
    actor.LookAt = stall.prop, actor.Activity = PedestrianActivity::None;
    actor.Rest = actor.Reached(stall.queue, AtQueue);
    if (!actor.Rest) return void(actor.Go(stall.queue));
    if (Clock().Now() < customer.until || shop.serving >= 0 || shop.vendor->Busy()) return;
    shop.serving = number;
    customer.visit = Visit::Approach, customer.until = Clock().Now() + GivesUp;
    actor.Rest = false;
    actor.Go(stall.customer);
}

void StreetMarketLife::Approach(Shop& shop, int number, const Stall& stall)
{
    Customer& customer = shop.customers[std::size_t(number)];
    customer.actor->Rest = false;
    customer.actor->Go(stall.customer);
    const double now = Clock().Now();
    if (customer.actor->Reached(stall.customer, AtCounter))
        customer.visit = Visit::Browse, customer.until = now + Chooses + ChoosesLonger * number;
    else if (now > customer.until) customer.visit = Visit::Leave, shop.serving = -1;
}

void StreetMarketLife::Buy(Shop& shop, int number, const Stall& stall)
{
    Customer& customer = shop.customers[std::size_t(number)];
    StreetPedestrian& actor = *customer.actor;
    const bool pays = customer.visit == Visit::Pay;
    actor.Rest = true, actor.LookAt = shop.vendor->object;
    actor.Activity = pays ? PedestrianActivity::Buying : PedestrianActivity::Browsing;
    actor.ActivityTarget = stall.customer + Normal(stall.vendor - stall.customer) * Reach + Up * stall.counterHeight;
    const double now = Clock().Now();
    if (now < customer.until) return;
    if (!pays) customer.visit = Visit::Pay, customer.until = now + Pays;
    else customer.visit = Visit::Leave, customer.until = now + Leaves, shop.serving = -1, sales++;
}

void StreetMarketLife::Leave(Customer& customer, int number, const Shop& shop, const Stall& stall)
{
    StreetPedestrian& actor = *customer.actor;
    const double now = Clock().Now();
    actor.Activity = PedestrianActivity::None;
    if (customer.visit == Visit::Leave) {
        actor.LookAt = {}, actor.Rest = false;
        actor.Go(stall.entry);
        if (actor.Reached(stall.entry, AtEntry) || now > customer.until)
            customer.visit = Visit::Away, customer.until = now + 8 + (number + shop.stall) % 7;
        return;
    }
    actor.Rest = true;
    if (now > customer.until && !shop.vendor->Fallen()) customer.visit = Visit::Queue, customer.until = now + Waits;
}

}
