#include "engine/render/boards.h"

#include "engine/render/camera.h"

namespace Engine::Render {

Boards::Boards(Gpu& gpu, ShownTextures& textures, F::Material& material, F::Scene& scene)
    : gpu(gpu), textures(textures), material(material), scene(scene)
{
    struct Corner {
        Vec3 position;
        Vec2 uv;
    };
    const Corner square[] = {
        {{-0.5f, -0.5f, 0}, {0, 0}}, {{0.5f, -0.5f, 0}, {1, 0}}, {{-0.5f, 0.5f, 0}, {0, 1}}, {{0.5f, 0.5f, 0}, {1, 1}}};
    using Kind = F::VertexBuffer::AttributeType;
    corners = F::VertexBuffer::Builder()
                  .vertexCount(4)
                  .bufferCount(1)
                  .attribute(F::POSITION, 0, Kind::FLOAT3, offsetof(Corner, position), sizeof(Corner))
                  .attribute(F::UV0, 0, Kind::FLOAT2, offsetof(Corner, uv), sizeof(Corner))
                  .build(gpu.engine);
    corners->setBufferAt(gpu.engine, 0, gpu.Copy(square, 4));
    order = gpu.Indices({0, 2, 1, 1, 2, 3});
}

Boards::~Boards()
{
    for (const Shown& shown : all) Drop(shown);
    gpu.Release(corners);
    gpu.Release(order);
}

void Boards::Drop(const Shown& shown)
{
    scene.remove(shown.entity);
    gpu.Release(shown.entity);
    gpu.Release(shown.surface);
}

Boards::Shown& Boards::Find(Board& board)
{
    for (Shown& shown : all)
        if (shown.board.Get() == &board) return shown;
    Shown& made = all.emplace_back(board, gpu.NewEntity(), gpu.NewSurface(material));
    F::RenderableManager::Builder(1)
        .culling(false)
        .castShadows(false)
        .receiveShadows(false)
        .geometry(0, F::RenderableManager::PrimitiveType::TRIANGLES, corners, order)
        .material(0, made.surface)
        .build(gpu.engine, made.entity);
    gpu.engine.getTransformManager().create(made.entity);
    return made;
}

void Boards::Show(const Camera& camera, std::uint64_t picture)
{
    std::erase_if(all, [&](const Shown& shown) {
        if (!shown.board) Drop(shown);
        return !shown.board;
    });
    for (const Shown& shown : all) scene.remove(shown.entity);
    for (Board* board : camera.world.All<Board>()) {
        const bool seen = board->Live() && !board->hidden && board->texture &&
                          (camera.layers >> board->object.layer & 1) && camera.Sees().MayShow(board->Bounds());
        if (!seen) continue;
        Shown& shown = Find(*board);
        using Smaller = F::TextureSampler::MinFilter;
        const Smaller smaller = board->texture->shrinks ? Smaller::LINEAR_MIPMAP_LINEAR : Smaller::LINEAR;
        shown.surface->setParameter("map", textures.Find(board->texture),
                                    {smaller, F::TextureSampler::MagFilter::LINEAR});
        gpu.Move(shown.entity, board->object.ToWorld() * Axes({}, {board->size.x, board->size.y, 1}));
        scene.addEntity(shown.entity);
        board->seenIn = picture;
    }
}

}
