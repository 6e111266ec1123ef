#pragma once

#include "engine/core/component.h"
#include "engine/core/event.h"
#include "engine/data/asset.h"
#include "game/festival/cracker_app_action_preview.h"
#include "game/festival/firework_sight.h"
#include "game/festival/fireworks/imported_firework_library.h"
#include "game/festival/yard/firework_placement_policy.h"

namespace KelboGame::Festival {

class CrackerCommerce;
class FireworkPreviewPlayer;
class FireworkSpectators;
class PurchasedFireworkHandle;
class TavrenIgnitionCinematic;

/// Bought fireworks that stand around: the player sets them down and lights them one by one, or all of them together.
/// A firework leaves his stock when its fuse catches fire, and not before.
class PurchasedFireworkWorld final : public Engine::Component {
public:
    struct Unit {
        std::int32_t Id = 0;    // of its placement
        std::string ProductId;
        Engine::Vec3 Position, FusePoint;    // on the ground; where the flame must touch
        Engine::Ref<PurchasedFireworkHandle> Handle;
        bool PlacementComplete = false, WarningGiven = false;
        float HalfWidth = 0;                              // metres
        float WatchRadius = 3.2f;                         // metres that people keep from it
        float LookHeight = 0.35f, BurstHeight = 0.35f;    // metres above it: where they look, and where then
        double AttentionUntil = 0;                        // they look at it that long, though it isn't lit
        int Interrupted = 0;                              // so often somebody came too near while he lit it

        Engine::Vec3 Fire() const;    // where it will burn, or its fuse if that is in the sky
        bool Rises() const;
        bool Live() const;    // it stands there, or burns
        bool Lit() const;
        bool Prepared() const;
    };
    using UnitList = std::vector<std::shared_ptr<Unit>>;    // in the order they were set down

    // The festival's hub calls these.
    void Configure(Engine::Asset<ImportedFireworkLibrary> assets, FireworkPreviewPlayer& actor,
                   TavrenIgnitionCinematic& ignition, const Engine::Object& house, std::vector<Engine::Box> interiors);
    void Bind(CrackerCommerce& commerce, CrackerAppActionPreview& actions);    // which go after this one
    void Clear();                                                              // nothing stands any more

    // False when it can't be; Message says why, unless he sees it himself.
    bool TryPlace(const std::string& productId);
    Engine::Sequence FaceRoom(std::string productId);    // he turns to where it fits beside what stands before him
    bool CancelPlaced(std::int32_t id);                  // back into his stock
    bool FlameSingle(std::int32_t id);
    bool FlameAll();
    void SetUiOpen(bool on);    // a panel of the festival has his input

    // For whoever looks at fireworks: he stands in the yard, or in the hall.
    void ReviewOutside();
    void ReviewInside();

    bool Busy() const { return busy; }    // he sets one down or lights one
    bool Outdoors() const;                // the player
    bool Prepared(std::int32_t id) const;
    bool AllPrepared() const;    // and there are some
    std::size_t QueuedCount() const { return queued.size(); }
    std::size_t ActiveEffectCount() const;                 // that burn
    bool HoldsHisEyes() const { return sight.Holds(); }    // he stands and watches them
    bool HasEffectCapacity(std::size_t more) const;
    static std::size_t EffectLimitFor(int ramMb, int graphicsMb);    // that may burn at once; 0: nobody knows how much
    std::shared_ptr<const UnitList> Units() const { return units; }    // as it is at any time
    std::shared_ptr<Unit> Find(std::int32_t id) const;                 // none when there is none

    Engine::Event<> Changed;
    Engine::Event<const std::string&, Engine::Vec3> Burst;    // of which product, and where it stands
    Engine::Event<const std::string&> Message;                // for the player

    Engine::Ref<FireworkSpectators> Spectators;    // none: nobody must step back
    bool MuteForQA = false;

    void Frame() override;
    void Paused(bool inBackground) override;
    void Disabled() override { Clear(); }

private:
    class Acting;    // he is busy with it

    bool Refuse(const char* why);
    void Review(Engine::Vec3 from);
    void RefreshLock();
    std::shared_ptr<Unit> Build(const ImportedFireworkLibrary::Item& item, Engine::Vec3 ground, std::int32_t id);
    Engine::Sequence SetDown(std::shared_ptr<Unit> unit, Engine::Vec3 size);
    bool BurnsAt(Engine::Vec3 spot, float halfWidth) const;
    void Remove(std::shared_ptr<Unit> unit);
    void CancelMotion();
    void LetCarsPass();

    // purchased_firework_lighting.cpp
    bool ClearToLight(Unit& unit) const;
    bool Ignite(const UnitList& batch, bool all);
    Engine::Sequence WaitForFamily(std::shared_ptr<Unit> unit);
    Engine::Sequence LightByHand(std::shared_ptr<Unit> unit);
    Engine::Sequence LightTogether(std::vector<std::int32_t> ids);

    Engine::Asset<ImportedFireworkLibrary> library;
    Engine::Ref<FireworkPreviewPlayer> player;
    Engine::Ref<TavrenIgnitionCinematic> cinematic;
    FireworkPlacementPolicy policy;
    CrackerCommerce* economy = nullptr;
    CrackerAppActionPreview* state = nullptr;

    std::shared_ptr<UnitList> units = std::make_shared<UnitList>();
    bool busy = false, uiOpen = false;
    Engine::Flow motion, batch;          // what he does; the lighting of all
    std::vector<std::int32_t> queued;    // to be lit together
    int variant = 0;                     // of the next cutscene
    FireworkSight sight;

    bool lastAllPrepared = false, driving = false;
    std::size_t lastPrepared = 0;

public:
    FIELDS(PurchasedFireworkWorld, MuteForQA, Busy, Outdoors, AllPrepared, QueuedCount, ActiveEffectCount)
};

/// Who must step back before a fuse is lit.
class FireworkSpectators {
public:
    virtual ~FireworkSpectators() = default;
    virtual bool ClearToLight(PurchasedFireworkWorld::Unit& unit) = 0;    // calls them back, too
};

}
