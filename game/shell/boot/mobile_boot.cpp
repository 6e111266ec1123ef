#include "game/shell/boot/mobile_boot.h"

#include "engine/animation/clip.h"
#include "engine/animation/girth.h"
#include "engine/animation/rig.h"
#include "engine/audio/mixer.h"
#include "engine/core/at_start.h"
#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/navigation/walkable.h"
#include "engine/platform/device.h"
#include "engine/render/model_file.h"
#include "engine/render/picture.h"
#include "engine/render/probes.h"
#include "game/base/mobile_preferences.h"
#include "game/base/preparing.h"
#include "game/family/speech/voice_reading.h"
#include "game/shell/boot/mobile_startup_gate.h"
#include "game/shell/budget/mobile_frame_budget.h"
#include "game/shell/budget/mobile_memory_policy.h"
#include "game/ui/wallpaper.h"

namespace KelboGame::Shell {

using namespace Engine;

COMPONENT(MobileBoot)

namespace {

// The rail: most of it for reading the scene, then a slow creep, so that it never stands still.
constexpr float RailOpened = 0.91f, RailWaited = 0.98f, RailCreep = 0.003f;    // creep: a second
constexpr float FadeSeconds = 0.4f;
constexpr double ViewSeconds = 1;    // that one of them may take

const AtStart reset(AtStart::Reset, [] { Loading = MobileBoot::SamplingFrames = false; });

/// Phones draw at the pace that their player has chosen, from the first picture on.
const AtStart orientation(AtStart::BeforeScene, [](World& world) {
    if (!Platform::Device::Of(world).phone) return;
    world.clock.targetRate = MobilePreferences::Current().frameRate;
    MobileMemoryPolicy::ApplyStartupTextureBudget(world);
});

}

void MobileBoot::Created()
{
    Loading = true;
    silence.emplace(Audio::Mixer::Of(world).paused, true);
    haste.emplace(world.scenes, Scenes::Haste::Quick);
}

void MobileBoot::Started()
{
    world.scenes.Keep(object);
    BuildPresentation();
    Component::Start(Boot());
}

Sequence MobileBoot::Boot()
{
    co_await NextFrame();
    ReadAhead();    // workers begin while the store thinks
    co_await CheckRequiredUpdate();
    if (!world.scenes.CanOpen(gameplayScene)) {
        status->text = "City data missing. Please reinstall this build.";
        co_return;
    }
    co_await Until([this] { return ReadAhead(); });
    for (const std::string& speaker : voices) {
        banks.push_back(Family::FamilyVoiceBank::Made(speaker));
        co_await NextFrame();
    }
    std::vector<Asset<Render::ModelFile>> models;    // kept until their figures have them
    std::vector<Asset<Animation::Rig>> rigs;
    std::vector<Asset<Animation::Girth>> girths;
    for (const std::string& model : bodies) {
        models.push_back(Load<Render::ModelFile>(model));
        rigs.push_back(Load<Animation::Rig>(model));
        girths.push_back(Load<Animation::Girth>(model));
        co_await NextFrame();
    }
    const SceneTask opening = world.scenes.Open(gameplayScene);
    while (!opening.Done()) {
        SetProgress(opening.Progress());
        co_await NextFrame();
    }
    if (!opening.Opened()) {
        status->text = "City data missing. Please reinstall this build.";
        co_return;
    }
    status->text = "Preparing city";
    SetProgress(RailOpened);
    co_await NextFrame();
    co_await Warmup();
    if (Platform::Device::Of(world).android && MobileDeviceQuality::Recommended() == MobileDeviceQuality::Low) {
        Assets::ReleaseUnused();
        MobileMemoryPolicy::ReturnUnused();
    }

    SetProgress(1);
    status->text = "Ready";
    co_await NextFrame();
    for (float t = Clock().UnscaledDelta(); t < FadeSeconds; t += Clock().UnscaledDelta()) {
        group->alpha = 1 - t / FadeSeconds;
        co_await NextFrame();
    }
    FinishLoading();
    Destroy(object);
}

bool MobileBoot::ReadAhead() const
{
    bool all = wallpaper.empty() || PrepareWallpaper(wallpaper);
    all &= probes.empty() || Prepare<Render::Probes>(probes);
    for (const std::string& model : bodies) all &= Prepare<Render::ModelFile>(model);
    for (const std::string& clips : motions) all &= Prepare<Animation::Clips>(clips);
    for (const std::string& mesh : grounds) all &= Prepare<Navigation::Walkable>(mesh);
    for (const std::string& speaker : voices) all &= Family::PrepareVoices(speaker);
    return all;
}

bool MobileBoot::Prepared()
{
    for (const Preparing* one : world.All<Preparing>())
        if (!one->VisibleReady() && dynamic_cast<const Component&>(*one).Live()) return false;
    return Render::Camera::Main(world);
}

Sequence MobileBoot::Warmup()
{
    MobileStartupGate gate;
    const double started = Clock().Real();
    double ready = 0, seen = 0;    // seconds until then
    while (true) {
        const bool prepared = Prepared();
        if (prepared && !seen) {
            ready = Clock().Real() - started;
            co_await WarmNearbyViews();
            co_await ReleaseUnusedSlides();
            seen = Clock().Real() - started;
        }
        SamplingFrames = prepared && seen;
        const bool uploading = Render::Picture::Of(world).TexturesWaiting() > 0;
        const auto* budget = world.First<MobileFrameBudget>();
        if (gate.Observe(Clock().UnscaledDelta(), Clock().targetRate, SamplingFrames, uploading, world.HasFocus(),
                         budget ? budget->Revision() : 0))
            break;
        status->text = !prepared ? "Preparing city" : uploading ? "Loading textures" : "Preparing graphics";
        SetProgress(std::min(RailOpened + RailCreep * float(Clock().Real() - started), RailWaited));
        co_await NextFrame();
    }
    Log::Development("[MobileBoot] Town ready after " + Text::Decimal(ready, 2) + " s, seen after " +
                     Text::Decimal(seen, 2) + " s, " + (gate.WarmupExpired() ? "not steady" : "steady") + " after " +
                     Text::Decimal(Clock().Real() - started, 2) + " s at " +
                     Text::Decimal(gate.Window.Mean() * 1000, 1) + " ms a frame");
}

/// What stands around the player is drawn once behind the pictures, so that his first turn doesn't stutter.
Sequence MobileBoot::WarmNearbyViews()
{
    status->text = "Preparing nearby views";
    const Platform::Device& device = Platform::Device::Of(world);
    const int turns = device.phone ? MobileMemoryPolicy::WarmupQuarterTurns(device.memoryMb, device.cores, device.gpu)
                                   : MobileMemoryPolicy::QuarterTurns;
    const auto* camera = Render::Camera::Main(world);
    if (!camera) co_return;
    warmingCamera = camera->object;
    originalCameraRotation = warmingCamera->Rotation();
    for (int turn = std::min(turns, 1); turn <= turns; turn++) {
        cameraTurn = Turn(90 * float(turn), Up);
        co_await ShowView();
    }
    RestoreCamera();
}

/// For two frames, and until two pictures of it are drawn: a slow device skips some.
Sequence MobileBoot::ShowView()
{
    const auto& picture = Render::Picture::Of(world);
    const std::uint64_t enough = picture.Last().pictures + 2;
    const double latest = Clock().Real() + ViewSeconds;
    for (int frame = 0; frame < 2 || (picture.IsOpen() && picture.Last().pictures < enough && Clock().Real() < latest);
         frame++)
        co_await NextFrame();
}

void MobileBoot::LateFrame()
{
    if (warmingCamera) warmingCamera->SetRotation(cameraTurn * originalCameraRotation);
}

void MobileBoot::RestoreCamera()
{
    if (warmingCamera) warmingCamera->SetRotation(originalCameraRotation);
    warmingCamera = nullptr;
}

void MobileBoot::FinishLoading()
{
    Loading = SamplingFrames = false;
    silence.reset();
    haste.reset();
    RestoreCamera();
}

}
