#pragma once

#include "engine/core/job.h"
#include "engine/render/air.h"

namespace Engine::Render {

/// What the lamps of the streets around an eye give together, seen from above: a surface looks up one place there, however
/// many they are.
class LampMap {
public:
    explicit LampMap(Gpu& gpu);
    ~LampMap() { gpu.Release(texture); }

    static constexpr float Width = 144;    // metres; lamps farther off only glow

    /// A worker draws it anew when the eye has gone on or lamps have changed. Until then the old one stays.
    bool IsWanted(Vec3 eye) const;
    void Draw(Vec3 eye, std::vector<Burning> lamps);
    bool Take(bool waits);    // true when there is a new one
    bool stale = true;

    F::Texture* Texture() const { return texture; }
    float4 Place() const { return place; }    // its corner, x and z; one over its width; 1 while lamps burn

private:
    Gpu& gpu;
    F::Texture* const texture;
    Vec3 middle{1e6f, 0, 0};
    float4 place{0}, coming{0};
    Job<GpuPictureRef> drawing;
};

}
