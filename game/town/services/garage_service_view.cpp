#include "game/town/services/garage_service_view.h"

#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "game/town/city_wallet.h"
#include "game/town/services/garage_colours.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/damage/vehicle_damage.h"

namespace KelboGame::Town {

using namespace Engine;
using namespace GarageColours;
using Vehicles::CityVehicle;

namespace {

constexpr float Clean = 0.01f, Shining = 0.1f;    // dirt that no wash is needed for; that passes the inspection
constexpr float Sound = 0.7f;                     // condition
constexpr int PictureWidth = 640, LowestPicture = 180;

struct Inspection {
    int dents = 0, glass = 0, lamps = 0;    // that are broken
};

Inspection Inspect(const CityVehicle& car)
{
    using Vehicles::VehicleImpactKind;
    const auto* damage = car.object.Get<Vehicles::VehicleDamage>();
    if (!damage) return {};
    return {damage->DentCount(), damage->Damaged(VehicleImpactKind::Glass), damage->Damaged(VehicleImpactKind::Lamp)};
}

std::string Percent(float share) { return std::to_string(Whole(share * 100)) + "%"; }

std::string Count(int count, const char* none, const char* one, const char* several)
{
    return count == 0 ? none : std::to_string(count) + (count == 1 ? one : several);
}

void Place(Ui::Box& box, const Area& at) { box.anchorLow = at.low, box.anchorHigh = at.high; }

}

void GarageServiceView::Show(bool wash)
{
    root->object.SetActive(true);
    title->text = wash ? "FRESH FINISH" : "PIT GARAGE";
    status->text = "";
    shownCondition = -1;
    Busy(false);
    arrangedFor = {};
    Layout();
}

void GarageServiceView::Hide()
{
    Ui::Focus& focus = Ui::Screens::Of(root->world).focus;
    if (focus.Below(root->object)) focus.Set(nullptr);
    root->object.SetActive(false);
    carImage->texture = nullptr;
    carTexture = nullptr;
    shownCar = {};
}

void GarageServiceView::Layout()
{
    focus.Follow(root->object);
    const Vec2 screen = Ui::Screens::Of(root->world).Size();
    if (screen == arrangedFor) return;
    arrangedFor = screen;
    const bool upright = screen.x < screen.y;
    const auto at = [upright](const Area& portrait, const Area& landscape) { return upright ? portrait : landscape; };
    Place(*window, at({{0.035f, 0.035f}, {0.965f, 0.965f}}, {{0.07f, 0.08f}, {0.93f, 0.92f}}));
    Place(*header, {{0.035f, 0.86f}, {0.965f, 0.97f}});
    Place(*vehiclePane, at({{0.04f, 0.52f}, {0.96f, 0.815f}}, {{0.035f, 0.24f}, {0.49f, 0.81f}}));
    Place(*jobPane, at({{0.04f, 0.21f}, {0.96f, 0.49f}}, {{0.54f, 0.24f}, {0.965f, 0.81f}}));
    Place(*bottom, at({{0.04f, 0.025f}, {0.96f, 0.19f}}, {{0.035f, 0.025f}, {0.965f, 0.22f}}));
    if (shownCar && window->object.InPlay()) Capture();
}

void GarageServiceView::Refresh(const Order& order)
{
    const CityVehicle* car = order.car;
    const std::int32_t price = order.price;
    funds->text = Coins(order.coins);
    model->text = car ? car->DisplayName() : "No vehicle in bay";
    condition->text = car ? Percent(car->condition) : "--";
    health->box.anchorHigh = Vec2{car ? car->condition : 0, 0.146f};
    health->colour = car && car->condition > Sound ? Accent : Amber;
    ShowInspection(order);

    const bool needed = car && (order.wash ? car->dirt > Clean : price > 0), affordable = order.coins >= price;
    confirm->SetUsable(needed && affordable);
    action->text = !car          ? "Bay empty"
                   : !needed     ? "Service complete"
                   : !affordable ? "Insufficient coins"
                   : order.wash  ? "Wash vehicle"
                                 : "Repair vehicle";
    quote->text = Coins(price);
    summary->text = !car         ? ""
                    : !needed    ? "Ready for the road"
                    : order.wash ? "Exterior wash"
                                 : "Parts + labour included";
    status->text = order.message;
    status->colour = needed ? Amber : Accent;

    const float now = car ? car->condition : -1, dirt = car ? car->dirt : 0;
    if (car == shownCar.Get() && now == shownCondition && dirt == shownDirt) return;
    shownCar = car;
    shownCondition = now, shownDirt = dirt;
    Capture();
}

void GarageServiceView::ShowInspection(const Order& order)
{
    const CityVehicle* car = order.car;
    const Inspection found = car ? Inspect(*car) : Inspection{};
    const std::string results[] = {
        Count(found.dents, "No damage detected", " impact zone", " impact zones"),
        Count(found.glass, "Glass intact", " damaged section", " damaged sections"),
        Count(found.lamps, "Systems checked", " light needs service", " lights need service"),
        car ? Percent(1 - car->dirt) + " clean" : "--"};
    const bool passed[] = {found.dents == 0, found.glass == 0, found.lamps == 0, car && car->dirt < Shining};
    for (std::size_t i = 0; i < checks.size(); i++) {
        checks[i].result->text = car ? results[i] : "Awaiting vehicle";
        checks[i].state->sprite = Sprite(passed[i] ? "check" : "wrench");
        checks[i].state->colour = passed[i] ? Accent : Amber;
    }
}

/// Drawn once for each car and each shape of the screen.
void GarageServiceView::Capture()
{
    const auto* hull = shownCar ? shownCar->Hull() : nullptr;
    if (!hull) {
        carImage->texture = carTexture = nullptr;
        return;
    }
    const Vec2 room = carImage->box.Size();
    const float aspect = std::max(room.x / std::max(room.y, 1.f), 0.5f);
    const int height = std::clamp(Whole(PictureWidth / aspect), LowestPicture, PictureWidth);
    if (!carTexture || carTexture->Height() != height)
        carTexture = std::make_shared<Texture>(Texture::Kind::Live, PictureWidth, height);

    World& world = root->world;
    Object& eye = world.Create("Service preview camera");
    auto& camera = eye.Add<Render::Camera>();
    camera.SetEnabled(false);
    camera.fieldOfView = 40, camera.closest = 0.05f, camera.farthest = 30;
    camera.target = carTexture;
    const Affine& car = shownCar->object.ToWorld();
    const float length = std::max(hull->Size().z, 4.f);
    const Vec3 from = car.Point({-0.9f * length, 2.7f, 0.9f * length});
    eye.SetPlace({from, Look(car.Point(hull->Centre()) - from)});
    does.withoutPlayer([&camera] { camera.Draw(); });
    carImage->texture = carTexture;
    Destroy(eye);
}

void GarageServiceView::Busy(bool on)
{
    window->object.SetActive(!on);
    dimming->object.SetActive(!on);
    sequence->object.SetActive(on);
}

void GarageServiceView::Progress(float share)
{
    progress->box.anchorHigh = Vec2{share, 1};
    progressText->text = Percent(share);
    phase->text = share < 0.33f ? "Panel alignment" : share < 0.73f ? "Glass & lighting service" : "Final inspection";
}

}
