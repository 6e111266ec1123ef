#include "game/base/advertisements.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour Garage{0.12f, 0.35f, 0.29f, 1}, Fuel{0.35f, 0.25f, 0.08f, 1};

/// Who fetches the player's vehicle, and whereto.
class RoadsidePage final : public DevicePage {
    using DevicePage::DevicePage;

    /// The tow that an advertisement has paid for may have to wait.
    void Frame() override
    {
        if (offersAd != state.GarageAdAvailable()) shell.Render();
    }

    void Draw(Ui::Box& on, float w, float) override
    {
        offersAd = state.GarageAdAvailable();
        shell.Header(on, "Roadside", w);
        ui.Icon(on, "wrench", 22, 104, 36, Legible(ui.Accent));
        ui.Text(on, "RECOVERY SERVICE", {70, 102, w - 90, 24}, {13, ui.Muted, true});
        ui.Text(on, state.RoadsideVehicleName(), {22, 145, w - 44, 54}, {22, {}, true});
        ui.Text(on, "Pickup nearby", {22, 210, w - 44, 28}, {19, {}, true});
        ui.Text(on, "Pull onto clear ground nearby.", {22, 242, w - 44, 35}, {15, ui.Muted});
        if (state.RoadsideIsBike()) ForBikes(on, w);
        else ForCars(on, w);
    }

    void ForBikes(Ui::Box& on, float w)
    {
        ui.Button(on, "Pickup bike", {22, 284, w - 44, 44}, [this] { state.RequestRoadside(false); });
        FuelTow(on, w, 342);
    }

    void ForCars(Ui::Box& on, float w)
    {
        ui.Button(on, "Pickup car", {22, 284, w - 44, 44}, [this] { state.RequestRoadside(false); });
        ui.Text(on, "Service centre", {22, 342, w - 44, 28}, {19, {}, true});
        ui.Text(on, "Transport only. Repairs are quoted at the garage.", {22, 373, w - 44, 42}, {15, ui.Muted});
        ui.Button(
            on, state.GarageTowCredit() ? "Use free garage tow" : "Garage tow: 300 coins", {22, 426, w - 44, 44},
            [this] { state.RequestRoadside(true); }, Garage);
        if (offersAd)
            ui.Button(on, Ads::Wanted(life.world) ? "Watch Ad: one free tow" : "One free tow", {22, 480, w - 44, 44},
                      [this] { state.WatchGarageTow(); });
        FuelTow(on, w, 534);
    }

    void FuelTow(Ui::Box& on, float w, float y)
    {
        ui.Button(
            on, "Tow to fuel station", {22, y, w - 44, 44}, [this] { state.RequestFuelTow(); }, Fuel);
    }

    bool offersAd = false;
};

const DevicePage::Of<RoadsidePage> page("Roadside");

}

}
