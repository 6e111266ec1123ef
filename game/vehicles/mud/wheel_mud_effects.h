#pragma once

#include "engine/particles/emitter.h"
#include "game/vehicles/tyres/vehicle_tyre_effects.h"

namespace KelboGame::Vehicles {

/// Splashes behind wheels in soft mud, and the ruts that they leave.
class WheelMudEffects final : public WheelMud {
public:
    Engine::Ref<Engine::Particles::Emitter> splashes;    // set in the template

    void Roll(const MudWheel& wheel) override;
    void Leave(int wheel) override { tracks[std::size_t(wheel)] = {}; }
    int Flying() const override { return splashes ? splashes->Count() : 0; }

    using Needs = Engine::Types<VehicleTyreEffects>;
    static constexpr bool OnePerObject = true;
    void Created() override;

private:
    struct Track {             // of one wheel
        float emission = 0;    // part of a drop that is due
        double nextMark = 0;

        // the rut that is open
        bool joined = false;
        Engine::Ref<Engine::Physics::Collider> collider;    // that it lies on
        Engine::Vec3 point, side, normal;    // where it ends so far, half of its width to the left, and where it faces
        float distance = 0;                  // its length
    };
    struct Cut {    // a short piece of a rut
        Engine::Vec3 from, to, fromSide, toSide;
        float travelled, length, strength;
    };

    void EmitMud(Track& track, const MudWheel& wheel);
    void Splash(const MudWheel& wheel, Engine::Vec3 back, float force, int drops);
    void TraceMud(Track& track, const MudWheel& wheel);
    void Dig(Track& track, const MudWheel& wheel, Engine::Vec3 at, Engine::Vec3 normal, float strength);
    void MudSection(const Cut& cut);

    Engine::Ref<VehicleTyreEffects> effects;
    std::array<Track, 8> tracks;
    float ruts = 30;    // seconds that they last

public:
    FIELDS(WheelMudEffects, splashes, Flying)
};

}
