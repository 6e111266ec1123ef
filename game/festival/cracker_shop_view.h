#pragma once

#include "engine/ui/control.h"
#include "engine/ui/groups.h"
#include "game/festival/cracker_catalog.h"
#include "game/festival/fireworks/imported_firework_library.h"
#include "game/town/panel_parts.h"
#include "game/ui/device_ui.h"

#include <array>

namespace KelboGame::Festival {

class CrackerCommerce;

/// The window of the cracker shop, a page of six at a time, and the button that opens it. It only shows them; what a
/// press leads to is up to whoever has built it, who then calls Refresh.
class CrackerShopView {
public:
    struct Actions {
        std::function<void()> open, close;
        std::function<void(const CrackerProduct&)> buy, watch;
    };
    CrackerShopView(Engine::Object& owner, const CrackerCommerce& shop, const ImportedFireworkLibrary& library,
                    Actions does);

    void Show(bool advertisements);    // whether any are there to watch
    void Refresh();
    void Tell(const std::string& message);    // for a moment
    void Tick(bool offers);                   // in each frame; offers: the shop could be opened
    void Hide();

private:
    using Place = DeviceUI::Place;
    using Box = Engine::Ui::Box;
    using Button = Engine::Ui::Button;
    using Label = Engine::Ui::Label;
    struct Filter {
        std::optional<CrackerCategory> category;    // none: all of them
        Engine::Ref<Button> button;
    };
    struct Card {
        const CrackerProduct* product = nullptr;    // none: it is empty
        Engine::Ref<Box> box;
        Engine::Ref<Engine::Ui::Picture> picture;
        Engine::Ref<Label> name, owned;
        Engine::Ref<Button> buy, watch;
    };

    void BuildPrompt(Box& screen);
    void BuildHeader();
    void BuildFilters();
    void BuildCard(Card& card, const Place& place);
    void BuildPaging();
    void Fill(Card& card, const CrackerProduct* product);
    void Arrange(Card& card);
    void Choose(std::optional<CrackerCategory> next);
    void Turn(int pages);
    std::vector<const CrackerProduct*> Offers() const;

    const CrackerCommerce& shop;
    const ImportedFireworkLibrary& library;
    std::optional<FireworkThumbnails> thumbnails;    // while it shows
    const Actions does;
    DeviceUI kit;
    Engine::Ref<Box> root, surface;
    Engine::Ref<Engine::Ui::Fade> appearance;
    Engine::Ref<Button> prompt, previous, next;
    Engine::Ref<Label> balance, pages, footer;
    std::vector<Filter> filters;
    std::array<Card, 6> cards;
    FocusRim focus;

    std::optional<CrackerCategory> category;    // both stay as he left them
    int page = 0;
    bool ads = false;
    double openedAt = 0, toldAt = 0;    // unscaled time
};

}
