#pragma once

#include "engine/ui/control.h"
#include "engine/ui/groups.h"
#include "engine/ui/label.h"
#include "game/ui/focus_rim.h"

namespace KelboGame::Ads {

/// What an ad is for and how far it has come, or a question before it. The card lies over all of the game, of which
/// nothing can be pressed as long as it lives. It has a canvas of its own, so that it can always be built.
class AdCard {
public:
    using Action = std::function<void()>;
    struct Option {
        const char* name;
        Action choose;
    };
    enum class Kind { Loading, Offer, Question };

    /// Without `close` an answer is the only way out.
    AdCard(Engine::Component& owner, Kind kind, const char* title, const std::string& line,
           const std::vector<Option>& options, const Action& close);
    ~AdCard();
    AdCard(const AdCard&) = delete;

    void Tell(const char* text) { status->text = text; }
    void Commit() { wayOut->object.SetActive(false); }    // what has begun goes on
    void Hide() { card->object.SetActive(false); }        // touches still end here
    void Frame();

private:
    using Box = Engine::Ui::Box;
    using Button = Engine::Ui::Button;
    struct Look;
    static const Look looks[];

    Engine::Ui::Label& Line(const std::string& text, float height, float size, const Engine::Colour& colour);
    Button& AddButton(const char* name, Engine::Vec2 at, Engine::Vec2 size, const Action& press);
    Button& AddOption(const Option& option, float height);
    Button& AddWayOut(const Action& press);
    Engine::Ui::Control& Undecided();

    const Look& look;
    Engine::Ref<Engine::Object> root;
    Engine::Ref<Box> safe, card, spinner, wayOut;
    Engine::Ref<Engine::Ui::Fade> fade;
    Engine::Ref<Engine::Ui::Label> status;
    Engine::Ref<Engine::Ui::Control> before;    // what keys and gamepad were at
    FocusRim rim;
    float elapsed = 0;    // seconds since it came
};

}
