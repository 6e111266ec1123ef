#pragma once

#include "engine/ui/scroll_view.h"
#include "game/family/screen/comic_portrait.h"
#include "game/town/panel_parts.h"
#include "game/ui/device_ui.h"

namespace KelboGame::Festival {

/// What the player can do with his crackers: those that stand around, those in his bag, and who comes to watch. It only
/// shows them; what a press leads to is up to whoever has built it.
class FirecrackerPanel {
public:
    struct Actions {
        std::function<void()> close, buy, lightAll;    // buy: where there are more
        std::function<void(std::int32_t unit)> light, takeBack;
        std::function<void(const std::string& product)> place;
        std::function<void(int member)> call;    // or send home
        std::function<void()> callAll;
    };
    struct Standing {
        std::int32_t unit = 0;
        std::string name;
        Engine::Ui::SpriteRef picture;
        enum class State { Preparing, Ready, Burning, BurntOut, TakenBack } state = State::Preparing;

        void Goes();
    };
    struct Owned {
        std::string product, name;
        Engine::Ui::SpriteRef picture;
        int left = 0;

        void Goes() { left = 0; }
    };
    struct Guest {
        int member = 0;
        std::string id, name;
        bool invited = false;
    };
    struct Content {
        std::vector<Standing> standing;
        std::vector<Owned> owned;
        std::vector<Guest> family;       // empty: nobody can come
        std::optional<bool> together;    // whether all that stand there can be lit at once; none: they never can
    };
    FirecrackerPanel(Engine::Ui::Box& safe, Actions does);

    void Show(Content content);    // also when it has changed: then each row stays where it is
    void Frame();                  // while it shows
    void Hide();
    bool Pressed() const;    // a finger or the mouse holds something in it
    bool Shows() const { return panel->object.IsActive(); }
    float Left() const { return panel->Corners()[0].x; }    // pixels

private:
    using Box = Engine::Ui::Box;
    using Button = Engine::Ui::Button;
    using Place = DeviceUI::Place;

    void Fit(const Content& content);
    Box& Heading(const char* text, float height);
    Box& Row(const std::string& name, const std::string& note, const Engine::Ui::SpriteRef& picture);
    void AddStanding(const Standing& one);
    void AddOwned(const Owned& one);
    void AddFamily(const std::vector<Guest>& family);
    void AddHead(const Guest& guest, const Place& place);
    Button& Command(Box& parent, const std::string& name, const std::string& label, const Place& place,
                    std::function<void()> action);
    void LinkButtons(const std::string& before, std::size_t first);    // where they begin, unless he was elsewhere

    const Actions does;
    Content shown;
    DeviceUI kit;
    Family::FamilyPortraits portraits;
    Engine::Ref<Box> panel, list, heads;
    Engine::Ref<Button> close, buy;
    std::vector<Engine::Ref<Button>> buttons;    // from top to bottom
    struct Head {
        std::string id;
        Engine::Ref<Engine::Ui::TextureView> face;
    };
    std::vector<Head> faces;    // their pictures come later
    FocusRim focus;
};

}
