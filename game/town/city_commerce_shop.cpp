#include "engine/input/input.h"
#include "engine/ui/canvas.h"
#include "game/character/third_person_motor.h"
#include "game/town/city_commerce.h"
#include "game/town/companions/drive_companions.h"
#include "game/town/services/fuel_service.h"
#include "game/town/services/garage_service.h"
#include "game/ui/layers.h"

namespace KelboGame::Town {

using namespace Engine;
using Character::Busy;

namespace {

constexpr double BetweenScans = 0.15;    // seconds
constexpr float Leaves = 3;              // metres beyond a point's radius
constexpr Busy Elsewhere = Busy::Advertisement | Busy::Activity | Character::AnyErrand | Character::AnyDevice;

constexpr const char *NotWearable = "This item is unavailable. No coins were spent.",
                     *InTheWardrobe = "Sent to your home wardrobe. Equip it there — no ads.",
                     *NothingForSale = "No cars are currently for sale.";

}

void CityCommerce::ScanPoints()
{
    if (Clock().Unscaled() < nextScan) return;
    nextScan = Clock().Unscaled() + BetweenScans;
    const Vec3 feet = player->object.Position();
    nearest = {};
    float best = INFINITY;
    for (const Ref<CityPoint>& point : points) {
        if (!point || !point->Live() || !point->Contains(feet)) continue;
        const float distance = Distance(point->object.Position(), feet);
        if (distance < best) best = distance, nearest = point;
    }
}

bool CityCommerce::TryOpenPoint(CityPoint& point)
{
    const bool known = std::ranges::any_of(points, [&](const Ref<CityPoint>& one) { return one.Get() == &point; });
    Vehicle* car = DrivingVehicle();
    const bool comes = drive ? car && IsService(point) && car->SpeedKph() < SlowKph : player->Live();
    if (!known || !comes || !wallet || !controls->readDevices || Character::Moment::Of(world).Is(Elsewhere) ||
        !point.Contains((car ? car->object : player->object).Position()) ||
        (companions && companions->CompanionBoarding()))
        return false;
    EndTalk();
    if (point.kind == CityPointKind::Fuel) return object.Get<FuelService>()->TryOpen(point);
    if (IsService(point)) return object.Get<GarageService>()->Open(point), true;
    std::vector<const CityOffer*> offers = point.AvailableOffers(*wallet);
    if (offers.empty() && point.kind == CityPointKind::Cars) return Feedback(NothingForSale), false;

    visit.emplace(point, offers, *controls);
    if (!offers.empty()) visit->selected = offers.front();
    screen->order = Layer::TownOpen;
    HidePrompts();
    view.Show(point, std::move(offers));
    Refresh();
    PreviewSelected();
    Ui::Screens::Of(world).focus.Set(view.FirstAction());
    return true;
}

bool CityCommerce::StaysAt(const CityPoint& point) const
{
    return (drive || player->Live()) &&
           Distance(player->object.Position(), point.object.Position()) <= point.radius + Leaves;
}

void CityCommerce::KeepVisiting()
{
    auto& input = world.Use<Input>();
    if (!visit->point || !StaysAt(*visit->point) || input.Take(Key::Escape) || input.Pressed(Key::PadEast))
        return Close();
    view.UpdateLayout();
    if (!preview) return;
    preview->Leave(view.Stage());
    preview->Tick(Clock().UnscaledDelta());
}

void CityCommerce::Close()
{
    if (!visit) return;
    if (preview) preview->Close();
    view.Hide();
    screen->order = Layer::Town;
    visit.reset();
}

bool CityCommerce::SelectOffer(const std::string& id)
{
    if (!visit) return false;
    const auto found = std::ranges::find(visit->offers, id, &CityOffer::id);
    if (found == visit->offers.end()) return false;
    visit->selected = *found;
    visit->message.clear();
    Refresh();
    PreviewSelected();
    return true;
}

void CityCommerce::PreviewSelected()
{
    if (!preview || !visit->selected || !visit->point) return;
    if (visit->point->IsCollectionOnly(*visit->selected)) return preview->Close();
    preview->Open(*visit->point);
    preview->Select(*visit->selected);
}

void CityCommerce::Refresh() { view.Refresh(*wallet, visit->selected, visit->message); }

bool CityCommerce::Purchase()
{
    if (!visit || !visit->point || !visit->selected) return false;
    const CityOffer& offer = *visit->selected;
    if (visit->point->IsCollectionOnly(offer) && !wallet->Owns(offer.id)) return false;
    const BankAnswer answer = offer.HasVehicle() ? vehicles->TryDeliver(*visit->point, offer) : Buy(offer);
    visit->message = answer.message;
    Refresh();
    return answer.done;
}

/// A plot, or something to wear.
BankAnswer CityCommerce::Buy(const CityOffer& offer)
{
    if (offer.Wearable() && !Wears(offer)) return {false, NotWearable};
    if (wallet->Owns(offer.id)) return {true};
    BankAnswer answer = wallet->Buy(offer.id, offer.price, true, offer.title);
    if (answer && offer.Wearable()) answer.message = InTheWardrobe;
    UpdateOwnedPlots();
    return answer;
}

bool CityCommerce::Wears(const CityOffer& offer) const
{
    const auto* character = player->object.Below<Character::ModularCharacter>(true);
    return character && (offer.outfitId.empty() || character->Outfit(offer.outfitId)) &&
           (offer.eyewearId.empty() || character->Eyewear(offer.eyewearId));
}

void CityCommerce::UpdateOwnedPlots()
{
    for (const Ref<CityPoint>& point : points)
        if (point && point->ownedBoard && !point->offers.empty())
            point->ownedBoard->SetActive(wallet && wallet->Owns(point->offers.front().id));
}

}
