#pragma once

#include "engine/core/component.h"
#include "game/character/third_person_motor.h"
#include "game/family/house/owned_clothes.h"
#include "game/town/city_wallet.h"
#include "game/town/errands.h"
#include "game/vehicles/city_vehicle.h"

#include <optional>

namespace KelboGame::Character {
class ModularCharacter;
}

namespace KelboGame::Town {

/// What the player does in town: he pays, owns things, and drives.
class CityCommerce final : public Engine::Component, public Errands, public House::OwnedClothes {
public:
    // set in the scene
    Engine::Ref<Character::ThirdPersonMotor> player;
    std::string saveKey = CityWallet::DefaultKey;    // who tries something out takes another one

    static constexpr std::int32_t FirstCoins = 16'777'215;
    CityWallet* Wallet() { return wallet ? &*wallet : nullptr; }    // from Created on; none where nothing can be saved

    // city_commerce_wardrobe.cpp: what he wears
    bool OwnsOutfit(const std::string& id) const override { return wallet && wallet->OwnsOutfit(id); }
    bool OwnsEyewear(const std::string& id) const override { return wallet && wallet->OwnsEyewear(id); }
    bool EquipEyewear(const std::string& id) override { return wallet && wallet->EquipEyewear(id); }

    Vehicles::CityVehicle* DrivingVehicle() const override { return driven.Get(); }
    void ClearRoadsideSuggestion() override {}

    static constexpr bool OnePerObject = true;
    void Created() override;
    void Started() override;

private:
    void DressPlayer();

    std::optional<CityWallet> wallet;
    Engine::Ref<Vehicles::CityVehicle> driven;

public:
    FIELDS(CityCommerce, player, saveKey)
};

}
