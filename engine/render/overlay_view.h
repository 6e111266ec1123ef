#pragma once

#include "engine/render/overlay.h"
#include "engine/render/shown_textures.h"

namespace Engine::Render {

/// The last step of a picture: the drawn world on the whole screen, and the overlays above it, pixel by pixel.
class OverlayView {
public:
    OverlayView(Gpu& gpu, ShownTextures& textures, F::Material& screen, F::Material& overlay);
    ~OverlayView();

    void Resize(int width, int height);
    void ShowWorld(F::Texture* picture, float2 share);    // of the texture that is drawn
    void Frame(float vignette);                           // darker corners
    void Update(bool overWorld);                          // takes what screens have changed
    void Draw();

private:
    struct Sheet {
        std::uint64_t version = 0;
        F::VertexBuffer* vertices = nullptr;
        F::IndexBuffer* indices = nullptr;
        std::size_t vertexRoom = 0, indexRoom = 0;
        utils::Entity entity;
        std::vector<F::MaterialInstance*> batches;
        std::vector<const F::Texture*> textures;
        bool seen = false;
    };

    void Fill(Sheet& sheet, const OverlaySheet& from);
    void Drop(const Sheet& sheet);

    Gpu& gpu;
    ShownTextures& textures;
    F::Material& overlay;
    F::Scene* scene;
    F::View* view;
    F::Camera* camera;
    utils::Entity cameraEntity, quad;
    F::MaterialInstance* world;
    bool worldShown = true;
    std::map<std::pair<int, std::uint32_t>, Sheet> sheets;
};

}
