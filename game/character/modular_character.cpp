#include "game/character/modular_character.h"

#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/platform/device.h"
#include "game/character/player_face_shadows.h"

#include <set>

namespace KelboGame::Character {

using Engine::Render::ModelFile;

COMPONENT(CharacterLodProfiles)
COMPONENT(ModularCharacter)

namespace {

const std::vector<float> Levels{0.55f, 0.3f, 0.12f};    // of the picture's height

std::set<std::string> Joints(const ModelFile& file)
{
    std::set<std::string> names;
    for (const auto& skin : file.skins)
        for (const int joint : skin.joints) names.insert(file.nodes[std::size_t(joint)].name);
    return names;
}

template<class Item> const Item* Find(const std::vector<Item>& all, std::string_view id)
{
    const auto found = std::find_if(all.begin(), all.end(), [&](const Item& item) {
        return item.id == id && Engine::IsThere<ModelFile>(item.model);
    });
    return found == all.end() ? nullptr : &*found;
}

}

void CharacterLodProfiles::Apply(bool mobile)
{
    for (auto* skin : object.AllBelow<Engine::Render::Skin>(true)) skin->levels = Levels, skin->finest = mobile;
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
    SetDetail(detail);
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

void ModularCharacter::SetDetail(CharacterDetail to)
{
    detail = to;
    const bool phone = Engine::Platform::Device::Of(world).phone;
    object.Get<CharacterLodProfiles>()->Apply(to == CharacterDetail::Mobile ||
                                              (to == CharacterDetail::Automatic && phone));
}

bool ModularCharacter::AddCompatibleOutfit(const std::string& id, const std::string& model, std::string& error)
{
    error.clear();
    const bool known = std::ranges::count(outfits, id, &CharacterOutfit::id) > 0;
    if (Engine::Text::Blank(id) || id == "boxer" || known || !Engine::IsThere<ModelFile>(model))
        return error = "Its id or its model is invalid or a duplicate.", false;
    const auto file = Engine::Load<ModelFile>(model), own = Engine::Load<ModelFile>(body->model);
    if (!file || file->skins.empty()) return error = "Outfit contains no skinned mesh.", false;
    if (!own || Joints(*file) != Joints(*own))
        return error = "Outfit skeleton is incompatible; missing or ambiguous bones.", false;
    outfits.push_back({.id = id, .model = model});
    return true;
}

}
