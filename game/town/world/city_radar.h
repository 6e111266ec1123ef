#pragma once

#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "game/town/world/city_map_graphic.h"
#include "game/town/world/city_map_parts.h"
#include "game/town/world/city_radar_layout.h"

namespace KelboGame::Town {

class CityNavigation;

/// The round map in the corner. It turns with the player, reaches farther the faster he drives, and says where to turn.
class CityRadar final : public Engine::Component {
public:
    void Initialize(CityNavigation& navigation);
    void RefreshLabels();
    bool Shows() const { return safe && safe->object.IsActive(); }
    float Range() const;    // metres to the rim

    static constexpr int Order = 130;
    void LateFrame() override;

private:
    void BuildDisc(Engine::Ui::Box& on);
    void BuildReadout(Engine::Ui::Box& on);
    void Turn(float heading);
    void PlacePlaces(Engine::Vec2 centre, const Engine::Pose2& turned);

    Engine::Ref<CityNavigation> navigation;
    std::optional<CityRadarLayout> layout;
    float scale = 0.95f;    // canvas units a metre

    Engine::Ref<Engine::Ui::Box> safe, turning, north, readout;
    Engine::Ref<Engine::Ui::TextureView> atlas;
    Engine::Ref<CityMapGraphic> route;
    CityMapPins pins;
    Engine::Ref<Engine::Ui::Picture> destination, turn;
    Engine::Ref<Engine::Ui::Label> street, instruction, distance;
    std::string turnShown;

public:
    FIELDS(CityRadar, Shows, Range)
};

}
