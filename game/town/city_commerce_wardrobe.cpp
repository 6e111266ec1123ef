#include "game/character/modular_character.h"
#include "game/character/third_person_motor.h"
#include "game/family/house/house_wardrobe.h"
#include "game/town/city_commerce.h"

namespace KelboGame::Town {

using namespace Engine;

/// Clothes from before there was a wallet become his own. From then on the city's save says what he has on his nose.
void CityCommerce::DressPlayer()
{
    const Ref<Character::ModularCharacter> character = player->object.Below<Character::ModularCharacter>(true);
    if (!wallet || !character) return;
    if (!wallet->data.wardrobeMigrated) {
        const bool glasses = wallet->data.glasses;
        const std::string outfit = world.Made<Preferences>()->Text(House::HouseWardrobe::OutfitSaveKey);
        Log::Guarded("the wallet", [&] { wallet->InitializeWardrobe(character->Outfit(outfit) ? outfit : ""); });
        if (!glasses) wallet->EquipEyewear(character->EyewearId());    // he begins as the scene dresses him
    }
    Later([this, character] {    // the body has dressed itself by then
        if (character && !character->SetEyewear(wallet->data.equippedEyewear)) character->SetEyewear("default");
    });
}

}
