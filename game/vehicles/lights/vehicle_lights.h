#pragma once

#include "engine/render/camera.h"
#include "game/vehicles/lights/headlight_pool.h"
#include "game/vehicles/lights/lamp_rules.h"

namespace KelboGame::Vehicles {

class CityVehicle;
class LampGlow;

/// The lamps of a vehicle, whoever drives it. It stands beside CityVehicle and follows what that does.
class VehicleLights final : public Engine::Component {
public:
    // set in the scene
    std::vector<VehicleLamp> lamps;
    bool fittedLensGlow = false;        // the model has a glare of its own
    float LocalNightAmount = 0;         // where no day passes
    bool trafficSurfaceOnly = false;    // one of the traffic, which has less light for itself

    bool Headlights = false;
    VehicleSignal Signal = VehicleSignal::Off;
    float ImpactPulse = 0;    // strength of the last blow, which fades within half a second

    void ToggleHeadlights();                            // from then on they don't switch themselves
    void SetSignal(VehicleSignal to);                   // the same once more ends it
    bool BlinkOn() const;                               // all vehicles blink in step
    void UseTrafficSurfaceLights();                     // for good
    void Struck(Engine::Vec3 point, float strength);    // by something; hard blows set off the hazard lights
    void Repaired();

    static constexpr bool OnePerObject = true;
    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    struct Surface {    // a glass, or one material of it
        Engine::Ref<Engine::Render::Drawable> glass;
        int slot;
        bool overlay;
        Engine::Colour wanted, shown;
    };

    void FindSurfaces();
    void SwitchByNight(float night);
    void ReadKeys();
    LampState State(float night) const;
    float DamageAt(const VehicleLamp& lamp) const;
    void Light();    // every lamp as the state wants it
    void Show();     // on its glass

    // vehicle_lights_road.cpp: what stands for beams at night
    void LightRoad(float night);
    void LightRoadAhead(float night, float distance);
    void ShowHalos(float night, float distance);
    float LitHeadlamps() const;    // share of them
    void LeaveRoad();

    Engine::Ref<CityVehicle> vehicle;
    Engine::Ref<Engine::Render::Camera> viewer;
    std::vector<Surface> surfaces;
    std::vector<std::vector<std::size_t>> surfacesOf;    // of each lamp
    std::vector<float> lampDamage;
    LampState state;
    bool fresh = true;    // nothing has been lit yet, or not in this state
    bool flickers = false;
    bool manualHeadlights = false;
    double crashHazardsUntil = 0;

    Engine::Ref<LampGlow> glow;
    HeadlightPool pool;
    double nextPoolUpdate = 0;
    bool haloSlot = false;
    float frontContact = 1.8f, halfWidth = 0.7f;    // metres to the foremost headlamp, and to the outermost

public:
    FIELDS(VehicleLights, lamps, fittedLensGlow, LocalNightAmount, trafficSurfaceOnly, Headlights, Signal, ImpactPulse,
           BlinkOn)
};

}
