#include "game/festival/cracker_app_action_preview.h"

#include "game/festival/cracker_catalog.h"

#include <algorithm>
#include <limits>
#include <stdexcept>

namespace KelboGame::Festival {

namespace {

constexpr std::int32_t CinematicSeconds = 2, ShotVariants = 3;
constexpr std::int64_t LastId = std::numeric_limits<std::int32_t>::max();

}

void PreviewCrackerPlacement::RequestFlame(bool playAnimation, std::int32_t shotVariant, std::int32_t batchId)
{
    State = PreviewCrackerPlacementState::FlameRequested;
    PlayAnimation = playAnimation;
    MaximumCinematicSeconds = playAnimation ? CinematicSeconds : 0;
    ShotVariant = shotVariant;
    BatchId = batchId;
}

CrackerAppActionPreview::CrackerAppActionPreview(Quantity ownedQuantity) : ownedQuantity(std::move(ownedQuantity))
{
    if (!this->ownedQuantity) throw std::invalid_argument("ownedQuantity");
}

std::int32_t CrackerAppActionPreview::Reserved(const std::string& productId) const
{
    return std::int32_t(std::ranges::count_if(placements, [&](const Placement& placement) {
        return placement->State == PreviewCrackerPlacementState::Ready && placement->ProductId == productId;
    }));
}

CrackerAppActionPreview::Placement CrackerAppActionPreview::TryPlace(const std::string& productId)
{
    if (!CrackerCatalog::Find(productId) || ReadyCount() >= MaximumReadyPlacements || nextInstanceId > LastId ||
        ownedQuantity(productId) <= Reserved(productId))
        return nullptr;
    const PreviewCrackerPlacement placement{std::int32_t(nextInstanceId++), productId};
    return placements.emplace_back(std::make_shared<PreviewCrackerPlacement>(placement));
}

std::vector<CrackerAppActionPreview::Placement>::iterator CrackerAppActionPreview::FindReady(std::int32_t instanceId)
{
    return std::ranges::find_if(placements, [instanceId](const Placement& placement) {
        return placement->State == PreviewCrackerPlacementState::Ready && placement->InstanceId == instanceId;
    });
}

CrackerAppActionPreview::Placement CrackerAppActionPreview::TryFlame(std::int32_t instanceId)
{
    const auto found = FindReady(instanceId);
    if (nextBatchId > LastId || found == placements.end()) return nullptr;
    const Placement placement = *found;
    placement->RequestFlame(PlayAnimation, nextShotVariant, std::int32_t(nextBatchId++));
    nextShotVariant = (nextShotVariant + 1) % ShotVariants;
    completed.push_back(placement);
    Prune();
    return placement;
}

std::vector<CrackerAppActionPreview::Placement> CrackerAppActionPreview::FlameAll()
{
    std::vector<Placement> batch;
    if (ReadyCount() == 0 || nextBatchId > LastId) return batch;
    for (const Placement& placement : placements)
        if (placement->State == PreviewCrackerPlacementState::Ready) batch.push_back(placement);
    for (const Placement& placement : batch) placement->RequestFlame(false, -1, std::int32_t(nextBatchId));
    nextBatchId++;
    completed.insert(completed.end(), batch.begin(), batch.end());
    Prune();
    return batch;
}

void CrackerAppActionPreview::Prune()
{
    while (completed.size() > MaximumRetainedCompleted) {
        std::erase(placements, completed.front());
        completed.pop_front();
    }
}

bool CrackerAppActionPreview::CancelPlacement(std::int32_t instanceId)
{
    const auto found = FindReady(instanceId);
    if (found == placements.end()) return false;
    placements.erase(found);
    return true;
}

void CrackerAppActionPreview::Reset()
{
    placements.clear();
    completed.clear();
    nextShotVariant = 0;
    PlayAnimation = true;
}

}
