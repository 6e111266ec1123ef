#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/maths/bounds.h"
#include "engine/render/camera.h"
#include "game/base/preparing.h"
#include "game/town/coming_ground.h"

#include <optional>

namespace KelboGame::Character {
class Filming;
}

namespace KelboGame::Streaming {

/// Brings the cells of the world in before the player can see them and sends them away behind him, one at a time.
/// The loading screen stays until all that he sees first is there.
class WorldStreamController final : public Engine::Component, public Preparing, public Town::ComingGround {
public:
    struct Cell {
        // set in the scene
        std::string scenePath;
        Engine::Box bounds;    // of all that it shows
        int authoredRenderers = 0;
        std::vector<std::string> probes;    // the light in its buildings: so much that workers read it before

        // kept by the controller; times are unscaled
        Engine::Ref<Engine::Scene> scene;
        bool wanted = false, houseInterior = false;
        double lastWanted = 0, retryAt = 0;
        int loads = 0, unloads = 0, failures = 0;

        bool Loaded() const { return scene && scene->IsOpen(); }

        FIELDS(Cell, scenePath, bounds, authoredRenderers, probes, wanted, loads, unloads, failures)
    };

    // set in the scene; metres and seconds
    Engine::Ref<Engine::Object> player;
    Engine::Ref<Engine::Render::Camera> view;
    std::vector<Cell> cells;
    float minimumVisibleDistance = 170, preloadMargin = 80, unloadMargin = 90;
    float unloadDelay = 8, checkInterval = 0.25f, predictionSeconds = 2;
    bool limitBackgroundLoading = false;    // scenes come gently, whoever else is in a hurry
    bool keepAllLoaded = false, reclaimUnusedAssets = false;

    bool Ready() const override { return ready; }                  // every wanted cell is there
    bool VisibleReady() const override { return visibleReady; }    // and here: those that the camera can reach
    bool GroundThere(Engine::Vec3 at) const override;
    bool Busy() const { return operation.has_value(); }
    int LoadedCount() const;
    int LoadedRendererCount() const;
    float LoadDistance() const { return loadDistance; }
    const std::string& LastError() const { return lastError; }

    bool MemoryCleanupPending() const { return unloadsSinceCleanup >= UnloadsForCleanup || urgentCleanup; }
    int MemoryCleanupCount() const { return cleanups; }
    bool TryReclaimMemory(bool holdingLoadingScreen);    // true when it did

    Engine::Event<const std::string&, bool, float> CellChanged;    // path, came or went, milliseconds that it took

    static float HorizontalDistance(const Engine::Box& box, Engine::Vec3 position);    // 0 inside

    static constexpr int Order = 500;
    void Created() override;
    void Started() override;
    void LateFrame() override;
    void LowMemory() override { urgentCleanup |= reclaimUnusedAssets; }
    void Destroyed() override;

private:
    static constexpr int UnloadsForCleanup = 8;

    struct Sight;     // what the decision looks from
    struct Choice;    // the best cell to load and to unload

    std::string Fault();    // of what the scene says; empty when it is sound
    void Decide();
    void FollowPlayer(double now);
    void Judge(Cell& cell, const Sight& sight, Choice& choice) const;
    bool MayGo(const Cell& cell, const Sight& sight, const Choice& choice, float near, float ahead,
               bool eligible) const;
    void BeginLoad(Cell& cell);
    void BeginUnload(Cell& cell);
    void Complete();
    void Failed(Cell& cell, const std::string& message);

    struct Operation {
        Engine::SceneTask task;
        Cell* cell;
        bool unloads;
        double began;    // real time
    };
    std::optional<Operation> operation;
    std::optional<Engine::Scenes::Haste> loadingBudget;
    std::optional<Engine::Scenes::Haste> firstView;    // until it is there nobody plays

    bool ready = false, visibleReady = false;
    bool releaseDistantCells = false;    // a weak phone keeps less
    float loadDistance = 0;
    std::string lastError;

    int unloadsSinceCleanup = 0, cleanups = 0;
    bool urgentCleanup = false;
    double nextCleanup = 0, lastCleanupStarted = -100;

    Engine::Ref<Character::Filming> phone;    // none: nobody films
    double nextRetire = 0, nextCheck = 0, previousTime = 0;
    Engine::Vec3 previousPosition, velocity;
    bool sampled = false;

public:
    FIELDS(WorldStreamController, player, view, cells, minimumVisibleDistance, preloadMargin, unloadMargin, unloadDelay,
           checkInterval, predictionSeconds, limitBackgroundLoading, keepAllLoaded, reclaimUnusedAssets, Ready,
           VisibleReady, LoadedCount, LoadDistance, LastError)
};

}
