#pragma once

#include "engine/particles/emitter.h"
#include "engine/physics/wheel.h"
#include "game/vehicles/riding/bike_tyres.h"
#include "game/vehicles/tyre_surface.h"
#include "game/vehicles/tyres/tyre_marks.h"
#include "game/vehicles/tyres/tyre_response.h"
#include "game/vehicles/tyres/wheel_mud.h"

namespace KelboGame::Vehicles {

/// What the tyres of the player's vehicle leave behind: black ribbons on paved ground, dust on loose ground, smoke. There
/// is one in a world, made from its template by the first drive, and it serves whoever submitted last.
class VehicleTyreEffects final : public Engine::Component {
public:
    // set in its template
    Engine::Asset<Engine::Render::Film> skidMaterial, smokeMaterial;    // of marks, and of dust and smoke
    std::int32_t segmentLimit = 1536;                                   // marks at once
    std::int32_t particleLimit = 192;                                   // of dust, smoke and splashes together
    float markLifetime = 12;                                            // seconds

    static constexpr float BikeTyreWidth = 0.13f;    // metres

    // in each physics step of whom the player drives
    static void Submit(CityVehicle& car, float seconds);
    static void SubmitBike(CityVehicle& bike, const BikeTyre& front, const BikeTyre& rear, float sidewaysSlip,
                           bool burnout, float seconds);
    static float CurrentRoadSlip(const CityVehicle& vehicle);    // 0 to 1: how hard its tyres rub; 0 if it isn't served

    // for WheelMud
    TyreMarks& Marks() { return marks; }
    Engine::Particles::Emitter& Puffs() { return *particles; }
    int Room() const;                           // for so many more particles
    bool Capable() const { return capable; }    // this device affords longer marks and more drops

    int ParticleCount() const;
    int LiveSegments() const { return marks.Live(); }
    int WrittenSegments() const { return marks.Written(); }
    float RoadSlip() const { return roadSlip; }

    static constexpr int Order = 30000;    // after all that drives
    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    struct Contact {    // of one wheel with the ground
        Engine::Ref<Engine::Physics::Collider> ground;
        TyreSurfaceKind kind = TyreSurfaceKind::Unknown;

        bool joined = false;                                // a ribbon is open here
        Engine::Ref<Engine::Physics::Collider> collider;    // that it lies on
        Engine::Vec3 point, left, right, normal;            // where it ends so far
        float distance = 0;                                 // and its length
        double nextScuff = 0;

        float stress = 0;      // 0 to 1: how black its mark is
        float emission = 0;    // part of a particle that is due
        bool muddy = false;
    };
    struct Touch {    // a tyre that stands on the ground
        Engine::Physics::Collider& collider;
        Engine::Vec3 point, normal, ahead;
        Engine::Vec3 velocity;
        float width;
    };
    struct Puff {    // what differs between cars and motorcycles
        float least, most, growth;
        float lasts, alpha, alphaGrowth;
    };

    static VehicleTyreEffects* Ensure(Engine::World& world);    // none: its template is missing
    float Begin(CityVehicle& vehicle, float seconds);           // seconds since the last sample; 0: it isn't time yet

    // tyre_samples.cpp
    void SampleCar(CityVehicle& car, float seconds);
    void SampleWheel(CityVehicle& car, int number, float seconds);
    bool InMud(CityVehicle& car, int number, const Engine::Physics::Footing& ground, const Touch& touch, float seconds);
    void SampleBike(CityVehicle& bike, const BikeTyre& tyre, int number, TyreMotion motion, float seconds);
    TyreSurfaceKind KindOf(Contact& contact, Engine::Physics::Collider& ground) const;
    void Rub(Contact& contact, float mark, float seconds);
    void Leave(int number);

    // tyre_traces.cpp
    void Emit(Contact& contact, const Touch& touch, float dust, float smoke, const Puff& puff, float seconds);
    void Mark(Contact& contact, const Touch& touch, float mark, float wheelSpeed, double betweenScuffs);
    void Trace(Contact& contact, const Touch& touch, Engine::Vec3 at, float intensity);

    Engine::Ref<CityVehicle> vehicle;
    Engine::Ref<Engine::Particles::Emitter> particles;
    Engine::Ref<WheelMud> mud;
    TyreMarks marks;
    std::array<Contact, 8> contacts;
    int mudWheels = 0;    // of this sample
    double submittedAt = -100, nextSample = 0;
    float roadSlip = 0;
    bool capable = true;

public:
    FIELDS(VehicleTyreEffects, skidMaterial, smokeMaterial, segmentLimit, particleLimit, markLifetime, ParticleCount,
           LiveSegments, WrittenSegments, RoadSlip)
};

}
