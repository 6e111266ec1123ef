#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/data/asset.h"
#include "game/festival/cracker_app_action_preview.h"
#include "game/festival/yard/firework_placement_policy.h"

namespace Engine::Physics {
class Collider;
}
namespace KelboGame::Town {
class ShopPreviewRig;
}

namespace KelboGame::Festival {

class CrackerCommerce;
class FireworkPreviewPlayer;
class FireworkSpectators;
class ImportedFireworkLibrary;
class PurchasedFireworkHandle;
class TavrenIgnitionCinematic;

/// Bought fireworks that stand around: the player sets them down and lights them one by one, or all of them together.
/// A firework leaves his stock when its fuse burns, and not before.
class PurchasedFireworkWorld final : public Engine::Component {
public:
    struct Unit {
        std::int32_t Id = 0;    // of its placement
        std::string ProductId;
        Engine::Vec3 Position, FusePoint;    // on the ground; where the flame must touch
        Engine::Ref<PurchasedFireworkHandle> Handle;
        Engine::Ref<Engine::Physics::Collider> Collider;
        bool PlacementComplete = false, WarningGiven = false;
        float WatchRadius = 3.2f, LookHeight = 0.35f;    // metres that people keep from it; above it, where they look
        double AttentionUntil = 0;                       // they look at it that long, though it isn't lit
    };
    using UnitList = std::vector<std::shared_ptr<Unit>>;    // in the order they were set down

    // The festival's hub calls these.
    void Configure(Engine::Asset<ImportedFireworkLibrary> assets, FireworkPreviewPlayer& actor,
                   Town::ShopPreviewRig& cameraRig, TavrenIgnitionCinematic& ignition, const Engine::Object& house,
                   std::vector<Engine::Box> interiors);
    void Bind(CrackerCommerce& commerce, CrackerAppActionPreview& actions);    // they live as long as this one
    void Clear();                                                              // all fireworks go back into his stock

    // False when it can't be; most reasons are told by Message.
    bool TryPlace(const std::string& productId);
    bool FlameSingle(std::int32_t id);
    bool FlameAll();
    bool CancelPlaced(std::int32_t id);
    void SetUiOpen(bool on);    // a panel of the festival has the player's input

    bool Busy() const { return busy; }    // he sets one down or lights one
    bool Outdoors() const;                // the player
    bool Prepared(std::int32_t id) const;
    bool AllPrepared() const;    // and there are some
    std::size_t QueuedCount() const { return queued.size(); }
    bool HasEffectCapacity(int more) const;
    const std::shared_ptr<const UnitList>& Units() const { return shared; }
    std::shared_ptr<Unit> Find(std::int32_t id) const;    // none when there is none

    Engine::Event<> Changed;
    Engine::Event<const std::string&, Engine::Vec3> Burst;    // of which product, and where it stands
    Engine::Event<const std::string&> Message;                // for the player

    Engine::Ref<FireworkSpectators> Spectators;    // none: nobody must step back
    bool MuteForQA = false;

private:
    std::shared_ptr<UnitList> units = std::make_shared<UnitList>();
    std::shared_ptr<const UnitList> shared = units;
    std::vector<std::int32_t> queued;    // to be lit together
    bool busy = false;
};

/// Who must step back before a fuse is lit.
class FireworkSpectators {
public:
    virtual ~FireworkSpectators() = default;
    virtual bool ClearToLight(PurchasedFireworkWorld::Unit& unit) = 0;    // calls them back, too
};

}
