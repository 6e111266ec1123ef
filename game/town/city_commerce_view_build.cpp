#include "engine/ui/column.h"
#include "game/town/city_commerce_view.h"
#include "game/town/city_offer.h"
#include "game/town/panel_parts.h"
#include "game/town/shop_colours.h"
#include "game/town/shop_preview_drag.h"
#include "game/ui/arcade_panel.h"
#include "game/ui/popup_button_feedback.h"

namespace KelboGame::Town {

using namespace Engine;
using namespace ShopColours;
using namespace PanelParts;
using Ui::Picture;

namespace {

constexpr Colour Unseen{0, 0, 0, 0}, Rim{0.59f, 0.73f, 0.73f, 0.18f};
constexpr Colour Face{0.15f, 0.22f, 0.24f, 1}, Hint{1, 1, 1, 0.78f}, Shade{0, 0, 0, 0.8f};
constexpr float CardHeight = 102, BetweenCards = 8, WheelStep = 42;    // canvas units
constexpr const char* TabNames[] = {"All", "Budget", "Mid", "Premium"};

Ui::Graphic& Panel(Ui::Box& box, const Colour& colour)
{
    auto& panel = box.Add<ArcadePanel>();
    panel.corner = 9;
    panel.edge = Rim;
    panel.colour = colour;
    return panel;
}

}

void CityCommerceView::Build(Box& parent, Ref<DeviceArt> from, Actions actions)
{
    art = from;
    does = std::move(actions);
    root = Rect(parent, "Commerce overlay", {{0, 0}, {1, 1}});
    Dim(*root, 0.08f);
    window = Rect(*root, "Shop", {{0.025f, 0.035f}, {0.975f, 0.965f}});
    appearance = window->Add<Ui::Fade>();

    stage = Rect(*window, "Inspect product", {});
    stage->Add<Picture>().colour = Unseen;
    stage->Add<ShopPreviewDrag>().rotate = does.rotate;
    auto& hint = Text(*stage, "Inspect hint", {{0.15f, 0.91f}, {0.95f, 1}}, {12, Hint, Right, false, 1.4f});
    hint.text = "DRAG TO LOOK AROUND";
    hint.underlay = Ui::Label::Underlay{Shade, {}, 0.8f, 1.6f};    // whatever stands behind it
    BuildHeader();
    BuildCatalogue();
    BuildDetail();
    BuildFooter();
    root->object.SetActive(false);
}

void CityCommerceView::BuildHeader()
{
    header = Rect(*window, "Header", {});
    Panel(*header, Dark);
    headerIcon = AddIcon(*header, "car-front", {{0.018f, 0.28f}, {0.064f, 0.73f}}, Accent);
    heading = Text(*header, "Shop title", {{0.08f, 0.4f}, {0.56f, 0.91f}}, {27, Light, Left, true});
    count = Text(*header, "Collection count", {{0.08f, 0.08f}, {0.57f, 0.39f}}, {13, Muted, Left, false, 1});
    funds = Text(*header, "Wallet", {{0.58f, 0.19f}, {0.78f, 0.8f}}, {19, Accent, Right});
    leave = Command(*header, "Leave shop", "log-out", {{0.805f, 0.18f}, {0.982f, 0.82f}}, does.close);
    leave->object.name = "Close commerce";
}

void CityCommerceView::BuildCatalogue()
{
    listShell = Rect(*window, "Collection panel", {});
    Panel(*listShell, Dark);
    collectionLabel =
        Text(*listShell, "Collection label", {{0.055f, 0.9f}, {0.95f, 0.975f}}, {13, Accent, Left, false, 1.6f});
    filters = Rect(*listShell, "Price filters", {{0.04f, 0.78f}, {0.96f, 0.88f}});
    for (int i = 0; i < int(std::size(TabNames)); i++)
        tabs.push_back(Command(*filters, TabNames[i], "", {}, [this, i] { Filter(i); }));
    for (const auto& tab : tabs) tab->object.Below<Label>(true)->wraps = false;

    listPane = Rect(*listShell, "Catalogue", {});
    Ui::Box& sight = Rect(*listPane, "Viewport", {{0, 0}, {1, 1}});
    sight.Add<Picture>();
    sight.Add<Ui::Clip>().shown = false;
    Ui::Box& content = Rect(sight, "Content", {{0, 1}, {1, 1}});
    content.pivot = Vec2{0.5f, 1};
    auto& column = content.Add<Ui::Column>();
    column.spacing = BetweenCards;
    column.grows = true;
    scroll = listPane->Add<Ui::ScrollView>();
    scroll->content = &content;
    scroll->wheelStep = WheelStep;
}

void CityCommerceView::AddRow()
{
    Row& row = rows.emplace_back();
    Ui::Box& box = scroll->content->New("Offer");
    auto& height = box.Add<Ui::RowHeight>();
    height.least = height.wanted = CardHeight;
    row.back = Panel(box, RowColour);
    row.thumbnail = AddIcon(box, "", {{0.025f, 0.13f}, {0.3f, 0.87f}}, Light);
    row.title = Text(box, "Model", {{0.34f, 0.43f}, {0.97f, 0.94f}}, {18});
    row.cost = Text(box, "Price", {{0.34f, 0.07f}, {0.97f, 0.42f}}, {14, Muted});
    row.button = box.Add<Ui::Button>();
    row.button->target = row.back;
    row.button->clicked = [this, index = rows.size() - 1] { does.select(rows[index].offer->id); };
}

void CityCommerceView::BuildDetail()
{
    detailPane = Rect(*window, "Vehicle detail", {});
    Panel(*detailPane, Dark);
    preview = AddIcon(*detailPane, "", {{0.025f, 0.12f}, {0.235f, 0.88f}}, Light);
    category = Text(*detailPane, "Vehicle category", {{0.27f, 0.72f}, {0.96f, 0.96f}}, {12, Accent, Left, false, 1});
    model = Text(*detailPane, "Vehicle model", {{0.27f, 0.34f}, {0.96f, 0.75f}}, {25, Light, Left, true});
    specifications = Text(*detailPane, "Vehicle specification", {{0.27f, 0.06f}, {0.96f, 0.35f}}, {14, Muted});
}

void CityCommerceView::BuildFooter()
{
    Box& footer = Rect(*window, "Transaction footer", {{0, 0}, {1, 0.155f}});
    Panel(footer, Dark);
    status = Text(footer, "Transaction status", {{0.025f, 0.62f}, {0.66f, 0.96f}}, {17, Muted});
    status->least = 13;
    price = Text(footer, "Quoted price", {{0.025f, 0.08f}, {0.61f, 0.62f}}, {26, Light, Left, true});
    confirm = Command(footer, "Purchase", "shopping-cart", {{0.69f, 0.17f}, {0.98f, 0.83f}}, does.purchase);
    confirm->target->colour = Accent;
    confirm->object.Add<PopupButtonFeedback>();
    actionLabel = confirm->object.Below<Label>(true);
    actionLabel->colour = Dark;
    actionLabel->bold = true;
    actionIcon = confirm->object.Child("Icon shopping-cart")->Get<Picture>();
    actionIcon->colour = Dark;
}

Ui::SpriteRef CityCommerceView::Icon(const std::string& id) const
{
    return art ? art->Icon(id) : DeviceArt::Packaged(id);
}

Picture& CityCommerceView::AddIcon(Box& parent, const std::string& id, const Area& at, const Colour& colour)
{
    auto& icon = Rect(parent, "Icon " + id, at).Add<Picture>();
    icon.sprite = id.empty() ? nullptr : Icon(id);
    icon.way = Picture::Way::Whole;
    icon.colour = colour;
    icon.touchable = false;
    return icon;
}

Ui::Button& CityCommerceView::Command(Box& parent, const std::string& text, const std::string& icon, const Area& at,
                                      std::function<void()> action)
{
    Box& box = Rect(parent, text, at);
    auto& button = box.Add<Ui::Button>();
    button.target = Panel(box, Face);
    button.clicked = std::move(action);
    button.tints.highlighted = button.tints.selected = {0.91f, 1, 1, 1};
    button.tints.pressed = {0.67f, 0.77f, 0.78f, 1};
    button.tints.disabled = {0.65f, 0.65f, 0.65f, 0.85f};
    if (!icon.empty()) AddIcon(box, icon, {{0.05f, 0.26f}, {0.17f, 0.74f}}, Light);
    const float from = icon.empty() ? 0.03f : 0.21f;
    Text(box, "Button label", {{from, 0.12f}, {0.95f, 0.88f}}, {18, Light, Centre}).text = text;
    return button;
}

}
