#include "engine/ui/canvas.h"
#include "engine/ui/column.h"
#include "game/character/third_person_motor.h"
#include "game/character/touch_disc.h"
#include "game/town/dashboard_parts.h"
#include "game/town/owned/own_vehicles.h"
#include "game/town/world/city_map_input.h"
#include "game/town/world/city_map_view.h"
#include "game/town/world/city_navigation.h"
#include "game/ui/layers.h"

/// How the large map is laid out.
namespace KelboGame::Town {

using namespace Engine;

namespace {

constexpr Colour Ground{0.105f, 0.14f, 0.14f, 1}, Lines{0.72f, 0.79f, 0.77f, 0.7f};
constexpr Colour ButtonColour{0.14f, 0.18f, 0.19f, 0.96f}, GoColour{0.18f, 0.37f, 0.32f, 1};
constexpr Colour FilterColour{0.12f, 0.16f, 0.17f, 1}, ChosenFilter{0.24f, 0.38f, 0.33f, 1};
constexpr Colour DistrictColour{0.96f, 0.98f, 0.97f, 0.9f}, Black{0, 0, 0, 1};
constexpr Vec2 LeftMiddle{0, 0.5f}, RightMiddle{1, 0.5f};
constexpr float HeaderHeight = 62, FooterHeight = 76, UprightFooter = 130;
constexpr float ListWidth = 304, Margin = 8, RowHeight = 58, RowGap = 4;
constexpr float FiltersHeight = 46, FiltersWidth = 288;
const CityMapLocation ParkedCar{"", "Parked car", "Parked", "car-front", {}};
constexpr float StreetFrom = 720;    // a narrower header has no room for it

struct Filter {
    const char *label, *icon, *category;
};
constexpr Filter Filters[] = {{"All locations", "map", ""},         {"Fuel", "fuel", "Fuel"},
                              {"Services", "wrench", "Services"},   {"Showrooms", "car-front", "Showrooms"},
                              {"Activities", "flag", "Activities"}, {"Properties", "land-plot", "Properties"},
                              {"Shopping", "shirt", "Shopping"}};

constexpr std::pair<const char*, Vec2> Districts[] = {
    {"KELBO NEIGHBOURHOOD", {0, 70}}, {"EAST MARKET", {260, 100}},     {"WEST GARDENS", {-340, 150}},
    {"NORTH DISTRICT", {-150, 350}},  {"SOUTH APPROACH", {200, -300}}, {"RACING CIRCUIT", {-84, -135}}};

}

void CityMapView::Initialize(CityNavigation& to)
{
    navigation = to;
    ui.emplace(to.art);
    ui->Hint = [this](std::string_view text) { tooltip->text = std::string(text); };
    auto& canvas = object.Add<Ui::Canvas>();
    canvas.order = Layer::Map;
    canvas.box.New("City map").Fill().Add<Ui::Picture>().colour = MapInk;    // behind a notch, too
    safe = canvas.box.New("Safe area").Fill();
    safe->Add<Character::TouchSafeArea>();
    safe->Add<Ui::Handheld>().reach = 0;    // what lies beside a pin is the map
    BuildMap();
    BuildHeader();
    BuildPlaces();
    BuildFooter();
    SetFilter(0);
    object.SetActive(false);
}

Ui::Label& CityMapView::Text(Ui::Box& on, std::string_view text, Vec2 at, Vec2 size, float letters,
                             const Colour& colour)
{
    auto& label = ui->Text(on, text, {0, 0, size.x, size.y}, {letters, colour});
    label.box.Pin(LeftMiddle, at, size);
    label.wraps = false;
    return label;
}

Ui::Button& CityMapView::Pressable(Ui::Picture& panel, Action press)
{
    panel.touchable = true;
    auto& button = panel.box.Add<Ui::Button>();
    button.target = panel;
    button.clicked = std::move(press);
    return button;
}

Ui::Button& CityMapView::Button(Ui::Box& on, const char* name, const char* icon, Vec2 anchor, Vec2 at, Vec2 size,
                                Action press)
{
    auto& button = ui->Button(on, name, {0, 0, size.x, size.y}, std::move(press), ButtonColour, icon);
    button.box.Pin(anchor, at, size);
    button.box.pivot = Middle;
    return button;
}

void CityMapView::BuildHeader()
{
    header = safe->New("Map header");
    Text(*header, "CITY MAP", {26, 0}, {260, 40}, 24, MapWhite).bold = true;
    street = Text(*header, "", {}, {340, 28}, 17, MapMuted);
    street->box.Pin(Middle, {}, {340, 28});
    street->align = Middle;
    Button(*header, "Close map", "x", RightMiddle, {-34, 0}, {44, 44}, [this] { navigation->CloseMap(); });
}

// The list.

void CityMapView::BuildPlaces()
{
    sidebar = safe->New("Locations");
    Ui::Box& content = ui->Scroll(*sidebar, "Location list", {0, 0, ListWidth, 100});
    Ui::Box &window = *content.Outer(), &frame = *window.Outer();
    window.Fill();
    content.anchorHigh = Vec2{1, 1};
    content.extra = Vec2{0, 100};
    content.Get<Ui::Column>()->spacing = RowGap;
    list = frame.Get<Ui::ScrollView>();
    list->wheelStep = 30;
    for (std::size_t i = 0; i < navigation->data->locations.size(); i++) BuildRow(content, i);

    Ui::Box& bar = sidebar->New("Location categories");
    for (std::size_t i = 0; i < std::size(Filters); i++) {
        auto& filter =
            Button(bar, Filters[i].label, Filters[i].icon, Middle, {}, {38, 42}, [this, i] { SetFilter(i); });
        filter.object.Below<Ui::Picture>(true)->box.Pin(Middle, {}, {24, 24});
        filters.emplace_back(filter);
    }
}

void CityMapView::BuildRow(Ui::Box& content, std::size_t index)
{
    const CityMapLocation& place = navigation->data->locations[index];
    auto& panel = ui->Panel(ui->Row(content, place.title, ListWidth - 24, RowHeight), place.title, {}, ButtonColour,
                            DeviceUI::Rounded);
    panel.box.Fill();
    Sign(panel.box, place.icon, {}, {24, 24}, CategoryColour(place.category)).box.Pin(LeftMiddle, {10, 0}, {24, 24});
    Text(panel.box, place.title, {46, 10}, {}, 17, MapWhite);
    auto& distance = Text(panel.box, place.category, {46, -13}, {}, 14, MapMuted);
    for (const auto& child : panel.object.Children())
        if (auto* label = child->Get<Ui::Label>()) {    // as wide as the row
            label->box.anchorHigh = RightMiddle;
            label->box.extra = Vec2{-46 - Margin, 24};
        }
    rows.push_back({Pressable(panel, [this, index] { Choose(index); }), distance});
}

void CityMapView::SetFilter(std::size_t index)
{
    const auto& places = navigation->data->locations;
    for (std::size_t i = 0; i < places.size(); i++)
        rows[i].button->box.Outer()->object.SetActive(index == 0 || places[i].category == Filters[index].category);
    for (std::size_t i = 0; i < filters.size(); i++)
        filters[i]->target->colour = i == index ? ChosenFilter : FilterColour;
    list->Glide(0);
    list->SetPlace(0);
}

/// In two rows where one would be too narrow for fingertips.
void CityMapView::ArrangeFilters()
{
    const std::size_t lines = safe->OnCanvas()->Scale() > UsualFit.For(Ui::Screens::Of(world).Size()) ? 2 : 1;
    const std::size_t across = (filters.size() + lines - 1) / lines;
    const float step = FiltersWidth / float(across), height = FiltersHeight * float(lines);
    filters.front()->box.Outer()->Pin({0.5f, 1}, {}, {FiltersWidth, height});
    for (std::size_t i = 0; i < filters.size(); i++)
        filters[i]->box.Pin({0, 1}, {step * float(i % across), -FiltersHeight * float(i / across) - 2}, {step - 3, 42});
    list->object.Get<Ui::Box>()->Fill().SetOffsets({12, Margin}, {-12, -height - 10});
}

// The map.

void CityMapView::BuildMap()
{
    auto& ground = ui->Panel(*safe, "Map viewport", {}, Ground);
    ground.touchable = true;
    viewport = ground.box;
    viewport->Add<Ui::Clip>();
    viewport->Add<CityMapInput>().view = *this;
    atlas = Centred(*viewport, "City atlas", Middle, {}, {1, 1}).Add<Ui::TextureView>();
    atlas->touchable = false;
    route = viewport->New("Road navigation route").Fill().Add<CityMapGraphic>();
    route->navigation = navigation;
    route->touchable = false;
    Ui::Box& places = viewport->New("Places").Fill();
    own = world.First<OwnVehicles>();
    if (own) cars.Build(places, std::vector(own->familyVehicles.size(), ParkedCar), CarSign, Lines);
    pins.Build(places, navigation->data->locations, 32, Lines);
    for (std::size_t i = 0; i < pins.Count(); i++) {
        const CityMapLocation& place = navigation->data->locations[i];
        Pressable(pins.DiscOf(i), [this, &place] {
            if (viewport->Get<CityMapInput>()->TakesTaps()) navigation->SetDestination(place);
        });
        ui->AddHint(pins.DiscOf(i).box, place.title);
    }
    for (const auto& [name, at] : Districts) {
        auto& label = Words(*viewport, name, {}, {240, 30}, 14, true);
        label.text = name;
        label.colour = DistrictColour;
        label.box.Add<Ui::Outline>().colour = Black;
        districts.push_back({label, at});
    }
    destination = Sign(*viewport, "map-pin", {}, {38, 38}, MapGold);
    destination->box.Add<Ui::Outline>().colour = Black;
    player = Centred(*viewport, "Player", Middle, {}, {28, 31});
    player->Add<MapArrow>().touchable = false;
    BuildTools();
}

void CityMapView::BuildTools()
{
    const struct {
        const char *name, *icon;
        Action press;
    } tools[] = {{"Zoom in", "plus", [this] { Zoom(ButtonZoom); }},
                 {"Zoom out", "minus", [this] { Zoom(1 / ButtonZoom); }},
                 {"Find player", "locate-fixed", [this] { FindPlayer(); }},
                 {"Whole city", "map", [this] { ShowAll(); }}};
    float y = -39;
    for (const auto& tool : tools) {
        Button(*viewport, tool.name, tool.icon, {1, 1}, {-32, y}, {42, 42}, tool.press);
        y -= 48;
    }
    auto& north = Words(*viewport, "North", {}, {24, 30}, 17, true);
    north.text = "N";
    north.box.Pin({0, 1}, {10, -9}, {24, 30});
    auto& bar = ui->Panel(*viewport, "Scale", {}, MapWhite);
    bar.box.Pin({0, 0}, {15, 15}, {ScaleBar, 2});
    bar.box.Add<Ui::DropShadow>();
    scaleText = Words(*viewport, "Scale text", {}, {ScaleBar, 20}, 14);
    scaleText->box.Pin({0, 0}, {15, 19}, {ScaleBar, 20});
    tooltip = Words(*viewport, "Hint", {}, {310, 28}, 17);
    tooltip->box.Pin({0.5f, 0}, {0, 10}, {310, 28});
}

void CityMapView::BuildFooter()
{
    footer = safe->New("Route summary");
    title = Text(*footer, "", {}, {}, 21, MapWhite);
    title->bold = true;
    detail = Text(*footer, "", {}, {}, 16, MapMuted);
    auto& panel = ui->Panel(*footer, "Start navigation", {}, GoColour, DeviceUI::Rounded);
    Sign(panel.box, "route", {-55, 0}, {22, 22});
    Words(panel.box, "Navigate", {17, 0}, {110, 30}, 18, true).text = "Navigate";
    go = Pressable(panel, [this] { navigation->CloseMap(); });
    clear = Button(*footer, "Clear route", "x", RightMiddle, {}, {46, 46}, [this] { navigation->ClearRoute(); });
}

/// On an upright screen the list lies below the map, else beside it.
void CityMapView::Arrange(Vec2 room)
{
    arranged = room;
    const bool upright = room.x < room.y;
    const float low = upright ? UprightFooter : FooterHeight, between = room.y - low - HeaderHeight;
    header->Pin({0.5f, 1}, {}, {room.x, HeaderHeight});
    street->object.SetActive(room.x > StreetFrom);
    footer->Pin({0.5f, 0}, {}, {room.x, low});
    const Vec2 places = upright ? Vec2{room.x - 2 * Margin, 0.32f * between} : Vec2{ListWidth, between};
    sidebar->Pin({}, {Margin, low}, places);
    ArrangeFilters();
    const Vec2 corner = upright ? Vec2{Margin, low + places.y} : Vec2{ListWidth + 20, low};
    viewport->Pin({}, corner, {room.x - corner.x - (upright ? Margin : 12), room.y - corner.y - HeaderHeight - Margin});
    viewport->MovePivot(Middle);

    const float width = room.x - (upright ? 48 : 294), buttons = upright ? -35 : 0;
    title->box.Pin(LeftMiddle, {24, upright ? 40.f : 15.f}, {width, 28});
    detail->box.Pin(LeftMiddle, {24, upright ? 12.f : -14.f}, {width, 24});
    const auto place = [buttons](Ui::Button& button, float x, Vec2 size) {
        button.box.Pin(RightMiddle, {x, buttons}, size);
        button.box.pivot = Middle;
    };
    place(*go, -109, {166, 46});
    place(*clear, -224, {46, 46});
}

}
