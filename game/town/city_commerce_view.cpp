#include "game/town/city_commerce_view.h"

#include "engine/data/text.h"
#include "game/town/city_point.h"
#include "game/town/city_wallet.h"
#include "game/town/shop_colours.h"

namespace KelboGame::Town {

using namespace Engine;
using namespace ShopColours;
using Vehicles::VehicleDrive;

namespace {

constexpr double Appears = 0.19;                              // seconds
constexpr float Rises = 12;                                   // canvas units, meanwhile
constexpr std::int32_t Middling = 20'000, Costly = 60'000;    // coins, from which on a price is so

/// What the kinds of shops call their things.
struct Words {
    const char *icon, *collection, *noun, *category, *facts, *buy;
};
constexpr const char* Inspect = "Inspect the model before purchasing.";
constexpr Words Cars{"car-front", "THE COLLECTION", "VEHICLES", "VEHICLE SHOWROOM", Inspect, "Buy vehicle"};
constexpr Words Bikes{"car-front", "THE COLLECTION", "BIKES", "MOTORCYCLE SHOWROOM", Inspect, "Buy bike"};
constexpr Words Clothing{"shirt",
                         "SUNGLASSES & OUTFITS",
                         "STYLES",
                         "TRY IT ON",
                         "Delivered to your wardrobe. Wear anytime — no ads.",
                         "Buy & send home"};
constexpr Words Plot{
    "home",    "AVAILABLE PROPERTY", "PLOTS", "RESIDENTIAL PROPERTY", "Ownership is saved with your progress.",
    "Buy plot"};

const Words& WordsOf(const CityPoint& shop)
{
    switch (shop.kind) {
    case CityPointKind::Bikes: return Bikes;
    case CityPointKind::Clothing: return Clothing;
    case CityPointKind::Plot: return Plot;
    default: return Cars;
    }
}

/// It has only what its owners may collect.
bool Collects(const CityPoint& shop) { return shop.kind == CityPointKind::Cars && shop.offers.empty(); }

int Band(std::int32_t price) { return price < Middling ? 1 : price < Costly ? 2 : 3; }

std::string Facts(const Vehicles::VehicleProfile& profile)
{
    const auto whole = [](float value) { return std::to_string(std::lrint(value)); };
    const char* drive = profile.drive == VehicleDrive::Front  ? "Front"
                        : profile.drive == VehicleDrive::Rear ? "Rear"
                                                              : "All";
    return whole(profile.peakPowerKw) + " kW   /   " + whole(profile.peakTorqueNm) + " Nm   /   " + drive + " drive";
}

void Place(Ui::Box& box, const Area& at)
{
    box.anchorLow = at.low;
    box.anchorHigh = at.high;
}

}

void CityCommerceView::Show(const CityPoint& shop, std::vector<const CityOffer*> available)
{
    point = &shop;
    offers = std::move(available);
    current = nullptr;
    root->object.SetActive(true);

    const Words& words = WordsOf(shop);
    const bool collects = Collects(shop);
    const bool ownSign = shop.kind == CityPointKind::Bikes && !shop.offers.empty();
    const Ui::SpriteRef sign = ownSign ? pictures.Of(shop.offers.front().preview) : nullptr;
    headerIcon->sprite = sign ? sign : Icon(words.icon);
    heading->text = shop.title;
    collectionLabel->text = collects ? "YOUR VEHICLES" : words.collection;
    count->text = collects ? "COLLECT AN OWNED VEHICLE" : std::string(words.noun) + "  /  PREVIEW BEFORE YOU BUY";
    ShowTabs();
    ShowRows();
    const bool filtered = shop.kind == CityPointKind::Clothing || (shop.kind == CityPointKind::Cars && !collects);
    filters->object.SetActive(filtered);
    Place(*listPane, {{0.04f, 0.035f}, {0.96f, filtered ? 0.765f : 0.88f}});

    openedAt = root->Clock().Unscaled();
    appearing = true;
    arrangedFor = {};
    Filter(0);
    UpdateLayout();
}

void CityCommerceView::Hide()
{
    Ui::Focus& focus = Ui::Screens::Of(root->world).focus;
    if (focus.Below(root->object)) focus.Set(nullptr);
    root->object.SetActive(false);
    point = nullptr;
    current = nullptr;
    offers.clear();
    for (Row& row : rows) row.offer = nullptr;
    pictures.Forget();
}

void CityCommerceView::ShowTabs()
{
    static constexpr const char *Prices[] = {"All", "Budget", "Mid", "Premium"},
                                *Wear[] = {"All", "Sunglasses", "Outfits"};
    const bool clothes = point->kind == CityPointKind::Clothing;
    const std::span<const char* const> names = clothes ? std::span<const char* const>(Wear) : Prices;
    const float width = 1 / float(names.size());
    for (std::size_t i = 0; i < tabs.size(); i++) {
        tabs[i]->object.SetActive(i < names.size());
        if (i >= names.size()) continue;
        Place(tabs[i]->box, {{float(i) * width, 0}, {float(i + 1) * width - 0.012f, 1}});
        tabs[i]->object.Below<Label>(true)->text = names[i];
        tabs[i]->object.name = !clothes && i == 2 ? "Mid-range" : names[i];
    }
}

void CityCommerceView::ShowRows()
{
    while (rows.size() < offers.size()) AddRow();
    for (std::size_t i = 0; i < rows.size(); i++) {
        Row& row = rows[i];
        row.offer = i < offers.size() ? offers[i] : nullptr;
        row.button->object.SetActive(row.offer);
        if (!row.offer) continue;
        row.button->object.name = "Offer " + row.offer->id;
        row.title->text = row.offer->title;
        ShowPicture(*row.thumbnail, row.offer);
    }
}

void CityCommerceView::ShowPicture(Picture& picture, const CityOffer* offer)
{
    const bool collected = offer && point->IsCollectionOnly(*offer);
    const Ui::SpriteRef photo = offer && !collected ? pictures.Of(offer->preview) : nullptr;
    picture.sprite = photo ? photo : Icon(WordsOf(*point).icon);
    picture.colour = photo ? Colour{1, 1, 1, 1} : Accent;
}

bool CityCommerceView::Passes(const CityOffer& offer) const
{
    if (filter == 0) return true;
    if (point->kind != CityPointKind::Clothing) return Band(offer.price) == filter;
    return filter == 1 ? !offer.eyewearId.empty() : filter == 2 && !offer.outfitId.empty();
}

void CityCommerceView::Filter(int tab)
{
    filter = tab;
    const CityOffer *first = nullptr, *chosen = current;
    bool hidden = false;
    for (const Row& row : rows) {
        const bool passes = row.offer && Passes(*row.offer);
        row.button->object.SetActive(passes);
        if (passes && !first) first = row.offer;
        if (!passes && row.offer && row.offer == chosen) hidden = true;
    }
    for (std::size_t i = 0; i < tabs.size(); i++) tabs[i]->target->colour = int(i) == filter ? Selected : RowColour;
    scroll->SetPlace(0);
    LinkControls();
    if (hidden && first) does.select(first->id);
}

void CityCommerceView::Refresh(const CityWallet& wallet, const CityOffer* chosen, const std::string& message)
{
    current = chosen;
    funds->text = Coins(wallet.data.coins);
    for (const Row& row : rows) {
        if (!row.offer) continue;
        const bool owned = wallet.Owns(row.offer->id), isChosen = row.offer == chosen;
        row.cost->text = !owned ? Coins(row.offer->price) : row.offer->HasVehicle() ? "OWNED  /  COLLECT" : "OWNED";
        row.cost->colour = isChosen ? Accent : Muted;
        row.back->colour = isChosen ? Selected : RowColour;
    }
    ShowDetail();
    ShowDeal(wallet, message);
    LinkControls();
}

void CityCommerceView::ShowDetail()
{
    const Words& words = WordsOf(*point);
    ShowPicture(*preview, current);
    model->text = current ? current->title : "Choose an item";
    const bool named = current && !Text::Blank(current->category);
    category->text = named ? Text::Upper(current->category) : words.category;
    const auto profile = current ? current->Profile(root->world) : Asset<Vehicles::VehicleProfile>();
    specifications->text = profile ? Facts(*profile) : words.facts;
}

/// What it costs, and what the button would do.
void CityCommerceView::ShowDeal(const CityWallet& wallet, const std::string& message)
{
    const bool owned = current && wallet.Owns(current->id), vehicle = current && current->HasVehicle();
    const bool wearable = current && current->Wearable(), affordable = current && wallet.data.coins >= current->price;
    price->text = !current ? "" : owned ? "OWNED" : Coins(current->price);
    confirm->SetUsable(owned ? vehicle : affordable);
    actionLabel->text = !current     ? "Select an item"
                        : owned      ? vehicle    ? "Collect vehicle"
                                       : wearable ? "In your wardrobe"
                                                  : "Owned"
                        : affordable ? WordsOf(*point).buy
                                     : "Not enough coins";
    actionIcon->sprite = Icon(owned ? "check" : "shopping-cart");
    status->text = !message.empty() ? message
                   : !owned         ? "Previewing only — coins are spent when you buy."
                   : vehicle        ? "Your vehicle can be collected outside."
                   : wearable       ? "Delivered to your home wardrobe. Wear anytime — no ads."
                                    : "You own this item. Leave the shop whenever you like.";
}

void CityCommerceView::UpdateLayout()
{
    if (appearing) {
        const float t = float(Hold((root->Clock().Unscaled() - openedAt) / Appears, 0., 1.)), left = 1 - t;
        const float shown = 1 - left * left * left;
        appearance->alpha = shown;
        window->position = Vec2{0, -Rises * (1 - shown)};
        appearing = t < 1;
    }
    RevealFocus();
    const Vec2 screen = Ui::Screens::Of(root->world).Size();
    if (screen == arrangedFor) return;
    arrangedFor = screen;
    const bool upright = screen.y > screen.x;
    Place(*header, {{0, 0.855f}, {1, 1}});
    Place(*listShell, {{0, 0.18f}, {upright ? 0.46f : 0.335f, 0.825f}});
    Place(*stage, {{upright ? 0.47f : 0.36f, upright ? 0.48f : 0.38f}, {0.985f, 0.85f}});
    Place(*detailPane, {{upright ? 0.48f : 0.38f, 0.18f}, {1, upright ? 0.46f : 0.37f}});
}

Area CityCommerceView::Stage() const
{
    const auto corners = stage->Corners();
    const Vec2 screen = Ui::Screens::Of(root->world).Size();
    return {corners[0] / screen, corners[2] / screen};
}

Ui::Control* CityCommerceView::FirstAction() const
{
    for (const Row& row : rows)
        if (row.button->object.IsActive()) return row.button.Get();
    return confirm.Get();
}

/// From the goods on downwards, and round.
void CityCommerceView::LinkControls()
{
    std::vector<Ui::Control*> order;
    for (const Row& row : rows)
        if (row.button->object.IsActive()) order.push_back(row.button.Get());
    if (confirm->Usable()) order.push_back(confirm.Get());
    order.push_back(leave.Get());
    if (filters->object.IsActive())
        for (const auto& tab : tabs)
            if (tab->object.IsActive()) order.push_back(tab.Get());
    for (std::size_t i = 0; i < order.size(); i++) {
        Ui::Control* next = order[(i + 1) % order.size()];
        order[i]->down = next;
        next->up = order[i];
    }
}

/// The list follows whoever goes through it with keys.
void CityCommerceView::RevealFocus()
{
    const bool moved = focus.Follow(root->object);
    Ui::Control* on = focus.On();
    if (moved && on && on->object.Parent() == &scroll->content->object) scroll->Reveal(on->box);
}

}
