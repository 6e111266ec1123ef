#pragma once

#include "engine/core/job.h"
#include "engine/render/gpu.h"

#include <unordered_map>

namespace Engine::Render {

/// What screens and boards show, as the GPU knows it: copies of textures in memory, and those that cameras draw into.
class ShownTextures {
public:
    ShownTextures(Gpu& gpu, F::Material& screen);
    ~ShownTextures();

    F::Texture*
    Find(const TextureRef& texture);    // with its latest changes; a camera's is black before the first picture
    bool packs = false;                 // photographs that come from now on, some pictures later
    void Drop();                        // those that nobody holds any more: once all have asked anew

    /// A camera's new picture, of which so much was drawn. Its edges are smoothed on the way.
    void Develop(const TextureRef& into, F::Texture* drawn, float2 share);
    F::RenderTarget* Target(const TextureRef& live);    // to read back from, and for canvases in the room
    void Drawn(const TextureRef& live);                 // something new is on it

private:
    struct Shown {
        std::weak_ptr<const Engine::Texture> texture;
        F::Texture* copy = nullptr;
        int height = 0;
        std::uint32_t changes = 0;
        F::RenderTarget* target = nullptr;    // of a camera's
        Job<GpuPictureRef> packing;
    };
    void Release(const Shown& shown);
    Shown& Live(const TextureRef& texture);

    Gpu& gpu;
    std::unordered_map<const Engine::Texture*, Shown> all;

    F::Scene* scene;    // nothing but the picture that is being developed
    F::View* view;
    F::Camera* camera;
    utils::Entity cameraEntity, quad;
    F::MaterialInstance* edges;
};

/// For the material that smooths edges.
void ShowDrawn(F::MaterialInstance& screen, F::Texture* picture, float2 share);

}
