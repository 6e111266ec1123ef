#pragma once

#include "engine/ui/pointers.h"

namespace KelboGame::Town {

class CityMapView;

/// Fingers and mouse on the large map: one drags it, two pinch it, a tap sets a waypoint.
class CityMapInput final : public Engine::Component,
                           public Engine::Ui::DragHandler,
                           public Engine::Ui::ClickHandler,
                           public Engine::Ui::WheelHandler {
public:
    Engine::Ref<CityMapView> view;
    bool TakesTaps() const;    // not from fingers that lift after a pinch

    void MayDrag(Engine::Ui::Pointer& pointer) override;
    void DragBegan(const Engine::Ui::Pointer&) override { dragged = true; }
    void Dragged(const Engine::Ui::Pointer& pointer) override;
    void Clicked(const Engine::Ui::Pointer& pointer) override;
    void Wheeled(const Engine::Ui::Pointer& pointer) override;
    void Frame() override;
    void Disabled() override { fingers.clear(); }

private:
    struct Finger {
        int id;
        Engine::Vec2 at;    // pixels
    };
    void Pinch();

    std::vector<Finger> fingers;    // that came down on the map
    float spread = 0;               // pixels between the first two, a frame ago; 0: there weren't two
    bool dragged = false;           // since the last press
    double tapsFrom = 0;            // unscaled time
};

}
