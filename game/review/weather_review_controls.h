#pragma once

#include "game/review/weather_cheat_preview.h"
#include "game/ui/device_ui.h"

namespace KelboGame::WeatherReview {

/// The buttons of the weather, and how many drops there are.
class WeatherReviewControls final : public Engine::Component {
public:
    Engine::Ref<WeatherCheatPreview> preview;    // set in the scene

    void Started() override;
    void Frame() override;

private:
    using Button = Engine::Ref<Engine::Ui::Button>;
    Button Add(const char* name, float left, float top, std::function<void()> does);
    void Refresh();

    std::optional<Devices::DeviceUI> kit;
    Engine::Ref<Engine::Ui::Box> sheet;
    Engine::Ref<Engine::Ui::Label> particles;
    std::array<Button, 4> presets;
    Button standard, low, roadside, lookout;
    double nextReadout = 0;    // unscaled time
    int displayedParticles = -1, displayedLimit = -1;

public:
    FIELDS(WeatherReviewControls, preview)
};

}
