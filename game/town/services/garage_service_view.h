#pragma once

#include "engine/render/texture.h"
#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "game/town/panel_parts.h"
#include "game/ui/device_art.h"

#include <array>

namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Town {

/// The window of garage and wash: the car in the bay, what is wrong with it, and what the service costs. While mechanics
/// are at work only a frame round the picture tells how far they are.
class GarageServiceView {
public:
    struct Actions {
        std::function<void()> close, serve;
        std::function<void(const std::function<void()>& shot)> withoutPlayer;    // takes a picture that he isn't in
    };
    void Build(Engine::Ui::Box& parent, Engine::Ref<DeviceArt> art, Actions does);

    struct Order {
        const Vehicles::CityVehicle* car = nullptr;    // none: the bay is empty
        bool wash = false;                             // else a repair
        std::int32_t price = 0, coins = 0;
        std::string message;    // what came of the last one
    };
    void Show(bool wash);
    void Refresh(const Order& order);
    void Layout();    // in each frame while it shows
    void Busy(bool on);
    void Progress(float share);
    void Hide();
    Engine::Ui::Control* FirstAction() const { return confirm.Get(); }

private:
    using Box = Engine::Ui::Box;
    using Colour = Engine::Colour;
    using Label = Engine::Ui::Label;
    using Picture = Engine::Ui::Picture;
    struct Check {    // a line of the inspection
        Engine::Ref<Label> result;
        Engine::Ref<Picture> state;
    };

    // garage_service_view_build.cpp
    void BuildHeader();
    void BuildVehicle();
    void BuildInspection();
    void BuildTotal();
    void BuildSequence();
    Picture& Icon(Box& parent, const std::string& id, const Engine::Area& at, const Colour& colour);
    Engine::Ui::Button& Button(Box& parent, const std::string& name, const std::string& icon, const Engine::Area& at,
                               bool labelled, std::function<void()> press);
    Engine::Ui::SpriteRef Sprite(const std::string& id) const;

    // garage_service_view.cpp
    void ShowInspection(const Order& order);
    void Capture();

    Actions does;
    Engine::Ref<DeviceArt> art;    // none: the packaged icons

    Engine::Ref<Box> root, dimming, window, header, vehiclePane, jobPane, bottom, sequence;
    Engine::Ref<Label> title, funds, model, condition, quote, action, summary, phase, progressText, status;
    std::array<Check, 4> checks;
    Engine::Ref<Picture> health, progress;
    Engine::Ref<Engine::Ui::Button> confirm, leave;
    Engine::Ref<Engine::Ui::TextureView> carImage;

    Engine::TextureRef carTexture;
    Engine::Ref<const Vehicles::CityVehicle> shownCar;
    float shownCondition = -1, shownDirt = 0;
    Engine::Vec2 arrangedFor;    // size of the screen
    FocusRim focus;
};

}
