#include "engine/render/shown_textures.h"

namespace Engine::Render {

void ShowDrawn(F::MaterialInstance& screen, F::Texture* picture, float2 share)
{
    const F::TextureSampler smooth(F::TextureSampler::MinFilter::LINEAR, F::TextureSampler::MagFilter::LINEAR);
    screen.setParameter("world", picture, smooth);
    screen.setParameter("texel", float2{1 / float(picture->getWidth()), 1 / float(picture->getHeight())});
    screen.setParameter("share", share);
}

ShownTextures::ShownTextures(Gpu& gpu, F::Material& screen)
    : gpu(gpu),
      scene(gpu.engine.createScene()),
      view(gpu.engine.createView()),
      cameraEntity(gpu.NewEntity()),
      quad(gpu.NewEntity()),
      edges(gpu.NewSurface(screen))
{
    camera = gpu.engine.createCamera(cameraEntity);
    view->setScene(scene);
    view->setCamera(camera);
    view->setPostProcessingEnabled(false);
    view->setShadowingEnabled(false);
    gpu.Cover(quad, edges);
    scene->addEntity(quad);
}

ShownTextures::~ShownTextures()
{
    for (auto& entry : all) Release(entry.second);
    gpu.Release(quad);
    gpu.Release(edges);
    gpu.engine.destroy(view);
    gpu.engine.destroy(scene);
    gpu.engine.destroyCameraComponent(cameraEntity);
}

void ShownTextures::Release(const Shown& shown)
{
    gpu.Release(shown.target);
    gpu.Release(shown.copy);
}

F::Texture* ShownTextures::Find(const TextureRef& texture)
{
    if (texture->kind == Engine::Texture::Kind::Live) return Live(texture).copy;
    Shown& shown = all[texture.get()];
    if (!shown.packing.Empty() && shown.packing.Done()) {
        Release(shown);
        shown.copy = gpu.Upload(std::exchange(shown.packing, {}).Wait());
    }
    if (shown.copy && shown.texture.lock() == texture && shown.changes == texture->Changes()) return shown.copy;
    if (!shown.copy || shown.texture.lock() != texture || shown.height != texture->Height()) {
        Release(shown);
        std::shared_ptr<const void> lent;    // the memory of a picture goes with the last one who reads it
        if (texture->onlyShown) lent = {texture.get(), [texture](const void*) { texture->Uploaded(); }};
        shown = {texture, lent ? gpu.Upload(*texture, lent) : gpu.Upload(*texture), texture->Height(),
                 texture->Changes()};
        if (packs && lent && texture->shrinks)
            shown.packing = Background(
                [lent, photo = texture.get()] { return std::make_shared<const GpuPicture>(GpuPicture::Pack(*photo)); });
        return shown.copy;
    }
    int low = texture->Height(), high = 0;
    for (int row = 0; row < texture->Height(); row++)
        if (texture->ChangeOf(row) > shown.changes) low = std::min(low, row), high = row + 1;
    gpu.UploadRows(*shown.copy, *texture, low, high);
    shown.changes = texture->Changes();
    return shown.copy;
}

ShownTextures::Shown& ShownTextures::Live(const TextureRef& texture)
{
    Shown& shown = all[texture.get()];
    if (shown.target && shown.texture.lock() == texture) return shown;
    Release(shown);
    shown = {texture, gpu.NewTarget(*texture)};
    shown.target = F::RenderTarget::Builder().texture(F::RenderTarget::COLOR, shown.copy).build(gpu.engine);
    return shown;
}

F::RenderTarget* ShownTextures::Target(const TextureRef& live) { return Live(live).target; }

void ShownTextures::Develop(const TextureRef& into, F::Texture* drawn, float2 share)
{
    ShowDrawn(*edges, drawn, share);
    view->setRenderTarget(Live(into).target);
    view->setViewport({0, 0, std::uint32_t(into->Width()), std::uint32_t(into->Height())});
    gpu.Draw(*view);
    Drawn(into);
}

void ShownTextures::Drawn(const TextureRef& live)
{
    if (live->shrinks) Live(live).copy->generateMipmaps(gpu.engine);
}

void ShownTextures::Drop()
{
    for (auto& [texture, shown] : all)    // some are only held by who has packed them
        if (!shown.packing.Empty() && shown.packing.Done() && shown.texture.use_count() == 1) shown.packing = {};
    std::erase_if(all, [&](const auto& entry) {
        if (!entry.second.texture.expired()) return false;
        Release(entry.second);
        return true;
    });
}

}
