#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "game/town/dashboard_parts.h"
#include "game/town/world/city_map_graphic.h"
#include "game/town/world/city_map_parts.h"

namespace KelboGame::Town {

class CityNavigation;
class OwnVehicles;

/// The large map, over the whole screen: the town to drag and zoom, a list of its places, and the way to the chosen one.
class CityMapView final : public Engine::Component {
public:
    void Initialize(CityNavigation& navigation);
    void ShowMap(bool open);
    void RefreshLabels();

    // What fingers, wheel and sticks do to it; places in pixels.
    void Pan(Engine::Vec2 pixels);
    void Zoom(float by);                     // the middle stays
    void Zoom(float by, Engine::Vec2 at);    // what lies there stays
    void PlaceWaypoint(Engine::Vec2 at);     // nothing beyond the map's edge
    float FullScale() const;                 // canvas units a metre

    Engine::Vec2 Centre() const { return mapCenter; }
    float Zoomed() const { return zoom; }
    void SetFilter(std::size_t index);    // 0: all places
    static Engine::Ui::Picture& Icon(Engine::Ui::Box& parent, const std::string& id, Engine::Vec2 size, Engine::Vec2 at,
                                     const Engine::Colour& colour)
    {
        return Sign(parent, id, at, size, colour);
    }

    static constexpr int Order = 130;
    void LateFrame() override;

private:
    using Action = std::function<void()>;
    static constexpr Engine::Ui::Fit UsualFit{{1280, 720}, 0.5f, 0};
    static constexpr float ScaleBar = 100, CarSign = 28, ButtonZoom = 1.4f;    // canvas units; times

    // city_map_view.cpp
    void Choose(std::size_t place);
    void FindPlayer();
    void ShowAll();
    void Steer(float seconds);
    void FollowFocus();
    void Update();
    PinRoom UpdatePins(float scale);
    void ShowCars(float scale, PinRoom& room);
    void Clamp();
    std::optional<Engine::Vec2> OnMap(Engine::Vec2 pixels) const;    // from the middle, in canvas units

    // city_map_view_screen.cpp
    void BuildHeader();
    void BuildPlaces();
    void BuildRow(Engine::Ui::Box& content, std::size_t place);
    void BuildMap();
    void BuildTools();
    void BuildFooter();
    void Arrange(Engine::Vec2 room);
    void ArrangeFilters();
    Engine::Ui::Label& Text(Engine::Ui::Box& on, std::string_view text, Engine::Vec2 at, Engine::Vec2 size,
                            float letters, const Engine::Colour& colour);    // beginning there, from the left middle
    Engine::Ui::Button& Button(Engine::Ui::Box& on, const char* name, const char* icon, Engine::Vec2 anchor,
                               Engine::Vec2 at, Engine::Vec2 size, Action press);
    Engine::Ui::Button& Pressable(Engine::Ui::Picture& panel, Action press);

    Engine::Ref<CityNavigation> navigation;
    Engine::Ref<OwnVehicles> own;
    std::optional<DeviceUI> ui;
    Engine::Vec2 mapCenter;    // metres
    float zoom = 1;
    bool byCross = false;     // opened with the gamepad's: it goes on in the list
    Engine::Vec2 arranged;    // for this room

    Engine::Ref<Engine::Ui::Box> safe, header, sidebar, viewport, footer;
    Engine::Ref<Engine::Ui::TextureView> atlas;
    Engine::Ref<CityMapGraphic> route;
    CityMapPins pins, cars;    // the latter where he left the family's
    Engine::Ref<Engine::Ui::Box> player;
    Engine::Ref<Engine::Ui::Picture> destination;
    std::string destinationShown;
    struct District {
        Engine::Ref<Engine::Ui::Label> label;
        Engine::Vec2 at;    // metres
    };
    std::vector<District> districts;

    struct Row {
        Engine::Ref<Engine::Ui::Button> button;
        Engine::Ref<Engine::Ui::Label> distance;
    };
    std::vector<Row> rows;
    std::vector<Engine::Ref<Engine::Ui::Button>> filters;
    Engine::Ref<Engine::Ui::ScrollView> list;

    Engine::Ref<Engine::Ui::Label> street, title, detail, scaleText, tooltip;
    Engine::Ref<Engine::Ui::Button> go, clear;

public:
    FIELDS(CityMapView, Centre, Zoomed)
};

}
