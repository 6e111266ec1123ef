#include "game/town/services/fuel_service_view.h"

#include "engine/data/text.h"
#include "game/character/touch_disc.h"
#include "game/town/city_wallet.h"
#include "game/town/dashboard_parts.h"
#include "game/ui/arcade_panel.h"
#include "game/ui/layers.h"
#include "game/vehicles/city_vehicle.h"

namespace KelboGame::Town {

using namespace Engine;
using Ui::Picture;
using Vehicles::CityVehicle;

namespace {

constexpr Colour Ink{0.045f, 0.05f, 0.065f, 0.94f}, Muted{0.72f, 0.77f, 0.82f, 1}, Accent{1, 0.79f, 0.17f, 1};
constexpr Colour White{1, 1, 1, 1}, Face{0.16f, 0.19f, 0.19f, 1}, Amber{0.98f, 0.7f, 0.28f, 1};
constexpr Colour Groove{0.19f, 0.23f, 0.22f, 1}, Tells{0.32f, 0.88f, 0.96f, 1};
constexpr Vec2 CardSize{640, 336}, StripSize{360, 62};
constexpr float Least = 0.01f, Low = 0.15f, Some = 10;    // units; share of the tank; units of the small order
constexpr float Veil = 0.12f, Margin = 24;                // alpha; units below the card
constexpr float Notch = 300;                              // units round the safe area that may still be screen

std::string Percent(float share) { return std::to_string(std::lrint(share * 100)) + "%"; }

void FillTo(Picture& bar, float share) { bar.box.anchorHigh = Vec2{Hold01(share), 1}; }

}

void FuelServiceView::Build(Object& owner, Ref<DeviceArt> from, Actions actions)
{
    art = from;
    does = std::move(actions);
    canvas = owner.world.Create("Fuel service", &owner).Add<Ui::Canvas>();
    canvas->order = Layer::Fuel;
    safe = canvas->box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    shield = safe->New("Veil").Fill().Add<Picture>();
    shield->box.SetOffsets({-Notch, -Notch}, {Notch, Notch});
    window = safe->New("Fuel purchase").Pin({0.5f, 0}, {}, CardSize);
    window->pivot = Middle;
    window->Add<ArcadePanel>().colour = Ink;
    BuildOffer();
    BuildOrder();
    BuildStrip();
    leave = Action(*safe, "Close", {}, {38, 38}, [this] { does.close(); });
    leave->target->colour = Colour{0.13f, 0.15f, 0.15f, 0.9f};
    closeRect = leave->box;
    Icon(leave->box, "x", {}, 19, White);
    const std::array order{partial, full, confirm, leave};
    for (std::size_t i = 0; i < order.size(); i++) {
        order[i]->down = order[(i + 1) % order.size()];
        order[i]->up = order[(i + order.size() - 1) % order.size()];
    }
    canvas->object.SetActive(false);
}

/// The car, its tank, and what a unit costs.
void FuelServiceView::BuildOffer()
{
    Rule(*window, {-312, 0}, {5, 286}, Accent);
    Icon(*window, "fuel", {-275, 129}, 26, Accent);
    title = Words(*window, "Station", {-135, 129}, {228, 28}, {18, Accent, 0, true});
    title->italic = true;
    details = Words(*window, "Vehicle", {-147, 75}, {270, 64}, {23, White, 0, true});
    details->least = 17;
    amount = Words(*window, "Fuel amount", {-147, 11}, {270, 48}, {34, White});
    amount->markup = true;
    gauge = Rail(*window, "Tank level", {-147, -26}, {270, 9}, Groove);
    rate = Words(*window, "Unit price", {-147, -57}, {270, 36}, {14, Muted});
    message = Words(*window, "Status", {-147, -112}, {270, 56}, {14, Tells});
    message->wraps = true;
}

void FuelServiceView::BuildOrder()
{
    Rule(*window, {4, -9}, {1, 245}, {0.33f, 0.38f, 0.42f, 0.6f});
    Words(*window, "Order label", {136, 129}, {230, 28}, {14, Muted}).text = "QUICK PIT STOP";
    partial = Action(*window, "Add 10", {86, 76}, {116, 48}, [this] { Choose(false); });
    full = Action(*window, "Fill tank", {218, 76}, {116, 48}, [this] { Choose(true); });
    Icon(*window, "wallet", {39, 22}, 20, Muted);
    balance = Words(*window, "Wallet", {174, 22}, {222, 30}, {14, Muted});
    Words(*window, "Total label", {66, -31}, {76, 30}, {14, Muted}).text = "TOTAL";
    total = Words(*window, "Total", {190, -31}, {172, 40}, {29, White, 1});
    total->markup = true;
    confirm = Action(*window, "Confirm refuel", {152, -98}, {248, 56}, [this] { does.refuel(fillTank); });
    confirm->target->colour = Accent;
    confirm->object.Below<Label>(true)->colour = Ink;
}

void FuelServiceView::BuildStrip()
{
    strip = Centred(*safe, "Refuelling progress", {0.5f, 0}, {0, 49}, StripSize);
    strip->Add<Picture>().colour = Ink;
    Icon(*strip, "fuel", {-153, 6}, 21, Accent);
    progressText = Words(*strip, "Refuelling stage", {-7, 6}, {242, 28}, {15, White});
    progressValue = Words(*strip, "Progress value", {150, 6}, {43, 24}, {13, Accent, 1});
    progress = Rail(*strip, "Progress rail", {0, -20}, {328, 3}, {0.23f, 0.28f, 0.27f, 1});
}

Ui::Label& FuelServiceView::Words(Box& parent, std::string_view name, Vec2 at, Vec2 size, const Look& look)
{
    auto& label = Centred(parent, name, Middle, at, size).Add<Label>();
    label.size = look.size;
    label.least = look.size - 2;
    label.colour = look.colour;
    label.align = Vec2{look.align, 0.5f};
    label.bold = look.bold;
    label.wraps = false;
    label.touchable = false;
    return label;
}

Picture& FuelServiceView::Icon(Box& parent, const std::string& id, Vec2 at, float size, const Colour& colour)
{
    auto& icon = Centred(parent, id + " icon", Middle, at, {size, size}).Add<Picture>();
    icon.sprite = art ? art->Icon(id) : DeviceArt::Packaged(id);
    icon.way = Picture::Way::Whole;
    icon.colour = colour;
    icon.touchable = false;
    return icon;
}

Picture& FuelServiceView::Rule(Box& parent, Vec2 at, Vec2 size, const Colour& colour)
{
    auto& rule = Centred(parent, "Divider", Middle, at, size).Add<Picture>();
    rule.colour = colour;
    rule.touchable = false;
    return rule;
}

/// What fills it from the left.
Picture& FuelServiceView::Rail(Box& parent, std::string_view name, Vec2 at, Vec2 size, const Colour& colour)
{
    Picture& rail = Rule(parent, at, size, colour);
    rail.object.name = name;
    auto& fill = rail.box.New("Fill").Fill().Add<Picture>();
    fill.colour = Accent;
    fill.touchable = false;
    return fill;
}

Ui::Button& FuelServiceView::Action(Box& parent, std::string_view name, Vec2 at, Vec2 size, std::function<void()> press)
{
    Box& box = Centred(parent, name, Middle, at, size);
    auto& panel = box.Add<ArcadePanel>();
    panel.colour = Face;
    auto& button = box.Add<Ui::Button>();
    button.target = panel;
    button.clicked = std::move(press);
    Label& label = Words(box, std::string(name) + " label", {}, size - Vec2{16, 4}, {16, White, 0.5f});
    label.least = 12;
    return button;
}

void FuelServiceView::Show(const CityVehicle& car, std::int32_t coins)
{
    fillTank = false;
    canvas->object.SetActive(true);
    Refresh(car, coins);    // until then it is a white sheet
    Ui::Screens::Of(canvas->world).focus.Set(confirm.Get());
}

void FuelServiceView::Hide()
{
    Ui::Focus& focus = Ui::Screens::Of(canvas->world).focus;
    if (focus.Below(canvas->object)) focus.Set(nullptr);
    canvas->object.SetActive(false);
}

void FuelServiceView::Choose(bool tank) { fillTank = tank; }

/// On a wide screen the card leaves the car to be seen, on a narrow one it shrinks.
void FuelServiceView::Arrange(bool refuelling)
{
    focus.Follow(canvas->object);
    window->object.SetActive(!refuelling);
    strip->object.SetActive(refuelling);
    shield->colour = Colour{0, 0, 0, refuelling ? 0 : Veil};
    const Vec2 room = safe->Size(), screen = Ui::Screens::Of(canvas->world).Size();
    const float scale = std::min((room.x - 40) / CardSize.x, 1.f);
    window->scale = Vec2{scale, scale};
    window->position =
        Vec2{screen.x >= screen.y ? std::max((room.x - 700) / 4, 0.f) : 0, CardSize.y / 2 * scale + Margin};
    Box& corner = refuelling ? *safe : *window;
    if (closeRect->object.Parent() != &corner.object) closeRect->object.SetParent(&corner.object, false);
    closeRect->anchorLow = closeRect->anchorHigh = Vec2{1, 1};
    closeRect->position = refuelling ? Vec2{-35, -35} : Vec2{-22, -24};
}

void FuelServiceView::Refresh(const std::string& stage, float share)
{
    Arrange(true);
    progressText->text = stage;
    progressValue->text = Percent(share);
    FillTo(*progress, share);
}

void FuelServiceView::Refresh(const CityVehicle& car, std::int32_t coins)
{
    Arrange(false);
    ShowTank(car);
    const bool electric = car.Electric(), lacks = car.FuelMissing() >= Least;
    partial->object.Below<Label>(true)->text =
        "+ " + Text::Decimal(std::min(car.FuelMissing(), Some), 1, true) + " " + car.FuelUnit();
    full->object.Below<Label>(true)->text = electric ? "Full charge" : "Full tank";
    ShowChoice(*partial, !fillTank, lacks);
    ShowChoice(*full, fillTank, lacks);

    const std::int32_t price = does.price(fillTank);
    balance->text = Coins(coins) + " available";
    total->text = Text::Grouped(price) + " <size=55%>" + (price == 1 ? "coin" : "coins") + "</size>";
    confirm->object.Below<Label>(true)->text = !lacks          ? "Tank full"
                                               : coins < price ? "Insufficient coins"
                                               : electric      ? "Start charging"
                                                               : "Refuel";
    confirm->SetUsable(price > 0 && coins >= price);
}

void FuelServiceView::ShowTank(const CityVehicle& car)
{
    title->text = car.Electric() ? "CHARGING STATION" : "FUEL STATION";
    details->text = car.DisplayName();
    amount->text = Text::Decimal(car.FuelAmount(), 1) + " <size=65%>/ " + Text::Decimal(car.FuelCapacity(), 0) + " " +
                   car.FuelUnit() + "</size>";
    FillTo(*gauge, car.fuelLevel);
    gauge->colour = car.fuelLevel <= Low ? Amber : Accent;
    rate->text = std::to_string(car.FuelUnitPrice()) + " coins / " + car.FuelUnit() + "    |    " +
                 Percent(car.fuelLevel) + " remaining";
}

void FuelServiceView::ShowChoice(Ui::Button& option, bool chosen, bool usable)
{
    option.target->colour = chosen ? Accent : Face;
    option.object.Below<Label>(true)->colour = chosen ? Ink : White;
    option.SetUsable(usable);
}

}
