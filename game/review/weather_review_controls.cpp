#include "game/review/weather_review_controls.h"

#include "engine/data/scene_file.h"

namespace KelboGame::WeatherReview {

using namespace Engine;

COMPONENT(WeatherReviewControls)

namespace {

constexpr double BetweenReadouts = 0.25;    // seconds
constexpr float Wide = 152, High = 40, Gap = 8, Margin = 18;

}

void WeatherReviewControls::Started()
{
    sheet.Lay(object);
    const auto add = [this](const char* name, int column, int row, std::function<void()> does) {
        return sheet.AddKey(name,
                            {Margin + float(column) * (Wide + Gap), Margin + float(row) * (High + Gap), Wide, High},
                            std::move(does));
    };
    const char* const names[] = {"Clear", "Rain", "Thunderstorm", "Cyclone"};
    for (int i = 0; i < 4; i++) presets[std::size_t(i)] = add(names[i], i, 0, [this, i] { preview->SelectPreset(i); });
    standard = add("Standard", 0, 1, [this] { preview->SetLowEffects(false); });
    low = add("Low effects", 1, 1, [this] { preview->SetLowEffects(true); });
    roadside = add("Roadside", 2, 1, [this] { preview->SetView(false); });
    lookout = add("Lookout", 3, 1, [this] { preview->SetView(true); });
    particles = sheet.AddPlate("Readout", {Margin, Margin + 2 * (High + Gap), 2 * Wide + Gap, 34});
}

void WeatherReviewControls::Frame()
{
    if (Clock().Unscaled() < nextReadout) return;
    nextReadout = Clock().Unscaled() + BetweenReadouts;
    Refresh();
}

void WeatherReviewControls::Refresh()
{
    const int now = preview->ActiveParticles(), limit = preview->ParticleLimit();
    if (now != displayedParticles || limit != displayedLimit)
        particles.Write("Live particles   " + std::to_string(now) + " / " + std::to_string(limit));
    displayedParticles = now, displayedLimit = limit;
    using Review::ReviewSheet;
    for (std::size_t i = 0; i < presets.size(); i++) ReviewSheet::Grey(presets[i], int(preview->Preset()) == int(i));
    ReviewSheet::Grey(low, preview->LowEffects());
    ReviewSheet::Grey(standard, !preview->LowEffects());
    ReviewSheet::Grey(lookout, preview->LookoutView());
    ReviewSheet::Grey(roadside, !preview->LookoutView());
}

}
