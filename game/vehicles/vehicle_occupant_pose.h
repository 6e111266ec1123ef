#pragma once

#include "engine/animation/figure.h"
#include "game/character/seated_pose.h"
#include "game/vehicles/riding/rider_pose.h"

#include <optional>

namespace Engine::Physics {
class Walker;
}

namespace KelboGame::Character {
class PhonePerformance;
class Talker;
class ThirdPersonMotor;
}

namespace KelboGame::Vehicles {

class VehicleCabin;

/// Sits somebody down in a vehicle and keeps him there: a driver's hands turn with the wheel, feet rest, eyes follow the
/// road. It stands beside his figure.
class VehicleOccupantPose final : public Engine::Component, public Character::SeatedPose {
public:
    // set in the scene
    bool retainPassengerWristPose = false;
    Engine::Vec3 passengerHandOffset;    // from where a passenger's hands rest

    bool FinePoseEnabled = true;    // off: fingers stay as they are
    float lookPhase = 0;            // in which a passenger looks round

    /// False when he sits already, or there is no seat for him. He stops walking, and his root follows the seat.
    bool Enter(VehicleCabin& cabin, bool driver, Engine::Object* otherSeat = nullptr);
    void Exit(const Engine::Place& to);
    void ResumeSeat();    // after somebody has moved him away

    bool Seated() const { return occupied; }
    VehicleCabin* Cabin() const { return cabin.Get(); }
    bool IsDriver() const { return driver; }
    Engine::Vec3 PoseAlignment() const override;
    float TorsoLean() const { return rider ? rider->TorsoLean() : 0; }    // degrees that a rider leans ahead

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = 90;
    void Created() override;
    void Frame() override;
    void Pose(int layer) override;

private:
    void FollowSeat();
    void SitDown();
    bool Ride();    // a motorcycle's saddle instead of a seat
    float ReachSlide() const;
    Engine::Place Wrist(Engine::Animation::Side side) const;    // that brings the palm onto the wheel
    void PlaceFoot(Engine::Animation::Side side);
    void PlaceHand(Engine::Animation::Side side);
    void CloseHand(Engine::Animation::Side side);
    void LookAhead();

    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<Character::ThirdPersonMotor> motor;
    Engine::Ref<Engine::Physics::Walker> capsule;
    Engine::Ref<Character::PhonePerformance> phone;
    Engine::Ref<Engine::Object> root;    // of him, which is moved onto the seat

    Engine::Ref<VehicleCabin> cabin;
    Engine::Ref<Engine::Object> seat;
    bool occupied = false, driver = false;
    bool twoWheeler = false;           // that he drives himself
    std::optional<RiderPose> rider;    // from the first picture on it

    // as he was before
    Engine::Place previousPlace;
    std::string previousController;
    bool previousCulling = false, motorEnabled = false, capsuleEnabled = false;

public:
    FIELDS(VehicleOccupantPose, retainPassengerWristPose, passengerHandOffset, Seated, IsDriver, TorsoLean)
};

}
