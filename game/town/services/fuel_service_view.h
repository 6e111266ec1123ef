#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "game/town/panel_parts.h"
#include "game/ui/device_art.h"

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Town {

/// The card at the pump: how full the tank is, what more costs, and a button that orders it. While the attendant is at
/// work only a strip shows how far he is. Orders go to whoever has built it, who calls Refresh in each frame.
class FuelServiceView {
public:
    struct Actions {
        std::function<void(bool full)> refuel;
        std::function<void()> close;
        std::function<std::int32_t(bool full)> price;
    };
    void Build(Engine::Object& owner, Engine::Ref<DeviceArt> art, Actions does);

    void Show(const Vehicles::CityVehicle& car, std::int32_t coins);
    void Hide();
    bool Visible() const { return canvas && canvas->object.IsActive(); }
    void SetMessage(const std::string& text) { message->text = text; }

    void Refresh(const Vehicles::CityVehicle& car, std::int32_t coins);    // before and after the order
    void Refresh(const std::string& stage, float progress);                // during it

private:
    using Box = Engine::Ui::Box;
    using Colour = Engine::Colour;
    using Label = Engine::Ui::Label;
    struct Look {
        float size;
        Colour colour;
        float align = 0;    // 0 left, 1 right
        bool bold = false;
    };

    void BuildOffer();
    void BuildOrder();
    void BuildStrip();
    Label& Words(Box& parent, std::string_view name, Engine::Vec2 at, Engine::Vec2 size, const Look& look);
    Engine::Ui::Picture& Icon(Box& parent, const std::string& id, Engine::Vec2 at, float size, const Colour& colour);
    Engine::Ui::Picture& Rule(Box& parent, Engine::Vec2 at, Engine::Vec2 size, const Colour& colour);
    Engine::Ui::Picture& Rail(Box& parent, std::string_view name, Engine::Vec2 at, Engine::Vec2 size,
                              const Colour& colour);
    Engine::Ui::Button& Action(Box& parent, std::string_view name, Engine::Vec2 at, Engine::Vec2 size,
                               std::function<void()> press);

    void Arrange(bool refuelling);
    void ShowTank(const Vehicles::CityVehicle& car);
    void ShowChoice(Engine::Ui::Button& option, bool chosen, bool usable);
    void Choose(bool full);

    Actions does;
    Engine::Ref<DeviceArt> art;    // none: the packaged icons
    bool fillTank = false;         // else up to ten units

    Engine::Ref<Engine::Ui::Canvas> canvas;
    Engine::Ref<Box> safe, window, strip, closeRect;
    Engine::Ref<Engine::Ui::Picture> shield, gauge, progress;
    Engine::Ref<Label> title, details, amount, balance, rate, message, total, progressText, progressValue;
    Engine::Ref<Engine::Ui::Button> partial, full, confirm, leave;
    FocusRim focus;
};

}
