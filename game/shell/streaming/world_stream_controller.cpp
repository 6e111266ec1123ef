#include "game/shell/streaming/world_stream_controller.h"

#include "engine/core/log.h"
#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/physics/watchers.h"
#include "engine/platform/device.h"
#include "engine/render/probes.h"
#include "game/base/mobile_device_quality.h"
#include "game/character/filming.h"

#include <numeric>

namespace KelboGame::Streaming {

using namespace Engine;

COMPONENT(WorldStreamController)

namespace {

// The player's speed over the ground, in metres a second: beyond the first he was put elsewhere.
constexpr float Jump = 100, Fastest = 60;

// A weak phone lets go sooner, and keeps the house's rooms only while they are near or may come into view.
constexpr float LowMemoryRetainMargin = 12, LowMemoryRetainSeconds = 1.5f;
constexpr float InteriorProximity = 38, InteriorLookAheadDegrees = 48, WidestView = 160;
constexpr double RetireInterval = 0.18;
constexpr float LoadFirst = 0.75f;    // seconds of the way ahead whose cells come before others go

constexpr double RetrySeconds = 5, LongestRetry = 60;
constexpr double CleanupPause = 15, OrdinaryCleanupPause = 90;

}

struct WorldStreamController::Sight {
    double now;
    Vec3 eye, player, lens, ahead;    // lens: of his phone or drone; ahead: where he will be
    float far;
    View whole, interior;    // interior: what a quick turn would show
};

struct WorldStreamController::Choice {
    Cell *load = nullptr, *unload = nullptr;
    float loadDistance = INFINITY, unloadDistance = 0;
    bool ready = true, visibleReady = true;
};

std::string WorldStreamController::Fault()
{
    if (!player || !view || cells.empty()) return "Missing streaming scene configuration.";
    for (auto cell = cells.begin(); cell != cells.end(); ++cell) {
        const auto same = [&](const Cell& other) { return other.scenePath == cell->scenePath; };
        if (cell->scenePath.empty() || cell->scenePath == object.InScene().path ||
            std::any_of(cells.begin(), cell, same))
            return "Invalid or duplicate streaming cell path.";
    }
    return "";
}

void WorldStreamController::Created()
{
    lastError = Fault();
    if (!lastError.empty()) {
        Log::Error("[WorldStreaming] " + lastError);
        return SetEnabled(false);
    }
    releaseDistantCells =
        Platform::Device::Of(world).android && MobileDeviceQuality::Recommended() == MobileDeviceQuality::Low;
    firstView.emplace(world.scenes, Scenes::Haste::Quick);
    for (Cell& cell : cells) {
        cell.scene = world.scenes.At(cell.scenePath);
        cell.houseInterior = cell.scenePath.find("/HouseContent/") != std::string::npos;
    }
}

int WorldStreamController::LoadedCount() const
{
    return int(std::count_if(cells.begin(), cells.end(), [](const Cell& cell) { return cell.Loaded(); }));
}

int WorldStreamController::LoadedRendererCount() const
{
    return std::accumulate(cells.begin(), cells.end(), 0, [](int sum, const Cell& cell) {
        return sum + (cell.Loaded() ? cell.authoredRenderers : 0);
    });
}

bool WorldStreamController::GroundThere(Vec3 at) const
{
    return std::ranges::all_of(cells, [at](const Cell& c) { return c.Loaded() || Distance(c.bounds, at) > 0; });
}

float WorldStreamController::HorizontalDistance(const Box& box, Vec3 position)
{
    const Vec3 off = position - box.centre;
    return Length(Most(Vec2{std::fabs(off.x) - box.half.x, std::fabs(off.z) - box.half.z}, {}));
}

void WorldStreamController::LateFrame()
{
    if (operation && operation->task.Done()) Complete();
    TryReclaimMemory(false);
    const double now = Clock().Unscaled();
    if (!player || !view || Clock().scale <= 0 || now < nextCheck) return;
    nextCheck = now + checkInterval;
    const Marker timing("Kelbo.WorldStreaming.Decide");
    Decide();
}

void WorldStreamController::Started() { phone = world.First<Character::Filming>(); }

void WorldStreamController::FollowPlayer(double now)
{
    const Vec3 at = player->Position();
    Physics::Watchers::Of(world).eyes = {at, view->object.Position()};
    if (sampled) {
        velocity = (at - previousPosition) / std::max(float(now - previousTime), 0.01f);
        velocity.y = 0;
        velocity = Length(velocity) > Jump ? Vec3{} : Shorten(velocity, Fastest);
    }
    previousTime = now, previousPosition = at, sampled = true;
}

void WorldStreamController::Decide()
{
    const double now = Clock().Unscaled();
    FollowPlayer(now);
    const Render::Camera& camera = *view;
    const float far = camera.farthest;
    loadDistance = preloadMargin + std::max(minimumVisibleDistance, far);
    const Place eye = camera.object.WorldPlace();
    const Render::Camera* const lens = phone ? phone->Lens() : nullptr;
    const Sight sight{now,
                      eye.position,
                      previousPosition,
                      lens ? lens->object.Position() : previousPosition,
                      previousPosition + velocity * predictionSeconds,
                      far,
                      camera.Sees(),
                      {eye, std::min(camera.fieldOfView + InteriorLookAheadDegrees, WidestView), camera.Aspect(),
                       camera.closest, far + preloadMargin}};
    Choice choice;
    for (Cell& cell : cells) Judge(cell, sight, choice);
    ready = choice.ready, visibleReady = choice.visibleReady;
    if (visibleReady) firstView.reset();
    if (operation) return;

    const bool waits = releaseDistantCells && visibleReady && choice.load && choice.unload &&
                       choice.loadDistance > far + LoadFirst * Length(velocity) &&
                       !sight.whole.MayShow(choice.load->bounds);
    if (choice.load && !waits) BeginLoad(*choice.load);
    else if (choice.unload) BeginUnload(*choice.unload);
}

void WorldStreamController::Judge(Cell& cell, const Sight& sight, Choice& choice) const
{
    const auto from = [&cell](Vec3 place) { return HorizontalDistance(cell.bounds, place); };
    const float near = std::min({from(sight.eye), from(sight.player), from(sight.lens)});
    const float ahead = HorizontalDistance(cell.bounds, sight.ahead), nearest = std::min(near, ahead);
    const bool eligible = !releaseDistantCells || !cell.houseInterior || nearest <= InteriorProximity ||
                          sight.whole.MayShow(cell.bounds) || sight.interior.MayShow(cell.bounds);
    cell.wanted = keepAllLoaded || (eligible && nearest <= loadDistance);
    if (cell.wanted) {
        cell.lastWanted = sight.now;
        if (cell.Loaded()) return;
        choice.ready = false;
        choice.visibleReady &= near > sight.far || cell.failures > 0;    // who can't come keeps nobody waiting
        if (sight.now >= cell.retryAt && near < choice.loadDistance) choice.load = &cell, choice.loadDistance = near;
    } else if (cell.Loaded() && MayGo(cell, sight, choice, near, ahead, eligible)) {
        choice.unload = &cell, choice.unloadDistance = near;
    }
}

bool WorldStreamController::MayGo(const Cell& cell, const Sight& sight, const Choice& choice, float near, float ahead,
                                  bool eligible) const
{
    const float margin = releaseDistantCells ? std::min(unloadMargin, LowMemoryRetainMargin) : unloadMargin;
    const float delay = releaseDistantCells ? std::min(unloadDelay, LowMemoryRetainSeconds) : unloadDelay;
    if (eligible && std::min(near, ahead) <= loadDistance + margin) return false;
    if (sight.now - cell.lastWanted < delay) return false;
    if (!releaseDistantCells) return true;
    return sight.now >= nextRetire && near > choice.unloadDistance && !sight.whole.MayShow(cell.bounds);
}

void WorldStreamController::BeginLoad(Cell& cell)
{
    const Marker timing("Kelbo.WorldStreaming.StartOperation");
    if (!world.scenes.CanOpen(cell.scenePath))
        return Failed(cell, "Cell omitted from the test build: " + cell.scenePath);
    bool read = true;
    for (const std::string& probes : cell.probes) read &= Prepare<Render::Probes>(probes);    // asks for each
    if (!read) {
        nextCheck = 0;
        return;
    }
    if (limitBackgroundLoading) loadingBudget.emplace(world.scenes, Scenes::Haste::Gentle);
    operation = {world.scenes.OpenBeside(cell.scenePath), &cell, false, Clock().Real()};
}

void WorldStreamController::BeginUnload(Cell& cell)
{
    nextRetire = Clock().Unscaled() + RetireInterval;
    operation = {world.scenes.Close(*cell.scene), &cell, true, Clock().Real()};
}

void WorldStreamController::Complete()
{
    const Operation done = *std::exchange(operation, {});
    Cell& cell = *done.cell;
    loadingBudget.reset();
    if (done.unloads ? cell.scene && !done.task.Error().empty() : !done.task.Opened()) {
        if (done.unloads) cell.lastWanted = Clock().Unscaled();
        return Failed(cell, done.unloads ? done.task.Error() : "Cell did not activate: " + cell.scenePath);
    }
    cell.scene = done.task.Opened();
    if (done.unloads) cell.unloads++, unloadsSinceCleanup++;
    else cell.loads++, cell.lastWanted = Clock().Unscaled(), lastError.clear();
    nextCheck = 0;
    CellChanged(cell.scenePath, !done.unloads, float(Clock().Real() - done.began) * 1000);
}

void WorldStreamController::Failed(Cell& cell, const std::string& message)
{
    cell.failures++;
    cell.retryAt = Clock().Unscaled() + std::min(RetrySeconds * cell.failures, LongestRetry);
    Log::Error("[WorldStreaming] " + (lastError = message));
}

/// An ordinary one waits until the game stands still anyway.
bool WorldStreamController::TryReclaimMemory(bool holdingLoadingScreen)
{
    const double now = Clock().Unscaled();
    if (!reclaimUnusedAssets || operation || !ready || !MemoryCleanupPending()) return false;
    if (now - lastCleanupStarted < CleanupPause) return false;
    const bool still = holdingLoadingScreen || Clock().scale <= 0;
    if (!urgentCleanup && !(still && now >= nextCleanup)) return false;
    unloadsSinceCleanup = 0;
    urgentCleanup = false;
    lastCleanupStarted = now, nextCleanup = now + OrdinaryCleanupPause;
    Assets::ReleaseUnused();
    cleanups++;
    nextCheck = 0;
    return true;
}

void WorldStreamController::Destroyed()
{
    Physics::Watchers::Of(world).eyes.clear();
    const Cell* leaving = operation && operation->unloads ? operation->cell : nullptr;
    if (operation && !operation->unloads) {
        operation->task.Abandon();
        if (Scene* came = operation->task.Opened()) world.scenes.Close(*came);
    }
    for (const Cell& cell : cells)
        if (cell.Loaded() && &cell != leaving) world.scenes.Close(*cell.scene);
}

}
