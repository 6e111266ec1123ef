#include "game/review/review_panel.h"

#include "engine/data/text.h"
#include "engine/platform/device.h"
#include "engine/ui/screens.h"
#include "game/review/fleet_driving_review.h"
#include "game/review/fleet_driving_validation.h"
#include "game/ui/layers.h"

namespace KelboGame::Review {

using namespace Engine;
using Devices::DeviceUI;
using Vehicles::VehicleSignal;

namespace {

constexpr Colour Plate{0.05f, 0.07f, 0.1f, 0.78f}, Key{0.16f, 0.29f, 0.36f, 0.94f}, Ink{0.96f, 0.97f, 0.98f, 1};
constexpr float TextSize = 15, Inset = 10;
constexpr float NearWall = 15, FarFromWall = 100, FastToWall = 250;    // metres
constexpr float NarrowStatus = 420, WideStatus = 750;

constexpr const char *RoofRefuses = "Stop the car and wait for the roof", *Mended = "Car repaired",
                     *Credits = "Engines and their parts: drawn for this game by its own scripts";

std::string Number(float value, int places = 0) { return Text::Decimal(value, places); }

}

void ReviewPanel::Line::Write(const std::string& shown)
{
    plate->object.SetActive(!shown.empty());
    text->text = shown;
}

void ReviewPanel::Build(FleetDrivingReview& of)
{
    review = of;
    kit.emplace(nullptr);
    Object& root = of.world.Create("Review panel", &of.object);
    canvas = root.Add<Ui::Canvas>();
    canvas->order = Layer::Driving;
    sheet = canvas->box.New("Safe area").Fill();
    buttons = sheet->New("Buttons").Fill();
    readout = AddLine("Readout", {14, 10, 495, 32});
    stage = AddLine("Stage", {14, 49, 265, 30});
    status = AddLine("Status", {14, 125, NarrowStatus, 30});
    damage = AddLine("Damage", {14, 162, 565, 30});
    AddPlaces();
    AddCarControls();
    if (Platform::Device::Of(of.world).phone) AddPedals();
}

ReviewPanel::Line ReviewPanel::AddLine(const char* name, const Place& place)
{
    Box& plate = kit->Panel(*sheet, name, place, Plate, 6).box;
    auto& text = kit->Text(plate, "", {Inset, 0, place.w - 2 * Inset, place.h}, {TextSize, Ink});
    text.wraps = false;
    return {plate, text};
}

Ref<Ui::Button> ReviewPanel::Add(const char* name, const Place& place, std::function<void()> does)
{
    auto& button = kit->Button(*buttons, name, place, std::move(does), Key);
    auto& label = DeviceUI::LabelOf(button);
    label.box.Fill(3);
    label.size = 14.f, label.least = 10.f;
    return button;
}

/// Who is out, where it stands, and the pump.
void ReviewPanel::AddPlaces()
{
    FleetDrivingReview& track = *review;
    const auto add = [this](const char* name, float left, float width, std::function<void()> does) {
        greyed.push_back(Add(name, {left, 49, width, 34}, std::move(does)));
    };
    add("Previous", 14, 60, [&track] { track.Select(track.Selected - 1); });
    add("Next", 80, 60, [&track] { track.Select(track.Selected + 1); });
    add("Reset", 146, 66, [&track] { track.Select(track.Selected); });
    add("Fuel bay", 218, 85, [&track] { track.ParkForFuel(); });
    add("Refuel", 309, 75, [&track] { track.StartFuel(); });
    add("Benchmark", 390, 105, [&track] { track.object.Get<FleetDrivingValidation>()->RunBenchmark(); });
    add("Wall · 15 m", 503, 88, [&track] { track.PlaceOnCrashLane(NearWall); });
    add("Wall · 100 m", 596, 94, [&track] { track.PlaceOnCrashLane(FarFromWall); });
    add("Repair", 695, 70, [&track] {
        if (track.damage) track.damage->Repair();
        track.Status = Mended;
    });
    add("Wall · 250 m", 771, 96, [&track] { track.PlaceOnCrashLane(FastToWall); });
}

void ReviewPanel::AddCarControls()
{
    FleetDrivingReview& track = *review;
    const auto add = [this](const char* name, float left, float width, std::function<void()> does) {
        return greyed.emplace_back(Add(name, {left, 88, width, 32}, std::move(does)));
    };
    const auto signal = [&track](VehicleSignal to) {
        return [&track, to] {
            if (track.Lights) track.Lights->SetSignal(to);
        };
    };
    night = add("Night", 14, 66, [&track] { track.SetNight(!track.Night); });
    add("Left turn", 85, 70, signal(VehicleSignal::Left));
    add("Right turn", 160, 73, signal(VehicleSignal::Right));
    add("Hazards", 238, 72, signal(VehicleSignal::Hazard));
    add("Lights", 315, 72, [&track] {
        if (track.Lights) track.Lights->ToggleHeadlights();
    });
    add("Camera", 392, 70,
        [&track] { track.SetCameraView((track.CameraView() + 1) % FleetDrivingReview::Inspection); });
    roof = add("Open roof", 467, 85, [&track] {
        if (!track.ToggleRoof()) track.Status = RoofRefuses;
    });
    inspect = add("Inspect damage", 558, 115, [&track] {
        const bool inspects = track.CameraView() == FleetDrivingReview::Inspection;
        track.SetCameraView(inspects ? FleetDrivingReview::Chase : FleetDrivingReview::Inspection);
    });
    credits = Add("Engine credits", {677, 88, 93, 32}, [&track] { track.Status = Credits; });
}

void ReviewPanel::AddPedals()
{
    for (const char* name : {"Left", "Right", "Gas", "Brake / Rev", "Handbrake"}) {
        pedals.push_back(AddLine(name, {0, 0, 90, 76}));
        pedals.back().Write(name);
        pedals.back().text->align = Vec2{0.5f, 0.5f};
        pedals.back().text->box.Fill(3);
    }
}

/// Its units are shares of the width that the notch leaves.
void ReviewPanel::Fit()
{
    const auto& screens = Ui::Screens::Of(review->world);
    canvas->fit = Ui::Fit::Pixels(review->UiScale());
    sheet->anchorLow = {screens.Safe().low.x / screens.Size().x, 0};
    sheet->anchorHigh = {screens.Safe().high.x / screens.Size().x, 1};
    for (std::size_t i = 0; i < pedals.size(); i++) {
        const Vec2 corner = review->Pedal(int(i)).low;
        pedals[i].plate->position = Vec2{corner.x, -corner.y};
    }
}

void ReviewPanel::Show()
{
    if (!canvas) return;
    Fit();
    const FleetDrivingReview& track = *review;
    const bool refuels = track.Service->Running(), inspects = track.CameraView() == FleetDrivingReview::Inspection;
    readout.Write(Readout());
    stage.Write(refuels ? "  " + track.Service->Stage() : "");
    buttons->object.SetActive(!refuels);
    status.plate->extra = Vec2{inspects ? WideStatus : NarrowStatus, 30};
    status.text->box.extra = status.plate->extra() - Vec2{2 * Inset, 0};
    status.Write(refuels || track.Status.empty() ? "" : "  " + track.Status);
    damage.Write(refuels ? "" : Damage());
    if (refuels) return;
    for (const auto& button : greyed)
        if (button->Usable() == track.Testing) button->SetUsable(!track.Testing);
    DeviceUI::LabelOf(*night).text = track.Night ? "Day" : "Night";
    roof->object.SetActive(track.HasRoof());
    DeviceUI::LabelOf(*roof).text = track.RoofProgress() > 0.5f ? "Close roof" : "Open roof";
    DeviceUI::LabelOf(*inspect).text = inspects ? "Driving view" : "Inspect damage";
    credits->object.SetActive(inspects);
}

std::string ReviewPanel::Readout() const
{
    const Vehicles::CityVehicle& car = *review->Car;
    return "  " + car.DisplayName() + "    " + Number(car.SpeedKph()) + " km/h    " + car.GearLabel() + "    " +
           Number(car.FuelAmount(), 1) + " " + car.FuelUnit();
}

std::string ReviewPanel::Damage() const
{
    const auto *bonnet = review->Bonnet(), *windscreen = review->Windscreen();
    if (!bonnet || !windscreen || review->damage->DentCount() == 0) return "";
    constexpr float Cracked = 0.001f;
    return "  Impact " + Number(review->damage->LastImpactSpeedKph()) + " km/h    Dents " +
           std::to_string(review->damage->DentCount()) + "    Bonnet " +
           (bonnet->detached     ? "detached"
            : bonnet->loosePanel ? "loose"
                                 : "latched") +
           "    Windscreen " + (windscreen->damage > Cracked ? "cracked" : "intact");
}

}
