#pragma once

#include "engine/maths/colour.h"
#include "engine/render/skin.h"

namespace KelboGame::Character {

/// Clothes, as a model of the whole dressed body.
struct CharacterOutfit {
    std::string id, displayName, category;
    std::string picture;    // among the portraits
    Engine::Colour swatch;
    std::string model;

    FIELDS(CharacterOutfit, id, displayName, category, picture, swatch, model)
};

/// Glasses: one mesh of a model, on the same joints as the body.
struct CharacterEyewear {
    std::string id, displayName;
    std::string picture;
    Engine::Colour swatch;
    std::string model, part;

    FIELDS(CharacterEyewear, id, displayName, picture, swatch, model, part)
};

enum class CharacterDetail { Automatic, Desktop, Mobile };

/// From which size in the picture on a body and all it wears are drawn how finely.
class CharacterLodProfiles final : public Engine::Component {
public:
    static constexpr bool OnePerObject = true;
    void Apply(bool mobile);    // phones never draw the finest level

    FIELDS(CharacterLodProfiles)
};

/// What the player wears. "boxer" is the bare body; "default" are his own glasses, "none" is none.
class ModularCharacter final : public Engine::Component {
public:
    // set in the scene
    std::vector<CharacterOutfit> outfits;
    std::vector<CharacterEyewear> eyewear;
    std::string outfitId = "boxer", eyewearId = "default";
    bool wearGlasses = true;    // the id is kept while they are off
    CharacterDetail detail = CharacterDetail::Automatic;

    bool SetOutfit(const std::string& id);     // false: he has no such clothes, and keeps what he wears
    bool SetEyewear(const std::string& id);    // the same
    void SetGlasses(bool on);
    void SetDetail(CharacterDetail to);

    /// Clothes that come with a model of their own; false, and the reason, when they don't fit this body.
    bool AddCompatibleOutfit(const std::string& id, const std::string& model, std::string& error);

    // By hand, for whoever looks at him.
    void GlassesOn() { SetGlasses(true); }
    void GlassesOff() { SetGlasses(false); }
    void Boxer() { SetOutfit("boxer"); }
    void Mobile() { SetDetail(CharacterDetail::Mobile); }
    void Desktop() { SetDetail(CharacterDetail::Desktop); }

    const std::string& OutfitId() const { return outfitId; }
    std::string EyewearId() const { return wearGlasses ? eyewearId : "none"; }
    const CharacterOutfit* Outfit(std::string_view id) const;
    const CharacterEyewear* Eyewear(std::string_view id) const;

    using Needs = Engine::Types<Engine::Render::Skin, CharacterLodProfiles>;
    static constexpr bool OnePerObject = true;
    void Started() override;

private:
    Engine::Ref<Engine::Render::Skin> body, glasses;

public:
    FIELDS(ModularCharacter, outfits, eyewear, outfitId, eyewearId, wearGlasses, detail, EyewearId)
};

}
