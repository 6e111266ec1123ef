#pragma once

#include "engine/ui/groups.h"
#include "game/family/comic_graphics.h"
#include "game/family/portrait.h"
#include "game/shell/ui/device_ui.h"

namespace KelboGame::Family {

namespace Ui = Engine::Ui;
using Engine::Ref;

/// A conversation as a comic strip along the bottom of the screen.
class ComicConversation final : public Engine::Component {
public:
    static constexpr int Replies = 3;

    void Build(Devices::DeviceUI& kit, Ui::Box& safeArea);    // hidden
    void Ask(std::string_view speaker, std::string_view line, std::span<const std::string_view> answers);
    void ShowWholeLine() { question->visible = -1; }

    void Frame() override;

private:
    struct Dock {
        Ref<Ui::Box> frame;
        Ref<Portrait> portrait;
        Ref<Ui::Fade> fade;
    };
    struct Row {
        Ref<Ui::Box> row, shadow, badge, arrow;
        Ref<ComicReplyRibbon> ribbon, depth;
        Ref<Ui::Label> label;
        Ref<Ui::Fade> fade, shadowFade;
    };

    Dock BuildDock(std::string_view title);
    void BuildBubble(Devices::DeviceUI& kit);
    void BuildReplies(Devices::DeviceUI& kit);
    void BuildRow(Devices::DeviceUI& kit, int index);
    void Layout(float width);
    void LayoutBubble(float left, float bottom, float most);
    void LayoutRow(int index, float width, float curve);
    void Animate(float since);

    Ref<Ui::Box> safe, overlay, shade, bubble, bubbleShadow, close, drive, group;
    Ref<Ui::Fade> shadeFade, bubbleFade, bubbleShadowFade, groupFade;
    Ref<Ui::Label> name, question;
    Dock member, player;
    Row rows[Replies];
    Engine::Vec2 bubbleRest;
    float lastWidth = -1, playerLeft = 0;
    double asked = 0;
};

}
