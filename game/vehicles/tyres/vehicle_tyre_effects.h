#pragma once

#include "engine/particles/emitter.h"
#include "game/vehicles/riding/bike_tyres.h"
#include "game/vehicles/tyres/tyre_marks.h"
#include "game/vehicles/tyres/tyre_response.h"
#include "game/vehicles/tyres/wheel_mud.h"

namespace KelboGame::Vehicles {

class CityVehicle;

/// What the tyres of the player's vehicle leave behind: black ribbons on paved ground, dust on loose ground, smoke. There
/// is one in a world, made from its template by the first drive, and it serves whoever submitted last.
class VehicleTyreEffects final : public Engine::Component {
public:
    // set in its template
    Engine::Asset<Engine::Render::Film> skidMaterial;     // of the marks
    Engine::Ref<Engine::Particles::Emitter> particles;    // dust and smoke
    std::int32_t segmentLimit = 1536;                     // marks at once
    std::int32_t particleLimit = 192;                     // dust, smoke and splashes at once
    float markLifetime = 12;                              // seconds

    static constexpr float BikeTyreWidth = 0.13f;    // metres

    // in each physics step of whom the player drives
    static void Submit(CityVehicle& car, float seconds);
    static void SubmitBike(CityVehicle& bike, const BikeTyre& front, const BikeTyre& rear, float sidewaysSlip,
                           bool burnout, float seconds);
    static float CurrentRoadSlip(const CityVehicle& vehicle);    // 0 to 1: how hard its tyres rub

    // for WheelMud
    TyreMarks& Marks() { return marks; }
    int Room() const;                           // for so many more particles
    bool Capable() const { return capable; }    // of longer marks and more drops: no weak device

    int ParticleCount() const;
    int LiveSegments() const { return marks.Live(); }
    int WrittenSegments() const { return marks.Written(); }
    float RoadSlip() const { return roadSlip; }

    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    struct Contact {    // of one wheel with the ground
        Engine::Ref<Engine::Physics::Collider> ground;
        TyreSurfaceKind kind = TyreSurfaceKind::Unknown;    // of that
        float stress = 0;                                   // 0 to 1: how black its mark is
        float emission = 0;                                 // part of a particle that is due
        double nextScuff = 0;
        bool muddy = false;

        // the ribbon that is open here
        bool joined = false;
        Engine::Ref<Engine::Physics::Collider> collider;    // that it lies on
        Engine::Vec3 point, left, right, normal;            // where it ends so far
        float distance = 0;                                 // its length
    };
    struct Touch {    // a tyre on the ground
        Engine::Physics::Collider& ground;
        Engine::Vec3 point, normal, ahead;
        Engine::Vec3 velocity;    // m/s along the ground
        float width;              // metres, of its mark
        float seconds;            // since the last sample
    };
    struct Puffs {                    // of a kind of vehicle
        float least, most, growth;    // metres; that times as large in thick dust
        float lasts, lastsLonger;     // seconds
        float alpha, thicker;
    };
    static const Puffs OfCars, OfBikes;

    static VehicleTyreEffects* Serving(CityVehicle& vehicle);    // none: it leaves nothing now
    float Begin(CityVehicle& from, float seconds);               // since the last sample; 0: the next one isn't due

    // tyre_samples.cpp: what the wheels do
    void SampleWheel(CityVehicle& car, int number, float seconds);
    void SampleTyre(CityVehicle& bike, int number, const BikeTyre& tyre, TyreMotion motion, float seconds);
    void WadeThrough(CityVehicle& car, int number, const Touch& touch, float wheelSpeed);
    TyreResponse Respond(Contact& contact, const Touch& touch, const TyreMotion& motion);
    void Leave(int number);

    // tyre_traces.cpp: what one sees of that
    void Emit(Contact& contact, const Touch& touch, float dust, const Puffs& puffs);
    void Mark(Contact& contact, const Touch& touch, float mark, float wheelSpeed, double betweenScuffs);
    void Trace(Contact& contact, const Touch& touch, Engine::Vec3 at, float intensity);

    Engine::Ref<CityVehicle> vehicle;
    Engine::Ref<WheelMud> mud;
    TyreMarks marks;
    std::array<Contact, 8> contacts;
    int mudWheels = 0;    // in this sample
    double submittedAt = -100, nextSample = 0;
    float roadSlip = 0;
    bool capable = true;

public:
    FIELDS(VehicleTyreEffects, skidMaterial, particles, segmentLimit, particleLimit, markLifetime, ParticleCount,
           LiveSegments, WrittenSegments, RoadSlip)
};

}
