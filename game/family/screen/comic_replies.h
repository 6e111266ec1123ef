#pragma once

#include "engine/ui/groups.h"
#include "game/family/screen/comic_graphics.h"
#include "game/ui/device_ui.h"

#include <array>

namespace KelboGame::Family {

namespace Ui = Engine::Ui;
using Engine::Ref;

/// Up to three answers as a stack of ribbons that bend together, below a heading.
class ComicReplies {
public:
    static constexpr int Most = 3;

    void Build(DeviceUI& kit, Ui::Box& parent, std::string_view heading, std::function<void(int)> choose);
    void Layout(float width, float curve);
    float Height() const;    // of heading and answers
    float Tall() const { return Height() + below; }
    float Zoom() const;    // of all around them, for their letters to be read on a small phone
    void PlaceSymbol(Ui::Button& symbol, float right, float down) const;    // on a small phone as large as a fingertip
    float PlaceSymbols(Ui::Button& close, float width) const;               // gives what is left beside them

    void SetAnswer(int row, std::string_view answer);    // empty: the row isn't there
    void Offer(int mask, int chosen, int suggested);     // bit i: row i can be pressed; -1 for none
    void Press(int row);                                 // by a key; what can't be pressed stays as it is
    void MarkFirst() const;                              // by the gamepad's lower button, which then gives it
    void Block();                                        // no row takes touches
    void Place(int row, float alpha, float down, bool touchable);

    Ref<Ui::Box> box;    // pivot at its centre
    Ref<Ui::Fade> fade;
    float below = 0;          // room under the answers
    Ref<Ui::Button> drive;    // the other's symbol for one, which a gamepad finds below the answers

private:
    struct Row {
        Ref<Ui::Box> box, shadow, arrow;
        Ref<Ui::Picture> badge, sign;
        Ref<ComicReplyRibbon> ribbon, depth;
        Ref<Ui::Label> answer, number;
        Ref<Ui::Button> button;
        Ref<Ui::Fade> fade, shadowFade;
        bool IsOpen() const { return button->Live() && button->Usable(); }
    };
    Row BuildRow(DeviceUI& kit, int index, const std::function<void(int)>& choose);
    float TopOf(int row) const;
    void PlaceHeading();

    std::array<Row, Most> rows;
    Ref<Ui::Label> heading;
    Ref<Ui::Box> plate;
    Ui::SpriteRef chevron, check;
    std::string who;
};

/// "TAVREN", or with a suggestion "TAVREN · Try reply 2".
std::string ReplyHeading(std::string_view who, int suggested);

}
