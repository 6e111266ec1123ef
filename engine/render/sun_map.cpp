#include "engine/render/sun_map.h"

#include <utility>

namespace Engine::Render {

namespace {

// metres
constexpr float NearReach = 14, MovingReach = 9.5f, AboveReach = 12;
constexpr float Depth = 60;
constexpr int AbovePixels = 512;
// What casts stands back from the sun by what its slope rises over so many pixels of a map: the ground would shade itself
// in stripes, and lifting its own places instead would part shadows from feet.
constexpr float BehindSlopes = 2.5f;

}

SunMaps::SunMaps(Gpu& gpu)
    : near(gpu, Depth, Depth),
      far(gpu, Depth * 2, Depth * 2),
      moving(gpu, Depth / 2, Depth / 2),
      above(gpu, 0, 4),
      gpu(gpu)
{
    Fit({}, true);
}

void SunMaps::Fit(const RenderProfile& profile, bool darkNooks)
{
    const float reach = profile.shadowDistance;
    const bool two = profile.cascades > 1 && reach > NearReach;
    const auto fit = [&](SunMap& map, bool used, int pixels, float wanted) {
        return used ? map.Fit(pixels, wanted) : map.Fit(1, 0);
    };
    // all four, whatever the first ones say
    const bool changed[] = {fit(near, reach > 0, profile.shadowMap, two ? NearReach : reach),
                            fit(far, two, profile.shadowMap, reach),
                            fit(moving, profile.movingShadows && reach > 0, std::max(profile.shadowMap / 2, 512),
                                std::min(MovingReach, reach)),
                            fit(above, darkNooks, AbovePixels, AboveReach)};
    if (std::find(std::begin(changed), std::end(changed), true) != std::end(changed)) version = gpu.Stamp();
}

void SunMaps::Draw(F::MaterialInstance& caster)
{
    for (SunMap* map : All()) {
        caster.setPolygonOffset(map == &above ? 0 : BehindSlopes, 0);
        map->Draw();
    }
}

SunMap::SunMap(Gpu& gpu, float before, float behind)
    : scene(*gpu.engine.createScene()), gpu(gpu), before(before), behind(behind)
{
    cameraEntity = gpu.NewEntity();
    camera = gpu.engine.createCamera(cameraEntity);
    view = gpu.engine.createView();
    view->setScene(&scene);
    view->setCamera(camera);
    view->setPostProcessingEnabled(false);
    view->setShadowingEnabled(false);
}

SunMap::~SunMap()
{
    gpu.engine.destroy(view);
    gpu.engine.destroyCameraComponent(cameraEntity);
    gpu.engine.destroy(target);
    gpu.engine.destroy(depths);
    gpu.engine.destroy(colours);
    gpu.engine.destroy(&scene);
}

bool SunMap::Fit(int size, float metres)
{
    if (size == pixels && metres == reach) return false;
    centre = wanted = Nowhere;    // aimed and drawn anew
    reach = metres;
    const double half = std::max(Width(), 1.f) / 2;
    camera->setProjection(F::Camera::Projection::ORTHO, -half, half, -half, half, -before, behind);
    if (size == pixels) return false;

    pixels = size;
    gpu.Release(target);
    gpu.Release(depths);
    gpu.Release(colours);
    using Usage = F::Texture::Usage;
    const auto texture = [&](F::Texture::InternalFormat format, Usage usage) {
        return gpu.Build(F::Texture::Builder()
                             .width(std::uint32_t(pixels))
                             .height(std::uint32_t(pixels))
                             .levels(1)
                             .format(format)
                             .usage(usage | Usage::SAMPLEABLE));
    };
    depths = texture(F::Texture::InternalFormat::DEPTH24, Usage::DEPTH_ATTACHMENT);
    colours = texture(F::Texture::InternalFormat::R8, Usage::COLOR_ATTACHMENT);    // the library asks for one
    target = F::RenderTarget::Builder()
                 .texture(F::RenderTarget::COLOR, colours)
                 .texture(F::RenderTarget::DEPTH, depths)
                 .build(gpu.engine);
    view->setViewport({0, 0, std::uint32_t(pixels), std::uint32_t(pixels)});
    view->setRenderTarget(target);
    return true;
}

bool SunMap::Aim(Vec3 at, Vec3 sun)
{
    wanted = at;
    const Quat look = Look(-sun);
    const Vec3 right = look * Right, up = look * Engine::Up;
    const auto whole = [&](Vec3 along) { return std::floor(Dot(at, along) / Pixel()) * Pixel(); };
    const Vec3 aimed = right * whole(right) + up * whole(up) + sun * Dot(at, sun);
    if (aimed == centre && sun == toSun) return false;
    centre = aimed, toSun = sun;
    camera->setModelMatrix(CameraToLibrary({centre, look}));
    const auto row = [&](Vec3 along, float scale, float middle) {
        return float4(along.x * scale, along.y * scale, along.z * scale, middle - Dot(centre, along) * scale);
    };
    const float range = before + behind;    // near the sun depths grow to 1
    rows = {row(right, 1 / Width(), 0.5f), row(up, 1 / Width(), 0.5f), row(sun, 1 / range, behind / range)};
    return true;
}

F::TextureSampler SunMap::Sampler() const
{
    F::TextureSampler sampler(F::TextureSampler::MinFilter::LINEAR, F::TextureSampler::MagFilter::LINEAR);
    sampler.setCompareMode(F::TextureSampler::CompareMode::COMPARE_TO_TEXTURE, F::TextureSampler::CompareFunc::GE);
    return sampler;
}

void SunMap::Draw()
{
    if (std::exchange(stale, false)) gpu.Draw(*view);
}

}
