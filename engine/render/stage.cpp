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
constexpr std::chrono::microseconds LoadingTime{8000}, PlayingTime{1500};    // of a frame
constexpr float Leap = 50;             // metres between two pictures: he was put elsewhere
constexpr float FineFrom = 12;         // metres, when one walks up to somebody: there is time to make his finest meshes
constexpr float UsualView = 0.577f;    // the tangent of half its angle
constexpr float EyeStep = 2;           // metres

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
    while (reading) gpu->engine.flushAndWait();
    for (F::Fence* fence : unfinished) gpu->engine.destroy(fence);
    bodies.clear();
    gpu->Release(sky);
    gpu->Release(skySurface);
    gpu->engine.destroy(&scene);
}

void Picture::Stage::Resize(Vec2 to, float by)
{
    size = to, scale = by;
    // the library can't sample edges more often on the way into a texture, so all of it is drawn finer
    screen.Fit(size, std::sqrt(float(shop.profile.samples)), scale);
    overlays.Resize(int(to.x), int(to.y));
    overlays.ShowWorld(screen.Picture(), screen.Share());
}

void Picture::Stage::Take(const RenderProfile& wanted)
{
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

    // surfaces take their values when a frame begins: nothing may change from here on
    if (!gpu->Begin()) return false;
    screen.around->maps.Draw(*shop.caster->getDefaultInstance());
    if (camera) screen.Draw();
    overlays.Draw();
    if (read) Read(*read);
    gpu->End();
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
    rgb = WithoutAlpha(rgba);
}

bool Picture::Stage::Gather(bool all, const Figures& figures, const Camera* told)
{
    const Marker timing("Picture.Gather");
    const Patience patience = all ? Patience() : Patience(figures.pictures > 0 && !leapt ? PlayingTime : LoadingTime);
    const double now = world.clock.Real();
    if (all) MakeRoom();
    tiles.Upload(patience);
    TakeEyes(told);
    TakeDrawables();
    TakeLight(patience);
    TakeBuildings();
    bool complete = TakeBodies(float(now - drawnAt), patience);
    if (all && !complete) {    // new models have brought surfaces that are still being decoded
        tiles.Upload(patience);
        complete = TakeBodies(0, patience);
    }
    drawnAt = now;
    if (const Camera* camera = Camera::Main(world)) {
        const Vec3 eye = camera->object.Position();
        leapt = (leapt && !complete) || Distance(std::exchange(lastEye, eye), eye) > Leap;
    }
    shop.moment++;
    FindStandIns();
    Forget();
    Light();
    for (Surroundings& around : surroundings) TakeMovers(around);
    if (const Camera* camera = Camera::Main(world)) Enlighten(*screen.around, camera->object.WorldPlace(), all);
    return complete;
}

/// Who draws seldom may have a whole scene that has ended meanwhile, and the library no room for both it and the next.
void Picture::Stage::MakeRoom()
{
    std::erase_if(active, [](const Body* body) { return !body->drawable; });
    if (std::erase_if(bodies, [](const auto& entry) { return !entry.second->drawable; }) == 0) return;
    drawables.clear(), ofDrawables.clear(), alive.clear();
    gpu->Empty();
    gpu->engine.flushAndWait();
}

void Picture::Stage::TakeLight(const Patience& patience)
{
    const std::vector<Lightmap>& known = Lightmaps::Of(world).maps;
    lightmaps.assign(known.size(), {});    // the pictures of models that aren't there stay in their files
    for (std::size_t i = 0; i < drawables.size(); i++) {
        const Model* model = ofDrawables[i] ? ofDrawables[i]->model : dynamic_cast<const Model*>(drawables[i]);
        const auto number = model && model->object.InPlay() ? std::size_t(model->lightmap) : known.size();
        if (number < known.size()) lightmaps[number] = known[number];
    }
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
        for (const auto& [drawable, body] : bodies) body->Resettle(*building);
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

/// Most pictures show the same things as the one before.
void Picture::Stage::TakeDrawables()
{
    std::vector<Drawable*> now = world.All<Drawable>(true);
    const auto isGone = [](const Ref<const Drawable>& drawable) { return !drawable; };    // another has its place
    if (now == drawables && std::ranges::none_of(alive, isGone)) return;
    std::erase_if(active, [](const Body* body) { return !body->drawable; });
    std::erase_if(bodies, [](const auto& entry) { return !entry.second->drawable; });
    gpu->Empty();    // there is no room for two towns
    drawables = std::move(now);
    ofDrawables.clear(), alive.clear();
    for (const Drawable* drawable : drawables) {
        alive.push_back(drawable);
        const auto known = bodies.find(drawable);
        ofDrawables.push_back(known == bodies.end() ? nullptr : known->second.get());
    }
}

bool Picture::Stage::TakeBodies(float seconds, const Patience& patience)
{
    bool complete = true;
    people.clear(), coarse.clear();
    const std::vector<Body*> before = std::exchange(active, {});
    lists++;
    for (std::size_t i = 0; i < drawables.size(); i++) {
        Drawable& drawable = *drawables[i];
        Body*& body = ofDrawables[i];
        if (body && !drawable.Live()) continue;
        if (body) Activate(*body);
        const bool later =
            (!body || !body->IsFinished()) && (patience.Over() || (!patience.Endless() && !drawable.IsRead()));
        if (later) {
            complete = false;
            continue;
        }
        if (!body) body = (bodies[&drawable] = std::make_unique<Body>(shop, drawable)).get();
        if (!drawable.Live()) continue;
        Activate(*body);
        complete &= body->Follow(seconds, patience) || !gpu->HasRoom(Gpu::ForSurfaces);
        if (body->skin && body->IsFinished()) people.push_back(body);
        if (body->model && body->model->insteadOf) coarse.push_back(body);
    }
    for (Body* body : before)
        if (body->listed != lists) body->Rest();
    return complete;
}

void Picture::Stage::Activate(Body& body)
{
    if (std::exchange(body.listed, lists) != lists) active.push_back(&body);
}

}
