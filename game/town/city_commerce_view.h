#pragma once

#include "engine/ui/control.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/town/offer_pictures.h"
#include "game/town/panel_parts.h"
#include "game/ui/device_art.h"

namespace KelboGame::Town {

class CityPoint;
class CityWallet;
struct CityOffer;

/// The window of a shop: its goods, the chosen one, and a button that buys it. It only shows them; what a press leads to
/// is up to whoever has built it, who then calls Refresh.
class CityCommerceView {
public:
    struct Actions {
        std::function<void()> close, purchase;
        std::function<void(const std::string& offerId)> select;
        std::function<void(float degrees)> rotate;    // what the player looks at
    };
    void Build(Engine::Ui::Box& parent, Engine::Ref<DeviceArt> art, Actions does);

    void Show(const CityPoint& shop, std::vector<const CityOffer*> available);
    void Refresh(const CityWallet& wallet, const CityOffer* chosen,
                 const std::string& message);    // empty: the usual one
    void Filter(int tab);
    void UpdateLayout();           // in each frame while it shows
    Engine::Area Stage() const;    // of the screen, 0 to 1: where one sees the goods
    void Hide();

    Engine::Ui::Control* FirstAction() const;    // for keys and gamepads

private:
    using Box = Engine::Ui::Box;
    using Colour = Engine::Colour;
    using Label = Engine::Ui::Label;
    using Picture = Engine::Ui::Picture;
    struct Row {
        const CityOffer* offer = nullptr;
        Engine::Ref<Engine::Ui::Button> button;
        Engine::Ref<Engine::Ui::Graphic> back;
        Engine::Ref<Picture> thumbnail;
        Engine::Ref<Label> title, cost;
    };

    // city_commerce_view_build.cpp: the parts, once for all shops
    void BuildHeader();
    void BuildCatalogue();
    void BuildDetail();
    void BuildFooter();
    void AddRow();
    Engine::Ui::SpriteRef Icon(const std::string& id) const;
    Picture& AddIcon(Box& parent, const std::string& id, const Engine::Area& at, const Colour& colour);
    Engine::Ui::Button& Command(Box& parent, const std::string& text, const std::string& icon, const Engine::Area& at,
                                std::function<void()> action);

    // city_commerce_view.cpp: what they show
    void ShowTabs();
    void ShowRows();
    void ShowDetail();
    void ShowDeal(const CityWallet& wallet, const std::string& message);
    void ShowPicture(Picture& picture, const CityOffer* offer);
    bool Passes(const CityOffer& offer) const;
    void LinkControls();
    void RevealFocus();

    Actions does;
    Engine::Ref<DeviceArt> art;    // none: the packaged icons
    OfferPictures pictures;

    Engine::Ref<Box> root, window, stage, header, listShell, listPane, filters, detailPane;
    Engine::Ref<Engine::Ui::Fade> appearance;
    Engine::Ref<Engine::Ui::ScrollView> scroll;
    Engine::Ref<Picture> headerIcon, preview, actionIcon;
    Engine::Ref<Label> heading, count, funds, collectionLabel, category, model, specifications, status, price;
    Engine::Ref<Label> actionLabel;
    Engine::Ref<Engine::Ui::Button> leave, confirm;
    std::vector<Row> rows;    // for the most goods that a shop has had so far
    std::vector<Engine::Ref<Engine::Ui::Button>> tabs;

    const CityPoint* point = nullptr;        // while it shows
    std::vector<const CityOffer*> offers;    // of that shop
    const CityOffer* current = nullptr;      // the chosen one
    int filter = 0;                          // which tab
    Engine::Vec2 arrangedFor;                // size of the screen
    FocusRim focus;
    double openedAt = 0;    // unscaled time
    bool appearing = false;
};

}
