#include "game/shell/settings/mobile_whats_new.h"

#include "engine/platform/device.h"
#include "engine/ui/screens.h"
#include "game/base/mobile_play_update.h"
#include "game/character/touch_disc.h"
#include "game/shell/settings/release_notes.h"
#include "game/ui/layers.h"
#include "game/ui/popup_button_feedback.h"
#include "game/ui/poster_shade.h"

#include <iomanip>
#include <sstream>

namespace KelboGame::Shell {

using namespace Engine;

namespace {

constexpr Colour Ink{0.95f, 0.96f, 0.96f, 1}, Gold{1, 0.79f, 0.3f, 1}, Muted{0.65f, 0.73f, 0.76f, 1};
constexpr Colour White{1, 1, 1, 1}, OnGold{0.08f, 0.13f, 0.16f, 1};
constexpr Colour Shield{0.015f, 0.025f, 0.035f, 0.86f}, Shadow{0, 0, 0, 0.32f};
constexpr Colour Edge{0.11f, 0.19f, 0.22f, 1}, Surface{0.045f, 0.08f, 0.105f, 1}, Divider{0.16f, 0.23f, 0.26f, 1};
constexpr Colour BackButton{0.13f, 0.2f, 0.23f, 1}, QuietForward{0.18f, 0.27f, 0.31f, 1},
    OtherDot{0.22f, 0.3f, 0.33f, 1};
constexpr Vec2 Middle{0.5f, 0.5f}, CardSize{1040, 596};
constexpr float Margin = 20;

std::string TwoDigits(int number)
{
    std::ostringstream text;
    text << std::setw(2) << std::setfill('0') << number;
    return text.str();
}

Ref<Ui::Label> LabelOf(const Ref<Ui::Button>& button) { return button->object.Below<Ui::Label>(); }

}

void MobileWhatsNew::Build()
{
    ui.emplace(art);
    root = world.Create("What's new", &object);
    auto& canvas = root->Add<Ui::Canvas>();
    canvas.order = Layer::News;
    visibility = root->Add<Ui::Fade>();
    auto& shield = canvas.box.New("Update input shield").Fill().Add<Ui::Picture>();
    shield.colour = Shield;
    safe = canvas.box.New("Update safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    fit = safe->New("Responsive update panel").Pin(Middle, {}, CardSize);

    ui->Panel(*fit, "Card shadow", {0, 7, CardSize.x, CardSize.y}, Shadow, 24);
    card = ui->Panel(*fit, "Update card", {0, 0, CardSize.x, CardSize.y}, Edge, 24).box.MovePivot(Middle);
    ui->Panel(*card, "Card surface", {1, 1, CardSize.x - 2, CardSize.y - 2}, Surface, 23);
    BuildPage(*card);
    BuildFooter(*card);
}

void MobileWhatsNew::BuildPage(Box& card)
{
    Box& content = ui->Rect(card, "Feature content", {4, 4, 1032, 460});
    pageGroup = content.Add<Ui::Fade>();
    Box& page = ui->Rect(content, "Feature poster", {0, 0, 1032, 460});
    page.Add<Ui::Clip>().radius = 20;
    picture = ui->Picture(page, {}, {0, 0, 621, 460});
    ui->Rect(page, "Right-side ink gradient", {0, 0, 1032, 460}).Add<PosterShade>().touchable = false;

    ui->Text(page, "WHAT'S NEW   /   UPDATE " + Platform::Device::Of(world).appVersion, {610, 29, 385, 30},
             {14, Ink, true});
    tag = ui->Text(page, "", {610, 96, 382, 27}, {14, Gold, true});
    title = ui->Text(page, "", {607, 128, 402, 106}, {42, White, true, {0, 0.5f}, 30});
    body = ui->Text(page, "", {610, 245, 380, 108}, {20, Ink});
    hintIcon = ui->Icon(page, "sun", 611, 392, 24, Gold);
    hint = ui->Text(page, "", {651, 381, 346, 45}, {14, Gold, true});

    getApp = ui->Button(
        page, "Get App", {610, 367, 195, 55}, [this] { MobilePlayUpdate::OpenCodewrenStore(world); }, Gold);
    getApp->box.Add<PopupButtonFeedback>();
    ui->Icon(getApp->box, "arrow-up-right", 157, 17, 20, OnGold);
    appDestination = ui->Text(page, "Store", {824, 370, 164, 48}, {16, Muted, true});
}

void MobileWhatsNew::BuildFooter(Box& card)
{
    ui->Panel(card, "Footer divider", {30, 464, 976, 1}, Divider);
    dots.clear();
    for (int i = 0; i < NotePages; i++)
        dots.push_back(
            ui->Panel(card, "Chapter " + std::to_string(i + 1), {30 + 40 * float(i), 520, 28, 5}, Muted, 2.5f));
    counter = ui->Text(card, "", {30, 541, 400, 22}, {12, Muted});
    back = ui->Button(
        card, "Previous", {614, 505, 160, 58}, [this] { BackOrSkip(); }, BackButton);
    forward = ui->Button(
        card, "Next", {806, 505, 200, 58}, [this] { Navigate(1); }, Gold);
    for (const auto& button : {back, forward}) button->box.Add<PopupButtonFeedback>();
    forward->up = back;
    back->down = forward;
    backLabel = LabelOf(back);
    forwardLabel = LabelOf(forward);
}

/// The card never grows beyond the size that it was drawn for.
void MobileWhatsNew::Layout()
{
    const Ui::Screens& screens = Ui::Screens::Of(world);
    viewport = screens.Size(), area = screens.Safe();
    const Vec2 room = (safe->Size() - Vec2{2 * Margin, 2 * Margin}) / CardSize;
    fit->scale = Vec2{1, 1} * Hold(std::min(room.x, room.y), 0.1f, 1);
}

void MobileWhatsNew::FillPage()
{
    const ReleaseNote& note = ReleaseNotes[page];
    tag->text = note.tag;
    title->text = note.title;
    body->text = note.body;
    hint->text = note.hint;
    if (!note.showApp) hintIcon->sprite = art ? art->Icon(note.icon) : DeviceArt::Packaged(note.icon);
    hintIcon->SetEnabled(!note.showApp);
    getApp->object.SetActive(note.showApp);
    appDestination->object.SetActive(note.showApp);

    counter->text = TwoDigits(page + 1) + "  /  " + TwoDigits(NotePages);
    backLabel->text = page > 0 ? "Previous" : "Skip";
    forwardLabel->text = page < NotePages - 1 ? "Next" : "Let's play";
    // where the store is offered, its button is the bright one
    forward->object.Get<Ui::Picture>()->colour = note.showApp ? QuietForward : Gold;
    forwardLabel->colour = note.showApp ? Ink : OnGold;
    for (int i = 0; i < NotePages; i++) dots[std::size_t(i)]->colour = i == page ? Gold : OtherDot;
}

}
