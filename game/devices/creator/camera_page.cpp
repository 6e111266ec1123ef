#include "game/devices/creator/recording_badge.h"
#include "game/devices/creator/tripod_camera_experiment.h"
#include "game/devices/creator/vlog_camera.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour Black{0.035f, 0.04f, 0.05f, 1}, Quiet{0.18f, 0.2f, 0.23f, 1}, Red{0.92f, 0.17f, 0.22f, 1};
constexpr Colour Glass{0.08f, 0.1f, 0.12f, 0.75f};    // on the live picture
constexpr Vec2 Middle{0.5f, 0.5f};
constexpr float Controls = 156, Shutter = 68;    // room below an upright picture; the button's size

class CameraPage final : public DevicePage {
public:
    explicit CameraPage(DeviceShell& shell) : DevicePage(shell), camera(life.Camera()), tripod(life.Tripod()) {}

    Ground On() const override { return Ground::Night; }
    bool Lying() const override { return camera && camera->Landscape(); }

    void Draw(Ui::Box& on, float w, float h) override
    {
        ui.Panel(on, "Camera black", {0, 0, w, h}, Black);
        if (!camera) return;
        const float aspect = float(camera->Preview()->Width()) / float(camera->Preview()->Height());
        const float high = Lying() ? h : h - Controls, wide = high * aspect;
        const float left = Lying() ? 0 : (w - wide) / 2;
        live = ui.Picture(on, camera->Preview(), {left, 0, wide, high});
        OverPicture(on, left, wide, high, w);
        if (Lying())
            Modes(on, {wide + 18, 49, w - wide - 46, 31}, {0, 36}), Buttons(on, wide + 10, w - wide - 20, 129, 218);
        else Modes(on, {8, high + 9, w / 2 - 12, 31}, {w / 2 - 4, 0}), Buttons(on, 0, w, high + 63, high + 73);
        Frame();
    }

    void Frame() override
    {
        if (!camera || !live) return;
        live->texture = camera->Preview();
        const bool records = camera->Recording();
        badge.Show(*camera);
        mode->object.SetActive(!records);
        mode->text = photo ? "PHOTO" : "VIDEO  " + DeviceShell::FormatTime(camera->RecordingLimit());
        turn->SetUsable(!records);
        if (stand) stand->SetUsable(!tripod->Busy() && (!tripod->Mounted() || tripod->CanPickup()));
        sign->sprite = life.art->Icon(records ? "square" : "circle");
    }

private:
    void OverPicture(Ui::Box& on, float left, float wide, float high, float w)
    {
        const float middle = left + wide / 2;
        const DeviceUI::Look look{15, White, true, Middle};
        mode = ui.Text(on, "VIDEO",
                       Lying() ? DeviceUI::Place{48, 10, wide - 96, 28} : DeviceUI::Place{18, 10, w - 36, 28}, look);
        mode->underlay = Ui::Label::Underlay{{0, 0, 0, 0.7f}, {}, 0.6f, 1.2f};    // walls may be white
        badge.Build(ui, on, middle - RecordingBadge::Width / 2, 10);
        ui.Button(
            on, "Camera settings", {14, 10, 34, 34}, [this] { state.OpenApp("Settings", true); }, Glass, "settings");
        turn = ui.Button(
            on, Lying() ? "Rotate to portrait" : "Rotate to landscape", {left + wide - 46, 10, 34, 34},
            [this] { Turn(); }, Glass, "rotate-ccw");
        if (tripod && tripod->Available()) {
            const bool mounted = tripod->Mounted();
            stand = ui.Button(
                on, mounted ? "Take phone" : "Tripod camera", {left + 8, 52, 186, 40},
                [this] { tripod->Mounted() ? tripod->TryPickup() : tripod->TryPlace(); }, Glass);
            ui.AddHint(stand->box, mounted ? "Take phone" : "Tripod camera (experimental)");
        }
        ui.Button(
            on, "1x", {middle - 60, high - 44, 39, 29}, [this] { camera->SetZoom(1); }, Glass);
        ui.Button(
            on, "2x", {middle + 21, high - 44, 39, 29}, [this] { camera->SetZoom(2); }, Glass);
    }

    void Modes(Ui::Box& on, DeviceUI::Place place, Vec2 apart)
    {
        const auto add = [&](const char* name, bool takesPhotos) {
            ui.Button(
                on, name, place, [this, takesPhotos] { Choose(takesPhotos); },
                photo == takesPhotos ? ui.Accent : Quiet);
            place.x += apart.x, place.y += apart.y;
        };
        add("Photo", true);
        add("Video", false);
    }

    void Buttons(Ui::Box& on, float x, float w, float shutterY, float y)
    {
        auto& shutter = ui.Button(
            on, "Record now", {x + (w - Shutter) / 2, shutterY, Shutter, Shutter}, [this] { Record(); }, Red, "circle");
        shutter.object.Get<Ui::Picture>()->radius = Shutter / 2;
        sign = shutter.object.Child("circle")->Get<Ui::Picture>();
        ui.Button(
            on, "Gallery", {x + 12, y, 42, 42}, [this] { state.OpenApp("Gallery", true); }, Quiet, "images");
        ui.Button(
            on, "Switch camera", {x + w - 54, y, 42, 42}, [this] { camera->Flip(), shell.Render(); }, Quiet,
            "switch-camera");
    }

    void Choose(bool takesPhotos)
    {
        if (takesPhotos) camera->StopRecording();
        photo = takesPhotos;
        shell.Render();
    }

    void Record()
    {
        if (camera->Recording()) camera->StopRecording();
        else camera->StartRecording(photo);
    }

    void Turn()
    {
        if (camera->Recording()) return state.Notify("Stop recording before changing orientation.");
        camera->SetOrientation(!camera->Landscape());
        state.SaveSettings();
        shell.Render();
    }

    const Ref<VlogCamera> camera;
    const Ref<TripodCameraExperiment> tripod;
    bool photo = false;
    Ref<Ui::TextureView> live;
    Ref<Ui::Label> mode;
    Ref<Ui::Button> turn, stand;
    Ref<Ui::Picture> sign;    // on the shutter
    RecordingBadge badge;
};

const DevicePage::Of<CameraPage> page("Camera");

}

}
