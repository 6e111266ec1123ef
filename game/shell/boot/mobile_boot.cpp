#include "game/shell/boot/mobile_boot.h"

#include "engine/animation/clip.h"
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
#include "game/family/house/house_wardrobe.h"
#include "game/family/household/family_life.h"
#include "game/family/speech/voice_reading.h"
#include "game/shell/boot/mobile_startup_gate.h"
#include "game/shell/budget/mobile_frame_budget.h"
#include "game/shell/budget/mobile_memory_policy.h"
#include "game/shell/streaming/world_stream_controller.h"
#include "game/street/people/city_pedestrians.h"
#include "game/street/traffic/city_traffic.h"
#include "game/ui/wallpaper.h"

namespace KelboGame::Shell {

using namespace Engine;

COMPONENT(MobileBoot)

namespace {

// The rail: most of it for reading, first ahead and then the scene, then a slow creep, so that it never stands still.
constexpr float RailRead = 0.7f, RailOpened = 0.91f, RailWaited = 0.98f, RailCreep = 0.003f;    // creep: a second
constexpr float FadeSeconds = 0.4f;
constexpr double ViewSeconds = 1;    // that one of them may take

bool Waits(const Preparing& one) { return !one.VisibleReady() && dynamic_cast<const Component&>(one).Live(); }

const AtStart reset(AtStart::Reset, [] {
    using B = MobileBoot;
    Loading = B::SamplingFrames = false;
    B::UpdateCheckSeconds = B::SceneLoadSeconds = B::CityReadySeconds = B::GraphicsSeconds = B::SettleSeconds = 0;
    B::TrafficReadySeconds = B::PeopleReadySeconds = B::FamilyReadySeconds = B::CellsReadySeconds = -1;
});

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
    double began = Clock().Real();
    co_await CheckRequiredUpdate();
    UpdateCheckSeconds = float(Clock().Real() - std::exchange(began, Clock().Real()));
    if (!world.scenes.CanOpen(gameplayScene)) {
        status->text = "City data missing. Please reinstall this build.";
        co_return;
    }
    for (float there = 0; (there = ReadAhead()) < 1 || banks.size() < voices.size();) {
        SetProgress(RailRead * there);
        if (const std::size_t next = banks.size(); next < voices.size() && Family::PrepareVoices(voices[next]))
            banks.push_back(Family::FamilyVoiceBank::Made(voices[next]));    // one a frame, while workers read on
        co_await NextFrame();
    }
    std::vector<Asset<Render::ModelFile>> models;    // kept until their figures have them
    for (const std::string& model : bodies) models.push_back(Load<Render::ModelFile>(model));
    const SceneTask opening = world.scenes.Open(gameplayScene);
    while (!opening.Done()) {
        SetProgress(Lerp(RailRead, RailOpened, opening.Progress()));
        co_await NextFrame();
    }
    if (!opening.Opened()) {
        status->text = "City data missing. Please reinstall this build.";
        co_return;
    }
    SceneLoadSeconds = float(Clock().Real() - began);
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

float MobileBoot::ReadAhead() const
{
    int there = 0, wanted = 0;
    const auto count = [&](bool read) { there += read, wanted++; };
    for (const std::string& clips : motions)
        count(Prepare<Animation::Clips>(clips));    // first, since they take longest
    if (!wallpaper.empty()) count(PrepareWallpaper(wallpaper));
    if (!probes.empty()) count(Prepare<Render::Probes>(probes));
    for (const std::string& model : bodies) count(Prepare<Render::ModelFile>(model));
    for (const std::string& mesh : grounds) count(Prepare<Navigation::Walkable>(mesh));
    for (std::size_t i = 0; i < voices.size(); i++) count(i < banks.size() || Family::PrepareVoices(voices[i]));
    return wanted ? float(there) / float(wanted) : 1;
}

bool MobileBoot::Prepared(float seconds)
{
    const auto note = [seconds](float& record, std::initializer_list<const Preparing*> those) {
        const auto waits = [](const Preparing* one) { return one && Waits(*one); };
        if (record < 0 && std::ranges::none_of(those, waits)) record = seconds;
    };
    note(TrafficReadySeconds, {world.First<Street::CityTraffic>()});
    note(PeopleReadySeconds, {world.First<Street::CityPedestrians>()});
    note(FamilyReadySeconds, {world.First<Family::FamilyLife>(), world.First<House::HouseWardrobe>()});
    note(CellsReadySeconds, {world.First<Streaming::WorldStreamController>()});
    return std::ranges::none_of(world.All<Preparing>(), [](const Preparing* one) { return Waits(*one); }) &&
           Render::Camera::Main(world);
}

Sequence MobileBoot::Warmup()
{
    MobileStartupGate gate;
    const Restore hurries(Render::Picture::Of(world).hurries, true);
    const double started = Clock().Real();
    bool seen = false;
    while (true) {
        const bool prepared = Prepared(float(Clock().Real() - started));
        if (prepared && !seen) {
            CityReadySeconds = float(Clock().Real() - started);
            co_await WarmNearbyViews();
            co_await ReleaseUnusedSlides();
            seen = true;
            GraphicsSeconds = float(Clock().Real() - started) - CityReadySeconds;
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
    const double whole = Clock().Real() - started;
    SettleSeconds = float(whole) - CityReadySeconds - GraphicsSeconds;
    const auto* budget = world.First<MobileFrameBudget>();
    Log::Development("[MobileBoot] City warmup " + Text::Decimal(whole, 2) +
                     "s; exit=" + (gate.WarmupExpired() ? "initialized; background streaming" : "stable") +
                     "; targetFPS=" + std::to_string(Clock().targetRate) +
                     "; frameMs=" + Text::Decimal(gate.Window.Mean() * 1000, 1) +
                     "; scale=" + Text::Decimal(budget ? budget->RenderScale() : 1, 3));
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
