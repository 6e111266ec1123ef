#include "game/town/city_commerce.h"

#include "engine/data/scene_file.h"
#include "engine/data/text.h"
#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "game/base/phone_notices.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/character/touch_disc.h"
#include "game/family/household/family_life.h"
#include "game/town/companions/drive_companions.h"
#include "game/town/phone_in_car.h"
#include "game/town/services/fuel_service.h"
#include "game/town/services/garage_service.h"
#include "game/town/services/roadside_recovery.h"
#include "game/ui/layers.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;
using Character::Moment;

COMPONENT(CityCommerce)

namespace {

constexpr const char* NotSaved = "Your game can't be saved. This device is full or write-protected.";
constexpr double BetweenSaves = 20, FeedbackLasts = 1.5;    // seconds
constexpr Busy Elsewhere = Busy::Loading | Busy::Stopped | Busy::Advertisement | Character::AnyDevice;

}

/// Phone and wardrobe look for the wallet when they start.
void CityCommerce::Created()
{
    vehicles = object.Get<OwnVehicles>();
    object.Add<FuelService>();
    object.Add<GarageService>();
    object.Add<RoadsideRecovery>();
    if (auto* store = world.Made<Preferences>()) wallet.emplace(*store, saveKey, FirstCoins);
}

void CityCommerce::Started()
{
    if (!player) {
        Log::Error("The town finds nobody who could pay or drive", &object);
        return SetEnabled(false);
    }
    controls = player->object.Get<Character::PlayerControls>();
    capsule = player->object.Get<Physics::Walker>();
    orbit = player->orbit;
    phone = world.First<PhoneInCar>();
    companions = object.Get<DriveCompanions>();
    Moment::Of(world).Ask(*this, Busy::Driving, [this] { return drive.has_value(); });
    Moment::Of(world).Ask(*this, Busy::Shop, [this] { return PointOpen(); });
    if (auto* camera = orbit ? orbit->object.Get<Render::Camera>() : nullptr)
        preview.emplace(*camera, player->object, player->object.Below<Character::ModularCharacter>(true));
    BuildScreen();
    DressPlayer();
    UpdateOwnedPlots();
}

void CityCommerce::BuildScreen()
{
    screen = world.Create("City commerce UI", &object).Add<Ui::Canvas>();
    screen->order = Layer::Town;
    Ui::Box& safe = screen->box.New("Safe area").Fill();
    safe.Add<Character::TouchSafeArea>();
    prompt.Build(safe, "Interact", [this] { Interact(); });
    servicePrompt.Build(safe, "Service", [this] {
        if (nearest) TryOpenPoint(*nearest);
    });
    view.Build(safe, world.First<DeviceArt>(),
               {.close = [this] { Close(); },
                .purchase = [this] { Purchase(); },
                .select = [this](const std::string& id) { SelectOffer(id); },
                .rotate =
                    [this](float degrees) {
                        if (preview) preview->Rotate(degrees);
                    }});
}

void CityCommerce::Interact()
{
    if (drive) TryExitVehicle();
    else if (Vehicle* vehicle = NearestVehicle()) TryEnterVehicle(*vehicle);
    else if (nearest) TryOpenPoint(*nearest);
}

void CityCommerce::Frame()
{
    const Moment& moment = Moment::Of(world);
    if (moment.Is(Busy::Activity | Busy::Map | Busy::Recovery)) return HidePrompts();
    KeepSaving();
    if (drive && !(drive->vehicle && drive->vehicle->Live())) {
        Close();
        return EndDrive(drive->entry);
    }
    if (visit) KeepVisiting();
    else if (moment.Is(Busy::Shop)) HidePrompts();
    else if (drive) OfferToLeave();
    else OfferWhatIsNear();
}

void CityCommerce::OfferWhatIsNear()
{
    Moment& moment = Moment::Of(world);
    ScanPoints();
    const bool free = controls->readDevices && player->Live() && !moment.Is(Elsewhere);
    Vehicle* vehicle = free ? NearestVehicle() : nullptr;
    const CityPoint* point = free && !vehicle ? nearest.Get() : nullptr;
    OfferService(free ? nearest.Get() : nullptr, vehicle);
    prompt.StandAbove(moment.Is(Busy::Talk | Busy::PetTalk));
    if (Clock().Unscaled() < feedbackUntil) prompt.Show(feedback, "info", false);
    else if (vehicle && NeedsPass(*vehicle)) prompt.Show("Unlock driving\n" + vehicle->DisplayName(), "play", false);
    else if (vehicle) {
        if (promptVehicle.Get() != vehicle) promptVehicle = vehicle, badge = VehicleBadge(*vehicle);
        prompt.Show("Drive " + vehicle->DisplayName(), badge);
    } else if (point) prompt.Show(point->title, "hand", false);
    else return prompt.Hide();
    const Object* thing = vehicle ? &vehicle->object : point ? &point->object : nullptr;
    if (thing && moment.Offers(*this, Distance(player->object.Position(), thing->Position()))) Interact();
    if (drive) HidePrompts();    // the driving controls are there already
}

Ui::SpriteRef CityCommerce::VehicleBadge(const Vehicle& vehicle)
{
    if (Text::Lower(vehicle.DisplayName()).find("atv") != std::string::npos) return DeviceArt::Packaged("quad-bike");
    for (const Ref<CityPoint>& point : points) {
        if (!point) continue;
        for (const CityOffer* offer : point->AllOffers())
            if (offer->id == vehicle.offerId || offer->title == vehicle.DisplayName())
                if (const Ui::SpriteRef photo = badges.Of(offer->preview)) return photo;
    }
    return DeviceArt::Packaged("car-front");
}

/// The button for it belongs to the driving controls.
void CityCommerce::OfferToLeave()
{
    const auto phoneLeft = phone ? phone->PhoneLeftEdge() : std::nullopt;
    for (TownPrompt* each : {&prompt, &servicePrompt}) each->StandBeside(phoneLeft);
    const bool tells = Clock().Unscaled() < feedbackUntil;
    const auto here = std::ranges::find_if(points, [&](const Ref<CityPoint>& point) {
        return point && IsService(*point) && StandsAt(*point, *drive->vehicle);
    });
    nearest = here == points.end() ? Ref<CityPoint>() : *here;
    OfferService(!tells && controls->readDevices ? nearest.Get() : nullptr, true);
    if (tells) prompt.Show(feedback, "info", true);
    else prompt.Hide();
    if (!drive->pose) player->object.SetPosition(drive->vehicle->object.Position());    // where the world looks for him
    const bool burns = drive->vehicle->Ride() && controls->VehicleBurnout() && controls->VehicleMove().y > 0.5f;
    const bool leaves = controls->readDevices && Moment::Of(world).Offers(*this, 0);
    if (leaves && !burns) TryExitVehicle();    // a gamepad has one button for both
}

/// With a key of its own, and beside what else he could do there with a button, too.
void CityCommerce::OfferService(const CityPoint* point, bool button)
{
    if (!point || !IsService(*point)) return servicePrompt.Hide();
    const bool fuel = point->kind == CityPointKind::Fuel;
    if (!button) servicePrompt.Hide();
    else
        servicePrompt.Show(fuel                                   ? "Fuel / charging"
                           : point->kind == CityPointKind::Repair ? "Repair service"
                                                                  : "Wash service",
                           fuel ? "fuel" : "wrench", true);
    auto& devices = world.Use<Input>();
    if (devices.Pressed(Key::R) || devices.Take(Key::PadStart)) TryOpenPoint(*nearest);
}

void CityCommerce::HidePrompts()
{
    prompt.Hide();
    servicePrompt.Hide();
}

Render::Camera* CityCommerce::View() const
{
    auto* own = orbit ? orbit->object.Get<Render::Camera>() : nullptr;
    return own ? own : Render::Camera::Main(world);
}

std::vector<Render::Drawable*> CityCommerce::People() const
{
    std::vector<Render::Drawable*> people = player->object.AllBelow<Render::Drawable>(true);
    if (const Object* company = companions ? companions->Company() : nullptr)
        std::ranges::copy(company->AllBelow<Render::Drawable>(true), std::back_inserter(people));
    return people;
}

void CityCommerce::EndTalk() const
{
    if (auto* family = world.First<Family::FamilyLife>()) family->CancelConversation();
}

void CityCommerce::Notify(const std::string& text) const
{
    if (auto* notices = world.First<PhoneNotices>()) notices->Notify(text);
}

void CityCommerce::Feedback(std::string_view message)
{
    feedback = message;
    feedbackUntil = message.empty() ? 0 : Clock().Unscaled() + FeedbackLasts;
}

bool CityCommerce::FuelMenuOpen() const { return object.Get<FuelService>()->MenuOpen(); }
bool CityCommerce::Refuelling() const { return object.Get<FuelService>()->Refuelling(); }
bool CityCommerce::RecoveryInProgress() const { return object.Get<RoadsideRecovery>()->RecoveryInProgress(); }
bool CityCommerce::RecoverySuggested() const { return object.Get<RoadsideRecovery>()->RecoverySuggested(); }
void CityCommerce::ClearRoadsideSuggestion() { object.Get<RoadsideRecovery>()->ClearRoadsideSuggestion(); }
bool CityCommerce::RepairInProgress() const { return object.Get<GarageService>()->RepairInProgress(); }

void CityCommerce::KeepSaving()
{
    if (!drive || Clock().Unscaled() < nextSave) return;
    nextSave = Clock().Unscaled() + BetweenSaves;
    if (!wallet) return;
    vehicles->Sync();
    if (const std::string trouble = wallet->SaveBeside(); !trouble.empty()) TellUnsaved(trouble);
}

bool CityCommerce::Save()
{
    if (!wallet) return false;
    vehicles->Sync();
    try {
        wallet->Save();
        return true;
    } catch (const std::exception& e) {
        TellUnsaved(e.what());
        return false;
    }
}

/// The player once in each run: he can do something about it.
void CityCommerce::TellUnsaved(const std::string& trouble)
{
    Log::Error("The player's coins and vehicles aren't saved: " + trouble);
    if (!std::exchange(toldUnsaved, true)) Notify(NotSaved);
}

void CityCommerce::Enabled()
{
    if (screen) screen->object.SetActive(true);
}

void CityCommerce::Disabled()
{
    Close();
    if (drive) {
        Save();
        EndDrive(drive->entry);
    }
    if (screen) screen->object.SetActive(false);
}

void CityCommerce::Paused(bool on)
{
    if (!on) return;
    Close();
    Save();
}

void CityCommerce::Quitting() { Save(); }

}
