#include "game/review/weather_review_controls.h"

#include "engine/data/scene_file.h"
#include "engine/ui/canvas.h"
#include "engine/ui/screens.h"
#include "game/ui/layers.h"

namespace KelboGame::WeatherReview {

using namespace Engine;

COMPONENT(WeatherReviewControls)

namespace {

constexpr double BetweenReadouts = 0.25;    // seconds
constexpr Colour Plate{0.05f, 0.07f, 0.1f, 0.78f}, Key{0.16f, 0.29f, 0.36f, 0.94f}, Ink{0.96f, 0.97f, 0.98f, 1};
constexpr float Wide = 152, High = 40, Gap = 8, Margin = 18;

}

void WeatherReviewControls::Started()
{
    kit.emplace(nullptr);
    auto& canvas = object.Add<Ui::Canvas>();
    canvas.order = Layer::Driving;
    const auto& screens = Ui::Screens::Of(world);
    sheet = canvas.box.New("Safe area").Fill();
    sheet->anchorLow = screens.Safe().low / screens.Size(), sheet->anchorHigh = screens.Safe().high / screens.Size();
    const char* const names[] = {"Clear", "Rain", "Thunderstorm", "Cyclone"};
    for (int i = 0; i < 4; i++)
        presets[std::size_t(i)] =
            Add(names[i], Margin + float(i) * (Wide + Gap), Margin, [this, i] { preview->SelectPreset(i); });
    const float second = Margin + High + Gap;
    standard = Add("Standard", Margin, second, [this] { preview->SetLowEffects(false); });
    low = Add("Low effects", Margin + Wide + Gap, second, [this] { preview->SetLowEffects(true); });
    roadside = Add("Roadside", Margin + 2 * (Wide + Gap), second, [this] { preview->SetView(false); });
    lookout = Add("Lookout", Margin + 3 * (Wide + Gap), second, [this] { preview->SetView(true); });
    auto& plate = kit->Panel(*sheet, "Readout", {Margin, second + High + Gap, 2 * Wide + Gap, 34}, Plate, 8);
    particles = kit->Text(plate.box, "", {12, 0, 2 * Wide - 16, 34}, {16, Ink});
}

WeatherReviewControls::Button WeatherReviewControls::Add(const char* name, float left, float top,
                                                         std::function<void()> does)
{
    return kit->Button(*sheet, name, {left, top, Wide, High}, std::move(does), Key);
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
        particles->text = "Live particles   " + std::to_string(now) + " / " + std::to_string(limit);
    displayedParticles = now, displayedLimit = limit;
    const auto set = [](const Button& button, bool usable) {
        if (button->Usable() != usable) button->SetUsable(usable);
    };
    for (std::size_t i = 0; i < presets.size(); i++) set(presets[i], int(preview->Preset()) != int(i));
    set(low, !preview->LowEffects()), set(standard, preview->LowEffects());
    set(lookout, !preview->LookoutView()), set(roadside, preview->LookoutView());
}

}
