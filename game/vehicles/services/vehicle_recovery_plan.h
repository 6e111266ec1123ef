#pragma once

#include "engine/maths/rotation.h"

#include <vector>

namespace KelboGame::Vehicles {

/// How a truck fetches a stranded vehicle: it drags it onto clear ground, or lifts it there. Places are those of
/// VehicleRecoveryPlanner::Ground, a little above the road.
struct VehicleRecoveryPlan {
    bool craneLift = false;
    bool toGarage = false, toFuel = false;    // it ends at a garage or a pump; at a pump

    Engine::Vec3 approach, truck;    // from where the truck comes, and where it works
    Engine::Quat truckRotation;
    Engine::Vec3 garageTruck;    // where it unloads

    float alignmentDuration = 0;     // seconds until the vehicle is aligned; 0: it needn't be
    Engine::Vec3 alignedPosition;    // then
    Engine::Quat vehicleRotation;    // from then on
    Engine::Vec3 pickup;             // where it is dragged to, or set down
    Engine::Vec3 destination;        // where it is left
    Engine::Quat destinationRotation;

    // of a tow: the way on which it is aligned, from where it stood
    struct Sample {
        Engine::Place place;
        float metres;    // up to here
    };
    std::vector<Sample> alignment;

    // of a lift
    Engine::Vec3 liftOrigin, liftCenter;    // where it lay; the middle of its hull, in its own axes
    Engine::Quat liftRotation;              // as it lay
    float liftHeight = 0;                   // to which it is raised
    Engine::Vec3 liftClearanceOffset;       // aside before it turns
    float LiftClearanceDuration() const { return Dot(liftClearanceOffset, liftClearanceOffset) > 0.001f ? 2 : 0; }
    float Landed() const { return 13 + LiftClearanceDuration(); }    // seconds
    Engine::Place LiftPose(float seconds) const;

    Engine::Place AlignmentPose(float progress) const;    // of either, 0 to 1
};

}
