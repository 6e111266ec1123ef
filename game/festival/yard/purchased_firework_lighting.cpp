#include "engine/core/log.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "game/festival/cracker_commerce.h"
#include "game/festival/fireworks/multi_shot_cake.h"
#include "game/festival/fireworks/peacock_cake.h"
#include "game/festival/fireworks/purchased_firework_handle.h"
#include "game/festival/ignition/firework_preview_player.h"
#include "game/festival/ignition/tavren_ignition_cinematic.h"
#include "game/festival/yard/acting.h"

/// From a firework that stands ready to one whose fuse burns.
namespace KelboGame::Festival {

using namespace Engine;
using Physics::Collider;

namespace {

constexpr const char* TooFar = "Move closer to light this firework by hand";
constexpr const char* StepBack = "Let the family step back first.";
constexpr const char* FamilyTooClose = "Family too close. Choose a clearer spot or try again.";
constexpr const char* NoWay = "Choose a clear path and move closer";
constexpr const char* NotReady = "Ignition animation is not ready";
constexpr const char* NotPrepared = "Wait for the firework to prepare";
constexpr const char* StillReady = "Fireworks are still ready. Let the family step back and try again.";
constexpr const char* AllTogether = "Lighting all placed fireworks. Step back!";
constexpr const char* Lit = "Fuse lit! Step back.";
constexpr const char* LitSeveral = " fuses lit. Step back!";

constexpr float InReach = 3.2f;                               // metres
constexpr double FamilyPause = 0.2, FamilyPatience = 6;       // seconds
constexpr int MostPauses = 4;                                 // for people who walk by while he lights one
constexpr double LeastRest = 0.18, LongestRest = 1.2;         // seconds before he squats down
constexpr double Watched = 2;                                 // seconds, by everybody around
constexpr double SingleShot = 5;                              // seconds until it has gone out
constexpr float BeforeFuse = 0.35f, BesideFuse = 0.12f;       // metres
constexpr float At = 0.018f, Aligned = 3, Moved = 0.0005f;    // metres, degrees, metres in a frame
constexpr double LongestWalk = 3, LongestStop = 0.35;         // seconds

/// A frame that takes longer is no time in which he could have got anywhere.
float Passed(const Clocks& clock) { return std::min(clock.UnscaledDelta(), clock.longestFrame); }

/// The player's own way to a fuse, until he stands where his hand reaches it.
class Approach {
public:
    enum class State { Walks, There, Blocked };

    Approach(FireworkPreviewPlayer& player, Vec3 fuse) : player(player)
    {
        const Object& body = player.object;
        const Vec3 way = Normal(Flat(fuse - body.Position()));
        ahead = way == Vec3{} ? body.Rotation() * Forward : way;
        target = fuse - ahead * BeforeFuse - Cross(Up, ahead) * BesideFuse;
        player.BeginScriptedWalk();
    }
    ~Approach()
    {
        if (player) player->EndScriptedWalk();
    }
    Approach(const Approach&) = delete;

    State Step()
    {
        const Object& body = player->object;
        const bool near = GroundDistance(body.Position(), target) <= At;
        if (near && Angle(Flat(body.Rotation() * Forward), ahead) <= Aligned) return State::There;
        const float moved = player->StepScriptedWalk(target, target + ahead, 1), step = Passed(player->Clock());
        const bool stands = GroundDistance(body.Position(), target) > At && moved < Moved;
        stopped = stands ? stopped + step : 0;
        walked += step;
        return walked > LongestWalk || stopped > LongestStop ? State::Blocked : State::Walks;
    }

private:
    Ref<FireworkPreviewPlayer> player;
    Vec3 ahead, target;
    double walked = 0, stopped = 0;    // seconds
};

/// He may lean over a firework without bumping into it. One that is lit never stops him again.
class LeansOver {
public:
    LeansOver(const Object& person, const PurchasedFireworkHandle& firework)
        : body(person.Get<Physics::Walker>()), firework(firework)
    {
        if (!body) return;
        auto& space = Physics::Space::Of(person.world);
        for (Collider* part : firework.object.AllBelow<Collider>())
            if (part->Live() && !space.Ignored(*body, *part)) space.Ignore(*body, *part), parts.push_back(*part);
    }
    ~LeansOver()
    {
        if (!body || (firework && firework->IsIgnited())) return;
        for (const auto& part : parts)
            if (part) Physics::Space::Of(body->world).Ignore(*body, *part, false);
    }
    LeansOver(const LeansOver&) = delete;

private:
    Ref<Physics::Walker> body;
    Ref<const PurchasedFireworkHandle> firework;
    std::vector<Ref<Collider>> parts;
};

}

bool PurchasedFireworkWorld::ClearToLight(Unit& unit) const { return !Spectators || Spectators->ClearToLight(unit); }

bool PurchasedFireworkWorld::FlameSingle(std::int32_t id)
{
    const auto unit = Find(id);
    if (busy || !economy || economy->RewardPending() || !unit || !unit->Prepared() || std::ranges::count(queued, id) ||
        !HasEffectCapacity(1))
        return false;
    if (!ClearToLight(*unit)) {
        motion = Start(WaitForFamily(unit));
        return true;
    }
    if (!state->PlayAnimation) return Ignite({unit}, false);
    if (!cinematic || !player) return false;
    if (GroundDistance(player->object.Position(), unit->Position) > InReach) return Refuse(TooFar);
    motion = Start(LightByHand(unit));
    Changed();
    return true;
}

Sequence PurchasedFireworkWorld::WaitForFamily(std::shared_ptr<Unit> unit)
{
    bool clear = false;
    {
        const Acting acting(*this);
        Message(StepBack);
        for (const double until = Clock().Now() + FamilyPatience; !clear && Clock().Now() < until;) {
            co_await Seconds(FamilyPause);
            clear = ClearToLight(*unit);
        }
    }
    Changed();
    if (clear) FlameSingle(unit->Id);
    else Message(FamilyTooClose);
}

Sequence PurchasedFireworkWorld::LightByHand(std::shared_ptr<Unit> unit)
{
    const char* problem = nullptr;
    {
        const Acting acting(*this);
        const Restore preparing(cinematic, &TavrenIgnitionCinematic::PreparationActive, true);
        const LeansOver leans(player->object, *unit->Handle);
        {
            Approach approach(*player, unit->FusePoint);
            auto on = approach.Step();
            while (on == Approach::State::Walks) {
                co_await NextFrame();
                on = approach.Step();
            }
            if (on == Approach::State::Blocked) problem = NoWay;
        }
        for (double rested = 0; !problem && (rested < LeastRest || !cinematic->SettledStanceReady());) {
            if (rested > LongestRest) problem = NotReady;
            else co_await NextFrame();
            rested += Passed(Clock());
        }
        if (!problem && !ClearToLight(*unit)) problem = StepBack;    // somebody has come meanwhile
        if (!problem && unit->Prepared()) {
            cinematic->FireHeight = unit->Fire().y - unit->Position.y;
            const std::function<void()> ignite = [this, unit] { Ignite({unit}, false); };
            if (!cinematic->Begin(unit->FusePoint, variant++ % 3, ignite, {})) problem = NotReady;
            while (cinematic && cinematic->Busy()) co_await NextFrame();
        }
    }
    Changed();
    if (problem == StepBack && unit->Interrupted++ < MostPauses) motion = Start(WaitForFamily(unit));
    else if (problem) Message(problem);
}

bool PurchasedFireworkWorld::FlameAll()
{
    if (busy || !economy || economy->RewardPending() || batch.Running() || !AllPrepared()) return false;
    std::vector<std::int32_t> ids;
    for (const auto& placement : state->Placements())
        if (placement->State == PreviewCrackerPlacementState::Ready) ids.push_back(placement->InstanceId);
    batch = Start(LightTogether(std::move(ids)));
    Message(AllTogether);
    Changed();
    return true;
}

Sequence PurchasedFireworkWorld::LightTogether(std::vector<std::int32_t> ids)
{
    {
        const Restore waiting(queued, std::move(ids));    // whoever is taken away meanwhile leaves it
        co_await NextFrame();
        for (const double until = Clock().Now() + FamilyPatience;;) {
            UnitList ready;
            for (const std::int32_t id : queued)
                if (const auto unit = Find(id); unit && unit->Handle) ready.push_back(unit);
            const auto clear = [this](const auto& unit) { return ClearToLight(*unit); };
            if (ready.empty()) break;
            if (!economy->RewardPending() && std::ranges::all_of(ready, clear)) {
                Ignite(ready, true);
                break;
            }
            if (Clock().Now() >= until) {
                Message(StillReady);
                break;
            }
            co_await RealSeconds(FamilyPause);
        }
    }
    Changed();
}

/// Stock first: what burns is paid.
bool PurchasedFireworkWorld::Ignite(const UnitList& lit, bool all)
{
    if (lit.empty()) return false;
    if (!std::ranges::all_of(lit, [](const auto& unit) { return unit->Prepared(); })) return Refuse(NotPrepared);
    if (!std::ranges::all_of(lit, [&](const auto& unit) { return ClearToLight(*unit); })) return Refuse(StepBack);
    std::vector<std::string> products;
    for (const auto& unit : lit) products.push_back(unit->ProductId);
    if (const auto paid = economy->ConsumeForIgnition(products); !paid) return Refuse(paid.message.c_str());

    for (const auto& unit : lit) {
        PurchasedFireworkHandle& handle = *unit->Handle;
        handle.OnPayload = [this, unit] {
            unit->LookHeight = unit->BurstHeight;
            if (!unit->Rises() || !player) return Burst(unit->ProductId, unit->Position);
            const Object& firework = unit->Handle->object;
            const bool fans = firework.Below<PeacockCake>(), goesOn = fans || firework.Below<MultiShotCake>();
            sight.Rises(player->Eyes(), {.from = unit->Position,
                                         .high = unit->BurstHeight,
                                         .fan = fans ? firework.Rotation() * Right : Vec3{},
                                         .until = goesOn ? INFINITY : Clock().Now() + SingleShot});
            Burst(unit->ProductId, unit->Position);
        };
        if (!handle.Ignite(unit->FusePoint)) {    // the others are paid, too, and burn
            Log::Error("A validated purchased firework refused ignition: " + unit->ProductId, &handle.object);
            Remove(unit);
            continue;
        }
        unit->AttentionUntil = Clock().Now() + Watched;
        if (auto* const body = handle.object.Get<Collider>()) body->SetEnabled(false);
    }
    if (player) sight.Lit(player->Eyes(), lit.back()->Fire());
    if (all) state->FlameAll();
    else state->TryFlame(lit.front()->Id);
    Message(lit.size() == 1 ? Lit : std::to_string(lit.size()) + LitSeveral);
    Changed();
    return true;
}

}
