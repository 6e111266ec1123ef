#include "game/town/city_commerce.h"

#include "engine/data/scene_file.h"
#include "game/character/moment.h"

namespace KelboGame::Town {

using namespace Engine;

COMPONENT(CityCommerce)

/// Phone and wardrobe look for the wallet when they start.
void CityCommerce::Created()
{
    if (auto* store = world.Made<Preferences>()) wallet.emplace(*store, saveKey, FirstCoins);
}

void CityCommerce::Started()
{
    if (!player) {
        Log::Error("The town finds nobody who could pay or drive", &object);
        return SetEnabled(false);
    }
    Character::Moment::Of(world).Ask(*this, Character::Busy::Driving, [this] { return bool(driven); });
    DressPlayer();
}

}
