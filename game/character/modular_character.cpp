#include "game/character/modular_character.h"

#include "engine/data/scene_file.h"
#include "game/character/player_face_shadows.h"

namespace KelboGame::Character {

COMPONENT(ModularCharacter)

namespace {

template<class Item> const Item* Find(const std::vector<Item>& all, std::string_view id)
{
    const auto found = std::find_if(all.begin(), all.end(), [&](const Item& item) {
        return item.id == id && Engine::IsThere<Engine::Render::ModelFile>(item.model);
    });
    return found == all.end() ? nullptr : &*found;
}

}

const CharacterOutfit* ModularCharacter::Outfit(std::string_view id) const { return Find(outfits, id); }

const CharacterEyewear* ModularCharacter::Eyewear(std::string_view id) const { return Find(eyewear, id); }

void ModularCharacter::Started()
{
    body = object.Get<Engine::Render::Skin>();
    glasses = object.Add<Engine::Render::Skin>();
    glasses->SetEnabled(false);
    SetGlasses(wearGlasses);
    SetOutfit(outfitId);
}

bool ModularCharacter::SetOutfit(const std::string& id)
{
    const CharacterOutfit* outfit = Outfit(id);
    if (!outfit || !body) return false;
    outfitId = id;
    if (body->model == outfit->model) return true;
    body->model = outfit->model;
    if (auto* shadows = object.Above<PlayerFaceShadows>()) shadows->Apply();
    return true;
}

bool ModularCharacter::SetEyewear(const std::string& id)
{
    if (id == "none") return SetGlasses(false), true;
    if (!Eyewear(id)) return false;
    eyewearId = id;
    SetGlasses(true);
    return true;
}

void ModularCharacter::SetGlasses(bool on)
{
    wearGlasses = on;
    const CharacterEyewear* worn = on ? Eyewear(eyewearId) : nullptr;
    if (!glasses) return;
    if (worn) glasses->model = worn->model, glasses->part = worn->part;
    glasses->SetEnabled(worn != nullptr);
}

}
