#pragma once

#include "engine/core/component.h"
#include "engine/particles/line.h"

#include <array>

namespace KelboGame::Vehicles {
class CityVehicle;
class VehicleRecoveryPlanner;
struct VehicleRecoveryPlan;
}

namespace KelboGame::Town {

/// The crane at the tow truck's rear: it follows the vehicle that a plan carries through the air. What it consists of are
/// children of its object, some of which it stretches.
class RecoveryCrane final : public Engine::Component {
public:
    struct Job {
        const Vehicles::VehicleRecoveryPlanner& planner;
        const Vehicles::VehicleRecoveryPlan& plan;
        const Vehicles::CityVehicle& vehicle;
        float seconds;    // since the truck has stopped
    };
    void Work(const Job& job);
    static const char* Stage(const Job& job);    // for the player

    const std::array<Engine::Vec3, 2>& Boom() const { return boom; }    // from its foot to its tip

    void Created() override;

private:
    struct Strut {    // a part that is as long as it must be, and what sits on its ends
        Engine::Ref<Engine::Object> shaft, start, end;
        void Lay(Engine::Vec3 from, Engine::Vec3 to) const;
    };
    Strut Find(const std::string& name) const;
    void Stand(const Job& job, float out);
    void Raise(float out, Engine::Vec3 over);
    void Sling(const Job& job, float held, Engine::Vec3 hook);

    Strut main, extension, barrel, rod;
    std::array<Strut, 4> outriggers, legs;
    std::array<Engine::Ref<Engine::Object>, 4> pads;
    Engine::Ref<Engine::Object> turret;

    // between hook and vehicle
    Engine::Ref<Engine::Object> tackle, block;
    Strut spreader;
    std::array<Strut, 2> crossbars;
    Engine::Ref<Engine::Particles::Line> hoist;
    std::array<Engine::Ref<Engine::Particles::Line>, 4> straps, bridles;
    std::array<Engine::Ref<Engine::Particles::Line>, 2> axleSlings;

    std::array<Engine::Vec3, 2> boom;

public:
    FIELDS(RecoveryCrane)
};

}
