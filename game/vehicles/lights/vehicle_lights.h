#pragma once

#include "engine/render/camera.h"
#include "game/vehicles/lights/headlight_pool.h"
#include "game/vehicles/lights/lamp_glow.h"
#include "game/vehicles/lights/lamp_rules.h"

namespace KelboGame::Vehicles {

class CityVehicle;
class VehicleDamage;

/// The lamps of a vehicle, whoever drives it: they follow what CityVehicle beside it does.
class VehicleLights final : public Engine::Component {
public:
    // set in the scene
    std::vector<VehicleLamp> lamps;
    bool fittedLensGlow = false;        // the model has a glare of its own
    float LocalNightAmount = 0;         // 0 to 1, where no day passes
    bool trafficSurfaceOnly = false;    // one of the traffic: see UseTrafficSurfaceLights

    bool Headlights = false;
    VehicleSignal Signal = VehicleSignal::Off;
    float ImpactPulse = 0;    // strength of the last blow, which fades within half a second

    void ToggleHeadlights();                            // from then on they don't switch themselves
    void SetSignal(VehicleSignal to);                   // the same once more ends it
    bool BlinkOn() const;                               // all vehicles blink in step
    bool LightsRoad() const { return pool.Shows(); }    // before it, at night
    void UseTrafficSurfaceLights();                     // weaker lamps, and few of them light the road
    void Struck(Engine::Vec3 point, float strength);    // by something: a hard blow sets off the hazard lights
    void Repaired();

    using Needs = Engine::Types<LampGlow>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Enabled() override { fresh = true; }
    void Frame() override;
    void Disabled() override;

private:
    struct Surface {    // a glass, or one material of it
        Engine::Ref<Engine::Render::Drawable> glass;
        int slot;
        bool overlay;
        Engine::Colour wanted{0, 0, 0, 1}, shown{0, 0, 0, 1};
    };

    void FeelDamage();
    void FindSurfaces();
    std::size_t SurfaceOf(Engine::Render::Drawable& glass, int slot, bool overlay);
    void SwitchByNight(float night);
    void ReadKeys();
    LampState Observe(float night);
    void Light(std::size_t lamp);
    void Show();    // what the lamps want of their glass

    // vehicle_lights_road.cpp: what stands for beams at night
    void LightRoad(float night);
    float RoofHeight() const;    // metres
    void ShowHalos(bool on);
    float Burning() const;    // share of the headlamps
    void LeaveRoad();

    Engine::Ref<CityVehicle> vehicle;
    Engine::Ref<VehicleDamage> damage;
    Engine::Ref<LampGlow> glow;
    Engine::Ref<Engine::Render::Camera> viewer;
    std::vector<Surface> surfaces;
    std::vector<std::vector<std::size_t>> surfacesOf;    // of each lamp
    std::vector<float> lampDamage;
    LampState state;
    bool fresh = true;    // nobody has lit the lamps for this state yet
    bool flickers = false;
    bool manualHeadlights = false;
    double crashHazardsUntil = 0, brakedAt = -1;

    HeadlightPool pool;
    HeadlightPool::Lamps headlamps;
    double nextPoolUpdate = 0;

public:
    FIELDS(VehicleLights, lamps, fittedLensGlow, LocalNightAmount, trafficSurfaceOnly, Headlights, Signal, ImpactPulse,
           BlinkOn)
};

}
