#pragma once

#include "game/family/house/fitting_controls.h"
#include "game/family/screen/comic_portrait.h"

#include <array>

namespace KelboGame::House {

class HouseWardrobe;

/// The wardrobe's screen: what is worn on the left, cards of what the player owns on the right. It keeps only the page
/// and the category; all else it reads from the wardrobe.
class HouseWardrobeView {
public:
    void Build(HouseWardrobe& owner, Engine::Ui::Box& safeArea, Engine::Ref<DeviceArt> art);
    void Open();
    void Refresh();
    void Notice(std::string_view text) { hint->text = std::string(text); }
    void Show(bool nearby, bool open);

private:
    static constexpr int Cards = 4;    // on a page
    struct Card {
        Engine::Ref<Engine::Ui::Button> button;
        Engine::Ref<Engine::Ui::Picture> back, swatch;
        Engine::Ref<Engine::Ui::TextureView> picture;
        Engine::Ref<Engine::Ui::Label> title, detail;
    };

    void BuildPreview();
    void BuildCatalogue();
    void BuildCredits();
    void Layout();
    void RefreshCard(const Card& card, const std::string& id);
    void RefreshPreview();
    void ShowPicture(Engine::Ui::TextureView& view, const std::string& portrait, Engine::Vec2 frame);
    void Select(int card);
    const std::vector<std::string>& Listed() const;    // ids of the category
    std::string NameOf(const std::string& id) const;
    std::string PictureOf(const std::string& id) const;

    HouseWardrobe* wardrobe = nullptr;    // whose member this is
    std::optional<DeviceUI> ui;
    Family::FamilyPortraits portraits;
    Engine::Ref<Engine::Ui::Box> safe, window, left, right, credits, close, closeCredits;
    Engine::Ref<Engine::Ui::Button> prompt, previous, next, wear;
    Engine::Ref<Engine::Ui::Picture> backdrop;
    Engine::Ref<Engine::Ui::TextureView> portrait;
    Engine::Ref<Engine::Ui::Label> nameLabel, categoryLabel, pageLabel, hint, wearLabel;
    std::array<Card, Cards> cards;
    std::array<Engine::Ref<Engine::Ui::Picture>, 2> tabs;
    std::vector<Engine::Ref<Engine::Ui::Label>> creditTexts;
    int page = 0, category = 0;    // category: 0 outfits, 1 sunglasses
    Engine::Vec2 lastSize;
};

}
