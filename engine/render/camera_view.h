#pragma once

#include "engine/render/glance.h"

namespace Engine::Render {

/// What belongs to one camera: the textures that it is drawn into, who shows there, and in whose light.
class CameraView {
public:
    static constexpr float Above = 60;    // metres that it sees farther than the haze lets it: fireworks in the sky

    explicit CameraView(const Workshop& shop);
    ~CameraView();

    void Fit(Vec2 pixels, float finer, float scale);    // drawn so much finer; of that only a share, which is the scale
    void Aim(const Camera& camera);
    void Draw() { gpu.Draw(view); }

    F::Texture* Picture() const { return colours; }
    float2 Share() const;                      // of it that is drawn
    float Height() const { return size.y; }    // pixels as they are shown

    Glance glance;
    Finish finish;
    Surroundings* around = nullptr;    // whose light it has
    std::uint64_t drawn = 0;           // in that frame
    const Engine::Texture* into = nullptr;

private:
    void MakeTextures(std::uint32_t wide, std::uint32_t high);

    Gpu& gpu;
    F::View& view;
    utils::Entity entity;
    F::Camera& lens;
    F::Texture *colours = nullptr, *depths = nullptr;
    F::RenderTarget* target = nullptr;
    std::uint32_t width = 0, height = 0;
    Vec2 size;
};

}
