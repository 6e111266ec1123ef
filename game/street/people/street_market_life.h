#pragma once

#include "game/family/household/market_company.h"
#include "game/street/people/city_pedestrians.h"

#include <array>

namespace KelboGame::Street {

/// Brings the stalls near the player to life: a vendor serves, and two customers take turns to choose, pay and come
/// again. It stands beside the people of the street.
class StreetMarketLife final : public Engine::Component, public Family::MarketCompany {
public:
    struct Stall {
        Engine::Ref<Engine::Object> prop;     // its counter; none: it isn't there
        Engine::Vec3 vendor, customer;        // where they stand
        Engine::Vec3 queue, entry;            // where the next one waits, and where both come from
        float counterHeight = 1.05f;          // metres above them
        Engine::Ref<Engine::Object> cover;    // tied over its wares while nobody sells

        FIELDS(Stall, prop, vendor, customer, queue, entry, counterHeight, cover)
    };

    // set in the scene
    std::vector<Stall> stalls;
    std::int32_t activeStallLimit = 6;

    int CompletedSales() const { return sales; }
    int ActiveStalls() const;
    const std::vector<Engine::Ref<StreetPedestrian>>& Actors() const { return actors; }
    std::vector<Engine::Vec3> CustomerSpots() const override;

    using Needs = Engine::Types<CityPedestrians>;
    static constexpr int Order = 21;    // after them
    void Started() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    enum class Visit { Queue, Approach, Browse, Pay, Leave, Away, Home };    // Home: a child at night, not in play
    struct Customer {
        Engine::Ref<StreetPedestrian> actor;
        Visit visit = Visit::Queue;
        double until = 0;    // the end of that step
    };
    struct Shop {
        Engine::Ref<StreetPedestrian> vendor;
        std::array<Customer, 2> customers;
        int stall = -1;      // none
        int serving = -1;    // nobody

        bool Made() const { return bool(customers[1].actor); }
        bool Fallen() const;
    };

    Engine::Sequence Build();
    StreetPedestrian& Create(int index, bool vendor);
    void Think();
    bool Visible(const StreetPedestrian& one) const;
    bool Visible(const Shop& shop) const;
    void ActivateNearby(Shop& shop);
    int ChooseStall() const;
    bool StaysHome(const Customer& customer) const { return customer.actor->child && !city->ChildrenOut(); }
    bool MayAppear(Engine::Vec3 place, bool unseen) const;
    void Deactivate(Shop& shop);
    void Serve(Shop& shop, const Stall& stall);

    // street_market_customers.cpp
    void Bring(Shop& shop, int number, Engine::Vec3 at, const Stall& stall);
    void Tick(Shop& shop, int number, const Stall& stall);
    void MindHour(Shop& shop, int number, const Stall& stall);
    void Queue(Shop& shop, int number, const Stall& stall);
    void Approach(Shop& shop, int number, const Stall& stall);
    void Buy(Shop& shop, int number, const Stall& stall);
    void Leave(Customer& customer, int number, const Shop& shop, const Stall& stall);

    Engine::Ref<CityPedestrians> city;
    Onlookers onlookers;
    std::vector<Engine::Ref<StreetPedestrian>> actors;
    std::vector<Shop> shops;
    bool started = false;
    double nextThink = 0;
    int sales = 0;

public:
    FIELDS(StreetMarketLife, stalls, activeStallLimit, CompletedSales, ActiveStalls)
};

}
