#include "engine/render/overlay_view.h"

namespace Engine::Render {

namespace {

using Kind = F::VertexBuffer::AttributeType;

float4 ToNumbers(const Area& a) { return {a.low.x, a.low.y, a.high.x, a.high.y}; }

std::size_t Roomy(std::size_t count) { return count + count / 2 + 64; }    // texts grow letter by letter

}

OverlayView::OverlayView(Gpu& gpu, ShownTextures& textures, F::Material& screen, F::Material& overlay)
    : gpu(gpu),
      textures(textures),
      overlay(overlay),
      scene(gpu.engine.createScene()),
      view(gpu.engine.createView()),
      cameraEntity(gpu.NewEntity()),
      quad(gpu.NewEntity()),
      world(screen.createInstance())
{
    camera = gpu.engine.createCamera(cameraEntity);
    view->setScene(scene);
    view->setCamera(camera);
    view->setPostProcessingEnabled(false);    // display values pass through unchanged
    view->setShadowingEnabled(false);
    gpu.Cover(quad, world);
    scene->addEntity(quad);
}

OverlayView::~OverlayView()
{
    for (auto& [place, sheet] : sheets) Drop(sheet);
    gpu.Release(quad);
    gpu.Release(world);
    gpu.engine.destroy(view);
    gpu.engine.destroy(scene);
    gpu.engine.destroyCameraComponent(cameraEntity);
}

void OverlayView::Resize(int width, int height)
{
    camera->setProjection(F::Camera::Projection::ORTHO, 0, width, 0, height, -1, 1);
    view->setViewport({0, 0, std::uint32_t(width), std::uint32_t(height)});
}

void OverlayView::ShowWorld(F::Texture* picture, float2 share) { ShowDrawn(*world, picture, share); }

void OverlayView::Frame(float vignette) { world->setParameter("vignette", vignette); }

void OverlayView::Update(bool overWorld)
{
    if (worldShown != overWorld) {    // it costs as much as all screens
        worldShown = overWorld;
        worldShown ? scene->addEntity(quad) : scene->remove(quad);
        gpu.renderer.setClearOptions({.clear = !worldShown});
    }
    for (auto& [place, sheet] : sheets) sheet.seen = false;
    bool changed = false;
    for (const auto& [place, from] : ShownOverlays()) {
        Sheet& sheet = sheets[place];
        sheet.seen = true;
        for (std::size_t i = 0; i < from.batches.size(); i++)    // letters may be new without a change of the mesh
            if (const F::Texture* copy = textures.Find(from.batches[i].texture); sheet.version == from.version)
                if (sheet.textures[i] != copy) sheet.version = 0;
        if (sheet.version == from.version) continue;
        Fill(sheet, from);
        changed = true;
    }
    changed |= std::erase_if(sheets, [&](auto& entry) {
                   if (!entry.second.seen) Drop(entry.second);
                   return !entry.second.seen;
               }) > 0;
    if (changed) {
        std::uint16_t number = 0;
        auto& renderables = gpu.engine.getRenderableManager();
        for (auto& [place, sheet] : sheets)
            for (std::size_t i = 0; i < sheet.batches.size(); i++)
                renderables.setBlendOrderAt(renderables.getInstance(sheet.entity), i, number++);
    }
}

void OverlayView::Fill(Sheet& sheet, const OverlaySheet& from)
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

    if (sheet.entity) scene->remove(sheet.entity), gpu.Release(sheet.entity);
    while (sheet.batches.size() < from.batches.size()) sheet.batches.push_back(overlay.createInstance());
    while (sheet.batches.size() > from.batches.size()) gpu.Release(sheet.batches.back()), sheet.batches.pop_back();
    sheet.textures.clear();
    sheet.entity = gpu.NewEntity();
    F::RenderableManager::Builder builder(from.batches.size());
    builder.boundingBox({{0, 0, 0}, {1, 1, 1}}).culling(false).castShadows(false).receiveShadows(false);
    for (std::size_t i = 0; i < from.batches.size(); i++) {
        const OverlayBatch& batch = from.batches[i];
        F::MaterialInstance* instance = sheet.batches[i];
        F::Texture* texture = textures.Find(batch.texture);
        sheet.textures.push_back(texture);
        const auto& [box, corners] = batch.clip;
        using Smaller = F::TextureSampler::MinFilter;
        const Smaller smaller = batch.texture->shrinks ? Smaller::LINEAR_MIPMAP_LINEAR : Smaller::LINEAR;
        instance->setParameter("map", texture, {smaller, F::TextureSampler::MagFilter::LINEAR});
        instance->setParameter("coverage", batch.texture->kind == Engine::Texture::Kind::Coverage ? 1.f : 0.f);
        instance->setParameter("box", ToNumbers(box));
        instance->setParameter("first", ToNumbers(corners[0].box));
        instance->setParameter("second", ToNumbers(corners[1].box));
        instance->setParameter("radii", float2{corners[0].radius, corners[1].radius});
        builder.geometry(i, F::RenderableManager::PrimitiveType::TRIANGLES, sheet.vertices, sheet.indices, batch.first,
                         batch.count);
        builder.material(i, instance);
    }
    builder.build(gpu.engine, sheet.entity);
    scene->addEntity(sheet.entity);
}

void OverlayView::Drop(const Sheet& sheet)
{
    scene->remove(sheet.entity);
    gpu.Release(sheet.entity);
    for (F::MaterialInstance* batch : sheet.batches) gpu.Release(batch);
    gpu.Release(sheet.vertices);
    gpu.Release(sheet.indices);
}

void OverlayView::Draw() { gpu.Draw(*view); }

}
