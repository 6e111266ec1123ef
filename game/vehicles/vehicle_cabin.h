#pragma once

#include "game/character/handlebars.h"
#include "game/character/road_vehicle.h"

namespace KelboGame::Vehicles {

class CityVehicle;

/// Where one sits in a vehicle, holds the wheel and rests the feet. It turns the wheel that one sees, and the hands on it.
/// Points are in its own space. It stands beside the vehicle, or on what of it leans into bends.
class VehicleCabin final : public Engine::Component, public Character::DriverPlace, public Character::Handlebars {
public:
    // set in the scene
    Engine::Ref<Engine::Object> driverSeat;       // at the hips, turned as one leans
    Engine::Ref<Engine::Object> passengerSeat;    // none: nobody rides along
    std::string seatedController = "motions/seated";

    Engine::Ref<Engine::Object> steeringWheel;    // or handlebar
    Engine::Vec3 steeringCenter{0.43f, 1.15f, 0.55f}, steeringAxis{0, -0.4f, 1};
    float steeringRadius = 0.17f;
    float steeringRatio = 3.2f, steeringLock = 80;    // its degrees for one of the front wheels; the most either way
    bool handlebar = false;
    std::vector<Engine::Ref<Engine::Object>> needles;    // of speed and, where there are two, revolutions; at rest
    Engine::Vec3 needleAxis = Engine::Forward;           // into the dials
    bool calibratedGrips = false;                        // else they follow from the radius
    Engine::Vec3 leftGrip, rightGrip;

    float footHeight = 0.35f;                     // of the floor
    Engine::Vec2 footPlacement{0.14f, 0.42f};     // from the seat: aside, ahead
    Engine::Vec3 footPeg, kneeHint, elbowHint;    // of the right side; the left one mirrors them; zero: none
    Engine::Vec3 pedals[2];                       // how far the left and the right one are from there now

    // a saddle, and how far its rider may go to reach the bars
    std::vector<Engine::Vec2> seatProfile;    // its top from the rear: ahead, and up
    float seatSurface = 0;                    // the same height all over, where there is no profile
    float maxSeatSlide = 0.08f;               // metres ahead of the seat
    float maxTorsoLean = 50, maxPelvisTilt = 20, footPitch = 14;    // degrees

    Engine::Object* DriverSeat() const override { return driverSeat.Get(); }
    std::optional<Engine::Vec3> MiddleOfBars() const override;
    CityVehicle* Vehicle() const { return vehicle.Get(); }
    float WheelAngle() const { return wheelAngle; }    // degrees

    // Of a hand, in the world.
    Engine::Vec3 WheelGrip(bool left) const;
    Engine::Quat GripFrame(bool left) const;    // z along the fingers, y out of the palm
    Engine::Vec3 PalmGrip(bool left) const;     // where the middle of the hand is

    static constexpr int Order = -40;
    void Created() override;
    void Frame() override;

private:
    void TurnNeedles();
    Engine::Vec3 GripOffset(bool left) const;    // from the centre, at rest

    Engine::Ref<CityVehicle> vehicle;
    Engine::Place wheelRest;
    Engine::Quat gripTurn;
    float wheelAngle = 0, turnVelocity = 0;
    float shown[2] = {};    // degrees

public:
    FIELDS(VehicleCabin, driverSeat, passengerSeat, seatedController, steeringWheel, steeringCenter, steeringAxis,
           steeringRadius, steeringRatio, steeringLock, handlebar, needles, needleAxis, calibratedGrips, leftGrip,
           rightGrip, footHeight, footPlacement, footPeg, kneeHint, elbowHint, seatProfile, seatSurface, maxSeatSlide,
           maxTorsoLean, maxPelvisTilt, footPitch, WheelAngle)
};

}
