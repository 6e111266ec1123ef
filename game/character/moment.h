#pragma once

#include "engine/core/world.h"

namespace KelboGame::Character {

class OrbitCamera;
class PlayerControls;

/// What can keep the player busy. Whoever wants something of him names those that stop it.
enum class Busy : std::uint32_t {
    Loading = 1 << 0,          // the game starts
    Settings = 1 << 1,         // the menu, or what's new
    Advertisement = 1 << 2,    // one shows, or is about to
    Phone = 1 << 3,            // in his hand
    Laptop = 1 << 4,           // he sits at it
    Shop = 1 << 5,             // a point of the town: shop, pump, garage; or the wardrobe
    Map = 1 << 6,
    Repair = 1 << 7,      // of his vehicle, in the garage
    Recovery = 1 << 8,    // by tow truck or crane, from its planning on
    Activity = 1 << 9,    // a challenge
    Driving = 1 << 10,
    Talk = 1 << 11,    // with somebody of the family
    PetTalk = 1 << 12,
    Stopped = 1 << 13,    // the game's time stands still
};
constexpr Busy operator|(Busy a, Busy b) { return Busy(std::uint32_t(a) | std::uint32_t(b)); }

inline constexpr Busy AnyDevice = Busy::Phone | Busy::Laptop;
inline constexpr Busy AnyErrand = Busy::Shop | Busy::Map | Busy::Repair | Busy::Recovery;    // in town, on foot or not
inline constexpr Busy Anything{~0u};

/// The player's moment: what keeps him busy, and what he could do here and now. Hubs answer for themselves, so there is
/// no second flag that could be wrong.
class Moment final : public Engine::System {
public:
    explicit Moment(Engine::World& world) : world(world) {}
    static Moment& Of(Engine::World& world) { return world.Use<Moment>(world); }

    bool Is(Busy facts) const;                                                         // any of them
    void Ask(const Engine::Component& hub, Busy fact, std::function<bool()> holds);    // it, as long as it lives

    /// To call in each frame in which a thing can be done: true once the player asks for it. E and the gamepad's left
    /// button serve the nearest of all that are offered.
    bool Offers(const Engine::Component& thing, float distance);
    bool Offering() const { return best.thing; }    // anything at all

    void Sample() override;

private:
    friend class TakenOver;
    struct Source {
        Engine::Ref<Engine::Component> hub;
        Busy fact;
        std::function<bool()> holds;
    };
    struct Offer {
        const Engine::Component* thing = nullptr;
        float distance = 0;
    };
    template<class T> struct Lent {    // to all who hold it
        int holders = 0;
        T found{};
    };

    Engine::World& world;
    std::vector<Source> sources;
    Offer best, coming;    // of the last frame; of this one so far

    Lent<bool> input, look, camera, sound;
    Lent<float> time;
};

/// Takes things away from the player for as long as it stands. Several may overlap and end in any order: each thing
/// comes back as it was found when the last one ends.
class TakenOver {
public:
    enum What { Input = 1, Camera = 2, Time = 4, Sound = 8, Everything = 15 };

    TakenOver(PlayerControls& player, int what);
    ~TakenOver();
    TakenOver(const TakenOver&) = delete;

private:
    Moment& moment;
    Engine::Ref<PlayerControls> controls;
    Engine::Ref<OrbitCamera> orbit;
    int what;
};

}
