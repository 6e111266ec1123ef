#pragma once

#include "engine/render/lightmaps.h"
#include "engine/render/model.h"

namespace KelboGame::Streaming {

using Textures = std::vector<Engine::Asset<Engine::Render::LightPicture>>;

/// A model and its piece of one of the component's lightmaps.
struct LightmapBinding {
    Engine::Ref<Engine::Render::Model> renderer;
    int map = 0;
    Engine::Vec2 scale{1, 1}, offset;

    FIELDS(LightmapBinding, renderer, map, scale, offset)
};

/// The scene's own lightmaps come first, then those of the house's ground floor, its basement and its upper floors.
/// Each component adds its own once, and only after exactly those that it was made for.
class SupplementalGroundLightmaps final : public Engine::Component {
public:
    using Binding = LightmapBinding;
    static constexpr std::size_t Bindings = 201;
    Textures exteriorColors, interiorColors, interiorDirections;
    std::vector<Binding> bindings;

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

    bool Apply();    // the floors below it first, if they have not come yet

    static constexpr int Order = -8000;
    void Enabled() override { Apply(); }
    void Started() override { Apply(); }

    FIELDS(SupplementalUpperLightmaps, baseColors, upperColors, upperDirections, bindings)
};

/// A whole set of its own, in place of whatever is there.
class MobileBakedLighting final : public Engine::Component {
public:
    using Binding = LightmapBinding;
    Textures colors, directions;
    std::vector<Binding> bindings;    // models of scenes that come later bring their own
    Engine::Asset<Engine::Render::Probes> probes;

    bool Apply();    // false: something is missing, and nothing has changed

    static constexpr int Order = -7000;
    void Enabled() override { Apply(); }
    void Started() override { Apply(); }

    FIELDS(MobileBakedLighting, colors, directions, bindings, probes)
};

}
