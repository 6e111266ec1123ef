#include "game/festival/cracker_shop_view.h"

#include "engine/ui/canvas.h"
#include "game/base/creator_edition.h"
#include "game/character/touch_disc.h"
#include "game/festival/cracker_commerce.h"
#include "game/town/city_wallet.h"
#include "game/ui/layers.h"

namespace KelboGame::Festival {

using namespace Engine;

namespace {

constexpr Vec2 Screen{1280, 720};    // canvas units
constexpr double Appears = 0.16;     // seconds
constexpr float Smallest = 0.96f;    // from that size on
constexpr double Told = 4;           // seconds

constexpr Colour White{1, 1, 1, 1}, Backdrop{0.09f, 0.055f, 0.14f, 0.97f}, Header{0.34f, 0.2f, 0.57f, 1};
constexpr Colour Subtitle{0.88f, 0.81f, 1, 1}, Gold{1, 0.83f, 0.36f, 1}, Footer{0.85f, 0.78f, 0.94f, 1};
constexpr Colour Leaves{0.2f, 0.12f, 0.32f, 1}, Pages{0.28f, 0.19f, 0.39f, 1}, Opens{0.39f, 0.22f, 0.67f, 1};
constexpr Colour Chosen{0.54f, 0.35f, 0.79f, 1}, Other{0.21f, 0.15f, 0.3f, 1};
constexpr Colour Paper{0.97f, 0.95f, 1, 1}, Ink{0.19f, 0.12f, 0.28f, 1}, Owned{0.44f, 0.35f, 0.51f, 1};
constexpr Colour Buys{0.43f, 0.25f, 0.68f, 1}, Watches{0.19f, 0.48f, 0.35f, 1};

constexpr const char* Usual = "Outside, you find your purchases under Firecrackers.";

constexpr CrackerCategory Filters[] = {
    CrackerCategory::Fountains,       CrackerCategory::Spinners, CrackerCategory::Rockets, CrackerCategory::SkyShots,
    CrackerCategory::PeacockSkyshots, CrackerCategory::Crackers, CrackerCategory::Chains,  CrackerCategory::Bees};

}

CrackerShopView::CrackerShopView(Object& owner, const CrackerCommerce& shop, const ImportedFireworkLibrary& library,
                                 Actions actions)
    : shop(shop), library(library), does(std::move(actions)), kit(owner.world.First<DeviceArt>())
{
    auto& canvas = owner.world.Create("Radodo shop UI", &owner).Add<Ui::Canvas>();
    canvas.order = Layer::Festival;
    canvas.fit = Ui::Fit::Expand(Screen.x, Screen.y);
    BuildPrompt(canvas.box);
    root = canvas.box.New("Shop").Fill();
    appearance = root->Add<Ui::Fade>();
    auto& back = root->Add<Ui::Picture>();
    back.colour = Backdrop;    // also beside the surface, on a wide screen
    surface = root->New("Shop surface").Pin({0.5f, 0.5f}, {}, Screen);
    surface->Add<Ui::Spread>();
    BuildHeader();
    BuildFilters();
    for (std::size_t i = 0; i < cards.size(); i++)
        BuildCard(cards[i], {222 + 342 * float(i % 3), 138 + 230 * float(i / 3), 326, 215});
    BuildPaging();
    root->object.SetActive(false);
}

void CrackerShopView::BuildPrompt(Box& screen)
{
    constexpr Vec2 Size{310, 62};
    auto& safe = screen.New("Safe area").Fill();
    safe.Add<Character::TouchSafeArea>();
    Box& place = safe.New("Browse Radodo stall").Pin({1, 0.5f}, {-20, -114}, Size);    // where other shops have theirs
    prompt = kit.Button(place, "Open Radodo shop", {0, 0, Size.x, Size.y}, does.open, Opens);
    prompt->offered = true;
    prompt->object.SetActive(false);
}

void CrackerShopView::BuildHeader()
{
    kit.Panel(*surface, "Shop header", {28, 26, 1224, 92}, Header, kit.Rounded);
    kit.Text(*surface, "RADODO FIRECRACKERS", {52, 37, 750, 42}, {31, White, true});
    kit.Text(*surface, "Buy at the stall • Place and light outside", {52, 82, 780, 25}, {17, Subtitle});
    balance = kit.Text(*surface, "Balance", {916, 48, 200, 40}, {22, Gold, true});
    kit.Button(*surface, "Close", {1134, 45, 92, 52}, does.close, Leaves);
}

void CrackerShopView::BuildFilters()
{
    const auto add = [this](const std::string& name, std::optional<CrackerCategory> shows) {
        const Place place{30, 138 + 56 * float(filters.size()), 168, 48};
        auto& button = kit.Button(
            *surface, name, place, [this, shows] { Choose(shows); }, Other);
        kit.LabelOf(button).least = 13;
        filters.push_back({shows, button});
    };
    add("All", {});
    for (const CrackerCategory one : Filters) add(CrackerCatalog::CategoryName(one), one);
}

void CrackerShopView::BuildCard(Card& card, const Place& place)
{
    card.box = kit.Panel(*surface, "Card", place, Paper, kit.Rounded).box;
    card.picture = kit.Panel(*card.box, "Picture", {}, White);
    card.picture->radius = 6;
    card.name = kit.Text(*card.box, "Name", {}, {23, Ink, true, {0, 0.5f}, 16});
    card.owned = kit.Text(*card.box, "Owned", {}, {17, Owned});
    const auto button = [this, &card](const char* name, const Place& at, const auto& action, const Colour& colour) {
        return Ref(kit.Button(
            *card.box, name, at, [&card, &action] { action(*card.product); }, colour));
    };
    card.buy = button("Buy", {14, 105, 298, 45}, does.buy, Buys);
    card.watch = button("Watch", {14, 157, 298, 45}, does.watch, Watches);
}

void CrackerShopView::BuildPaging()
{
    previous = kit.Button(
        *surface, "Previous", {232, 620, 180, 48}, [this] { Turn(-1); }, Pages);
    pages = kit.Text(*surface, "Page", {670, 628, 150, 32}, {20, White, true});
    next = kit.Button(
        *surface, "Next", {1036, 620, 180, 48}, [this] { Turn(1); }, Pages);
    footer = kit.Text(*surface, Usual, {310, 680, 890, 24}, {17, Footer});
    footer->object.name = "Word";
}

/// Where there is nothing to watch, the picture has its room.
void CrackerShopView::Arrange(Card& card)
{
    const auto place = [](Ref<Box> box, const Place& at) { box->Pin({0, 1}, {at.x, -at.y}, {at.w, at.h}); };
    place(card.picture->box, ads ? Place{16, 10, 82, 82} : Place{14, 12, 124, 124});
    place(card.name->box, ads ? Place{108, 16, 204, 35} : Place{152, 20, 160, 62});
    place(card.owned->box, ads ? Place{108, 56, 204, 25} : Place{152, 92, 160, 25});
    place(card.buy->box, ads ? Place{14, 105, 298, 45} : Place{14, 156, 298, 45});
    card.name->wraps = !ads;
    card.watch->object.SetActive(ads);
}

void CrackerShopView::Show(bool advertisements)
{
    ads = advertisements;
    for (Card& card : cards) Arrange(card);
    thumbnails.emplace();
    root->object.SetActive(true);
    openedAt = root->Clock().Unscaled();
    Refresh();
    Ui::Screens::Of(root->world).focus.Set(cards[0].buy.Get());
}

void CrackerShopView::Hide()
{
    Ui::Focus& keys = Ui::Screens::Of(root->world).focus;
    if (keys.Below(root->object)) keys.Set(nullptr);
    root->object.SetActive(false);
    for (Card& card : cards) card.picture->sprite = nullptr;
    thumbnails.reset();
}

void CrackerShopView::Tell(const std::string& message)
{
    footer->text = message;
    footer->colour = Gold;
    toldAt = root->Clock().Unscaled();
}

void CrackerShopView::Tick(bool offers)
{
    if (prompt->object.IsActive() != offers) prompt->object.SetActive(offers);
    if (!root->object.IsActive()) return;
    const float shown = Smooth(Hold01(float((root->Clock().Unscaled() - openedAt) / Appears)));
    appearance->alpha = shown;
    surface->scale = Vec2{1, 1} * Lerp(Smallest, 1, shown);
    focus.Follow(root->object);
    if (root->Clock().Unscaled() < toldAt + Told) return;
    footer->text = Usual;
    footer->colour = Footer;
}

std::vector<const CrackerProduct*> CrackerShopView::Offers() const
{
    auto offers = CrackerCatalog::SaleProducts();
    std::erase_if(offers, [this](const CrackerProduct* one) { return category && one->Category != *category; });
    return offers;
}

void CrackerShopView::Refresh()
{
    const auto offers = Offers();
    const int count = std::max(1, int((offers.size() + cards.size() - 1) / cards.size()));
    page = std::clamp(page, 0, count - 1);
    for (std::size_t i = 0, from = std::size_t(page) * cards.size(); i < cards.size(); i++)
        Fill(cards[i], from + i < offers.size() ? offers[from + i] : nullptr);
    for (const Filter& filter : filters) filter.button->target->colour = filter.category == category ? Chosen : Other;
    balance->text = Town::Coins(shop.Coins());
    pages->text = std::to_string(page + 1) + " / " + std::to_string(count);
    previous->SetUsable(page > 0);
    next->SetUsable(page + 1 < count);
}

void CrackerShopView::Fill(Card& card, const CrackerProduct* product)
{
    card.product = product;
    card.box->object.SetActive(product);
    if (!product) return;
    card.box->object.name = product->Name;
    card.picture->sprite = thumbnails->Of(library, product->Id);
    card.name->text = product->Name;
    card.owned->text = std::to_string(shop.Quantity(product->Id)) + " in bag";
    kit.LabelOf(*card.buy).text = "Buy • " + std::to_string(product->CoinPrice) + " coins";
    card.buy->SetUsable(shop.Coins() >= product->CoinPrice && !shop.RewardPending());
    kit.LabelOf(*card.watch).text = Ads::CreatorEdition::Enabled     ? "Claim bonus +1"
                                    : shop.CanGetRefill(product->Id) ? "Watch ad • Get one more"
                                                                     : "Watch ad • Bonus +1";
    card.watch->SetUsable(shop.AdAvailable(product->Id) && !shop.RewardPending());
}

void CrackerShopView::Choose(std::optional<CrackerCategory> next)
{
    category = next;
    page = 0;
    Refresh();
}

void CrackerShopView::Turn(int by)
{
    page += by;
    Refresh();
}

}
