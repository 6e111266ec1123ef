#pragma once

#include "game/ui/device_ui.h"

namespace KelboGame {

/// Everything that the kit builds, on one page to look at and to touch: `./play --scene KitGallery`.
class KitGallery final : public Engine::Component {
public:
    bool dark = false;

    void Started() override;
    void Frame() override;

private:
    void Build();
    void Header();
    Ui::Box& Card(std::string_view title, int place);
    void Buttons(Ui::Box& card);
    void Switches(Ui::Box& card, float top);
    void Messages(Ui::Box& card);
    void Message(std::string_view from, std::string_view line, const Colour& colour);
    void Pictures(Ui::Box& card);
    void Popup(Ui::Box& card, float top);

    std::optional<DeviceUI> kit;
    Engine::TextureRef photo;
    Ref<Ui::Box> page, safe, cards, list;
    Ref<Ui::Label> told;
    bool upright = false;    // the cards stand above each other
    int presses = 0;

public:
    FIELDS(KitGallery, dark)
};

}
