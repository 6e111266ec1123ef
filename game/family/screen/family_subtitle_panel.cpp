#include "game/family/screen/family_subtitle_panel.h"

#include "engine/input/input.h"
#include "engine/ui/one_size.h"
#include "game/family/screen/comic_motion.h"
#include "game/ui/reading_zoom.h"

namespace KelboGame::Family {

using Engine::Colour;
using Engine::Vec2;

namespace {

constexpr float Widest = 700, Narrowest = 48, Height = 90, Margin = 24, Padding = 18;
constexpr Colour Paper{0.035f, 0.04f, 0.045f, 0.86f}, SpeakerInk{0.6f, 0.88f, 0.75f, 1}, White{1, 1, 1, 1};
constexpr Colour ReplyColour{0.12f, 0.21f, 0.23f, 1}, SuggestedColour{0.34f, 0.29f, 0.16f, 1};

}

void FamilySubtitlePanel::Build(DeviceUI& kit, Engine::Ui::Box& safe, std::function<void(int)> choose)
{
    panel = kit.Panel(safe, "Family subtitle", {0, 0, Widest, Height}, Paper, kit.Rounded).box;
    panel->Pin({0.5f, 0}, {0, 32}, {Widest, Height});
    panel->Add<Engine::Ui::OneSize>();    // or the shorter reply looks like the better one
    speaker = kit.Text(*panel, "", {Padding, 8, 534, 25}, {16, SpeakerInk, true});
    line = kit.Text(*panel, "", {Padding, 32, 534, 48}, {20, White, false, {0, 0.5f}, 14});
    for (int i = 0; i < MostReplies; i++) {
        auto& button = kit.Button(
            *panel, "Passenger reply " + std::to_string(i + 1), {Padding + 270 * float(i), 88, 260, 52},
            [choose, i] { choose(i); }, ReplyColour);
        auto& label = *button.object.Below<Engine::Ui::Label>(true);
        label.size = 17;
        label.least = 13;
        button.offered = true;
        button.object.SetActive(false);
        replies[std::size_t(i)] = button;
        replyLabels[std::size_t(i)] = label;
    }
    Show(false);
}

void FamilySubtitlePanel::Say(std::string_view who, std::string_view what)
{
    speaker->text = who;
    line->text = what;
}

/// On small screens it is drawn larger, so that one can read it, but never over half of what is ahead.
float FamilySubtitlePanel::Layout(Engine::Ui::Box& safe)
{
    const float scale = SubtitleZoom(safe);
    SetScale(*panel, scale);
    const float fits = Engine::Hold((safe.Size().x - 2 * Margin) / scale, Narrowest, Widest);
    if (fits != width) {
        width = fits;
        panel->extra = Vec2{width, Height};
        PlaceIn(speaker->box, Padding + left, 8, width - 2 * Padding - left - right, 25);
        PlaceIn(line->box, Padding + left, 32, width - 2 * Padding - left, 48);
    }
    return width;
}

void FamilySubtitlePanel::Indent(float before, float behind)
{
    left = before, right = behind;
    width = 0;    // the next layout moves it
}

void FamilySubtitlePanel::Stand(float height, float fromBelow, float aside)
{
    panel->extra = Vec2{width, height};
    panel->position = Vec2{aside, fromBelow};
}

void FamilySubtitlePanel::Suggest(int reply)
{
    for (int i = 0; i < MostReplies; i++)
        replies[std::size_t(i)]->target->colour = i == reply ? SuggestedColour : ReplyColour;
}

void FamilySubtitlePanel::PressByKeys(int count)
{
    const auto& input = panel->world.Use<Engine::Input>();
    for (int i = 0; i < count; i++) {
        const auto& button = replies[std::size_t(i)];
        const bool pressed = input.Pressed(Engine::Key(int(Engine::Key::One) + i));
        if (pressed && button->Live() && button->Usable()) button->Submit();
    }
}

void FamilySubtitlePanel::LayoutReplies(float wide, bool show, int count)
{
    const float each = (wide - 2 * Padding - 8 * float(count - 1)) / float(count);
    for (int i = 0; i < MostReplies; i++) {
        const auto& button = replies[std::size_t(i)];
        button->object.SetActive(show && i < count);
        if (!button->object.IsActive()) {
            button->SetUsable(false);
            continue;
        }
        PlaceIn(button->box, (each + 8) * float(i) + Padding, 88, each, 52);
        PlaceIn(replyLabels[std::size_t(i)]->box, 8, 4, each - 16, 44);
    }
}

}
