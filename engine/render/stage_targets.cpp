#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/render/camera.h"
#include "engine/render/stage.h"

// Cameras whose pictures go into textures.
namespace Engine::Render {

namespace {

// metres
constexpr float Ahead = 6;                // of the screen's camera lies the middle of its shadows
constexpr float Shared = 8, Slack = 3;    // around that its light serves others, too
constexpr int LeastMap = 512;             // pixels

}

std::vector<std::uint8_t> WithoutAlpha(const std::vector<std::uint8_t>& rgba)
{
    std::vector<std::uint8_t> rgb(rgba.size() / 4 * 3);
    std::uint8_t* to = rgb.data();
    for (const std::uint8_t *from = rgba.data(), *end = from + rgba.size(); from != end; from += 4, to += 3)
        to[0] = from[0], to[1] = from[1], to[2] = from[2];
    return rgb;
}

Picture::Stage::Notice::Notice(Stage& stage, Camera* camera) : picture(Of(stage.world)), camera(camera)
{
    if (!camera || picture.Before.Unheard()) return;
    for (Body* body : stage.bodies.Live()) body->casting = body->Casts();
    Log::Guarded("Somebody broke before a camera's picture", [&] { picture.Before(*camera); });
    for (Body* body : stage.bodies.Live())
        if (body->CastsOnce() && body->casting != body->Casts()) body->Vary();
    stage.bodies.Regroup();
}

Picture::Stage::Notice::~Notice()
{
    if (camera) Log::Guarded("Somebody broke after a camera's picture", [&] { picture.After(*camera); });
}

void Picture::Stage::NextFrame()
{
    frame++;
    if (!coming.empty()) TakeSnapshots(!Of(world).draws);    // without pictures there is time to wait for them
}

void Picture::Stage::DrawTarget(Camera& camera, const Figures& figures)
{
    gpu->Thread().Wait();
    IsBusy();    // it is drawn in any case; the screen's next picture may have to wait
    Gather(!Of(world).draws, figures, &camera);    // who doesn't watch has time
    Paint(camera, figures);
    SendOff();
}

void Picture::Stage::Paint(Camera& camera, const Figures& figures)
{
    const Marker timing("Picture.Target");
    const Notice notice(*this, &camera);
    const TextureRef into = camera.target;
    if (!into) return;    // somebody has just taken it away
    CameraView& view = ViewOf(camera);
    view.Fit({float(into->Width()), float(into->Height())}, std::sqrt(float(shop.profile.samples)), 1);
    view.finish = camera.Shown();
    view.around = &Around(view, camera);
    if (view.around != screen.around || !Camera::Main(world))
        Enlighten(*view.around, camera.object.WorldPlace(), !Of(world).draws);
    Choose(view, camera, figures.drawn);
    TakePoses();
    view.around->maps.Draw(*shop.caster->getDefaultInstance());
    view.Draw();
    textures.Develop(into, view.Picture(), view.Share());
    view.drawn = frame, view.into = into.get();
}

CameraView& Picture::Stage::ViewOf(const Camera& camera)
{
    for (const Lens& lens : lenses)
        if (lens.camera.Get() == &camera) return *lens.view;
    return *lenses.emplace_back(Ref(camera), std::make_unique<CameraView>(shop)).view;
}

/// Cameras that have gone, and the light that was theirs.
void Picture::Stage::Forget()
{
    std::erase_if(lenses, [](const Lens& lens) { return !lens.camera || !lens.camera->target; });
    surroundings.remove_if([&](const Surroundings& around) {
        const auto has = [&](const Lens& lens) { return lens.view->around == &around; };
        return &around != screen.around && std::none_of(lenses.begin(), lenses.end(), has);
    });
}

/// Who is near the screen's camera has the same light. Who is far off has lamps and shadows around himself.
Surroundings& Picture::Stage::Around(const CameraView& view, const Camera& camera)
{
    const Camera* main = Camera::Main(world);
    if (!main) return *screen.around;
    const bool apart = view.around && view.around != screen.around;
    const Vec3 middle = main->object.Position() + Normal(OnPlane(main->object.Rotation() * Forward, Up)) * Ahead;
    if (Distance(camera.object.Position(), middle) < Shared + (apart ? 0 : Slack)) return *screen.around;
    if (apart) return *view.around;
    Surroundings& made = surroundings.emplace_back(*gpu);
    made.air.buildings = &shop.buildings, made.air.hour = screen.around->air.hour;
    Fit(made);
    return made;
}

void Picture::Stage::Fit(Surroundings& around)
{
    RenderProfile& profile = around.air.profile = shop.profile;
    if (&around != screen.around) profile.shadowMap = std::max(profile.shadowMap / 2, LeastMap);    // small pictures
    around.maps.Fit(profile, !openNooks);
    around.air.version = gpu->Stamp();
}

SnapshotRef Picture::Stage::Read(Camera& camera, const Figures& figures)
{
    gpu->Thread().Wait();
    const CameraView& view = ViewOf(camera);
    if (view.drawn != frame || view.into != camera.target.get()) DrawTarget(camera, figures);
    if (!camera.target) return nullptr;

    const auto width = std::uint32_t(camera.target->Width()), height = std::uint32_t(camera.target->Height());
    auto snapshot = std::make_shared<Snapshot>(int(width), int(height));
    Coming& next = coming.emplace_back(snapshot, std::vector<std::uint8_t>(std::size_t(width) * height * 4));
    const auto arrived = [](void*, std::size_t, void* what) { static_cast<Coming*>(what)->here = true; };
    gpu->renderer.readPixels(
        textures.Target(camera.target), 0, 0, width, height,
        {next.rgba.data(), next.rgba.size(), F::Texture::Format::RGBA, F::Texture::Type::UBYTE, arrived, &next});
    return snapshot;
}

void Picture::Stage::Wait(const Snapshot& snapshot)
{
    while (!snapshot.Here()) TakeSnapshots(true);
}

void Picture::Stage::TakeSnapshots(bool waits)
{
    gpu->Thread().Wait();
    if (waits) gpu->engine.flushAndWait();
    coming.remove_if([](Coming& one) {
        if (one.here && one.to.use_count() > 1) one.to->pixels = WithoutAlpha(one.rgba);
        return one.here.load();
    });
}

}
