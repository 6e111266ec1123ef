#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace KelboGame::Festival {

enum class PreviewCrackerPlacementState : std::int32_t { Ready, FlameRequested };

/// A cracker that the player has set down.
struct PreviewCrackerPlacement {
    std::int32_t InstanceId = 0;    // from 1
    std::string ProductId;
    PreviewCrackerPlacementState State = PreviewCrackerPlacementState::Ready;
    bool PlayAnimation = false;    // the player walks up and lights it
    std::int32_t MaximumCinematicSeconds = 0;
    std::int32_t ShotVariant = -1;    // of the way it is lit, 0 to 2
    std::int32_t BatchId = 0;         // of those lit with it

    void RequestFlame(bool playAnimation, std::int32_t shotVariant, std::int32_t batchId);
};

/// Which crackers stand around, waiting or just lit. No more of a product than the player owns, and nothing of it is
/// saved: whoever leaves without lighting them still has them.
class CrackerAppActionPreview {
public:
    static constexpr std::size_t MaximumReadyPlacements = 24, MaximumRetainedCompleted = 12;
    using Placement = std::shared_ptr<PreviewCrackerPlacement>;

    using Quantity = std::function<std::int32_t(const std::string& productId)>;

    explicit CrackerAppActionPreview(Quantity ownedQuantity);

    bool PlayAnimation = true;    // for crackers lit one by one

    const std::vector<Placement>& Placements() const { return placements; }    // in the order they were set down
    std::size_t ReadyCount() const { return placements.size() - completed.size(); }
    std::int32_t Reserved(const std::string& productId) const;

    Placement TryPlace(const std::string& productId);    // none when it can't be
    Placement TryFlame(std::int32_t instanceId);
    std::vector<Placement> FlameAll();
    bool CancelPlacement(std::int32_t instanceId);    // only while it waits
    void Reset();

private:
    std::vector<Placement>::iterator FindReady(std::int32_t instanceId);
    void Prune();

    Quantity ownedQuantity;
    std::vector<Placement> placements;
    std::deque<Placement> completed;    // those lit, in that order
    std::int64_t nextInstanceId = 1, nextBatchId = 1;
    std::int32_t nextShotVariant = 0;
};

}
