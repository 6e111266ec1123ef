#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"

namespace Engine::Ui {

class Picture;

/// A text that the player writes. Values written by code never call back; those may hold what he can't type.
class Field final : public Control, public ClickHandler {
    void Changed();
    template<class T> using Watched = WatchedBy<T, &Field::Changed>;

public:
    Watched<std::string> text{this};
    Callback<const std::string&> changed;    // after each edit
    Callback<> submitted;                    // Enter, where there is one line

    int limit = 80;    // as Text::Length counts
    bool manyLines = false;
    bool wholeNumber = false;    // only digits can be typed, and a minus in front
    bool selects = false;        // the first tap marks all of it, and what is typed then replaces it

    Ref<Label> label, hint;    // inside a box that cuts what is too long; the hint is seen while there is no text

    bool Editing() const { return Screens::Of(world).focus.On() == this; }

    bool Writes() const override { return true; }
    void Write(const TypingStep& step) override;
    void Clicked(const Pointer& pointer) override;
    bool Move(float seconds) override;

private:
    std::string Fitting(std::string_view typed) const;
    void Insert(std::string_view typed);
    void Erase(int from, int to);    // characters
    void Edited();
    void ShowCaret();
    int Characters() const;
    size_t Byte(int character) const;

    int caret = 0;    // before this character
    bool marked = false;
    float blink = 0;
    Ref<Picture> mark;
};

}
