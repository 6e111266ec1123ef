#include "engine/render/stage.h"

#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/render/camera.h"
#include "engine/render/interior.h"
#include "engine/render/surfaces.h"

#include <chrono>

namespace Engine::Render {

namespace {

constexpr std::size_t MostUnfinished = 2;    // pictures: more would only make the game answer late
// What is new comes a little at a time, so that loading screens keep moving and a running game doesn't stall.
constexpr std::chrono::microseconds LoadingTime{8000}, PlayingTime{1500};    // of a frame
// What casts stands back from the sun by what its slope rises over so many pixels of a map: the ground would shade itself
// in stripes, and lifting its own places instead would part shadows from feet.
constexpr float BehindSlopes = 2.5f;

}

Picture::Stage::Stage(World& world, std::unique_ptr<Gpu> with)
    : world(world),
      gpu(std::move(with)),
      scene(*gpu->engine.createScene()),
      view(*gpu->engine.createView()),
      cameraEntity(gpu->NewEntity()),
      sky(gpu->NewEntity()),
      lens(*gpu->engine.createCamera(cameraEntity)),
      tiles(*gpu),
      light(*gpu),
      meshes(*gpu),
      maps(*gpu),
      shop{*gpu,
           tiles,
           meshes,
           light,
           {Compiled(Surfaces::Solid), Compiled(Surfaces::Masked), Compiled(Surfaces::Matte),
            Compiled(Surfaces::Leaves)},
           {Compiled(Surfaces::BakedSolid), Compiled(Surfaces::BakedMasked), Compiled(Surfaces::BakedMatte),
            Compiled(Surfaces::BakedLeaves)},
           Compiled(Surfaces::Clear),
           Compiled(Surfaces::Person),
           Compiled(Surfaces::Caster),
           false,
           false,
           scene,
           maps,
           air,
           {},
           {},
           false,
           false,
           {}},
      overlays(*gpu, *Compiled(Surfaces::Screen), *Compiled(Surfaces::Overlay)),
      contacts(*gpu, *Compiled(Surfaces::Contact), scene)
{
    air.maps = &maps;
    view.setScene(&scene);
    view.setCamera(&lens);
    view.setPostProcessingEnabled(false);    // surfaces finish their light themselves
    view.setShadowingEnabled(false);
    MakeSky(*Compiled(Surfaces::Sky));
}

Picture::Stage::~Stage()
{
    for (F::Fence* fence : unfinished) gpu->engine.destroy(fence);
    bodies.clear();
    gpu->Release(sky);
    gpu->Release(skySurface);
    gpu->Release(skyCorners);
    gpu->Release(skyOrder);
    gpu->engine.destroy(&view);
    gpu->engine.destroy(&scene);
    gpu->engine.destroyCameraComponent(cameraEntity);
    gpu->Release(target.target);
    gpu->Release(target.colours);
    gpu->Release(target.depths);
}

void Picture::Stage::MakeSky(F::Material& material)
{
    skySurface = material.createInstance();
    skyCorners = F::VertexBuffer::Builder()
                     .vertexCount(3)
                     .bufferCount(1)
                     .attribute(F::POSITION, 0, F::VertexBuffer::AttributeType::FLOAT4)
                     .build(gpu->engine);
    const float4 triangle[] = {{-1, -1, 1, 1}, {3, -1, 1, 1}, {-1, 3, 1, 1}};
    skyCorners->setBufferAt(gpu->engine, 0, gpu->Copy(triangle, 3));
    skyOrder = gpu->Indices({0, 1, 2});
    F::RenderableManager::Builder(1)
        .culling(false)
        .castShadows(false)
        .receiveShadows(false)
        .priority(7)    // last of the solid things: most of it is hidden by then
        .geometry(0, F::RenderableManager::PrimitiveType::TRIANGLES, skyCorners, skyOrder)
        .material(0, skySurface)
        .build(gpu->engine, sky);
    scene.addEntity(sky);
}

void Picture::Stage::MakeTarget(std::uint32_t width, std::uint32_t height)
{
    using Usage = F::Texture::Usage;
    targetWidth = width, targetHeight = height;
    gpu->Release(target.target);
    gpu->Release(target.colours);
    gpu->Release(target.depths);
    const auto texture = [&](F::Texture::InternalFormat format, Usage usage) {
        return F::Texture::Builder().width(width).height(height).levels(1).format(format).usage(usage).build(
            gpu->engine);
    };
    target.colours = texture(F::Texture::InternalFormat::RGBA8, Usage::COLOR_ATTACHMENT | Usage::SAMPLEABLE);
    target.depths = texture(F::Texture::InternalFormat::DEPTH24, Usage::DEPTH_ATTACHMENT);
    target.target = F::RenderTarget::Builder()
                        .texture(F::RenderTarget::COLOR, target.colours)
                        .texture(F::RenderTarget::DEPTH, target.depths)
                        .build(gpu->engine);
    view.setRenderTarget(target.target);
}

void Picture::Stage::Resize(Vec2 to, float by)
{
    // the library can't sample edges more often on the way into a texture, so all of it is drawn finer
    const float finer = std::sqrt(float(air.profile.samples));
    const auto width = std::uint32_t(to.x * finer), height = std::uint32_t(to.y * finer);
    if (width != targetWidth || height != targetHeight) MakeTarget(width, height);
    size = to, scale = by;
    const auto part = [&](std::uint32_t whole) {
        return std::max(std::uint32_t(std::lround(float(whole) * scale)), 1u);
    };
    view.setViewport({0, 0, part(width), part(height)});
    overlays.Resize(int(to.x), int(to.y));
    overlays.ShowWorld(target.colours, {float(part(width)) / float(width), float(part(height)) / float(height)});
}

void Picture::Stage::Take(const RenderProfile& wanted)
{
    air.profile = wanted;
    tiles.limit = wanted.textureLimit;
    maps.Fit(wanted, !openNooks);
    lit.x = -1;    // the sky takes its values anew
    Resize(size, scale);
}

bool Picture::Stage::Draw(Figures& figures, std::vector<std::uint8_t>* read)
{
    if (IsBusy()) return false;
    const double now = world.clock.Real();
    const Patience patience = read ? Patience() : figures.pictures > 0 ? Patience(PlayingTime) : Patience(LoadingTime);
    tiles.Upload(patience);
    TakeLight(patience);
    bool complete = Gather(float(now - drawnAt), patience);
    if (read && !complete) {    // new models have brought surfaces that are still being decoded
        tiles.Upload(patience);
        complete = Gather(0, patience);
    }
    drawnAt = now;
    const Camera* camera = Camera::Main(world);
    Light(camera);
    if (camera) {
        Aim(*camera);
        Choose(*camera, figures);
    }
    overlays.Update(camera);

    // surfaces take their values when a frame begins: nothing may change from here on
    if (!gpu->renderer.beginFrame(gpu->swapChain)) return false;
    for (SunMap* map : {&maps.near, &maps.far, &maps.moving, &maps.above}) {
        shop.caster->getDefaultInstance()->setPolygonOffset(map == &maps.above ? 0 : BehindSlopes, 0);
        map->Draw();
    }
    if (camera) gpu->renderer.render(&view);
    overlays.Draw();
    if (read) Read(*read);
    gpu->renderer.endFrame();
    unfinished.push_back(gpu->engine.createFence());
    gpu->Empty();
    figures.drawn++, figures.pictures += complete;
    return true;
}

bool Picture::Stage::IsBusy()
{
    while (!unfinished.empty()) {
        if (unfinished.front()->wait(F::Fence::Mode::FLUSH, 0) == F::Fence::FenceStatus::TIMEOUT_EXPIRED) break;
        gpu->engine.destroy(unfinished.front());
        unfinished.erase(unfinished.begin());
    }
    return unfinished.size() >= MostUnfinished;
}

void Picture::Stage::Read(std::vector<std::uint8_t>& rgb)
{
    const auto width = std::uint32_t(size.x), height = std::uint32_t(size.y);
    std::vector<std::uint8_t> rgba(std::size_t(width) * height * 4);
    bool arrived = false;
    gpu->renderer.readPixels(0, 0, width, height,
                             {rgba.data(), rgba.size(), F::Texture::Format::RGBA, F::Texture::Type::UBYTE,
                              [](void*, std::size_t, void* flag) { *static_cast<bool*>(flag) = true; }, &arrived});
    while (!arrived) gpu->engine.flushAndWait();
    rgb.resize(rgba.size() / 4 * 3);
    for (std::size_t i = 0; i * 4 < rgba.size(); i++) std::copy_n(&rgba[i * 4], 3, &rgb[i * 3]);
}

void Picture::Stage::TakeLight(const Patience& patience)
{
    const Lightmaps& known = Lightmaps::Of(world);
    if (!light.Follow(known.maps, patience)) return;
    air.version++;
    shop.newLamps = shop.newShadows = true;    // who has a lightmap needs neither any more
}

bool Picture::Stage::Gather(float seconds, const Patience& patience)
{
    const Marker timing("Picture.Gather");
    const Interior* interior = world.First<Interior>();
    const Asset<Rooms> known = interior && interior->Live() ? interior->rooms : Asset<Rooms>();
    const Asset<Probes>& light = Lightmaps::Of(world).probes;
    if (known.Get() != shop.rooms.Get() || light.Get() != probes) {
        shop.rooms = known, probes = light.Get();
        air.probes = light ? ProbeField(*light, known.Get()) : ProbeField();
        air.sight = known ? Sight(*known) : Sight();
        bodies.clear();
        if (known) house = known->Size(), core = Between(known->core.low, known->core.high);
    }

    bool complete = true;
    for (Drawable* drawable : world.All<Drawable>(true)) {
        auto& body = bodies[drawable];
        if (body && !body->drawable) body.reset();    // another one in its place
        const bool later =
            (!body || !body->IsFinished()) && (patience.Over() || (!patience.Endless() && !drawable->IsRead()));
        if (later) {
            complete = false;
            continue;
        }
        if (!body) body = std::make_unique<Body>(shop, *drawable);
        if (drawable->Live()) complete &= body->Follow(seconds, patience);
    }
    std::erase_if(bodies, [](const auto& entry) { return !entry.second || !entry.second->drawable; });
    return complete;
}

}
