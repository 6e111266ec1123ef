#include "engine/ui/field.h"

#include "engine/data/text.h"
#include "engine/ui/picture.h"

namespace Engine::Ui {

namespace {

constexpr float BlinkSeconds = 0.55f, CaretWidth = 2, MarkAlpha = 0.25f;

bool IsDigit(char letter) { return letter >= '0' && letter <= '9'; }

}

int Field::Characters() const { return int(Text::Breaks(text(), Text::Between::Characters).size()); }

size_t Field::Byte(int character) const
{
    return character <= 0 ? 0 : Text::Breaks(text(), Text::Between::Characters)[size_t(character) - 1];
}

void Field::Changed()
{
    caret = Characters();
    if (label) label->text = text();
    if (hint) hint->SetEnabled(text->empty());
    Screens::Of(world).Start(*this);
}

void Field::Clicked(const Pointer& pointer)
{
    Vec2 point;
    if (!pointer.Primary() || !Usable() || !label) return;
    marked = selects && !Editing() && !text->empty();
    Screens::Of(world).focus.Set(this);
    if (label->box.ToLocal(pointer.at, point)) caret = label->CharacterAt(point);
    blink = 0;
}

void Field::Write(const TypingStep& step)
{
    if (!Usable()) return;
    using Kind = TypingStep::Kind;
    if (std::exchange(marked, false)) {
        if (step.kind == Kind::Back || step.kind == Kind::Delete) return Erase(0, Characters());
        if (step.kind == Kind::Letters) text = std::string();
    }
    switch (step.kind) {
    case Kind::Letters: Insert(step.letters); break;
    case Kind::Back: Erase(caret - 1, caret); break;
    case Kind::Delete: Erase(caret, caret + 1); break;
    case Kind::Left: caret = std::max(caret - 1, 0); break;
    case Kind::Right: caret = std::min(caret + 1, Characters()); break;
    case Kind::Home: caret = 0; break;
    case Kind::End: caret = Characters(); break;
    case Kind::Up:
    case Kind::Down: {
        const Area at = label->Caret(caret);
        caret = label->CharacterAt(at.Centre() + Vec2{0, step.kind == Kind::Up ? at.Size().y : -at.Size().y});
        break;
    }
    case Kind::Enter:
        if (manyLines) Insert("\n");
        else submitted();
        break;
    }
    blink = 0;
}

/// Without what doesn't belong in this text.
std::string Field::Fitting(std::string_view typed) const
{
    std::string letters;
    for (const char c : typed) {
        const bool number = IsDigit(c) || (c == '-' && caret == 0 && letters.empty());
        if (wholeNumber ? number : uint8_t(c) >= ' ' || (c == '\n' && manyLines)) letters += c;
    }
    return letters;
}

void Field::Insert(std::string_view typed)
{
    std::string letters = Fitting(typed);
    const int room = limit - int(Text::Length(text()));
    letters = Text::Cut(letters, size_t(std::max(room, 0)));
    if (letters.empty()) return;
    const size_t at = Byte(caret);
    const std::string next = text().substr(0, at) + letters + text().substr(at);
    const int behind = Characters() - caret;    // a sign may join the character before it
    text = next;
    caret = std::max(Characters() - behind, 0);
    Edited();
}

void Field::Erase(int from, int to)
{
    if (from < 0 || to > Characters()) return;
    const size_t first = Byte(from), last = Byte(to);
    text = text().substr(0, first) + text().substr(last);
    caret = from;
    Edited();
}

void Field::Edited() { changed(std::string(text())); }

bool Field::Move(float seconds)
{
    blink = std::fmod(blink + seconds, 2 * BlinkSeconds);
    ShowCaret();
    return Control::Move(seconds) || Editing();
}

void Field::ShowCaret()
{
    if (!label) return;
    Box &page = label->box, &window = *page.Outer();
    marked &= Editing();
    const bool shown = Editing() && (marked || blink < BlinkSeconds);
    if (shown && !mark) {
        mark = page.New("Caret").Add<Picture>();
        mark->touchable = false;
    }
    if (mark) mark->SetEnabled(shown);
    if (!Editing()) {
        page.position = Vec2{0, 0};
        return;
    }
    // The text moves behind its window until the caret is seen, and something of what is before it.
    const Area at = label->Caret(caret), room = page.Local();
    const Vec2 size = window.Size(), place = page.position;
    const float x = at.low.x - room.low.x, top = room.high.y - at.high.y, height = at.Size().y;
    const float least = std::max(top + height - size.y, 0.f);
    page.position = Vec2{std::clamp(place.x, std::min(size.x / 4 - x, 0.f), std::min(size.x - CaretWidth - x, 0.f)),
                         manyLines ? std::clamp(place.y, least, std::max(top, least)) : 0};
    if (!mark) return;
    const float end = marked ? label->Caret(Characters()).low.x - room.low.x : CaretWidth;
    mark->colour = Faded(label->colour, marked ? MarkAlpha : 1);
    mark->box.Pin({0, 1}, {marked ? 0 : x, -top}, {end, height});
}

}
