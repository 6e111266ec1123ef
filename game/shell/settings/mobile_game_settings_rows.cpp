#include "game/shell/settings/mobile_game_settings.h"

#include "engine/data/text.h"

namespace KelboGame::Shell {

using namespace Engine;

namespace {

constexpr Colour White{1, 1, 1, 1}, Unseen{0, 0, 0, 0};
constexpr Colour Rail{0.27f, 0.3f, 0.32f, 1}, Filled{0.38f, 0.82f, 0.68f, 1};
constexpr Colour Chosen{0.14f, 0.4f, 0.34f, 1}, Other{0.19f, 0.21f, 0.23f, 1};
constexpr Colour Hole{0.22f, 0.26f, 0.28f, 1}, Tick{0.42f, 0.9f, 0.72f, 1};
constexpr float ChoicesFrom = 276, ChoicesWidth = 428, Gap = 6;

}

void MobileGameSettings::Slider(Box& page, const char* label, float y, Range range, float Values::*value)
{
    ui->Text(page, label, {0, y, 260, 44}, {18, White});
    const float now = MobilePreferences::Current().*value;
    auto& number = ui->Text(page, Text::Decimal(now, 2), {624, y, 78, 44}, {17, ui->Muted, false, {1, 0.5f}});

    auto& band = ui->Panel(page, std::string(label) + " slider", {ChoicesFrom, y, 328, 44}, Unseen);
    band.touchable = true;
    auto& track = ui->Panel(band.box, "Track", {8, 19, 312, 6}, Rail, 3);
    auto& fill = ui->Panel(track.box, "Fill", {}, Filled, 3);
    fill.box.Fill();
    auto& handle = ui->Panel(ui->Rect(band.box, "Handle area", {8, 22, 312, 0}), "Handle", {}, White, 12);
    handle.box.Pin({0, 0.5f}, {}, {24, 24}).pivot = Vec2{0.5f, 0.5f};

    auto& slider = band.box.Add<Ui::Slider>();
    slider.target = &handle;
    slider.least = range.least, slider.most = range.most;
    slider.fill = &fill.box;
    slider.handle = &handle.box;
    slider.value = now;
    slider.changed = [this, value, &number](float next) {
        MobilePreferences::Current().*value = next;
        number.text = Text::Decimal(next, 2);
        Apply();
    };
}

void MobileGameSettings::Toggle(Box& page, const char* label, float y, bool on, std::function<void(bool)> set)
{
    ui->Text(page, label, {0, y, 550, 44}, {18, White});
    auto& place = ui->Panel(page, label, {632, y, 72, 44}, Unseen);
    place.touchable = true;
    auto& hole = ui->Panel(place.box, "Toggle", {20, 8, 28, 28}, Hole, DeviceUI::Rounded);
    auto& toggle = place.box.Add<Ui::Toggle>();
    toggle.target = &hole;
    toggle.mark = &ui->Icon(hole.box, "check", 2, 2, 24, Tick);
    toggle.on = on;
    toggle.changed = [this, set = std::move(set)](bool next) {
        set(next);
        Apply();
    };
}

void MobileGameSettings::Options(Box& page, const char* label, float y, int chosen, std::vector<Choice> choices)
{
    ui->Text(page, label, {0, y, 252, 44}, {18, White});
    const float step = ChoicesWidth / float(choices.size());
    auto buttons = std::make_shared<std::vector<Ref<Ui::Picture>>>();
    const auto paint = [buttons](int chosen) {
        for (int i = 0; i < int(buttons->size()); i++)
            (*buttons)[std::size_t(i)]->colour = i == chosen ? Chosen : Other;
    };
    for (int i = 0; i < int(choices.size()); i++) {
        // what is touched is larger than what is seen, and leaves no gap
        const float x = ChoicesFrom + step * float(i);
        auto& area = ui->Panel(page, choices[std::size_t(i)].name, {x - Gap / 2, y - Gap, step, 44 + 2 * Gap}, Unseen);
        area.touchable = true;
        auto& face = ui->Panel(area.box, "Face", {Gap / 2, Gap, step - Gap, 44}, Other, DeviceUI::Rounded);
        ui->Text(face.box, choices[std::size_t(i)].name, {0, 0, step - Gap, 44}, {17, White, true, {0.5f, 0.5f}});
        buttons->push_back(face);
        auto& button = area.box.Add<Ui::Button>();
        button.target = &face;
        button.clicked = [this, i, paint, choose = std::move(choices[std::size_t(i)].choose)] {
            choose();
            paint(i);
            Apply();
        };
    }
    paint(chosen);
}

}
