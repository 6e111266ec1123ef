#include "game/family/house/house_wardrobe.h"

#include "engine/data/preferences.h"
#include "engine/platform/device.h"
#include "engine/ui/screens.h"
#include "game/family/house/owned_clothes.h"
#include "tests/family/household.h"

namespace {

using namespace Engine;
using namespace KelboGame;
using House::HouseWardrobe;

/// What he has bought in town.
class Bought final : public Component, public House::OwnedClothes {
public:
    std::set<std::string> outfits;

    bool OwnsOutfit(const std::string& id) const override { return outfits.contains(id); }
    bool OwnsEyewear(const std::string&) const override { return false; }
    bool EquipEyewear(const std::string&) override { return true; }
};

/// The player before his wardrobe.
class Dressing : public Household {
public:
    explicit Dressing(const std::string& saved = "")
    {
        auto& preferences = Use<Preferences>(saves / "preferences");
        if (!saved.empty()) preferences.Set(HouseWardrobe::OutfitSaveKey, saved);
        Object& body = *man.Child("Model");
        body.SetActive(false);
        character = body.Add<Character::ModularCharacter>();
        for (const char* id : {"boxer", "himalayan-tee", "market-jacket"})
            character->outfits.push_back({.id = id, .model = std::string("models/people/tavren_") + id});
        character->eyewear.push_back({.id = "default", .model = "models/people/tavren_boxer", .part = "Glasses"});
        body.SetActive(true);
        bought = Add<Bought>();
        Object& alcove = Create("Alcove");
        alcove.SetActive(false);
        wardrobe = alcove.Add<HouseWardrobe>();
        wardrobe->motor = man.Get<Character::ThirdPersonMotor>();
        for (int i = 0; i < 6; i++) wardrobe->leaves.push_back(Create("Leaf", &alcove));
        man.SetPosition(Before);
        man.Get<Character::ThirdPersonMotor>()->automated = true;
        alcove.SetActive(true);
        Run(0.1);
    }

    static constexpr Vec3 Before{2.5f, 4, 3.5f};
    TempFolder saves;
    Ref<Character::ModularCharacter> character;
    Ref<HouseWardrobe> wardrobe;
    Ref<Bought> bought;
};

TEST(ModularCharacter, TakesOnlyClothesThatFitItsBones)
{
    Dressing world;
    std::string error;
    const struct { const char *id, *model, *error; } cases[] = {
        {"kurta", "models/people/papa", ""},
        {"kurta", "models/people/papa", "Its id or its model is invalid or a duplicate."},
        {"boxer", "models/people/papa", "Its id or its model is invalid or a duplicate."},
        {"none", "models/people/nobody", "Its id or its model is invalid or a duplicate."},
        {"phone", "models/props/phone", "Outfit contains no skinned mesh."},
        {"fur", "motions/pibo", "Outfit skeleton is incompatible; missing or ambiguous bones."}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.model);
        EXPECT_EQ(world.character->AddCompatibleOutfit(c.id, c.model, error), !*c.error);
        EXPECT_EQ(error, c.error);
    }
    world.character->Boxer();
    EXPECT_EQ(world.character->OutfitId(), "boxer");
    EXPECT_TRUE(world.character->SetOutfit("kurta"));
    EXPECT_FALSE(world.character->SetOutfit("fur"));
    EXPECT_EQ(world.character->OutfitId(), "kurta");
}

TEST(ModularCharacter, CanBeLookedAtByHand)
{
    Dressing world;
    const auto finest = [&] { return world.character->object.Get<Render::Skin>()->finest; };
    world.character->Mobile();
    const int onPhones = finest();
    world.character->Desktop();
    EXPECT_LT(finest(), onPhones);
    for (const bool phone : {true, false}) {
        Platform::Device::Of(world).phone = phone;
        world.character->SetDetail(Character::CharacterDetail::Automatic);
        EXPECT_EQ(finest() == onPhones, phone);
    }
    world.character->GlassesOff();
    EXPECT_EQ(world.character->EyewearId(), "none");
    world.character->GlassesOn();
    EXPECT_EQ(world.character->EyewearId(), "default");
}

TEST(HouseWardrobe, RestoresOnlyWhatHeOwnsAndNeverTheBareBody)
{
    for (const char* saved : {"", "boxer", "himalayan-tee", "market-jacket", "nonsense"}) {
        SCOPED_TRACE(saved);
        Dressing world(saved);
        EXPECT_TRUE(world.wardrobe->Ready());
        EXPECT_EQ(world.character->OutfitId(), "himalayan-tee");
    }
}

TEST(HouseWardrobe, KeepsWhatHeWearsOnlyWhenHeSaysSo)
{
    Dressing world;
    HouseWardrobe& wardrobe = *world.wardrobe;
    auto& controls = *world.man.Get<Character::PlayerControls>();
    EXPECT_FALSE(wardrobe.SelectOutfit("boxer"));    // it is closed
    ASSERT_TRUE(wardrobe.BeginSession());
    EXPECT_FALSE(controls.readDevices);
    EXPECT_FALSE(wardrobe.SelectOutfit("market-jacket"));    // it isn't his
    EXPECT_TRUE(wardrobe.SelectOutfit("boxer"));
    world.Run(0.75);
    EXPECT_EQ(wardrobe.DoorOpening(), 1);
    EXPECT_NEAR(wardrobe.leaves[3]->LocalPosition().x, -0.4f, 0.001f);

    world.man.SetPosition({2.5f, 4, 6});    // he walks away
    world.Run(0.7);
    EXPECT_FALSE(wardrobe.IsOpen());
    EXPECT_EQ(world.character->OutfitId(), "himalayan-tee");
    EXPECT_TRUE(controls.readDevices);
    world.Run(0.05);
    EXPECT_EQ(wardrobe.DoorOpening(), 0);

    world.man.SetPosition(Dressing::Before);
    ASSERT_TRUE(wardrobe.BeginSession());
    wardrobe.ChangeDress();    // nothing has changed
    EXPECT_TRUE(wardrobe.IsOpen());
    wardrobe.SelectOutfit("boxer");
    wardrobe.ChangeDress();
    EXPECT_FALSE(wardrobe.IsOpen());
    EXPECT_EQ(world.character->OutfitId(), "boxer");
    EXPECT_EQ(world.Use<Preferences>("").Text(HouseWardrobe::OutfitSaveKey), "boxer");
}

TEST(HouseWardrobe, ShowsFourThingsOnAPage)
{
    Dressing world;
    Object& screen = *world.Find("Wardrobe selection");
    for (const char* id : {"kurta", "jersey", "market-jacket"}) {
        if (!world.character->Outfit(id)) world.character->outfits.push_back({.id = id, .model = "models/people/papa"});
        world.bought->outfits.insert(id);
    }
    ASSERT_TRUE(world.wardrobe->BeginSession());
    const auto cards = [&] {
        int shown = 0;
        for (const char* id : {"boxer", "himalayan-tee", "market-jacket", "kurta", "jersey"}) {
            const Object* card = world.Find(std::string("Select ") + id);
            shown += card && card->InPlay();
        }
        return shown;
    };
    const auto page = [&] {
        for (const Ui::Label* label : screen.AllBelow<Ui::Label>())
            if (label->text().find(" / ") != std::string::npos) return label->text();
        return std::string();
    };
    world.Run(0.1);
    EXPECT_EQ(page(), "1 / 2");
    EXPECT_EQ(cards(), 4);
    auto& next = *world.Find("Next outfits")->Get<Ui::Button>();
    next.Submit();
    world.Run(0.1);
    EXPECT_EQ(page(), "2 / 2");
    EXPECT_EQ(cards(), 1);
    EXPECT_FALSE(next.Usable());
}

TEST(HouseWardrobe, FitsIntoWhatTheNotchLeaves)
{
    Dressing world;
    Ui::Box& window = *world.Find("Wardrobe selection")->Get<Ui::Box>();
    ASSERT_TRUE(world.wardrobe->BeginSession());
    const struct { Vec2 safe; float width, scale; bool preview; } cases[] = {
        {{1280, 720}, 820, 1, true}, {{1000, 600}, 820, 0.944f, true}, {{640, 720}, 500, 1, false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.safe.x);
        Ui::Screens::Of(world).Resize({1280, 720}, {{}, c.safe});
        world.Run(0.1);
        EXPECT_EQ(window.Size().x, c.width);
        EXPECT_NEAR(window.scale().x, c.scale, 0.001f);
        EXPECT_EQ(world.Find("Outfit preview")->InPlay(), c.preview);
    }
}

}
