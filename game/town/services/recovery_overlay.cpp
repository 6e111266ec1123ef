#include "game/town/services/recovery_overlay.h"

#include "engine/ui/canvas.h"
#include "game/town/panel_parts.h"
#include "game/ui/layers.h"

namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr Colour Black{0, 0, 0, 1}, Unseen{0, 0, 0, 0}, Amber{0.91f, 0.64f, 0.15f, 1}, White{1, 1, 1, 1};
constexpr float From = 0.25f, Long = 0.5f;    // shares of the screen's width that the progress takes

Ui::Picture& Sheet(Ui::Box& parent, std::string_view name, const Area& at, const Colour& colour)
{
    auto& sheet = PanelParts::Rect(parent, name, at).Add<Ui::Picture>();
    sheet.colour = colour;
    return sheet;
}

}

void RecoveryOverlay::Build(Object& owner)
{
    auto& canvas = owner.world.Create("Recovery cinematic", &owner).Add<Ui::Canvas>();
    canvas.order = Layer::Recovery;
    sheet = canvas.object;
    Sheet(canvas.box, "Input shield", {{0, 0}, {1, 1}}, Unseen);
    Sheet(canvas.box, "Top letterbox", {{0, 0.91f}, {1, 1}}, Black);
    Ui::Picture& low = Sheet(canvas.box, "Bottom letterbox", {{0, 0}, {1, 0.1f}}, Black);
    bar = Sheet(canvas.box, "Recovery progress", {{From, 0.095f}, {From + Long, 0.098f}}, Amber);
    caption = PanelParts::Text(low.box, "Recovery stage", {{0, 0}, {1, 1}}, {20, White, PanelParts::Centre});
    caption->box.SetOffsets({30, 10}, {-30, -5});
    fade = Sheet(canvas.box, "Transport transition", {{0, 0}, {1, 1}}, Unseen);
    fade->touchable = false;
    Show(false);
}

void RecoveryOverlay::Show(bool on) const
{
    if (sheet) sheet->SetActive(on);
}

void RecoveryOverlay::Tell(std::string_view stage, float progress, float black) const
{
    caption->text = std::string(stage);
    bar->box.anchorHigh = Vec2{From + Long * progress, 0.098f};
    fade->colour = Colour{0, 0, 0, black};
}

}
