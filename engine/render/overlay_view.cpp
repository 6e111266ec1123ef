#include "engine/render/overlay_view.h"

namespace Engine::Render {

OverlayView::OverlayView(Gpu& gpu, ShownTextures& textures, F::Material& screenMaterial, F::Material& overlay)
    : gpu(gpu),
      textures(textures),
      overlay(overlay),
      screen(gpu, textures, overlay),
      quad(gpu.NewEntity()),
      world(gpu.NewSurface(screenMaterial))
{
    gpu.Cover(quad, world);
    screen.scene.addEntity(quad);
}

OverlayView::~OverlayView()
{
    gpu.Release(quad);
    gpu.Release(world);
}

void OverlayView::ShowWorld(F::Texture* picture, float2 share) { ShowDrawn(*world, picture, share); }

void OverlayView::Frame(float vignette) { world->setParameter("vignette", vignette); }

void OverlayView::Update(bool overWorld)
{
    if (worldShown != overWorld) {    // it costs as much as all screens
        worldShown = overWorld;
        worldShown ? screen.scene.addEntity(quad) : screen.scene.remove(quad);
        gpu.renderer.setClearOptions({.clear = !worldShown});
    }
    screen.Update(nullptr);
}

void OverlayView::DrawInRoom()
{
    for (const auto& [place, sheet] : ShownOverlays()) {
        const auto known = [&](const InRoom& one) { return one.into == sheet.into; };
        if (!sheet.into || std::ranges::any_of(room, known)) continue;
        room.push_back({sheet.into, std::make_unique<Sheets>(gpu, textures, overlay)});
        room.back().sheets->Resize(sheet.into->Width(), sheet.into->Height());
    }
    std::erase_if(room, [this](const InRoom& one) {
        if (!one.sheets->Update(one.into.get())) return false;
        F::View& view = one.sheets->view;
        view.setRenderTarget(textures.Target(one.into));
        gpu.renderer.setClearOptions({.clear = true});
        gpu.Draw(view);
        gpu.renderer.setClearOptions({.clear = !worldShown});
        textures.Drawn(one.into);
        return one.sheets->scene.getRenderableCount() == 0;    // the last canvas has left it, and it is black
    });
}

}
