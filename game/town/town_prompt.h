#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"

namespace KelboGame::Town {

/// A button of the town: what the player could do here, or for a moment why he can't.
class TownPrompt {
public:
    void Build(Engine::Ui::Box& screen, std::string_view name, std::function<void()> press, int row = 0);    // upwards
    void Show(std::string_view text, const std::string& icon, bool driving);
    void Show(std::string_view text, const Engine::Ui::SpriteRef& badge);    // a picture of what stands there
    void Hide();
    void StandAbove(bool talk) { talks = talk; }         // on foot, clear of its portraits and answers
    void StandBeside(std::optional<float> phoneLeft);    // pixels; in a vehicle, where buttons make room for it, too

private:
    void Place(bool photo, bool driving);

    Engine::Ref<Engine::Ui::Button> button;
    Engine::Ref<Engine::Ui::Label> label;
    Engine::Ref<Engine::Ui::Picture> sign;
    std::string shown;    // its picture
    int row = 0;          // on foot, over other prompts
    float covered = 0;    // by the phone, from the right
    bool talks = false;
};

}
