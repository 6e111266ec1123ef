#pragma once

#include "engine/ui/graphic.h"

namespace KelboGame::Town {

class CityNavigation;

/// The way to the destination as a golden line, dashed where it leaves the roads.
class CityMapGraphic final : public Engine::Ui::Graphic {
public:
    Engine::Ref<CityNavigation> navigation;

    void SetProjection(Engine::Vec2 origin, float scale);    // the map's point in the middle; canvas units a metre

private:
    void Fill(Engine::Ui::MeshMaker& mesh) override;
    void Line(Engine::Ui::MeshMaker& mesh, Engine::Vec2 a, Engine::Vec2 b, float width, const Engine::Colour& ink);
    void Dashes(Engine::Ui::MeshMaker& mesh, Engine::Vec2 a, Engine::Vec2 b);

    Engine::Vec2 centre;
    float pixelsPerMetre = 1;
    int revision = -1;         // of the route that was drawn
    Engine::Vec2 drawnFrom;    // where he was then: the first dashes begin there
};

}
