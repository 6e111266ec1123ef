#pragma once

#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "game/review/review_sheet.h"

namespace KelboGame::BusReview {

/// The lamps of a bus, switched by buttons and seen from four sides. The bus stands at the origin, along z.
class BusLampReview final : public Engine::Component {
public:
    using Models = std::vector<Engine::Ref<Engine::Render::Model>>;

    // set in the scene
    Engine::Ref<Engine::Render::Camera> view;
    std::vector<Engine::Ref<Engine::Object>> levels;                                   // of detail, the finest first
    Models headlamps, tails, brakes, leftIndicators, rightIndicators, reverseLamps;    // lit glass before the dark one
    Engine::Ref<Engine::Object> footprint;    // the headlamps' light on the ground

    enum Action { Headlights, Brakes, Left, Right, Hazards, Reverse, Rear, Detail, Close, Far };
    void Activate(int action);    // others change nothing
    std::string Status() const;

    void Started() override;
    void Enabled() override;
    void Frame() override;

private:
    void BuildButtons();
    void ForceLevel(std::size_t level);
    void PlaceCamera();
    void ApplyLamps();
    void ApplySignals();
    bool BlinksNow() const;

    bool headlights = false, braking = false, reversing = false, detail = false, blink = false;
    int signal = 0;    // 1 left, 2 right, 3 both
    int angle = 0;
    Review::ReviewSheet sheet;
    Review::ReviewSheet::Plate status;

public:
    FIELDS(BusLampReview, view, levels, headlamps, tails, brakes, leftIndicators, rightIndicators, reverseLamps,
           footprint, Status)
};

}
