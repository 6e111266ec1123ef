#pragma once

#include "game/shell/light/mobile_baked_lighting.h"

namespace KelboGame::Shell {

/// The scene's own lightmaps come first, then those of the house's ground floor, its basement and its upper floors.
/// Each component adds its own once, and only after exactly those that it was made for.
class SupplementalGroundLightmaps final : public Engine::Component {
public:
    using Binding = LightmapBinding;
    static constexpr std::size_t Bindings = 201;
    Textures exteriorColors, interiorColors, interiorDirections;
    std::vector<Binding> bindings;

    void Configure(Textures exterior, Textures colors, Textures directions, std::vector<Binding> receivers);
    bool Apply();    // true: all its models have their light

    static constexpr int Order = -10000;
    void Enabled() override { Apply(); }
    void Started() override { Apply(); }

    FIELDS(SupplementalGroundLightmaps, exteriorColors, interiorColors, interiorDirections, bindings)
};

class SupplementalBasementLightmaps final : public Engine::Component {
public:
    using Binding = LightmapBinding;
    Textures baseColors, basementColors, basementDirections;
    std::vector<Binding> bindings;

    void Configure(Textures existing, Textures colors, Textures directions, std::vector<Binding> receivers);
    bool Apply();

    static constexpr int Order = -9000;
    void Enabled() override { Apply(); }
    void Started() override { Apply(); }

    FIELDS(SupplementalBasementLightmaps, baseColors, basementColors, basementDirections, bindings)
};

class SupplementalUpperLightmaps final : public Engine::Component {
public:
    using Binding = LightmapBinding;
    Textures baseColors, upperColors, upperDirections;
    std::vector<Binding> bindings;

    void Configure(Textures existing, Textures colors, Textures directions, std::vector<Binding> receivers);
    bool Apply();    // the floors below it first, if they have not come yet

    static constexpr int Order = -8000;
    void Enabled() override { Apply(); }
    void Started() override { Apply(); }

    FIELDS(SupplementalUpperLightmaps, baseColors, upperColors, upperDirections, bindings)
};

}
