#include "game/family/screen/family_action_row.h"

#include "game/family/screen/comic_motion.h"
#include "game/ui/reading_zoom.h"

namespace KelboGame::Family {

using Engine::Colour;
using Engine::Vec2;

namespace {

constexpr float Width = 540, Height = 58, ButtonWidth = 170, ButtonHeight = 54, Gap = 12;
constexpr float Letters = 19, MostZoom = 1.25f;    // on a small phone
constexpr Vec2 Aside{-20, -40};                    // from the middle of the right edge
constexpr Colour Primary{0.12f, 0.46f, 0.37f, 0.96f}, Other{0.18f, 0.21f, 0.23f, 0.94f};

}

void FamilyActionRow::Build(DeviceUI& kit, Engine::Ui::Box& safe, std::function<void(int)> press)
{
    row = safe.New("Family action buttons").Pin({0.5f, 0}, {0, 150}, {Width, Height});
    for (int i = 0; i < Most; i++) {
        auto& button = kit.Button(
            *row, "Action " + std::to_string(i + 1), {0, 0, ButtonWidth, ButtonHeight}, [press, i] { press(i); },
            Primary);
        auto& label = *button.object.Below<Engine::Ui::Label>(true);
        label.size = 19;
        label.least = 14;
        button.offered = true;
        buttons[std::size_t(i)] = button;
        labels[std::size_t(i)] = label;
    }
    row->object.SetActive(false);
}

void FamilyActionRow::Update(const Actions::FamilyPlayerActions* actions, float fromBelow)
{
    row->object.SetActive(actions && !actions->Prompts().empty());
    if (!row->object.IsActive()) return;
    const auto& prompts = actions->Prompts();
    const int count = std::min(Most, int(prompts.size()));
    const bool aside = count < Most;    // beside him, as at cars and shops; all three reach too far in
    if (aside) row->Pin({1, 0.5f}, Aside, {Width, Height});
    else row->Pin({0.5f, 0}, {0, fromBelow}, {Width, Height});
    row->scale = Vec2{1, 1} * ReadingZoom(*row, Letters, MostZoom);
    if (version == actions->Version()) return;
    version = actions->Version();
    const float step = ButtonWidth + Gap, left = (Width - (step * float(count) - Gap)) / (aside ? 1 : 2);
    for (int i = 0; i < Most; i++) {
        const auto& button = buttons[std::size_t(i)];
        button->object.SetActive(i < count);
        if (i >= count) continue;
        labels[std::size_t(i)]->text = prompts[std::size_t(i)].label;
        button->target->colour = prompts[std::size_t(i)].primary ? Primary : Other;
        PlaceIn(button->box, left + step * float(i), 0, ButtonWidth, ButtonHeight);
    }
}

}
