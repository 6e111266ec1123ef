#pragma once

#include "game/review/review_sheet.h"
#include "game/review/weather_cheat_preview.h"

namespace KelboGame::WeatherReview {

/// The buttons of the weather, and how many drops there are.
class WeatherReviewControls final : public Engine::Component {
public:
    Engine::Ref<WeatherCheatPreview> preview;    // set in the scene

    void Started() override;
    void Frame() override;

private:
    using Key = Review::ReviewSheet::Key;
    void Refresh();

    Review::ReviewSheet sheet;
    Review::ReviewSheet::Plate particles;
    std::array<Key, 4> presets;
    Key standard, low, roadside, lookout;
    double nextReadout = 0;    // unscaled time
    int displayedParticles = -1, displayedLimit = -1;

public:
    FIELDS(WeatherReviewControls, preview)
};

}
