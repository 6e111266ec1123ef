#pragma once

#include "engine/render/made_model.h"

namespace KelboGame::Vehicles {

/// All light of headlamps on the roads of a world: one sheet, so that a street full of them is one draw. Some places on it
/// are for the traffic, and go to whoever asks first; so do the halos of its lamps.
class RoadLight final : public Engine::System {
public:
    static constexpr int Places = 12, ForTraffic = 6;
    static constexpr int Rows = 18;    // of corners from near to far, a left and a right one each
    struct Corner {
        Engine::Vec3 at;
        float strength = 0;    // 0 to 1
    };
    using Pool = std::array<Corner, Rows * 2>;

    explicit RoadLight(Engine::World& world) : world(world) {}
    static RoadLight& Of(Engine::World& world) { return world.Use<RoadLight>(world); }

    int Take(bool traffic);    // a place; -1: there is none left
    void Give(int place);
    void Lay(int place, const Pool& pool);

    bool TakeHalo();    // of the traffic
    void GiveHalo() { halos--; }

    void Animate() override;

private:
    enum class Owner : std::uint8_t { None, Traffic, Other };
    bool Make();
    void Write(int place, const Pool& pool);

    Engine::World& world;
    Engine::Ref<Engine::Render::MadeModel> sheet;    // from the first light on
    std::array<Owner, Places> owners{};
    int halos = 0;
    bool changed = false;
};

}
