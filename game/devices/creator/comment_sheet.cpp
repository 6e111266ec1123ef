#include "game/devices/creator/comment_sheet.h"

#include "engine/data/dates.h"
#include "engine/data/text.h"
#include "engine/ui/one_size.h"
#include "game/devices/shell/device_shell.h"
#include "game/devices/shell/formats.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour White{1, 1, 1, 1}, Shade{0, 0, 0, 0.38f};
constexpr Vec2 Middle{0.5f, 0.5f}, Right{1, 0.5f};
constexpr float Wide = 600;    // pages that have room for the sheet at their side

/// The same for each name, as far from others as may be.
Colour AvatarColour(char letter)
{
    const float hue = float(letter * 37 % 100) / 100, saturation = 0.53f, value = 0.58f;
    const auto part = [&](float turn) {
        const float away = std::abs(std::fmod(hue + turn, 1.f) * 6 - 3) - 1;
        return value * (1 - saturation * (1 - Engine::Hold01(away)));
    };
    return {part(0), part(2 / 3.f), part(1 / 3.f), 1};
}

}

void CommentSheet::Open(Shared<CreatorVideo> of)
{
    if (!of || !of->discussion.Initialized()) return;
    video = std::move(of);
    pages = {};
    shell.Render();
}

bool CommentSheet::Close()
{
    if (!video) return false;
    Forget();
    shell.Render();
    return true;
}

void CommentSheet::Forget()
{
    video.reset();
    pages = {};
}

void CommentSheet::Draw(Ui::Box& on, float w, float h)
{
    if (!video) return;
    DeviceUI& ui = shell.ui;
    const auto close = [this] { Close(); };
    shell.TapPanel(on, "Dismiss comments", {0, 0, w, h}, Shade, close, 0);

    const bool aside = w > Wide;
    const float s = aside ? std::min(w / 2, 440.f) : w;
    large = shell.LargeLetters(w);
    const float top = aside ? 0 : large ? 36 : std::min(0.17f * h, 112.f), tall = h - top;
    auto& panel = ui.Panel(on, "Viewer comments", {w - s, top, s, tall}, ui.Surface, aside ? 0 : DeviceShell::Card);
    panel.touchable = true;
    panel.box.Add<Ui::OneSize>();    // the page below has nothing to do with it
    if (!aside) ui.Panel(panel.box, "Square foot", {0, tall / 2, s, tall / 2}, ui.Surface);
    const float head = DrawHead(panel.box, s);
    width = s - 24;
    rows = ui.Scroll(panel.box, "Viewer comment list", {12, head + 5, width, tall - head - 60});

    const float half = (s - 36) / 2;
    const auto turn = [&](const char* name, const char* label, float x, void (CommentPaging::*way)(int)) {
        auto& button = ui.Button(
            panel.box, name, {x, tall - 45, half, 36}, [this, way] { Turn(way); }, ui.Paper);
        DeviceUI::LabelOf(button).text = label;
        return Ref(button);
    };
    newer = turn("Newer comments", "Newer", 12, &CommentPaging::Newer);
    older = turn("Older comments", "Older", half + 24, &CommentPaging::Older);
    count = -1;
    DeviceShell::EachSecond(panel.box, [this] { Refresh(); });
}

float CommentSheet::DrawHead(Ui::Box& sheet, float s)
{
    DeviceUI& ui = shell.ui;
    ui.Panel(sheet, "Sheet handle", {s / 2 - 16, 6, 32, 3}, ui.Muted, 1.5f);
    shell.LiveText(sheet, [video = video] { return "Comments  " + Count(video->comments); }, {16, 15, s - 72, 34},
                   {20, {}, true});
    ui.Symbol(
        sheet, "Close comments", "x", {s - 50, 12, 42, 39}, [this] { Close(); }, ui.Ink);
    auto& title = ui.Text(sheet, video->title, {16, 49, s - 32, 24}, {14, ui.Muted, false, {0, 0.5f}, 11});
    title.wraps = large;
    const float more = large ? DeviceShell::HeightFor(title, s - 32) - 24 : 0;    // several lines
    title.box.extra = Vec2{s - 32, 24 + more};
    ui.Text(sheet, "Newest first", {16, 79 + more, s - 32, 22}, {13, ui.Muted, true});
    ui.Panel(sheet, "Header divider", {0, 105 + more, s, 1}, Engine::Faded(ui.Muted, 0.25f));
    return 105 + more;
}

void CommentSheet::Turn(void (CommentPaging::*way)(int))
{
    (pages.*way)(video->comments);
    shell.Render();
}

/// New comments bring new rows; otherwise ages go on once a minute.
void CommentSheet::Refresh()
{
    const std::int64_t now = Engine::Dates::Utc() / (60 * Engine::Dates::Second);
    if (video->comments != count) FillRows();
    else if (now != minute)
        for (const Age& age : ages) age.text->text = CommentAge(age.posted);
    minute = now;
}

void CommentSheet::FillRows()
{
    count = video->comments;
    newer->object.SetActive(pages.HasNewer(count));
    older->object.SetActive(pages.HasOlder(count));
    ages.clear();
    DeviceUI::Clear(*rows);
    if (count == 0) {
        Ui::Box& row = shell.ui.Row(*rows, "Empty comments", width, 88);
        shell.ui.Text(row, "No comments yet", {0, 16, width, 42}, {16, shell.ui.Muted, false, Middle});
        return;
    }
    for (int i = pages.First(count); i >= pages.Last(count); i--) {
        const ViewerComment comment = CreatorDiscussion::Read(*video, i);
        auto& age = ViewerRow(comment);
        if (comment.UtcTicks != 0) ages.push_back({age, comment.UtcTicks});
    }
}

Ui::Label& CommentSheet::ViewerRow(const ViewerComment& comment)
{
    DeviceUI& ui = shell.ui;
    const char letter = comment.Handle[1];    // after the @
    Ui::Box& row = ui.Row(*rows, comment.Handle, width, 73);
    Ui::Box& avatar = ui.Panel(row, "Viewer avatar", {2, 8, 30, 30}, AvatarColour(letter), 15).box;
    ui.Text(avatar, Engine::Text::Upper({&letter, 1}), {0, 0, 30, 30}, {16, White, true, Middle});
    const std::string age = CommentAge(comment.UtcTicks);
    if (!large) {
        ui.Text(row, comment.Handle, {42, 4, width - 110, 24}, {14, {}, true}).wraps = false;
        ui.Text(row, comment.Text, {42, 29, width - 44, 40}, {15});
        return ui.Text(row, age, {width - 66, 5, 64, 23}, {12, ui.Muted, false, Right});
    }
    ui.Text(row, comment.Handle, {42, 8, width - 44, 30}, {14, {}, true}).wraps = false;
    auto& text = ui.Text(row, comment.Text, {2, 40, width - 4, 30}, {15});
    const float tall = DeviceShell::HeightFor(text, width - 4);
    text.box.extra = Vec2{width - 4, tall};
    DeviceUI::SetHeight(row, 40 + tall + 32);
    return ui.Text(row, age, {2, 40 + tall, width - 4, 26}, {13, ui.Muted, false, Right});
}

}
