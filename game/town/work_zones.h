#pragma once

#include "engine/core/component.h"

namespace KelboGame::Town {

/// Where the street stands still while a pump, the garage or the tow truck is shown. A component; who shows it holds a
/// WorkZone.
class WorkZones {
public:
    struct Zone {
        float radius;    // metres round each centre
        std::vector<Engine::Vec3> centres;
    };

    virtual ~WorkZones() = default;
    virtual void HoldCinematic(const Zone& zone) = 0;
    virtual void ReleaseCinematic(const Zone& zone) = 0;
};

/// For as long as this lives. Without traffic it does nothing.
class WorkZone {
public:
    WorkZone(Engine::World& world, float radius, std::vector<Engine::Vec3> centres)
        : zone{std::max(radius, Least), std::move(centres)}, zones(world.First<WorkZones>())
    {
        if (zones) zones->HoldCinematic(zone);
    }
    ~WorkZone()
    {
        if (zones) zones->ReleaseCinematic(zone);
    }
    WorkZone(const WorkZone&) = delete;

private:
    static constexpr float Least = 8;    // metres

    const WorkZones::Zone zone;
    Engine::Ref<WorkZones> zones;
};

}
