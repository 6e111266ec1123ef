#include "engine/render/stage.h"

#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "engine/render/surfaces.h"

#include <chrono>

namespace Engine::Render {

namespace {

constexpr std::size_t MostUnfinished = 2;    // pictures: more would only make the game answer late
// What is new comes a little at a time, so that loading screens keep moving and a running game doesn't stall.
constexpr std::chrono::microseconds LoadingTime{8000}, PlayingTime{1500}, UnseenTime{60000};    // of a frame
constexpr float Leap = 50;             // metres between two pictures: he was put elsewhere
constexpr float FineFrom = 12;         // metres, when one walks up to somebody: there is time to make his finest meshes
constexpr float UsualView = 0.577f;    // the tangent of half its angle
constexpr float EyeStep = 2;           // metres
constexpr std::uint64_t LightLasts = 8;    // pictures until models are asked again whose light is theirs

}

Picture::Stage::Stage(World& world, std::unique_ptr<Gpu> with)
    : world(world),
      gpu(std::move(with)),
      scene(*gpu->engine.createScene()),
      sky(gpu->NewEntity()),
      tiles(*gpu),
      light(*gpu),
      meshes(*gpu),
      shop{.gpu = *gpu,
           .tiles = tiles,
           .meshes = meshes,
           .light = light,
           .live = {Compiled(Surfaces::Solid), Compiled(Surfaces::Masked), Compiled(Surfaces::Matte),
                    Compiled(Surfaces::Leaves)},
           .baked = {Compiled(Surfaces::BakedSolid), Compiled(Surfaces::BakedMasked), Compiled(Surfaces::BakedMatte),
                     Compiled(Surfaces::BakedLeaves)},
           .clear = Compiled(Surfaces::Clear),
           .person = Compiled(Surfaces::Person),
           .caster = Compiled(Surfaces::Caster),
           .scene = scene,
           .surroundings = surroundings},
      edges(*Compiled(Surfaces::Screen)),
      textures(*gpu, edges),
      overlays(*gpu, textures, edges, *Compiled(Surfaces::Overlay)),
      boards(*gpu, textures, *Compiled(Surfaces::Board), scene),
      contacts(*gpu, *Compiled(Surfaces::Contact), scene),
      films(*gpu, *Compiled(Surfaces::Sprite), *Compiled(Surfaces::Film), scene),
      bodies(shop),
      screen(shop)
{
    screen.around = &surroundings.emplace_back(*gpu);
    screen.around->air.buildings = &shop.buildings;
    skySurface = gpu->NewSurface(*Compiled(Surfaces::Sky));
    gpu->Cover(sky, skySurface, 7);    // last of the solid things: most of it is hidden by then
    scene.addEntity(sky);
}

Picture::Stage::~Stage()
{
    gpu->Thread().Wait();
    while (!coming.empty()) TakeSnapshots(true);
    for (F::Fence* fence : unfinished) gpu->engine.destroy(fence);
    bodies.Clear();
    gpu->Release(sky);
    gpu->Release(skySurface);
    gpu->engine.destroy(&scene);
}

void Picture::Stage::Resize(Vec2 to, float by)
{
    gpu->Thread().Wait();
    size = to, scale = by;
    // the library can't sample edges more often on the way into a texture, so all of it is drawn finer
    screen.Fit(size, std::sqrt(float(shop.profile.samples)), scale);
    overlays.Resize(int(to.x), int(to.y));
    overlays.ShowWorld(screen.Picture(), screen.Share());
}

void Picture::Stage::Take(const RenderProfile& wanted)
{
    gpu->Thread().Wait();
    shop.profile = wanted;
    tiles.limit = wanted.textureLimit;
    tiles.packs = light.packs = textures.packs = wanted.packed && gpu->ReadsPacked();
    for (Surroundings& around : surroundings) Fit(around);
    lit.x = -1;    // all surfaces take their values anew
    Resize(size, scale);
}

bool Picture::Stage::Draw(Figures& figures, std::vector<std::uint8_t>* read)
{
    if (IsBusy()) return false;
    const bool complete = Gather(read != nullptr, figures);
    for (Camera* camera : Camera::Drawing(world))
        if (camera->target && camera->Live()) Paint(*camera, figures);

    Camera* camera = Camera::Main(world);
    const Notice notice(*this, camera);
    if (camera) {
        const Finish finish = camera->Shown();
        if (std::exchange(screen.finish, finish).vignette != finish.vignette) overlays.Frame(finish.vignette);
        const Drawable::Cost cost = Choose(screen, *camera, figures.drawn);
        figures.triangles = cost.triangles, figures.draws = cost.draws;
    }
    overlays.Update(camera);
    overlays.DrawInRoom();
    textures.Drop();

    // surfaces take their values when a frame begins: nothing of the library may change from here on
    gpu->Thread().Begin([this, seen = bool(camera), read] { DrawFrame(seen, read); });
    if (read) gpu->Thread().Wait();
    if (read && read->empty()) return false;    // the GPU had no time for it
    figures.drawn++, figures.pictures += complete, figures.near += bodies.NearIsThere();
    return true;
}

void Picture::Stage::TakePoses()
{
    auto& renderables = gpu->engine.getRenderableManager();
    for (const auto& [entity, first, count] : shop.posed)
        renderables.setBones(renderables.getInstance(entity), &shop.joints[first], count);
    shop.posed.clear(), shop.joints.clear();
}

void Picture::Stage::DrawFrame(bool seen, std::vector<std::uint8_t>* read)
{
    TakePoses();
    if (!gpu->Begin()) return;
    screen.around->maps.Draw(*shop.caster->getDefaultInstance());
    if (seen) screen.Draw();
    overlays.Draw();
    if (read) Read(*read);
    gpu->End();
    SendOff();
}

void Picture::Stage::SendOff()
{
    gpu->Empty();
    unfinished.push_back(gpu->engine.createFence());
    unfinished.back()->wait(F::Fence::Mode::FLUSH, 0);    // or it would lie there until the next picture
}

bool Picture::Stage::IsBusy()
{
    gpu->Thread().Wait();
    while (!unfinished.empty()) {
        if (unfinished.front()->wait(F::Fence::Mode::DONT_FLUSH, 0) == F::Fence::FenceStatus::TIMEOUT_EXPIRED) break;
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
    rgb = WithoutAlpha(rgba);
}

bool Picture::Stage::Gather(bool all, const Figures& figures, const Camera* told)
{
    const Marker timing("Picture.Gather");
    const bool unseen = Of(world).hurries;
    const auto longest = unseen ? UnseenTime : figures.pictures > 0 && !leapt ? PlayingTime : LoadingTime;
    const Patience patience = all ? Patience() : Patience(longest, unseen);
    const double now = world.clock.Real();
    shop.moment++;
    if (all) MakeRoom();
    tiles.Upload(patience);
    TakeEyes(told);
    const bool others = bodies.Take(world);
    if (others) gpu->Empty();    // there is no room for two towns
    if (others || all || shop.moment % LightLasts == 0 || lightmapsOf != Lightmaps::Of(world).maps.data())
        FindLightmaps();
    TakeLight(patience);
    TakeBuildings();
    bool complete = bodies.Follow(float(now - drawnAt), patience);
    if (all && !complete) {    // new models have brought surfaces that are still being decoded
        tiles.Upload(patience);
        complete = bodies.Follow(0, patience);
    }
    drawnAt = now;
    if (const Camera* camera = Camera::Main(world)) {
        const Vec3 eye = camera->object.Position();
        leapt = (leapt && !complete) || Distance(std::exchange(lastEye, eye), eye) > Leap;
    }
    Forget();
    Light();
    for (Surroundings& around : surroundings) TakeMovers(around);
    if (const Camera* camera = Camera::Main(world)) Enlighten(*screen.around, camera->object.WorldPlace(), all);
    return complete;
}

/// Who draws seldom may have a whole scene that has ended meanwhile, and the library no room for both it and the next.
void Picture::Stage::MakeRoom()
{
    if (!bodies.Bury()) return;
    gpu->Empty();
    gpu->engine.flushAndWait();
}

/// The pictures of models that aren't there stay in their files.
void Picture::Stage::FindLightmaps()
{
    const std::vector<Lightmap>& known = Lightmaps::Of(world).maps;
    lightmapsOf = known.data();
    lightmaps.assign(known.size(), {});
    for (const auto& body : bodies.All()) {
        const auto number =
            body->model && body->model->object.InPlay() ? std::size_t(body->model->lightmap) : known.size();
        if (number < known.size()) lightmaps[number] = known[number];
    }
}

void Picture::Stage::TakeLight(const Patience& patience)
{
    if (!light.Follow(lightmaps, patience)) return;
    for (Surroundings& around : surroundings) {    // who has a lightmap needs neither any more
        around.air.version = gpu->Stamp();
        around.newLamps = around.newShadows = true;
    }
}

void Picture::Stage::TakeBuildings()
{
    const std::vector<Interior*> interiors = world.All<Interior>();
    const std::vector<BuildingRef> changed = shop.buildings.Follow(interiors);
    if (!shop.buildings.PutOut(interiors) && changed.empty()) return;
    for (const BuildingRef& building : changed)
        for (const auto& body : bodies.All()) body->Resettle(*building);
    for (Surroundings& around : surroundings) around.newLamps = true, around.air.version = gpu->Stamp();
}

void Picture::Stage::TakeEyes(const Camera* told)
{
    shop.eyes.clear();
    const auto take = [&](const Camera& camera) {
        const float slope = std::tan(camera.fieldOfView / DegreesPerRadian / 2);
        shop.eyes.push_back({camera.object.Position(), FineFrom * UsualView / slope});
    };
    for (const Camera* camera : Camera::Drawing(world)) take(*camera);
    if (told) take(*told);
    const auto isNear = [](const Workshop::Eye& eye, Vec3 before) { return Distance(eye.at, before) < EyeStep; };
    if (std::ranges::equal(shop.eyes, stoodAt, isNear)) return;
    stoodAt.clear();
    for (const Workshop::Eye& eye : shop.eyes) stoodAt.push_back(eye.at);
    shop.eyesMoved = shop.moment;
}

}
