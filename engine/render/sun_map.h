#pragma once

#include "engine/render/gpu.h"

namespace Engine::Render {

/// What the sun sees of a square piece of the world: everything behind it lies in shadow.
class SunMap {
public:
    /// It sees things that stand up to so many metres before its middle and behind it.
    SunMap(Gpu& gpu, int pixels, float width, float before, float behind);
    ~SunMap();

    /// Looks there from now on. The place keeps to whole pixels, so that edges stand still; true when it changed.
    bool Aim(Vec3 centre, Vec3 toSun);
    void Draw();          // if it is stale
    bool stale = true;    // what casts has changed

    F::Scene& scene;    // of what casts shadows
    F::Texture* Depths() const { return depths; }
    F::TextureSampler Sampler() const;
    const std::array<float4, 3>& Rows() const { return rows; }    // from a place in the world to one in the map
    float Pixel() const { return width / float(pixels); }         // metres
    float Width() const { return width; }
    Vec3 Centre() const { return centre; }
    Vec3 Wanted() const { return wanted; }    // as it was last aimed

private:
    Gpu& gpu;
    const int pixels;
    const float width, before, behind;
    F::Texture *colours, *depths;
    F::RenderTarget* target;
    F::Camera* camera;
    utils::Entity cameraEntity;
    F::View* view;
    std::array<float4, 3> rows{};
    Vec3 centre, wanted{1e6f, 0, 0}, toSun;
};

/// All maps of a picture. Those of still things are drawn only when somebody has gone on a few metres.
struct SunMaps {
    explicit SunMaps(Gpu& gpu);

    SunMap near, far, moving;
    SunMap above;    // no sun: what keeps the light of ceilings and skies from the ground below tables and cars
};

}
