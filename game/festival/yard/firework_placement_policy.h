#pragma once

#include "engine/core/object.h"

namespace KelboGame::Festival {

/// Where a firework may stand: on clear, flat ground out of doors.
class FireworkPlacementPolicy {
public:
    struct Spot {
        std::string message;    // for the player
        Engine::Vec3 point;     // on the ground
        bool free = false;

        explicit operator bool() const { return free; }
    };
    static constexpr const char* Taken = "Move to a clear outdoor spot";

    void Configure(const Engine::Object* frame, std::vector<Engine::Box> rooms);    // of the house, in its own space

    bool InsideMainHouse(Engine::Vec3 point) const;
    bool Outdoors(Engine::Vec3 feet) const;
    /// Ahead of him, or so many degrees to his right. The footprint's width, height and depth.
    Spot TryGround(const Engine::Object& player, Engine::Vec3 footprint, float aside = 0) const;

private:
    bool InsideShop(Engine::Vec3 point) const;    // or whatever else one can enter

    Engine::Ref<const Engine::Object> houseFrame;
    std::vector<Engine::Box> interiors;
};

}
