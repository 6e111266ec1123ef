#pragma once

#include "engine/render/board.h"
#include "engine/render/shown_textures.h"

namespace Engine::Render {

class Camera;

/// The boards of a world, as the GPU knows them.
class Boards {
public:
    Boards(Gpu& gpu, ShownTextures& textures, F::Material& material, F::Scene& scene);
    ~Boards();

    void Show(const Camera& camera, std::uint64_t picture);    // those that it sees

private:
    struct Shown {
        Ref<Board> board;
        utils::Entity entity;
        F::MaterialInstance* surface;
    };
    Shown& Find(Board& board);
    void Drop(const Shown& shown);

    Gpu& gpu;
    ShownTextures& textures;
    F::Material& material;
    F::Scene& scene;
    F::VertexBuffer* corners;
    F::IndexBuffer* order;
    std::vector<Shown> all;
};

}
