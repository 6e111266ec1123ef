#pragma once

#include "engine/ui/groups.h"
#include "engine/ui/picture.h"
#include "game/town/world/city_map_data.h"
#include "game/ui/device_ui.h"

/// Of what the radar and the large map are made.
namespace KelboGame::Town {

inline constexpr Engine::Colour MapInk{0.055f, 0.07f, 0.075f, 1}, MapMuted{0.64f, 0.71f, 0.71f, 1};
inline constexpr Engine::Colour MapGold{1, 0.79f, 0.35f, 1}, MapWhite{1, 1, 1, 1};

Engine::Colour CategoryColour(const std::string& category);

/// Of the map's picture only what can be seen: `window` canvas units around `centre`. All else would be drawn, too.
void ShowPart(Engine::Ui::TextureView& picture, const CityMapData& map, Engine::Vec2 centre, float scale,
              Engine::Vec2 window);

/// The player as an arrow that can be read on any ground.
class MapArrow final : public Engine::Ui::Graphic {
    void Fill(Engine::Ui::MeshMaker& mesh) override;
};

/// Where a pin of the large map finds room: at its place, or else on a spiral around it. Then where names do, beside them.
class PinRoom {
public:
    PinRoom(Engine::Vec2 player, const Engine::Vec2* destination);
    Engine::Vec2 Take(Engine::Vec2 place);
    std::optional<Engine::Vec2> TakeName(Engine::Vec2 place, Engine::Vec2 size);

private:
    struct Mark {
        Engine::Vec2 at;
        float keepsOff;
    };
    bool Free(Engine::Vec2 at) const;
    bool Free(const Engine::Area& name) const;    // of signs and other names

    std::vector<Mark> marks;
    std::vector<Engine::Area> names;
};

/// The signs of all places, and a line from each that had to step aside to where it belongs.
class CityMapPins {
public:
    void Build(Engine::Ui::Box& on, std::span<const CityMapLocation> places, float size, const Engine::Colour& lines);
    void Put(std::size_t place, Engine::Vec2 at, Engine::Vec2 belongs, float alpha = 1);
    void Hide(std::size_t place);
    Engine::Ui::Picture& DiscOf(std::size_t place) { return *pins[place].disc; }
    std::size_t Count() const { return pins.size(); }

private:
    struct Pin {
        Engine::Ref<Engine::Ui::Picture> disc, line;
        Engine::Ref<Engine::Ui::Fade> fade;
    };
    std::vector<Pin> pins;
};

}
