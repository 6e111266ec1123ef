#pragma once

#include "engine/audio/clip.h"
#include "engine/maths/curve.h"
#include "engine/physics/wheel.h"

namespace KelboGame::Vehicles {

enum class VehicleDrive { Front, Rear, All };

/// What an engine sounds like at one speed of its own.
struct EngineSoundLayer {
    Engine::Asset<Engine::Audio::Clip> clip;
    float rpm = 0;

    FIELDS(EngineSoundLayer, clip, rpm)
};

/// Both wheels of an axle.
struct VehicleAxle {
    float drop = 0.2f, spring = 35000, damper = 3500;    // m, N/m, N·s/m
    float mass = 20;                                     // kg, of one
    Engine::Physics::Grip forward{0.35f, 1, 0.9f, 0.75f}, sideways{0.22f, 1, 0.6f, 0.95f};

    FIELDS(VehicleAxle, drop, spring, damper, mass, forward, sideways)
};

/// All that tells one vehicle model from another, in content/vehicles/<id>.json. What can be measured on its drawing
/// stands beside that.
struct VehicleProfile {
    static Engine::Asset<VehicleProfile> Of(const std::string& vehicleId);    // none for what has no such record

    std::string vehicleId;    // as in the shops
    std::string displayName;
    std::string specificationSource, tuningNotes;    // for designers

    VehicleDrive drive = VehicleDrive::Rear;
    bool electric = false;    // charge instead of fuel, and one gear
    float massKg = 1250;
    float peakTorqueNm = 200, peakPowerKw = 100;
    float topSpeedKph = 180, reverseSpeedKph = 22;
    float idleRpm = 800, redlineRpm = 6500, upshiftRpm = 5600, downshiftRpm = 1800;
    std::vector<float> gears{3.6f, 2.1f, 1.4f, 1.05f, 0.82f, 0.67f};
    float finalDrive = 3.7f, reverseRatio = 3.2f;
    float efficiency = 0.86f;
    Engine::Curve torqueCurve{
        {{0, 0.55f}, {0.35f, 1}, {0.7f, 0.95f}, {1, 0.6f}}};    // share of the peak, idle to redline

    Engine::Vec3 centerOfMass{0, 0.22f, 0};
    float brakeTorque = 2200, handbrakeTorque = 3200;    // Nm a wheel
    float parkingSteer = 32, fastSteer = 10;             // degrees, standing and from 100 km/h on
    float steeringRate = 110;                            // degrees a second
    float antiRoll = 5500;                               // N
    float aeroDrag = 0.42f;
    float roadGrip = 1.25f, dirtGrip = 0.78f;
    float driftRearGrip = 0.58f;    // times the grip, with the handbrake on
    VehicleAxle front, rear;

    float tank = 60;             // litres or kWh
    float mud = -1;              // how well it gets through, 0 to 1; below 0 mud is like any other ground to it
    bool spotTurn = false;       // it can turn on the spot
    bool drivingPass = false;    // nobody drives it without one

    Engine::Asset<Engine::Audio::Clip> engineLoop, ignition, tyreSkid;
    std::vector<EngineSoundLayer> engineLayers;    // by rising speed; they go before the loop
    float enginePitch = 1;
    bool electricReadyTone = false;    // an electric one plays its ignition, too

    float EngineTorque(float rpm) const;    // Nm

    FIELDS(VehicleProfile, vehicleId, displayName, specificationSource, tuningNotes, drive, electric, massKg,
           peakTorqueNm, peakPowerKw, topSpeedKph, reverseSpeedKph, idleRpm, redlineRpm, upshiftRpm, downshiftRpm,
           gears, finalDrive, reverseRatio, efficiency, torqueCurve, centerOfMass, brakeTorque, handbrakeTorque,
           parkingSteer, fastSteer, steeringRate, antiRoll, aeroDrag, roadGrip, dirtGrip, driftRearGrip, front, rear,
           tank, mud, spotTurn, drivingPass, engineLoop, ignition, tyreSkid, engineLayers, enginePitch,
           electricReadyTone)
};

}
