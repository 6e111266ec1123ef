#pragma once

#include "engine/render/overlay.h"
#include "engine/render/shown_textures.h"

namespace Engine::Render {

/// Canvases that are drawn together, pixel by pixel: those on the screen, or those on one texture in the room.
class Sheets {
public:
    Sheets(Gpu& gpu, ShownTextures& textures, F::Material& overlay);
    ~Sheets();

    F::Scene& scene;
    F::View& view;

    void Resize(int width, int height);
    bool Update(const Engine::Texture* into);    // takes what has changed there; false: it looks as before

private:
    struct Sheet {
        std::uint64_t version = 0;
        F::VertexBuffer* vertices = nullptr;
        F::IndexBuffer* indices = nullptr;
        std::size_t vertexRoom = 0, indexRoom = 0;
        utils::Entity entity;
        std::vector<F::MaterialInstance*> batches;
        std::vector<const F::Texture*> textures;
        std::uint64_t contents = 0;    // changes of what they show
        bool seen = false;
    };

    bool Follow(Sheet& sheet, const OverlaySheet& from);
    void Fill(Sheet& sheet, const OverlaySheet& from);
    void FillBatch(F::MaterialInstance& with, const OverlayBatch& batch, F::Texture* texture);
    void Drop(const Sheet& sheet);

    Gpu& gpu;
    ShownTextures& textures;
    F::Material& overlay;
    F::Camera* camera;
    utils::Entity cameraEntity;
    std::map<std::pair<int, std::uint32_t>, Sheet> sheets;
};

}
