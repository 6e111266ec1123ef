#include "game/shell/boot/mobile_boot.h"

#include "engine/ui/control.h"
#include "game/base/mobile_play_update.h"
#include "game/ui/arcade_panel.h"
#include "game/ui/popup_button_feedback.h"

namespace KelboGame::Shell {

using Engine::Colour, Engine::Vec2;
using namespace Engine::Ui;

namespace {

constexpr Colour Panel{0.055f, 0.09f, 0.12f, 0.98f}, Gold{1, 0.79f, 0.27f, 1}, Ink{0.07f, 0.1f, 0.12f, 1};
constexpr Vec2 Middle{0.5f, 0.5f};

}

/// An old build waits here. Whoever comes back, perhaps from the store, is asked for again.
Engine::Sequence MobileBoot::CheckRequiredUpdate()
{
    do {
        recheckUpdate = false;
        status->text = "Checking for updates…";
        MobilePlayUpdate::Check check(world);
        co_await check;
        updateBlocked = check.Answer().required;
        if (updateBlocked) {
            ShowRequiredUpdate();
            status->text = "Update required";
            co_await Engine::Until([this] { return recheckUpdate; });
        }
    } while (updateBlocked);
    if (updatePanel) Destroy(updatePanel->object);
    status->text = "Loading city";
}

void MobileBoot::Focused(bool on)
{
    if (on && updateBlocked) recheckUpdate = true;
}

void MobileBoot::ShowRequiredUpdate()
{
    if (updatePanel) return;
    auto& panel = Rect(*safe, "Required update", {0.15f, 0.25f}, {0.85f, 0.75f}).Add<ArcadePanel>();
    panel.colour = Panel;
    updatePanel = panel.box;
    Text(panel.box, "NEW VERSION AVAILABLE", 28, {0.05f, 0.7f}, {0.95f, 0.92f}).align = Middle;
    auto& message = Text(panel.box, "Update the game to continue playing.", 20, {0.07f, 0.43f}, {0.93f, 0.68f});
    message.align = Middle;
    message.bold = false;

    auto& face = Rect(panel.box, "Update now", {0.26f, 0.12f}, {0.74f, 0.34f}).Add<ArcadePanel>();
    face.colour = Gold;
    auto& button = face.box.Add<Button>();
    button.target = &face;
    button.clicked = [this] { MobilePlayUpdate::OpenStore(world); };
    face.box.Add<PopupButtonFeedback>();
    auto& label = Text(face.box, "Update now", 24, {0, 0}, {1, 1});
    label.least = 16;
    label.colour = Ink;
    label.align = Middle;
    label.rim = Label::Rim{};
    label.underlay = Label::Underlay{};
}

}
