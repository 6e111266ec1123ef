#pragma once

#include "engine/core/component.h"
#include "engine/render/material.h"

namespace KelboGame::Streaming {

/// Lets surfaces and shadows do with less on the lowest tier. What it changes goes back when it is switched off.
class HouseGpuQualityBudget final : public Engine::Component {
public:
    // set in the scene: what may be saved
    bool singleLowCascade = false, lowSoftShadows = false;
    bool simpleMatteLighting = false, simpleFoliageLighting = false;
    bool budgetRoughSurfacesOnConstrainedHardware = false;    // on weak devices the plain surfaces stay on any tier

    /// Global values that surfaces read.
    static constexpr const char* MatteLighting = "_KelboPilotMatteLighting";
    static constexpr const char* MatteKeyword = "_KELBO_PILOT_MATTE";
    static constexpr const char* FoliageKeyword = "_KELBO_PILOT_FOLIAGE";

    static constexpr int Order = 310;
    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;

private:
    void SaveShadows(bool lowest);
    void RestoreCascade();

    std::vector<std::pair<const char*, std::optional<Engine::Render::Value>>> previous;
    std::optional<int> previousSoft, previousCascades;    // while ours hold
    float ownedDistance = 0;                              // of shadows when the cascades became one
    bool started = false;

public:
    FIELDS(HouseGpuQualityBudget, singleLowCascade, lowSoftShadows, simpleMatteLighting, simpleFoliageLighting,
           budgetRoughSurfacesOnConstrainedHardware)
};

}
