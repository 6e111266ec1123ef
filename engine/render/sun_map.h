#pragma once

#include "engine/render/gpu.h"
#include "engine/render/render_profile.h"

namespace Engine::Render {

/// What the sun sees of a square piece of the world: everything behind it lies in shadow.
class SunMap {
public:
    /// It sees things that stand up to so many metres before its middle and behind it.
    SunMap(Gpu& gpu, float before, float behind);
    ~SunMap();

    /// So many pixels along its sides, for what a camera sees up to `reach` metres ahead. True when its textures are new.
    bool Fit(int pixels, float reach);
    /// Where its middle should be for that camera, and how far it may be off before it is worth a new picture.
    Vec3 Before(Vec3 eye, Vec3 ahead) const { return eye + ahead * (reach * 0.44f); }
    float Slack() const { return reach * 0.28f; }

    /// Looks there from now on. The place keeps to whole pixels, so that edges stand still; true when it changed.
    bool Aim(Vec3 centre, Vec3 toSun);
    void Draw();          // if it is stale
    bool stale = true;    // what casts has changed

    F::Scene& scene;    // of what casts shadows
    F::Texture* Depths() const { return depths; }
    F::TextureSampler Sampler() const;
    const std::array<float4, 3>& Rows() const { return rows; }    // from a place in the world to one in the map
    float Pixel() const { return Width() / float(pixels); }       // metres
    float Width() const { return reach * 1.68f; }
    bool IsUsed() const { return reach > 0; }
    Vec3 Centre() const { return centre; }
    Vec3 Wanted() const { return wanted; }    // as it was last aimed

private:
    Gpu& gpu;
    int pixels = 0;
    float reach = -1;
    const float before, behind;
    F::Texture *colours = nullptr, *depths = nullptr;
    F::RenderTarget* target = nullptr;
    F::Camera* camera;
    utils::Entity cameraEntity;
    F::View* view;
    std::array<float4, 3> rows{};
    static constexpr Vec3 Nowhere{1e6f, 0, 0};
    Vec3 centre, wanted = Nowhere, toSun;
};

/// All maps of a picture. Those of still things are drawn only when somebody has gone on a few metres.
struct SunMaps {
    explicit SunMaps(Gpu& gpu);

    void Fit(const RenderProfile& profile, bool darkNooks);
    void Draw(F::MaterialInstance& caster);    // those that are stale
    std::array<SunMap*, 4> All() { return {&near, &far, &moving, &above}; }
    std::uint32_t version = 0;    // another one when their textures are new

    SunMap near, far, moving;
    SunMap above;    // no sun: what keeps the light of ceilings and skies from the ground below tables and cars

private:
    Gpu& gpu;
};

}
