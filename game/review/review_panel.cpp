/*
 * Lays the keys and text plates of the test track on the screen and keeps them in step with it.
 * Build creates everything once and stores the handles that Show needs later; the keys call
 * straight into the review, and Show reads the result back from there. The panel therefore keeps
 * no copy of the car's state, and a change made elsewhere shows up too. Build has to run first, as
 * the other methods reach the track through review.
 */
#include "game/review/review_panel.h"

#include "engine/data/text.h"
#include "engine/platform/device.h"
#include "game/review/fleet_driving_review.h"
#include "game/review/fleet_driving_validation.h"

namespace KelboGame::Review {

using namespace Engine;
using Vehicles::VehicleSignal;

namespace {

constexpr float NearWall = 15, FarFromWall = 100, FastToWall = 250;    // metres
constexpr float NarrowStatus = 420, WideStatus = 750;

constexpr const char *RoofRefuses = "Stop the car and wait for the roof", *Mended = "Car repaired",
                     *Credits = "Engines and their parts: drawn for this game by its own scripts";

std::string Number(float value, int places = 0) { return Text::Decimal(value, places); }

}

void ReviewPanel::Build(FleetDrivingReview& of)
{
    // Set before anything else, since AddPlaces and AddCarControls read it.
    review = of;
    sheet.Lay(of.world.Create("Review panel", &of.object));
    readout = sheet.AddPlate("Readout", {14, 10, 495, 32});
    stage = sheet.AddPlate("Stage", {14, 49, 265, 30});
    status = sheet.AddPlate("Status", {14, 125, NarrowStatus, 30});
    damage = sheet.AddPlate("Damage", {14, 162, 565, 30});
    AddPlaces();
    AddCarControls();
    // Elsewhere the list of pedals stays empty, and the loop in Fit has nothing to do.
    if (Platform::Device::Of(of.world).phone) AddPedals();
}

/// Who is out, where it stands, and the pump.
void ReviewPanel::AddPlaces()
{
    FleetDrivingReview& track = *review;
    // Each key goes into greyed, so Show can grey it during a test. The actions hold a reference
    // to the track, which must outlive the keys.
    const auto add = [this](const char* name, float left, float width, std::function<void()> does) {
        greyed.push_back(sheet.AddKey(name, {left, 49, width, 34}, std::move(does)));
    };
    // From the first car this passes -1, and Next passes the number of cars from the last one: the
    // range is left to Select.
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
        // Hands the key back as well, because Show renames or hides some of them.
        return greyed.emplace_back(sheet.AddKey(name, {left, 88, width, 32}, std::move(does)));
    };
    // Makes the action for one signal. The lights are looked up when the key is pressed, not now,
    // so it works on the car that is out at that time.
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
    // The remainder keeps this key to the views numbered below Inspection, which has a key of its
    // own.
    add("Camera", 392, 70,
        [&track] { track.SetCameraView((track.CameraView() + 1) % FleetDrivingReview::Inspection); });
    roof = add("Open roof", 467, 85, [&track] {
        if (!track.ToggleRoof()) track.Status = RoofRefuses;
    });
    inspect = add("Inspect damage", 558, 115, [&track] {
        const bool inspects = track.CameraView() == FleetDrivingReview::Inspection;
        track.SetCameraView(inspects ? FleetDrivingReview::Chase : FleetDrivingReview::Inspection);
    });
    // Not put into greyed, so it isn't greyed during a test; Show hides it outside the inspection
    // view.
    credits = sheet.AddKey("Engine credits", {677, 88, 93, 32}, [&track] { track.Status = Credits; });
}

void ReviewPanel::AddPedals()
{
    // The order is that of the numbers Pedal takes in Fit: a name moved here would stand on
    // another pedal's place.
    for (const char* name : {"Left", "Right", "Gas", "Brake / Rev", "Handbrake"}) {
        // The corner is left at zero because Fit sets it from the review.
        pedals.push_back(sheet.AddPlate(name, {0, 0, 90, 76}));
        pedals.back().Write(name);
        pedals.back().text->align = Vec2{0.5f, 0.5f};
        pedals.back().text->box.Fill(3);
    }
}

/// Its units are shares of the width that the notch leaves.
void ReviewPanel::Fit()
{
    sheet.Fit(review->UiScale());
    for (std::size_t i = 0; i < pedals.size(); i++) {
        const Vec2 corner = review->Pedal(int(i)).low;
        // Only the place is set, with y turned round; the size stays as laid.
        pedals[i].box->position = Vec2{corner.x, -corner.y};
    }
}

void ReviewPanel::Show()
{
    // Without a laid sheet there are no plates to write to.
    if (!sheet.Lies()) return;
    Fit();
    const FleetDrivingReview& track = *review;
    // While the car is refuelled, the readout and the stage are all that shows: the keys go, and
    // status and damage are emptied.
    const bool refuels = track.Service->Running(), inspects = track.CameraView() == FleetDrivingReview::Inspection;
    readout.Write(Readout());
    stage.Write(refuels ? "  " + track.Service->Stage() : "");
    sheet.ShowKeys(!refuels);
    status.Widen(inspects ? WideStatus : NarrowStatus);
    status.Write(refuels || track.Status.empty() ? "" : "  " + track.Status);
    damage.Write(refuels ? "" : Damage());
    // The keys are hidden now, so their names and colours can wait until the service is over.
    if (refuels) return;
    for (const Key& key : greyed) ReviewSheet::Grey(key, track.Testing);
    ReviewSheet::Name(night, track.Night ? "Day" : "Night");
    roof->object.SetActive(track.HasRoof());
    // The name says what a press would do next, so it changes once the roof is more than half
    // open.
    ReviewSheet::Name(roof, track.RoofProgress() > 0.5f ? "Close roof" : "Open roof");
    ReviewSheet::Name(inspect, inspects ? "Driving view" : "Inspect damage");
    credits->object.SetActive(inspects);
}

std::string ReviewPanel::Readout() const
{
    // Needs a car on the track: the pointer is followed without a test.
    const Vehicles::CityVehicle& car = *review->Car;
    return "  " + car.DisplayName() + "    " + Number(car.SpeedKph()) + " km/h    " + car.GearLabel() + "    " +
           Number(car.FuelAmount(), 1) + " " + car.FuelUnit();
}

std::string ReviewPanel::Damage() const
{
    const auto *bonnet = review->Bonnet(), *windscreen = review->Windscreen();
    // The parts are tested before damage is used, so a car without a bonnet or windscreen gives an
    // empty line, as does one without dents.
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
