#pragma once

#include "engine/core/component.h"
#include "game/character/third_person_motor.h"
#include "game/character/veil.h"
#include "game/family/house/owned_clothes.h"
#include "game/town/city_wallet.h"
#include "game/town/errands.h"
#include "game/town/town_prompt.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_occupant_pose.h"

#include <optional>

namespace KelboGame::Town {

class ComingGround;
class PhoneInCar;

/// What the player does in town: he pays, owns things, and drives. Each step of its frame that acts ends the frame.
class CityCommerce final : public Engine::Component, public Errands, public House::OwnedClothes {
public:
    // set in the scene
    Engine::Ref<Character::ThirdPersonMotor> player;
    std::vector<Engine::Ref<Vehicles::CityVehicle>> familyVehicles;    // that he may drive
    std::string saveKey = CityWallet::DefaultKey;                      // who tries something out takes another one

    static constexpr std::int32_t FirstCoins = 16'777'215;
    CityWallet* Wallet() { return wallet ? &*wallet : nullptr; }    // from Created on; none where nothing can be saved
    void Feedback(std::string_view message);                        // for a moment, in place of what he could do

    // city_commerce_driving.cpp: getting in and out
    static constexpr float Reach = 3.5f, ReachUpwards = 1.25f;    // metres
    static constexpr float SlowKph = 7;                           // up to here one gets in and out
    static bool VehicleWithinReach(Engine::Vec3 feet, const Vehicles::CityVehicle& vehicle);
    bool OwnedVehicle(const Vehicles::CityVehicle& vehicle) const;
    bool TryEnterVehicle(Vehicles::CityVehicle& vehicle, bool allowThisEntry = false);    // that: without a pass
    bool TryExitVehicle();
    Vehicles::CityVehicle* DrivingVehicle() const override { return drive ? drive->vehicle.Get() : nullptr; }
    void ClearRoadsideSuggestion() override {}    // there is none yet

    // city_commerce_vehicles.cpp: how his vehicles are kept
    void SyncVehicle();    // into the wallet's record; saving it is up to the caller
    bool Save();           // all of it. What goes wrong is logged, and the next one may succeed

    // what he wears
    bool OwnsOutfit(const std::string& id) const override { return wallet && wallet->OwnsOutfit(id); }
    bool OwnsEyewear(const std::string& id) const override { return wallet && wallet->OwnsEyewear(id); }
    bool EquipEyewear(const std::string& id) override { return wallet && wallet->EquipEyewear(id); }

    static constexpr bool OnePerObject = true;
    void Created() override;
    void Started() override;
    void Frame() override;
    void Enabled() override;
    void Disabled() override;
    void Paused(bool on) override;
    void Quitting() override;

private:
    using Vehicle = Vehicles::CityVehicle;
    using Seconds = double;    // unscaled time

    // city_commerce.cpp
    void BuildScreen();
    void OfferWhatIsNear();
    void OfferToLeave();
    void KeepSaving();

    // city_commerce_wardrobe.cpp
    void DressPlayer();

    // city_commerce_driving.cpp
    struct Drive {    // and what its end gives back
        Engine::Ref<Vehicle> vehicle;
        Engine::Place entry;    // where he stood
        Engine::Ref<Engine::Object> cameraTarget;
        float cameraDistance = 0;
        Engine::Ref<Vehicles::VehicleOccupantPose> pose;    // none: he is hidden instead
        Character::Veil body;
    };
    Vehicle* NearestVehicle() const;
    bool NeedsPass(const Vehicle& vehicle) const;
    void OfferPass(Vehicle& vehicle);
    void BeginDrive(Vehicle& vehicle);
    void EndDrive(const Engine::Place& to);
    std::optional<Engine::Vec3> StandingRoom() const;    // beside the driven vehicle

    // city_commerce_vehicles.cpp
    void RestoreVehicles();
    Engine::Sequence Park(Engine::Ref<Vehicle> car, Engine::Place spot);
    void Snapshot(Vehicle& car);

    std::optional<CityWallet> wallet;
    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<Character::OrbitCamera> orbit;
    Engine::Ref<Engine::Physics::Walker> capsule;
    Engine::Ref<PhoneInCar> phone;
    Engine::Ref<ComingGround> ground;    // none: all of it is always there

    std::optional<Drive> drive;
    std::vector<Engine::Ref<Vehicle>> hanging;    // until the ground under them has come
    Seconds nextSave = 0;

    Engine::Ref<Engine::Ui::Canvas> screen;
    TownPrompt prompt;
    std::string feedback;
    Seconds feedbackUntil = 0;

public:
    FIELDS(CityCommerce, player, familyVehicles, saveKey)
};

}
