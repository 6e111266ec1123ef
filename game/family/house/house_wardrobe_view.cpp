#include "game/family/house/house_wardrobe_view.h"

#include "engine/ui/canvas.h"
#include "game/family/house/house_wardrobe.h"

namespace KelboGame::House {

using namespace Engine;

namespace {

constexpr float Wide = 820, Narrow = 500, High = 610, NarrowBelow = 680, Margin = 24;
constexpr Vec2 PortraitSize{292, 438}, ThumbnailSize{86, 124};
constexpr Colour WindowColour{0.075f, 0.085f, 0.1f, 0.99f}, FrameColour{0.14f, 0.16f, 0.18f, 1};
constexpr Colour ChosenColour{0.14f, 0.24f, 0.36f, 1}, Dimming{0, 0, 0, 0.3f}, Black{0, 0, 0, 1};
constexpr const char* Categories[] = {"Outfits", "Sunglasses"};
const std::string WholeBody = "whole_";    // among the portraits, before an outfit's id
constexpr const char* Included[] = {"boxer", "himalayan-tee", "default", "none"};

struct Credit {
    float y, height;
    const char* text;
};
constexpr Credit Credits[] = {
    {66, 120, "Clothes and prints\nCut, coloured and printed for this game"},
    {204, 150, "Icons\nLucide, by the Lucide contributors, ISC License\nFonts\nNoto Sans, SIL Open Font License 1.1"},
    {374, 94, "Character artwork\nTavren was drawn for this game"}};

void Move(Ui::Box& box, float x, float y) { box.position = Vec2{x, -y}; }

}

void HouseWardrobeView::Build(HouseWardrobe& owner, Ui::Box& safeArea, Ref<DeviceArt> art)
{
    wardrobe = &owner;
    safe = safeArea;
    ui.emplace(art);
    ui->Theme(true);
    prompt = ui->Button(*safe, "Open wardrobe", {0, 0, 202, 52}, [this] { wardrobe->BeginSession(); });
    prompt->box.Pin({1, 0}, {-24, 172}, {202, 52});
    backdrop = ui->Panel(*safe->Outer(), "Wardrobe backdrop", {}, Dimming);    // beside a notch too
    backdrop->box.Fill();
    backdrop->object.MoveToFront();
    backdrop->touchable = true;

    auto& panel = ui->Panel(*safe, "Wardrobe selection", {0, 0, Wide, High}, WindowColour, DeviceUI::Rounded);
    panel.touchable = true;
    window = panel.box.Pin({0.5f, 0.5f}, {}, {Wide, High});
    ui->Text(*window, "Tavren's Wardrobe", {24, 12, 300, 42}, {.size = 24, .bold = true});
    ui->Symbol(
        *window, "Credits", "info", {350, 16, 38, 34}, [this] { credits->object.SetActive(true); }, ui->Ink);
    close = ui->Symbol(
                  *window, "Close wardrobe", "x", {758, 14, 42, 42}, [this] { wardrobe->CancelAndClose(); }, ui->Ink)
                .box;
    hint = ui->Text(*window, "", {414, 20, 326, 30}, {.size = 14, .colour = ui->Muted});
    ui->Hint = [this](std::string_view text) { Notice(text); };
    BuildPreview();
    BuildCatalogue();
    BuildCredits();
    Show(false, false);
}

void HouseWardrobeView::BuildPreview()
{
    left = ui->Rect(*window, "Outfit preview", {24, 70, 292, 514});
    auto& frame = ui->Panel(*left, "Portrait", {0, 0, PortraitSize.x, PortraitSize.y}, FrameColour);
    portrait = ui->Picture(frame.box, nullptr, {});
    nameLabel = ui->Text(*left, "", {0, 445, 292, 34}, {.size = 22, .bold = true});
    categoryLabel = ui->Text(*left, "", {0, 479, 292, 30}, {.size = 16, .colour = ui->Muted});
}

void HouseWardrobeView::BuildCatalogue()
{
    right = ui->Rect(*window, "Outfit catalogue", {344, 70, 452, 514});
    for (int i = 0; i < 2; i++) {
        auto& tab = ui->Button(
            *right, Categories[i], {226 * float(i), 0, 216, 38}, [this, i] { page = 0, category = i; }, ui->Surface);
        tab.object.Below<Ui::Label>(true)->size = 15;
        tabs[std::size_t(i)] = tab.object.Get<Ui::Picture>();
    }
    for (int i = 0; i < Cards; i++) {
        Card& card = cards[std::size_t(i)];
        card.back = ui->Panel(*right, "Outfit " + std::to_string(i),
                              {float(i % 2) * 226, float(i / 2) * 189 + 52, 216, 178}, ui->Surface, 6);
        card.back->touchable = true;
        Ui::Box& box = card.back->box;
        card.button = box.Add<Ui::Button>();
        card.button->target = card.back;
        card.button->clicked = [this, i] { Select(i); };
        auto& frame = ui->Panel(box, "Garment portrait", {8, 8, ThumbnailSize.x, ThumbnailSize.y}, FrameColour);
        card.picture = ui->Picture(frame.box, nullptr, {});
        card.title = ui->Text(box, "", {104, 10, 102, 68}, {.size = 17, .bold = true});
        card.swatch = ui->Panel(box, "Colour", {106, 93, 20, 20}, Colour{});
        card.detail = ui->Text(box, "", {8, 136, 200, 34}, {.size = 14, .colour = ui->Muted});
    }
    previous = ui->Symbol(
        *right, "Previous outfits", "chevron-left", {0, 433, 44, 36}, [this] { page--; }, ui->Ink);
    pageLabel = ui->Text(*right, "", {50, 433, 110, 36}, {.size = 15, .colour = ui->Muted, .align = {0.5f, 0.5f}});
    next = ui->Symbol(
        *right, "Next outfits", "chevron-right", {164, 433, 44, 36}, [this] { page++; }, ui->Ink);
    ui->Button(
        *right, "Cancel", {0, 480, 130, 44}, [this] { wardrobe->CancelAndClose(); }, ui->Surface);
    wear = ui->Button(*right, "Wear selection", {140, 480, 312, 44}, [this] { wardrobe->ChangeDress(); });
    wearLabel = wear->object.Below<Ui::Label>(true);
}

void HouseWardrobeView::BuildCredits()
{
    auto& panel = ui->Panel(*window, "Garment credits", {22, 64, 776, 532}, ui->Paper, DeviceUI::Rounded);
    panel.touchable = true;
    credits = panel.box;
    ui->Text(*credits, "Wardrobe Credits", {20, 16, 370, 38}, {.size = 24, .bold = true});
    const auto hide = [this] {
        credits->object.SetActive(false);
        Notice("");
    };
    closeCredits = ui->Symbol(*credits, "Close credits", "x", {714, 16, 42, 42}, hide, ui->Ink).box;
    for (const Credit& credit : Credits)
        creditTexts.push_back(ui->Text(*credits, credit.text, {20, credit.y, 700, credit.height}, {.align = {0, 1}}));
}

void HouseWardrobeView::Open()
{
    page = category = 0;
    Notice("Owned styles · No ads");
    credits->object.SetActive(false);
    Refresh();
}

void HouseWardrobeView::Show(bool nearby, bool open)
{
    prompt->object.SetActive(nearby);
    if (!open && window->object.IsActive() && Ui::Screens::Of(wardrobe->world).focus.Below(window->object))
        Ui::Screens::Of(wardrobe->world).focus.Set(nullptr);
    window->object.SetActive(open);
    backdrop->object.SetActive(open);
}

void HouseWardrobeView::Layout()
{
    const Vec2 size = safe->Size();
    if (Alike(size, lastSize)) return;
    lastSize = size;
    const bool narrow = size.x < NarrowBelow;
    const float width = narrow ? Narrow : Wide;
    left->object.SetActive(!narrow);
    hint->object.SetActive(!narrow);
    Move(*right, narrow ? 24 : 344, 70);
    window->extra = Vec2{width, High};
    const float scale = Hold(std::min((size.x - Margin) / width, (size.y - Margin) / High), 0.1f, 1);
    window->scale = Vec2{scale, scale};
    Move(*close, width - 62, 14);
    credits->extra = Vec2{width - 44, 532};
    Move(*closeCredits, width - 106, 16);
    for (const auto& text : creditTexts) text->box.extra = Vec2{std::min(700.f, width - 84), text->box.extra().y};
}

const std::vector<std::string>& HouseWardrobeView::Listed() const
{
    return category ? wardrobe->AvailableEyewear() : wardrobe->AvailableOutfits();
}

std::string HouseWardrobeView::NameOf(const std::string& id) const
{
    if (!category) {
        const auto* outfit = wardrobe->Outfit(id);
        return outfit && !outfit->displayName.empty() ? outfit->displayName : "Base outfit";
    }
    if (id == "none") return "No glasses";
    if (id == "default") return "Clear everyday frames";
    const auto* eyewear = wardrobe->Eyewear(id);
    return eyewear && !eyewear->displayName.empty() ? eyewear->displayName : "Sunglasses";
}

std::string HouseWardrobeView::PictureOf(const std::string& id) const
{
    if (category) return wardrobe->Eyewear(id) ? wardrobe->Eyewear(id)->picture : "";
    return wardrobe->Outfit(id) ? WholeBody + id : "";
}

void HouseWardrobeView::Refresh()
{
    Layout();
    const bool changed = wardrobe->HasDressChange();
    wear->SetUsable(changed);
    wearLabel->text = changed ? "Wear selection" : "Already wearing";

    const int count = int(Listed().size()), pages = std::max((count + Cards - 1) / Cards, 1);
    page = std::clamp(page, 0, pages - 1);
    for (int i = 0; i < 2; i++) tabs[std::size_t(i)]->colour = i == category ? ui->Accent : ui->Surface;
    for (int i = 0; i < Cards; i++) {
        const Card& card = cards[std::size_t(i)];
        const int index = page * Cards + i;
        card.back->object.SetActive(index < count);
        if (index < count) RefreshCard(card, Listed()[std::size_t(index)]);
    }
    RefreshPreview();
    pageLabel->text = std::to_string(page + 1) + " / " + std::to_string(pages);
    previous->SetUsable(page > 0);
    next->SetUsable(page < pages - 1);
}

void HouseWardrobeView::RefreshCard(const Card& card, const std::string& id)
{
    const bool chosen = id == (category ? wardrobe->SelectedEyewear() : wardrobe->SelectedOutfit());
    const bool included = std::find(std::begin(Included), std::end(Included), id) != std::end(Included);
    const auto* outfit = category ? nullptr : wardrobe->Outfit(id);
    const auto* eyewear = category ? wardrobe->Eyewear(id) : nullptr;
    card.back->object.name = "Select " + id;
    card.back->colour = chosen ? ChosenColour : ui->Surface;
    ShowPicture(*card.picture, PictureOf(id), ThumbnailSize);
    card.title->text = NameOf(id);
    card.swatch->colour = outfit ? outfit->swatch : eyewear ? eyewear->swatch : Black;
    card.detail->text = chosen ? "Selected · No ads" : included ? "Included · No ads" : "Purchased · No ads";
}

void HouseWardrobeView::RefreshPreview()
{
    const std::string worn = category ? wardrobe->SelectedEyewear() : wardrobe->SelectedOutfit();
    const auto* outfit = wardrobe->Outfit(worn);
    ShowPicture(*portrait, PictureOf(worn), PortraitSize);
    nameLabel->text = NameOf(worn);
    categoryLabel->text = category                              ? "Your sunglasses collection"
                          : outfit && !outfit->category.empty() ? outfit->category
                                                                : "Essentials";
}

/// As large as it fits into the frame. It may still be on its way from the disk.
void HouseWardrobeView::ShowPicture(Ui::TextureView& view, const std::string& picture, Vec2 frame)
{
    const TextureRef texture = picture.empty() ? nullptr : portraits.Of(picture);
    view.object.SetActive(texture != nullptr);
    view.texture = texture;
    if (!texture) return;
    const Vec2 own{float(texture->Width()), float(texture->Height())};
    view.box.Pin({0.5f, 0}, {}, own * std::min(frame.x / own.x, frame.y / own.y));
}

void HouseWardrobeView::Select(int card)
{
    const std::size_t index = std::size_t(page * Cards + card);
    if (index >= Listed().size()) return;
    const std::string id = Listed()[index];
    if (category) wardrobe->SelectEyewear(id);
    else wardrobe->SelectOutfit(id);
}

}
