#include "engine/audio/sound.h"
#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/family/family_npc.h"
#include "game/family/outings.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/town/services/garage_repair_cinematic.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Physics::Space;
using Vehicles::CityVehicle;

namespace {

constexpr std::int32_t WashPrice = 150;
constexpr float Gaps[] = {1.15f, 1.8f, 2.4f};                      // metres off the car's flank
constexpr float Along[] = {0.6f, 0.85f, 0.15f, -0.25f, -0.45f};    // shares of its length, ahead of its middle
constexpr float Elbows = 0.06f, Between = 0.4f;                    // metres round who stands there; of two of them

constexpr const char *BringIt = "Bring your stopped vehicle into this bay.", *NotNeeded = "No repair needed.",
                     *TooPoor = "Not enough coins.", *NoCrew = "Workshop crew unavailable. No coins were spent.",
                     *NoRoom = "Leave clear standing space beside the service bay.",
                     *NoStart = "Service could not start. No coins were spent.",
                     *Interrupted = "Service interrupted. No coins were spent.",
                     *AtWork = "Repair already in progress.";

}

void CityCommerce::RefreshService()
{
    const bool wash = visit->point->kind == CityPointKind::Wash;
    const Vehicle* car = VehicleAt(*visit->point);
    const std::int32_t price = !car ? 0 : wash ? WashPrice : CityWallet::RepairPrice(vehicles->Snapshot(*car));
    garage.Refresh({car, wash, price, wallet->data.coins, visit->message});
}

/// The player's own picture of it: nobody stands before the car, or sits in it.
void CityCommerce::WithoutPlayer(const std::function<void()>& shot)
{
    Character::Veil body;
    std::vector<Render::Drawable*> people = player->object.AllBelow<Render::Drawable>(true);
    if (const Object* company = companions ? companions->Company() : nullptr)
        std::ranges::copy(company->AllBelow<Render::Drawable>(true), std::back_inserter(people));
    body.Cover(people);
    Log::Guarded("a picture of a car", shot);
    body.Lift();
}

BankAnswer CityCommerce::TryBeginRepair()
{
    if (repair || !visit || !visit->point || visit->point->kind != CityPointKind::Repair) return {false, BringIt};
    Vehicle* car = VehicleAt(*visit->point);
    if (!car) return {false, BringIt};
    const std::int32_t price = CityWallet::RepairPrice(vehicles->Snapshot(*car));
    auto* mechanics = object.Get<GarageRepairCinematic>();
    Render::Camera* camera = View();
    if (price <= 0) return {false, NotNeeded};
    if (wallet->data.coins < price) return {false, TooPoor};
    if (!mechanics || !mechanics->Ready() || !camera) return {false, NoCrew};
    repair.emplace(Repair{*car, visit->point, price, {}});
    if (!PrepareRepairOccupants(*car)) return repair.reset(), BankAnswer{false, NoRoom};

    std::vector<Ref<Object>> observers{player->object};
    if (repair->companion) observers.push_back(repair->companion->object);
    if (!mechanics->Begin(*car, *camera, observers)) return CancelRepair(), BankAnswer{false, NoStart};
    controls->ResetInput();
    garage.Busy(true);
    garage.Progress(0);
    return {true};
}

/// Whoever was in the car watches from beside it. Where there is no room for all, nobody moves.
bool CityCommerce::PrepareRepairOccupants(CityVehicle& car)
{
    const auto* outings = world.First<Family::Outings>();
    Family::FamilyNpc* companion = outings ? outings->DriveCompanion() : nullptr;
    const std::optional<Vec3> spot = RepairStandingSpot(car, *capsule, companion, {});
    if (!spot) return false;
    std::optional<Vec3> other;
    if (companion) {
        const auto* body = companion->object.Get<Physics::Walker>();
        other = body ? RepairStandingSpot(car, *body, companion, spot) : std::nullopt;
        if (!other) return false;
    }
    const auto facing = [&car](Vec3 from, Quat otherwise) {
        const Vec3 way = Flat(car.object.Position() - from);
        return Length(way) > 0.1f ? Look(way) : otherwise;
    };
    const Place place{*spot, facing(*spot, player->object.Rotation())};
    if (drive) EndDrive(place, true);
    else {
        const bool on = capsule->IsEnabled();
        capsule->SetEnabled(false);
        player->object.SetPlace(place);
        capsule->SetEnabled(on);
    }
    if (companion) {
        repair->companion = *companion;
        world.First<Family::Outings>()->WaitAtService(*companion, {*other, facing(*other, {})}, car);
    }
    return true;
}

std::optional<Vec3> CityCommerce::RepairStandingSpot(const CityVehicle& car, const Physics::Walker& who,
                                                     const Family::FamilyNpc* companion,
                                                     std::optional<Vec3> reserved) const
{
    const auto* planner = world.First<Vehicles::VehicleRecoveryPlanner>();
    const auto* hull = car.object.Get<Physics::Collider>();
    if (!planner || !hull || hull->Form() != Physics::Shape::Box) return {};
    const Vec3 size = hull->Size() * car.object.Scale(), middle = who.Centre();
    const Vec3 ends = Up * std::max(who.Height() / 2 - who.Radius(), 0.f);
    const Quat heading = Turn(Engine::Heading(car.object.Rotation() * Forward), Up);
    const auto other = [&](const Physics::Collider& c) {
        return !c.object.IsUnder(player->object) && !(companion && c.object.IsUnder(companion->object));
    };
    for (const float side : {1.f, -1.f})
        for (const float gap : Gaps)
            for (const float along : Along) {
                const Vec3 seed = car.object.Position() + heading * Vec3{side * (size.x / 2 + gap), 0, along * size.z};
                const std::optional<Vec3> feet = planner->Ground(seed, car);
                if (!feet || (reserved && Distance(*feet, *reserved) < who.Radius() + capsule->Radius() + Between))
                    continue;
                const Vec3 centre = *feet + middle;
                if (Space::Of(world).Free(Physics::Volume::Capsule(centre - ends, centre + ends, who.Radius() + Elbows),
                                          {Physics::AllLayers, false, other}))
                    return feet;
            }
    return {};
}

void CityCommerce::KeepRepairing()
{
    garage.Layout();
    auto* mechanics = object.Get<GarageRepairCinematic>();
    auto& input = world.Use<Input>();
    if (visit && repair->car && repair->point && mechanics && mechanics->Running()) {
        if (input.Take(Key::Escape) || input.Pressed(Key::PadEast)) return Close();
        const bool done = mechanics->Tick(Clock().UnscaledDelta());
        if (mechanics->Running()) garage.Progress(mechanics->Progress());
        if (done) return FinishRepair();
        if (mechanics->Running()) return;
    }
    CancelRepair();
    visit ? Refresh() : Close();
}

/// Paid and repaired only if everything is still as it was agreed.
void CityCommerce::FinishRepair()
{
    const Repair done = *repair;
    CancelRepair();
    visit->message = Interrupted;
    if (done.car && done.point && vehicles->Has(*done.car) && done.car->Live() &&
        Distance(done.car->object.Position(), done.point->object.Position()) < done.point->radius &&
        CityWallet::RepairPrice(vehicles->Snapshot(*done.car)) == done.quote) {
        const BankAnswer answer = wallet->ServiceVehicle(done.car->offerId, false, done.quote, true);
        visit->message = answer.message;
        if (answer) {
            if (auto* damage = done.car->object.Get<Vehicles::VehicleDamage>()) damage->Repair();
            done.car->condition = 1;
            Save();
        }
    }
    Refresh();
    Ui::Screens::Of(world).focus.Set(nullptr);
}

void CityCommerce::CancelRepair()
{
    if (auto* mechanics = object.Get<GarageRepairCinematic>()) mechanics->End();
    if (!repair) return;
    auto* outings = world.First<Family::Outings>();
    if (outings && repair->companion) outings->EndServiceWait(*repair->companion);
    repair.reset();
    garage.Busy(false);
}

BankAnswer CityCommerce::TryService(const CityPoint& point)
{
    if (point.kind == CityPointKind::Fuel || Character::Moment::Of(world).Is(Busy::Recovery)) return {false, BringIt};
    if (repair) return {false, AtWork};
    const Vec3 at = (drive ? drive->vehicle->object : player->object).Position();
    Vehicle* car = VehicleAt(point);
    if (!IsService(point) || !wallet || Character::Moment::Of(world).Is(Character::AnyDevice) ||
        Distance(at, point.object.Position()) > point.radius || !car)
        return {false, BringIt};
    vehicles->Snapshot(*car);
    BankAnswer answer = wallet->ServiceVehicle(car->offerId, true, WashPrice, true);
    if (!answer) return answer;
    car->dirt = 0;
    car->ApplyAppearance();
    if (auto* water = point.object.Get<Audio::Sound>()) water->Play();
    Save();
    return answer;
}

}
