#include "game/town/services/garage_service.h"

#include "engine/audio/sound.h"
#include "engine/data/scene_file.h"
#include "engine/input/input.h"
#include "engine/maths/ground.h"
#include "engine/physics/space.h"
#include "game/character/third_person_motor.h"
#include "game/character/touch_disc.h"
#include "game/family/household/outings.h"
#include "game/family/members/family_npc.h"
#include "game/town/city_commerce.h"
#include "game/town/services/garage_repair_cinematic.h"
#include "game/ui/layers.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Character::Moment;
using Physics::Space;
using Vehicles::CityVehicle;

COMPONENT(GarageService)

namespace {

constexpr std::int32_t WashPrice = 150;
constexpr float Gaps[] = {1.15f, 1.8f, 2.4f};                      // metres off the car's flank
constexpr float Along[] = {0.6f, 0.85f, 0.15f, -0.25f, -0.45f};    // shares of its length, ahead of its middle
constexpr float Furthest = 2.4f;                                   // metres ahead: from there he can get in again
constexpr float Elbows = 0.06f, Between = 0.4f;                    // metres round who stands there; of two of them

constexpr const char *BringIt = "Bring your stopped vehicle into this bay.", *NotNeeded = "No repair needed.",
                     *TooPoor = "Not enough coins.", *NoCrew = "Workshop crew unavailable. No coins were spent.",
                     *NoRoom = "Leave clear standing space beside the service bay.",
                     *NoStart = "Service could not start. No coins were spent.",
                     *Interrupted = "Service interrupted. No coins were spent.",
                     *AtWork = "Repair already in progress.";

}

void GarageService::Started()
{
    town = object.Get<CityCommerce>();
    if (!town || !town->player) return SetEnabled(false);
    Moment::Of(world).Ask(*this, Busy::Shop, [this] { return MenuOpen(); });
    Moment::Of(world).Ask(*this, Busy::Repair, [this] { return RepairInProgress(); });
    auto& screen = world.Create("Garage", &object).Add<Ui::Canvas>();
    screen.order = Layer::TownOpen;
    Ui::Box& safe = screen.box.New("Safe area").Fill();
    safe.Add<Character::TouchSafeArea>();
    view.Build(safe, world.First<DeviceArt>(),
               {.close = [this] { Close(); },
                .serve = [this] { Serve(); },
                .withoutPlayer = [this](const std::function<void()>& shot) { WithoutPlayer(shot); }});
}

void GarageService::Open(CityPoint& point)
{
    visit.emplace(point, *town->player->object.Get<Character::PlayerControls>());
    if (Vehicle* car = town->DrivingVehicle()) visit->brake.emplace(*car, "service");
    view.Show(point.kind == CityPointKind::Wash);
    Refresh();
    Ui::Screens::Of(world).focus.Set(view.FirstAction());
}

void GarageService::Frame()
{
    if (!visit) return;
    view.Layout();
    auto& input = world.Use<Input>();
    const bool there = visit->point && (repair || town->StaysAt(*visit->point));
    if (!there || input.Take(Key::Escape) || input.Pressed(Key::PadEast)) Close();
    else if (repair) KeepRepairing();
}

void GarageService::Paused(bool on)
{
    if (on && repair) CancelRepair(), Refresh();
}

void GarageService::Close()
{
    CancelRepair();
    if (!visit) return;
    view.Hide();
    visit.reset();
}

bool GarageService::Serve()
{
    if (!visit || !visit->point) return false;
    const BankAnswer answer = visit->point->kind == CityPointKind::Repair ? TryRepair() : TryWash();
    visit->message = answer.message;
    Refresh();
    return answer.done;
}

void GarageService::Refresh()
{
    const bool wash = visit->point && visit->point->kind == CityPointKind::Wash;
    const Vehicle* car = visit->point ? town->VehicleAt(*visit->point) : nullptr;
    const std::int32_t price = !car ? 0 : wash ? WashPrice : CityWallet::RepairPrice(town->Own().Snapshot(*car));
    view.Refresh({car, wash, price, town->Wallet()->data.coins, visit->message});
}

/// The player's own picture of it: nobody stands before the car, or sits in it.
void GarageService::WithoutPlayer(const std::function<void()>& shot)
{
    Character::Veil body;
    body.Cover(town->People());
    Log::Guarded("a picture of a car", shot);
    body.Lift();
}

BankAnswer GarageService::TryRepair()
{
    Vehicle* car = repair ? nullptr : town->VehicleAt(*visit->point);
    if (!car) return {false, BringIt};
    const std::int32_t price = CityWallet::RepairPrice(town->Own().Snapshot(*car));
    auto* mechanics = object.Get<GarageRepairCinematic>();
    Render::Camera* camera = town->View();
    if (price <= 0) return {false, NotNeeded};
    if (town->Wallet()->data.coins < price) return {false, TooPoor};
    if (!mechanics || !mechanics->Ready() || !camera) return {false, NoCrew};
    repair.emplace(Repair{*car, visit->point, price, {}});
    if (!PrepareOccupants(*car)) return repair.reset(), BankAnswer{false, NoRoom};

    std::vector<Ref<Object>> observers{town->player->object};
    if (repair->companion) observers.push_back(repair->companion->object);
    if (!mechanics->Begin(*car, *camera, observers)) return CancelRepair(), BankAnswer{false, NoStart};
    town->player->object.Get<Character::PlayerControls>()->ResetInput();
    view.Busy(true);
    view.Progress(0);
    return {true};
}

/// Whoever was in the car watches from beside it. Where there is no room for all, nobody moves.
bool GarageService::PrepareOccupants(CityVehicle& car)
{
    Object& player = town->player->object;
    auto& capsule = *player.Get<Physics::Walker>();
    const auto* outings = world.First<Family::Outings>();
    Family::FamilyNpc* companion = outings ? outings->DriveCompanion() : nullptr;
    const std::optional<Vec3> spot = StandingSpot(car, capsule, companion, {});
    if (!spot) return false;
    std::optional<Vec3> other;
    if (companion) {
        const auto* body = companion->object.Get<Physics::Walker>();
        other = body ? StandingSpot(car, *body, companion, spot) : std::nullopt;
        if (!other) return false;
    }
    const auto facing = [&car](Vec3 from, Quat otherwise) {
        const Vec3 way = Flat(car.object.Position() - from);
        return Length(way) > 0.1f ? Look(way) : otherwise;
    };
    const Place place{*spot, facing(*spot, player.Rotation())};
    if (town->DrivingVehicle()) town->EndDrive(place, true);
    else {
        const bool on = capsule.IsEnabled();
        capsule.SetEnabled(false);
        player.SetPlace(place);
        capsule.SetEnabled(on);
    }
    if (companion) {
        repair->companion = *companion;
        world.First<Family::Outings>()->WaitAtService(*companion, {*other, facing(*other, {})}, car);
    }
    return true;
}

std::optional<Vec3> GarageService::StandingSpot(const CityVehicle& car, const Physics::Walker& who,
                                                const Family::FamilyNpc* companion, std::optional<Vec3> reserved) const
{
    const Object& player = town->player->object;
    const auto* planner = world.First<Vehicles::VehicleRecoveryPlanner>();
    if (!planner || !car.Hull()) return {};
    const Vec3 size = car.HullBox().half * 2, middle = who.Centre();
    const Vec3 ends = Up * std::max(who.Height() / 2 - who.Radius(), 0.f);
    const Quat heading = Turn(Engine::Heading(car.object.Rotation() * Forward), Up);
    const auto other = [&](const Physics::Collider& c) {
        return !c.object.IsUnder(player) && !(companion && c.object.IsUnder(companion->object));
    };
    for (const float side : {1.f, -1.f})
        for (const float gap : Gaps)
            for (const float along : Along) {
                const float ahead = std::min(along * size.z, Furthest);
                const Vec3 seed = car.object.Position() + heading * Vec3{side * (size.x / 2 + gap), 0, ahead};
                const std::optional<Vec3> feet = planner->Ground(seed, car);
                if (!feet || (reserved && Distance(*feet, *reserved) <
                                              who.Radius() + player.Get<Physics::Walker>()->Radius() + Between))
                    continue;
                const Vec3 centre = *feet + middle;
                if (Space::Of(world).Free(Physics::Volume::Capsule(centre - ends, centre + ends, who.Radius() + Elbows),
                                          {Physics::AllLayers, false, other}))
                    return feet;
            }
    return {};
}

void GarageService::KeepRepairing()
{
    auto* mechanics = object.Get<GarageRepairCinematic>();
    if (repair->car && mechanics && mechanics->Running()) {
        const bool done = mechanics->Tick(Clock().UnscaledDelta());
        if (mechanics->Running()) view.Progress(mechanics->Progress());
        if (done) return FinishRepair();
        if (mechanics->Running()) return;
    }
    CancelRepair();
    Refresh();
}

/// Paid and repaired only if everything is still as it was agreed.
void GarageService::FinishRepair()
{
    const Repair done = *repair;
    CancelRepair();
    visit->message = Interrupted;
    if (done.car && done.point && town->Own().Has(*done.car) && done.car->Live() &&
        Distance(done.car->object.Position(), done.point->object.Position()) < done.point->radius &&
        CityWallet::RepairPrice(town->Own().Snapshot(*done.car)) == done.quote) {
        const BankAnswer answer = town->Wallet()->ServiceVehicle(done.car->offerId, false, done.quote, true);
        visit->message = answer.message;
        if (answer) {
            if (auto* damage = done.car->object.Get<Vehicles::VehicleDamage>()) damage->Repair();
            done.car->condition = 1;
            town->Save();
        }
    }
    Refresh();
    Ui::Screens::Of(world).focus.Set(nullptr);
}

void GarageService::CancelRepair()
{
    if (auto* mechanics = object.Get<GarageRepairCinematic>()) mechanics->End();
    if (!repair) return;
    auto* outings = world.First<Family::Outings>();
    if (outings && repair->companion) outings->EndServiceWait(*repair->companion);
    repair.reset();
    view.Busy(false);
}

BankAnswer GarageService::TryWash()
{
    if (repair) return {false, AtWork};
    const CityPoint& point = *visit->point;
    const Vehicle* driven = town->DrivingVehicle();
    const Vec3 at = (driven ? driven->object : town->player->object).Position();
    Vehicle* car = town->VehicleAt(point);
    if (Moment::Of(world).Is(Busy::Recovery | Character::AnyDevice) ||
        Distance(at, point.object.Position()) > point.radius || !car)
        return {false, BringIt};
    town->Own().Snapshot(*car);
    BankAnswer answer = town->Wallet()->ServiceVehicle(car->offerId, true, WashPrice, true);
    if (!answer) return answer;
    car->dirt = 0;
    car->ApplyAppearance();
    if (auto* water = point.object.Get<Audio::Sound>()) water->Play();
    town->Save();
    return answer;
}

}
