#include "engine/render/camera_view.h"

#include "engine/render/camera.h"

namespace Engine::Render {

CameraView::CameraView(const Workshop& shop)
    : glance(shop),
      gpu(shop.gpu),
      view(*gpu.engine.createView()),
      entity(gpu.NewEntity()),
      lens(*gpu.engine.createCamera(entity))
{
    view.setScene(&shop.scene);
    view.setCamera(&lens);
    view.setPostProcessingEnabled(false);    // surfaces finish their light themselves
    view.setShadowingEnabled(false);
}

CameraView::~CameraView()
{
    gpu.engine.destroy(&view);
    gpu.engine.destroyCameraComponent(entity);
    gpu.Release(target);
    gpu.Release(colours);
    gpu.Release(depths);
}

void CameraView::MakeTextures(std::uint32_t wide, std::uint32_t high)
{
    using Usage = F::Texture::Usage;
    width = wide, height = high;
    gpu.Release(target);
    gpu.Release(colours);
    gpu.Release(depths);
    const auto texture = [&](F::Texture::InternalFormat format, Usage usage) {
        return gpu.Build(F::Texture::Builder().width(width).height(height).levels(1).format(format).usage(usage));
    };
    colours = texture(F::Texture::InternalFormat::RGBA8, Usage::COLOR_ATTACHMENT | Usage::SAMPLEABLE);
    depths = texture(F::Texture::InternalFormat::DEPTH24, Usage::DEPTH_ATTACHMENT);
    target = F::RenderTarget::Builder()
                 .texture(F::RenderTarget::COLOR, colours)
                 .texture(F::RenderTarget::DEPTH, depths)
                 .build(gpu.engine);
    view.setRenderTarget(target);
}

void CameraView::Fit(Vec2 pixels, float finer, float scale)
{
    const auto wide = std::uint32_t(pixels.x * finer), high = std::uint32_t(pixels.y * finer);
    if (wide != width || high != height) MakeTextures(wide, high);
    size = pixels;
    const auto part = [&](std::uint32_t whole) {
        return std::max(std::uint32_t(std::lround(float(whole) * scale)), 1u);
    };
    view.setViewport({0, 0, part(width), part(height)});
}

float2 CameraView::Share() const
{
    const F::Viewport& drawn = view.getViewport();
    return {float(drawn.width) / float(width), float(drawn.height) / float(height)};
}

void CameraView::Aim(const Camera& camera)
{
    lens.setProjection(camera.fieldOfView, double(camera.Aspect()), camera.closest, camera.farthest + Above,
                       F::Camera::Fov::VERTICAL);
    lens.setModelMatrix(CameraToLibrary(camera.object.WorldPlace()));
}

}
