#include "game/festival/yard/purchased_firework_world.h"

#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "engine/physics/collider.h"
#include "engine/platform/device.h"
#include "game/base/mobile_device_quality.h"
#include "game/festival/cracker_catalog.h"
#include "game/festival/cracker_commerce.h"
#include "game/festival/fireworks/firework_tuning.h"
#include "game/festival/fireworks/purchased_firework_handle.h"
#include "game/festival/ignition/firework_preview_player.h"
#include "game/festival/ignition/tavren_ignition_cinematic.h"
#include "game/festival/yard/acting.h"

namespace KelboGame::Festival {

using namespace Engine;
using Physics::Collider;

COMPONENT(PurchasedFireworkWorld)

namespace {

constexpr const char* TooMany = "Light or remove some placed fireworks first";
constexpr const char* NotInPack = "This item is not in the imported pack";
constexpr const char* NoStock = "No unused stock left to place";
constexpr const char* Failed = "Could not place this firework";
constexpr const char* Placed = "Placed! Open Firecrackers to light it when ready.";

constexpr int LittleGraphicsMemory = 1024;                         // MB
constexpr std::size_t Standing[] = {8, 12}, Burning[] = {2, 4};    // at most: with less memory, and with enough
constexpr Vec3 InTheYard{6, 0.05f, -5}, InTheHall{7.1f, 0.5f, 7.25f};

constexpr float Beside = 60, TurnSpeed = 360;               // degrees from where he looks; a second
constexpr double Admired = 15;                              // seconds after it was set down
constexpr float Fuse = 1.05f;                               // seconds
constexpr float FountainSizes = 1.5f, FountainRises = 2;    // of its height, and metres on top
constexpr Vec3 LeastBody{0.04f, 0.025f, 0.04f};             // metres

constexpr float Rocket = FireworkTuning::RocketBurstHeight, Shell = 48, Comet = 40, OnTheGround = 0.35f;    // metres

struct Manners {
    float radius, look, burst;    // metres: see Unit
};

Manners MannersAt(CrackerCategory category)
{
    using enum CrackerCategory;
    const bool sky = category == Rockets || category == SkyShots || category == PeacockSkyshots;
    const float look = sky ? 3 : category == Fountains ? 1.2f : OnTheGround;
    const float burst = category == Rockets           ? Rocket
                        : category == SkyShots        ? Shell
                        : category == PeacockSkyshots ? Comet
                                                      : look;
    return {sky || category == Chains ? 4.5f : 3.2f, look, burst};
}

float HalfWidth(Vec3 footprint) { return std::max(footprint.x, footprint.z) / 2; }

bool HasMemory(int ramMb) { return ramMb >= PurchasedFireworkHandle::EnoughMemory; }

/// What is carried bumps into nobody.
class Carried {
public:
    explicit Carried(const Object& thing)
    {
        for (Collider* part : thing.AllBelow<Collider>(true))
            if (part->IsEnabled()) parts.push_back(*part), part->SetEnabled(false);
    }
    ~Carried()
    {
        for (const auto& part : parts)
            if (part) part->SetEnabled(true);
    }
    Carried(const Carried&) = delete;

private:
    std::vector<Ref<Collider>> parts;
};

/// The player bends down, and it comes from his hands to the ground.
class Placing {
public:
    Placing(FireworkPreviewPlayer& player, Object& firework, Vec3 spot, Vec3 size) : player(player)
    {
        player.BeginPlacementPose(firework, spot, size);
    }
    ~Placing()
    {
        if (player) player->EndPlacementPose();
    }
    Placing(const Placing&) = delete;

private:
    Ref<FireworkPreviewPlayer> player;
};

}

bool PurchasedFireworkWorld::Unit::Rises() const { return BurstHeight >= Comet; }
Vec3 PurchasedFireworkWorld::Unit::Fire() const { return Position + Up * (Rises() ? OnTheGround : LookHeight); }
bool PurchasedFireworkWorld::Unit::Live() const { return Handle && !Handle->IsFinished(); }
bool PurchasedFireworkWorld::Unit::Lit() const { return Handle && Handle->IsIgnited(); }
bool PurchasedFireworkWorld::Unit::Prepared() const { return PlacementComplete && Handle && Handle->IsPrepared(); }

void PurchasedFireworkWorld::Configure(Asset<ImportedFireworkLibrary> assets, FireworkPreviewPlayer& actor,
                                       TavrenIgnitionCinematic& ignition, const Object& house,
                                       std::vector<Box> interiors)
{
    library = std::move(assets);
    player = actor;
    cinematic = ignition;
    if (!interiors.empty()) sight.Home = house.ToWorld().Point(interiors.front().centre);
    policy.Configure(&house, std::move(interiors));
}

void PurchasedFireworkWorld::Bind(CrackerCommerce& commerce, CrackerAppActionPreview& actions)
{
    Clear();
    economy = &commerce;
    state = &actions;
}

void PurchasedFireworkWorld::Clear()
{
    batch.Stop();
    sight.End();
    CancelMotion();
    while (!units->empty()) Remove(units->back());
    lastAllPrepared = false, lastPrepared = 0;
    RefreshLock();
}

void PurchasedFireworkWorld::Remove(std::shared_ptr<Unit> unit)
{
    state->CancelPlacement(unit->Id);    // it stays in his stock, unless it was lit
    std::erase(queued, unit->Id);
    std::erase(*units, unit);
    if (unit->Handle) Destroy(unit->Handle->object);
}

void PurchasedFireworkWorld::SetUiOpen(bool on)
{
    uiOpen = on;
    RefreshLock();
}

void PurchasedFireworkWorld::RefreshLock()
{
    if (!player) return;
    player->SetInputLocked(busy || uiOpen);
    player->AllowCameraLook(busy && !uiOpen);
}

void PurchasedFireworkWorld::ReviewOutside() { Review(InTheYard); }
void PurchasedFireworkWorld::ReviewInside() { Review(InTheHall); }

void PurchasedFireworkWorld::Review(Vec3 from)
{
    if (busy || !player) return;
    player->Teleport({from, Turn(180, Up)});
    Changed();
}

bool PurchasedFireworkWorld::Refuse(const char* why)
{
    Message(why);
    return false;
}

std::shared_ptr<PurchasedFireworkWorld::Unit> PurchasedFireworkWorld::Find(std::int32_t id) const
{
    const auto found = std::ranges::find(*units, id, [](const auto& unit) { return unit->Id; });
    return found == units->end() ? nullptr : *found;
}

bool PurchasedFireworkWorld::Outdoors() const { return player && policy.Outdoors(player->object.Position()); }

bool PurchasedFireworkWorld::Prepared(std::int32_t id) const
{
    const auto unit = Find(id);
    return unit && unit->Prepared();
}

bool PurchasedFireworkWorld::AllPrepared() const
{
    return state && state->ReadyCount() > 0 && std::ranges::all_of(state->Placements(), [&](const auto& placement) {
               return placement->State != PreviewCrackerPlacementState::Ready || Prepared(placement->InstanceId);
           });
}

std::size_t PurchasedFireworkWorld::ActiveEffectCount() const
{
    return std::size_t(std::ranges::count_if(*units, [](const auto& unit) { return unit->Live() && unit->Lit(); }));
}

bool PurchasedFireworkWorld::HasEffectCapacity(std::size_t more) const
{
    return ActiveEffectCount() + more <=
           EffectLimitFor(MobileDeviceQuality::MemoryMb(), Platform::Device::given.graphicsMb);
}

std::size_t PurchasedFireworkWorld::EffectLimitFor(int ramMb, int graphicsMb)
{
    return Burning[HasMemory(ramMb) && (graphicsMb <= 0 || graphicsMb > LittleGraphicsMemory)];
}

bool PurchasedFireworkWorld::TryPlace(const std::string& productId)
{
    if (busy || !queued.empty() || !economy || !player || !library || economy->RewardPending()) return false;
    if (units->size() >= Standing[HasMemory(MobileDeviceQuality::MemoryMb())]) return Refuse(TooMany);
    const auto* const item = library->Find(productId);
    if (!item) return Refuse(NotInPack);
    const auto spot = policy.TryGround(player->object, item->footprint);
    if (!spot) return Refuse(spot.message.c_str());
    if (BurnsAt(spot.point, HalfWidth(item->footprint))) return Refuse(FireworkPlacementPolicy::Taken);
    const auto placement = state->TryPlace(productId);
    if (!placement) return Refuse(NoStock);
    try {
        units->push_back(Build(*item, spot.point, placement->InstanceId));
    } catch (const std::exception& e) {
        state->CancelPlacement(placement->InstanceId);
        Log::Error(e.what(), &object);
        return Refuse(Failed);
    }
    lastAllPrepared = false, lastPrepared = 0;
    motion = Start(SetDown(units->back(), item->footprint));
    Changed();
    return true;
}

/// Whoever stays where he is wants one beside the other. Beside one that burns he had better not stay.
Sequence PurchasedFireworkWorld::FaceRoom(std::string productId)
{
    const auto* const item = library->Find(productId);
    Object& him = player->object;
    const auto burns = [&](const auto& unit) {
        return unit->Lit() && GroundDistance(unit->Position, him.Position()) < unit->WatchRadius;
    };
    if (busy || !item || std::ranges::any_of(*units, burns) ||
        policy.TryGround(him, item->footprint).message != FireworkPlacementPolicy::Taken)
        co_return;
    for (const float aside : {Beside, -Beside}) {
        if (!policy.TryGround(him, item->footprint, aside)) continue;
        const Acting acting(*this);
        const Quat facing = Turn(aside, Up) * him.Rotation();
        while (Angle(him.Rotation(), facing) > 0.1f) {
            him.SetRotation(TurnTowards(him.Rotation(), facing, TurnSpeed * Clock().Delta()));
            co_await NextFrame();
        }
        break;
    }
}

/// What burns stops nobody any more, but its place is still taken.
bool PurchasedFireworkWorld::BurnsAt(Vec3 spot, float halfWidth) const
{
    return std::ranges::any_of(*units, [&](const auto& unit) {
        return unit->Lit() && GroundDistance(unit->Position, spot) < unit->HalfWidth + halfWidth;
    });
}

std::shared_ptr<PurchasedFireworkWorld::Unit> PurchasedFireworkWorld::Build(const ImportedFireworkLibrary::Item& item,
                                                                            Vec3 ground, std::int32_t id)
{
    const CrackerProduct* const product = CrackerCatalog::Find(item.productId);
    const auto category = product ? product->Category : CrackerCategory::Crackers;
    const Vec3 size = Most(item.footprint, LeastBody);
    const Quat turn = player->object.Rotation();
    PurchasedFireworkHandle& handle = PurchasedFireworkHandle::Prepare(
        item.LoadEffect(world), object, {ground + turn * item.effectOffset, turn},
        {.muteAudio = MuteForQA,
         .worldScale = item.worldScale,
         .ignitionDelay = Fuse,
         .fountainHeight = category == CrackerCategory::Fountains ? size.y * FountainSizes + FountainRises : 0});
    handle.object.Add<Collider>().SetBox(size / item.worldScale,
                                         handle.object.PointToLocal(ground + Up * (size.y / 2)));

    auto unit = std::make_shared<Unit>();
    unit->Id = id;
    unit->ProductId = item.productId;
    unit->Handle = handle;
    unit->Position = ground;
    unit->FusePoint = category == CrackerCategory::Chains ? handle.object.Position() : ground + turn * item.fuseOffset;
    unit->FusePoint.y = ground.y + item.fuseHeight;
    const Manners manners = MannersAt(category);
    unit->HalfWidth = HalfWidth(item.footprint);
    unit->WatchRadius = manners.radius + unit->HalfWidth;
    unit->LookHeight = manners.look;
    unit->BurstHeight = manners.burst;
    unit->AttentionUntil = Clock().Now() + Admired;
    return unit;
}

Sequence PurchasedFireworkWorld::SetDown(std::shared_ptr<Unit> unit, Vec3 size)
{
    {
        const Acting acting(*this);
        const Carried carried(unit->Handle->object);
        const Placing placing(*player, unit->Handle->object, unit->Position, size);
        co_await Seconds(FireworkPreviewPlayer::PlacementSeconds);
        unit->PlacementComplete = true;
    }
    Message(Placed);
    Changed();
}

bool PurchasedFireworkWorld::CancelPlaced(std::int32_t id)
{
    const auto unit = Find(id);
    if (busy || !unit || unit->Lit()) return false;
    Remove(unit);
    Changed();
    return true;
}

/// What he was setting down is his again.
void PurchasedFireworkWorld::CancelMotion()
{
    motion.Stop();
    if (cinematic && cinematic->Busy()) cinematic->Cancel();
    for (std::size_t i = units->size(); i-- > 0;)
        if (!(*units)[i]->PlacementComplete) Remove((*units)[i]);
}

/// People walk round a firework. A car that meets some cardboard on the lawn must not stand still at once.
void PurchasedFireworkWorld::LetCarsPass()
{
    const bool drives = Character::Moment::Of(world).Is(Character::Busy::Driving);
    if (std::exchange(driving, drives) == drives) return;
    for (const auto& unit : *units)
        if (unit->PlacementComplete && !unit->Lit()) unit->Handle->object.Get<Collider>()->SetEnabled(!drives);
}

void PurchasedFireworkWorld::Paused(bool inBackground)
{
    if (!inBackground || !economy) return;
    CancelMotion();
    Changed();
}

void PurchasedFireworkWorld::Frame()
{
    if (!player || !state) return;
    LetCarsPass();
    const bool busy = this->busy || uiOpen || Character::Moment::Of(world).Is(Character::Anything);
    sight.Frame(ActiveEffectCount() > 0, busy, Clock().Now());
    bool changed = false;
    const auto note = [&](auto& last, auto now) { changed |= std::exchange(last, now) != now; };
    for (std::size_t i = units->size(); i-- > 0;)
        if (!(*units)[i]->Live()) Remove((*units)[i]), changed = true;
    note(lastPrepared, std::size_t(std::ranges::count_if(*units, [](const auto& unit) { return unit->Prepared(); })));
    note(lastAllPrepared, AllPrepared());
    if (changed) Changed();
}

}
