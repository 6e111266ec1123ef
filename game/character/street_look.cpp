#include "game/character/street_look.h"

#include "engine/data/scene_file.h"
#include "engine/render/skin.h"

namespace KelboGame::Character {

COMPONENT(StreetLook)

void StreetLook::Wear(int other)
{
    look = other;
    constexpr float Looks = 3;
    for (auto* skin : object.AllBelow<Engine::Render::Skin>(true)) {
        skin->values.Set("_BaseMap_ST", Engine::Colour{1, 1, float(look) / Looks, 0});
        skin->levels = {0.38f, 0.127f, 0.05f};    // they are drawn more coarsely than the family
    }
}

}
