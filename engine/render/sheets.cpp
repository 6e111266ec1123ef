#include "engine/render/sheets.h"

namespace Engine::Render {

namespace {

using Kind = F::VertexBuffer::AttributeType;

float4 ToNumbers(const Area& a) { return {a.low.x, a.low.y, a.high.x, a.high.y}; }

std::size_t Roomy(std::size_t count) { return count + count / 2 + 64; }    // texts grow letter by letter

}

Sheets::Sheets(Gpu& gpu, ShownTextures& textures, F::Material& overlay)
    : scene(*gpu.engine.createScene()),
      view(*gpu.engine.createView()),
      gpu(gpu),
      textures(textures),
      overlay(overlay),
      cameraEntity(gpu.NewEntity())
{
    camera = gpu.engine.createCamera(cameraEntity);
    view.setScene(&scene);
    view.setCamera(camera);
    view.setPostProcessingEnabled(false);    // display values pass through unchanged
    view.setShadowingEnabled(false);
}

Sheets::~Sheets()
{
    for (auto& [place, sheet] : sheets) Drop(sheet);
    gpu.engine.destroy(&view);
    gpu.engine.destroy(&scene);
    gpu.engine.destroyCameraComponent(cameraEntity);
}

void Sheets::Resize(int width, int height)
{
    camera->setProjection(F::Camera::Projection::ORTHO, 0, width, 0, height, -1, 1);
    view.setViewport({0, 0, std::uint32_t(width), std::uint32_t(height)});
}

bool Sheets::Update(const Engine::Texture* into)
{
    for (auto& [place, sheet] : sheets) sheet.seen = false;
    bool filled = false, changed = false;
    for (const auto& [place, from] : ShownOverlays()) {
        if (from.into.get() != into) continue;
        Sheet& sheet = sheets[place];
        sheet.seen = true;
        changed |= Follow(sheet, from);
        if (sheet.version == from.version) continue;
        Fill(sheet, from);
        filled = true;
    }
    filled |= std::erase_if(sheets, [&](auto& entry) {
                  if (!entry.second.seen) Drop(entry.second);
                  return !entry.second.seen;
              }) > 0;
    if (!filled) return changed;
    std::uint16_t number = 0;
    auto& renderables = gpu.engine.getRenderableManager();
    for (auto& [place, sheet] : sheets)
        for (std::size_t i = 0; i < sheet.batches.size(); i++)
            renderables.setBlendOrderAt(renderables.getInstance(sheet.entity), i, number++);
    return true;
}

/// Letters and pictures may be new without a change of the mesh.
bool Sheets::Follow(Sheet& sheet, const OverlaySheet& from)
{
    std::uint64_t contents = 0;
    bool live = false;
    for (std::size_t i = 0; i < from.batches.size(); i++) {
        const TextureRef& texture = from.batches[i].texture;
        const F::Texture* copy = textures.Find(texture);
        if (sheet.version == from.version && sheet.textures[i] != copy) sheet.version = 0;
        contents += texture->Changes();
        live |= texture->kind == Engine::Texture::Kind::Live;
    }
    return std::exchange(sheet.contents, contents) != contents || live;
}

void Sheets::Fill(Sheet& sheet, const OverlaySheet& from)
{
    constexpr std::uint8_t stride = sizeof(OverlayVertex);
    if (from.vertices.size() > sheet.vertexRoom) {
        gpu.Release(sheet.vertices);
        sheet.vertexRoom = Roomy(from.vertices.size());
        sheet.vertices = F::VertexBuffer::Builder()
                             .vertexCount(std::uint32_t(sheet.vertexRoom))
                             .bufferCount(1)
                             .attribute(F::POSITION, 0, Kind::FLOAT2, offsetof(OverlayVertex, position), stride)
                             .attribute(F::UV0, 0, Kind::FLOAT2, offsetof(OverlayVertex, uv), stride)
                             .attribute(F::COLOR, 0, Kind::UBYTE4, offsetof(OverlayVertex, colour), stride)
                             .normalized(F::COLOR)
                             .build(gpu.engine);
    }
    if (from.indices.size() > sheet.indexRoom) {
        gpu.Release(sheet.indices);
        sheet.indexRoom = Roomy(from.indices.size());
        sheet.indices = F::IndexBuffer::Builder()
                            .indexCount(std::uint32_t(sheet.indexRoom))
                            .bufferType(F::IndexBuffer::IndexType::UINT)
                            .build(gpu.engine);
    }
    sheet.vertices->setBufferAt(gpu.engine, 0, gpu.Copy(from.vertices.data(), from.vertices.size()));
    sheet.indices->setBuffer(gpu.engine, gpu.Copy(from.indices.data(), from.indices.size()));
    sheet.version = from.version;

    if (sheet.entity) scene.remove(sheet.entity), gpu.Release(sheet.entity);
    while (sheet.batches.size() < from.batches.size()) sheet.batches.push_back(gpu.NewSurface(overlay));
    while (sheet.batches.size() > from.batches.size()) gpu.Release(sheet.batches.back()), sheet.batches.pop_back();
    sheet.textures.clear();
    sheet.entity = gpu.NewEntity();
    F::RenderableManager::Builder builder(from.batches.size());
    builder.boundingBox({{0, 0, 0}, {1, 1, 1}}).culling(false).castShadows(false).receiveShadows(false);
    for (std::size_t i = 0; i < from.batches.size(); i++) {
        const OverlayBatch& batch = from.batches[i];
        F::Texture* texture = textures.Find(batch.texture);
        sheet.textures.push_back(texture);
        FillBatch(*sheet.batches[i], batch, texture);
        builder.geometry(i, F::RenderableManager::PrimitiveType::TRIANGLES, sheet.vertices, sheet.indices, batch.first,
                         batch.count);
        builder.material(i, sheet.batches[i]);
    }
    builder.build(gpu.engine, sheet.entity);
    scene.addEntity(sheet.entity);
}

void Sheets::FillBatch(F::MaterialInstance& with, const OverlayBatch& batch, F::Texture* texture)
{
    const auto& [box, corners] = batch.clip;
    using Smaller = F::TextureSampler::MinFilter;
    const Smaller smaller = batch.texture->shrinks ? Smaller::LINEAR_MIPMAP_LINEAR : Smaller::LINEAR;
    with.setParameter("map", texture, {smaller, F::TextureSampler::MagFilter::LINEAR});
    with.setParameter("coverage", batch.texture->kind == Engine::Texture::Kind::Coverage ? 1.f : 0.f);
    with.setParameter("box", ToNumbers(box));
    with.setParameter("first", ToNumbers(corners[0].box));
    with.setParameter("second", ToNumbers(corners[1].box));
    with.setParameter("radii", float2{corners[0].radius, corners[1].radius});
}

void Sheets::Drop(const Sheet& sheet)
{
    scene.remove(sheet.entity);
    gpu.Release(sheet.entity);
    for (F::MaterialInstance* batch : sheet.batches) gpu.Release(batch);
    gpu.Release(sheet.vertices);
    gpu.Release(sheet.indices);
}

}
