#include "engine/render/contacts.h"

namespace Engine::Render {

Contacts::Contacts(Gpu& gpu, F::Material& material, F::Scene& scene) : gpu(gpu), scene(scene), entity(gpu.NewEntity())
{
    using Kind = F::VertexBuffer::AttributeType;
    constexpr std::uint8_t stride = sizeof(Corner);
    corners = F::VertexBuffer::Builder()
                  .vertexCount(Most * 4)
                  .bufferCount(1)
                  .attribute(F::POSITION, 0, Kind::FLOAT3, offsetof(Corner, position), stride)
                  .attribute(F::UV0, 0, Kind::FLOAT2, offsetof(Corner, uv), stride)
                  .attribute(F::COLOR, 0, Kind::UBYTE4, offsetof(Corner, colour), stride)
                  .normalized(F::COLOR)
                  .build(gpu.engine);
    std::vector<std::uint32_t> indices;
    for (std::uint32_t spot = 0; spot < Most; spot++)
        for (const std::uint32_t corner : {0, 1, 2, 2, 1, 3}) indices.push_back(spot * 4 + corner);
    order = gpu.Indices(indices);
    F::RenderableManager::Builder(1)
        .boundingBox({{0, 0, 0}, {1, 1, 1}})
        .culling(false)
        .castShadows(false)
        .receiveShadows(false)
        .geometry(0, F::RenderableManager::PrimitiveType::TRIANGLES, corners, order)
        .material(0, material.getDefaultInstance())
        .build(gpu.engine, entity);
    gpu.engine.getTransformManager().create(entity);
    gpu.Move(entity, {});
    spots.reserve(Most * 4);
}

Contacts::~Contacts()
{
    gpu.Release(entity);
    gpu.Release(corners);
    gpu.Release(order);
}

void Contacts::Add(Vec3 at, Vec3 right, Vec3 ahead, float strength, bool warm)
{
    const std::uint8_t red = warm ? 255 : 0;
    if (spots.size() == Most * 4) return;
    for (const Vec2 uv : {Vec2{0, 0}, {1, 0}, {0, 1}, {1, 1}})
        spots.push_back({at + right * (uv.x * 2 - 1) + ahead * (uv.y * 2 - 1),
                         uv,
                         {red, 0, 0, std::uint8_t(Hold01(strength) * 255)}});
}

void Contacts::Show()
{
    if (spots.empty() != (shown == 0)) spots.empty() ? scene.remove(entity) : scene.addEntity(entity);
    if (spots.size() != shown) {
        auto& renderables = gpu.engine.getRenderableManager();
        renderables.setGeometryAt(renderables.getInstance(entity), 0, F::RenderableManager::PrimitiveType::TRIANGLES, 0,
                                  spots.size() / 4 * 6);
    }
    if (!spots.empty()) corners->setBufferAt(gpu.engine, 0, gpu.Copy(spots.data(), spots.size()));
    shown = spots.size();
    spots.clear();
}

}
