#pragma once

#include "game/ui/device_ui.h"

#include <optional>

namespace KelboGame::Review {

class FleetDrivingReview;

/// What a reviewer reads and presses. It is built once; from then on only texts change, and which buttons are grey.
class ReviewPanel {
public:
    void Build(FleetDrivingReview& review);
    void Show();    // in each frame

private:
    using Place = Devices::DeviceUI::Place;
    using Box = Engine::Ui::Box;
    using Button = Engine::Ui::Button;
    using Label = Engine::Ui::Label;
    struct Line {    // a text on a plate
        Engine::Ref<Box> plate;
        Engine::Ref<Label> text;
        void Write(const std::string& shown);    // an empty one hides it
    };

    Line AddLine(const char* name, const Place& place);
    Engine::Ref<Button> Add(const char* name, const Place& place, std::function<void()> does);
    void AddPlaces();
    void AddCarControls();
    void AddPedals();
    void Fit();
    std::string Readout() const;
    std::string Damage() const;    // empty: there is nothing to tell

    Engine::Ref<FleetDrivingReview> review;
    std::optional<Devices::DeviceUI> kit;
    Engine::Ref<Engine::Ui::Canvas> canvas;
    Engine::Ref<Box> sheet, buttons;
    Line readout, stage, status, damage;
    std::vector<Engine::Ref<Button>> greyed;    // while a run owns the car
    Engine::Ref<Button> night, roof, inspect, credits;
    std::vector<Line> pedals;
};

}
