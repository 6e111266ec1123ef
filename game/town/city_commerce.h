#pragma once

#include "engine/core/component.h"
#include "game/character/moment.h"
#include "game/character/veil.h"
#include "game/family/house/owned_clothes.h"
#include "game/town/city_commerce_view.h"
#include "game/town/city_point.h"
#include "game/town/city_shop_preview.h"
#include "game/town/city_wallet.h"
#include "game/town/errands.h"
#include "game/town/owned/own_vehicles.h"
#include "game/town/town_prompt.h"
#include "game/vehicles/vehicle_occupant_pose.h"

#include <optional>

namespace KelboGame::Character {
class ThirdPersonMotor;
}
namespace KelboGame::Family {
class FamilyNpc;
}
namespace KelboGame::Vehicles {
struct VehicleRecoveryPlan;
}

namespace KelboGame::Town {

class DriveCompanions;
class PhoneInCar;

/// What the player does in town: he pays, owns things, and drives. Each step of its frame that acts ends the frame.
class CityCommerce final : public Engine::Component, public Errands, public House::OwnedClothes {
public:
    // set in the scene
    Engine::Ref<Character::ThirdPersonMotor> player;
    std::string saveKey = CityWallet::DefaultKey;    // who tries something out takes another one
    std::vector<Engine::Ref<CityPoint>> points;      // of two that are equally near the first counts

    static constexpr std::int32_t FirstCoins = 16'777'215;
    CityWallet* Wallet() { return wallet ? &*wallet : nullptr; }    // from Created on; none where nothing can be saved
    bool Save();    // all of it. What goes wrong is logged, and the next one may succeed
    OwnVehicles& Own() const { return *vehicles; }    // from Created on
    void Notify(const std::string& text) const;       // by phone
    void Feedback(std::string_view message);          // for a moment, in place of what he could do; empty: no more
    void EndTalk() const;                             // with the family: he turns to something else
    Engine::Render::Camera* View() const;             // the player's
    std::vector<Engine::Render::Drawable*> People() const;    // he and who comes along, for pictures without them

    // city_commerce_driving.cpp: getting in and out
    static constexpr float Reach = 3.5f, ReachUpwards = 1.25f;    // metres
    static constexpr float SlowKph = 7;                           // up to here one gets in and out
    static bool VehicleWithinReach(Engine::Vec3 feet, const Vehicles::CityVehicle& vehicle);
    Vehicles::CityVehicle* NearestVehicle() const;                                        // within reach
    bool TryEnterVehicle(Vehicles::CityVehicle& vehicle, bool allowThisEntry = false);    // that: without a pass
    bool TryExitVehicle();
    bool EnterVehicle();    // the bought one that he drove last
    bool ExitVehicle() { return TryExitVehicle(); }
    void EndDrive(const Engine::Place& to, bool goesOn = false);                       // with whoever came along
    static bool StandsAt(const CityPoint& point, const Vehicles::CityVehicle& car);    // to be served
    Vehicles::CityVehicle* VehicleAt(const CityPoint& point) const;                    // his own
    Vehicles::CityVehicle* DrivingVehicle() const override { return drive ? drive->vehicle.Get() : nullptr; }

    // city_commerce_shop.cpp: what he looks at and buys
    static bool IsService(const CityPoint& point) { return point.kind >= CityPointKind::Repair; }
    bool TryOpenPoint(CityPoint& point);
    bool Open(CityPoint& point) { return TryOpenPoint(point); }
    void ClosePoint() { Close(); }
    bool TryBuyOffer(const std::string& id) { return !drive && SelectOffer(id) && Purchase(); }
    bool SelectOffer(const std::string& id);
    bool Purchase();    // the selected one; an owned vehicle is brought again
    void Close();
    bool PointOpen() const { return visit.has_value(); }
    bool StaysAt(const CityPoint& point) const;

    // what tours, edge and neighbour ask of the services beside it
    bool FuelMenuOpen() const;
    bool Refuelling() const;
    bool RepairInProgress() const;
    bool RecoveryInProgress() const;
    bool RecoverySuggested() const override;
    void ClearRoadsideSuggestion() override;

    // what he wears
    bool OwnsOutfit(const std::string& id) const override { return wallet && wallet->OwnsOutfit(id); }
    bool OwnsEyewear(const std::string& id) const override { return wallet && wallet->OwnsEyewear(id); }
    bool EquipEyewear(const std::string& id) override { return wallet && wallet->EquipEyewear(id); }

    using Needs = Engine::Types<OwnVehicles>;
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
    void HidePrompts();
    void OfferWhatIsNear();
    void OfferService(const CityPoint* point, bool button);
    Engine::Ui::SpriteRef VehicleBadge(const Vehicle& vehicle);
    void OfferToLeave();
    void Interact();
    void KeepSaving();
    void TellUnsaved(const std::string& trouble);

    // city_commerce_shop.cpp
    struct Visit {    // to a shop, and what its end gives back
        Visit(CityPoint& point, std::vector<const CityOffer*> offers, Character::PlayerControls& controls)
            : point(point), offers(std::move(offers)), player(controls, What::Input | What::Camera)
        {}
        using What = Character::TakenOver;

        Engine::Ref<CityPoint> point;
        std::vector<const CityOffer*> offers;    // of that point
        const CityOffer* selected = nullptr;
        std::string message;    // what came of the last purchase
        Character::TakenOver player;
    };
    void ScanPoints();
    void KeepVisiting();
    void PreviewSelected();
    void Refresh();
    BankAnswer Buy(const CityOffer& offer);
    bool Wears(const CityOffer& offer) const;    // his body has such clothes
    void UpdateOwnedPlots();

    // city_commerce_wardrobe.cpp
    void DressPlayer();

    // city_commerce_driving.cpp
    struct Drive {    // and what its end gives back
        Drive() {}    // or clang finds no emplace() for it in here
        Engine::Ref<Vehicle> vehicle;
        Engine::Place entry;    // where he stood
        Engine::Ref<Engine::Object> cameraTarget;
        float cameraDistance = 0;
        Engine::Ref<Vehicles::VehicleOccupantPose> pose;    // none: he is hidden instead
        Character::Veil body;
    };
    bool NeedsPass(const Vehicle& vehicle) const;
    void OfferPass(Vehicle& vehicle);
    void BeginDrive(Vehicle& vehicle);
    std::optional<Engine::Vec3> StandingRoom() const;    // beside the driven vehicle

    std::optional<CityWallet> wallet;
    Engine::Ref<OwnVehicles> vehicles;
    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<Character::OrbitCamera> orbit;
    Engine::Ref<Engine::Physics::Walker> capsule;
    Engine::Ref<PhoneInCar> phone;
    Engine::Ref<DriveCompanions> companions;

    std::optional<Drive> drive;
    Seconds nextSave = 0;
    bool toldUnsaved = false;

    Engine::Ref<CityPoint> nearest;    // that he stands in
    Seconds nextScan = 0;
    std::optional<Visit> visit;
    std::optional<CityShopPreview> preview;    // none without a camera
    CityCommerceView view;

    Engine::Ref<Engine::Ui::Canvas> screen;
    TownPrompt prompt, servicePrompt;
    OfferPictures badges;
    Engine::Ref<Vehicle> promptVehicle;    // whose badge is the one below
    Engine::Ui::SpriteRef badge;
    std::string feedback;
    Seconds feedbackUntil = 0;

public:
    FIELDS(CityCommerce, player, saveKey, points, PointOpen, FuelMenuOpen, Refuelling, RepairInProgress,
           RecoveryInProgress, RecoverySuggested)
};

}
