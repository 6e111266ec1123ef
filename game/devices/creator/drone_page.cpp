#include "game/devices/creator/drone_flight.h"
#include "game/devices/creator/recording_badge.h"
#include "game/devices/creator/remote_stick.h"
#include "game/devices/creator/vlog_camera.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr Colour Black{0.03f, 0.04f, 0.05f, 1}, Glass{0, 0, 0, 0.45f}, Faint{1, 1, 1, 0.85f},
    LaunchGreen{0.1f, 0.55f, 0.42f, 1};
constexpr Colour Good{0.3f, 0.85f, 0.4f, 1}, Weak{1, 0.75f, 0.15f, 1}, Lost{0.95f, 0.2f, 0.2f, 1},
    Alarm{0.85f, 0.08f, 0.1f, 1}, Edge{0.9f, 0.08f, 0.1f, 1};
constexpr Vec2 Middle{0.5f, 0.5f};
constexpr float CardSlides = 210;

class DronePage final : public DevicePage {
public:
    explicit DronePage(DeviceShell& shell) : DevicePage(shell), drone(life.Drone()), camera(life.Camera()) {}

    Ground On() const override { return Ground::Night; }
    bool Lying() const override { return drone && drone->Airborne(); }
    bool FillsScreen() const override { return Lying() && full; }

    void Draw(Ui::Box& on, float w, float h) override
    {
        ui.Panel(on, "Drone background", {0, 0, w, h}, Black);
        if (!drone || !camera) return;
        if (!drone->Airborne()) return full = false, LaunchCard(on, w);
        const float wide = std::min(w, h * 16 / 9);
        live = ui.Picture(on, camera->Preview(), {(w - wide) / 2, 0, wide, h});
        Telemetry(on, w);
        Buttons(on, w, h);
        Sticks(on, w, h);
        Warning(on, w, h);
        Frame();
    }

    void Frame() override
    {
        if (!Lying() || !line) return;
        using Phase = DroneFlight::Phase;
        const auto whole = [](float metres) { return std::to_string(int(std::nearbyint(metres))); };
        const char* doing = drone->State() == Phase::Launching   ? "   TAKE-OFF"
                            : drone->State() == Phase::Returning ? "   RETURNING"
                                                                 : "";
        live->texture = camera->Preview();
        badge.Show(*camera);
        shutter->sprite = life.art->Icon(camera->Recording() ? "drone-btn-stop" : "drone-btn-rec");
        line->text = "H " + whole(drone->Height()) + " m    D " + whole(drone->Distance()) + " / " +
                     whole(DroneFlight::MaxRange) + " m" + doing;
        signal->colour = drone->OutOfRange() ? Lost : drone->Warning() ? Weak : Good;
        ShowWarning();
    }

private:
    void LaunchCard(Ui::Box& on, float w)
    {
        const auto metres = [](float limit) { return std::to_string(int(limit)) + " m"; };
        const std::string help =
            "Launch the drone from your hand, then fly it with the two sticks.\n\nLeft stick: up, down and turn.\n"
            "Right stick: forward, back and sideways.\n\nRange " +
            metres(DroneFlight::MaxRange) + "   Height " + metres(DroneFlight::MaxHeight);
        ui.Text(on, "DRONE", {20, 22, w - 40, 38}, {25, White, true});
        ui.Text(on, help, {20, 74, w - 40, 220}, {16, Colour{0.8f, 0.85f, 0.9f, 1}, false, {0, 1}});
        ui.Button(
            on, "Launch drone", {20, 310, w - 40, 64},
            [this] {
                if (drone->Launch()) shell.Render();
            },
            LaunchGreen);
        ui.Text(on, "Fly outdoors. Step out of the vehicle first.", {20, 388, w - 40, 44},
                {14, Colour{0.62f, 0.67f, 0.72f, 1}, false, {0, 1}});
    }

    void Telemetry(Ui::Box& on, float w)
    {
        const float wide = std::min(0.42f * w, 300.f);
        ui.Panel(on, "Telemetry", {8, 6, wide, 30}, Glass, DeviceUI::Rounded);
        signal = ui.Panel(on, "Signal", {16, 13, 16, 16}, Good, 8);
        line = ui.Text(on, "", {40, 6, wide - 36, 30}, {13, White, true, {0, 0.5f}, 10});
        badge.Build(ui, on, w / 2 - RecordingBadge::Width / 2, 8);
    }

    Ui::Picture& Sign(Ui::Box& on, const char* name, const char* art, float x, float y, float size)
    {
        auto& sign = ui.Icon(on, art, x, y, size, White);
        sign.object.name = name;
        sign.touchable = true;
        return sign;
    }

    Ui::Button& ImageButton(Ui::Box& on, const char* name, const char* art, float x, float y, float size,
                            DeviceUI::Action click)
    {
        auto& sign = Sign(on, name, art, x, y, size);
        auto& button = sign.box.Add<Ui::Button>();
        button.target = &sign;
        button.tints.highlighted = White;
        button.tints.pressed = {0.72f, 0.76f, 0.82f, 1};
        button.clicked = [this, click = std::move(click)] {
            ui.Click();
            if (click) click();
        };
        return button;
    }

    void Buttons(Ui::Box& on, float w, float h)
    {
        const float small = std::clamp(0.11f * h, 34.f, 44.f), large = std::clamp(0.15f * h, 44.f, 62.f);
        const float x = w - large - 10, y = small + 18, low = h - small - 24;
        ImageButton(on, "Full screen", full ? "drone-btn-small" : "drone-btn-full", w - small - 8, 6, small,
                    [this] { full = !full, shell.Render(); });
        ImageButton(on, "Return home", "drone-btn-home", w - 2 * small - 16, 6, small, [this] { drone->Recall(); });
        ImageButton(on, "Take photo", "drone-btn-photo", x, y, large, [this] { Record(true); });
        auto& record =
            ImageButton(on, "Record video", "drone-btn-rec", x, y + large + 10, large, [this] { Record(false); });
        shutter = record.object.Get<Ui::Picture>();
        const auto tilt = [&](const char* name, const char* art, float at, float way) {
            ImageButton(on, name, art, at, low, small, {}).box.Add<HeldDown>().held = [this, way](float held) {
                drone->Tilt = way * held;
            };
        };
        drone->Tilt = 0;    // whoever held a button holds it no more
        tilt("Camera up", "drone-btn-tiltup", w / 2 - small - 5, -1);
        tilt("Camera down", "drone-btn-tiltdown", w / 2 + 5, 1);
        ui.Text(on, "CAMERA", {w / 2 - 60, h - 20, 120, 16}, {shell.LargeLetters() ? 13.f : 11.f, Faint, true, Middle});
    }

    void Sticks(Ui::Box& on, float w, float h)
    {
        const float size = std::clamp(0.4f * h, 110.f, 175.f), y = h - size - 22;
        const auto add = [&](const char* name, const char* art, const char* label, float x, Vec2 DroneFlight::*input) {
            auto& base = Sign(on, name, art, x, y, size);
            auto& knob = ui.Icon(base.box, "drone-stick-thumb", 0, 0, 0.36f * size, White);
            knob.box.Pin(Middle, {}, {0.36f * size, 0.36f * size});
            auto& stick = base.box.Add<RemoteStick>();
            stick.knob = knob.box;
            stick.steer = [this, input](Vec2 to) { (*drone).*input = to; };
            stick.steer({});
            const bool isLong = x < w / 2;    // on a small phone it needs more than the stick's width
            ui.Text(on, label, {isLong ? x : x - size / 2, h - 20, 2 * size, 16},
                    {shell.LargeLetters() ? 13.f : 11.f, Faint, true, {isLong ? 0 : 0.5f, 0.5f}});
        };
        add("Height and turn stick", "drone-stick-left", "UP / DOWN · TURN", 12, &DroneFlight::Lift);
        add("Move stick", "drone-stick-right", "MOVE", w - size - 12, &DroneFlight::Move);
    }

    void Warning(Ui::Box& on, float w, float h)
    {
        const float small = std::clamp(0.11f * h, 34.f, 44.f), large = std::clamp(0.15f * h, 44.f, 62.f);
        edge = ui.Panel(on, "Range edge", {w - 14, 0, 14, h}, Engine::Faded(Edge, 0));
        card = ui.Panel(on, "Range warning", {w - large - 210, small + 18, 188, 58}, Alarm, DeviceUI::Rounded);
        warning = ui.Text(card->box, "OUT OF RANGE", {10, 4, 168, 50}, {14, White, true, Middle});
        rests = card->box.position;
        warned = 0;
    }

    void ShowWarning()
    {
        const auto& clock = life.Clock();
        const bool out = drone->OutOfRange();
        warned = Engine::Towards(warned, drone->Warning() ? 1 : 0, 5 * clock.UnscaledDelta());
        const float pulse = 0.75f + 0.25f * float(std::sin(8 * clock.Unscaled()));
        edge->colour = Engine::Faded(Edge, pulse * warned * (out ? 0.85f : 0.45f));
        card->object.SetActive(warned > 0.01f);
        card->box.position = rests + Vec2{(1 - warned) * CardSlides, 0};
        card->colour = Engine::Faded(Alarm, pulse * (out ? 0.95f : 0.78f));
        warning->text = out ? "OUT OF RANGE\nFly back" : "SIGNAL WEAK\nNear range limit";
    }

    void Record(bool photo)
    {
        if (camera->Recording()) camera->StopRecording();
        else camera->StartRecording(photo);
    }

    const Ref<DroneFlight> drone;
    const Ref<VlogCamera> camera;
    bool full = false;    // it has the whole screen
    Ref<Ui::TextureView> live;
    Ref<Ui::Label> line, warning;
    Ref<Ui::Picture> signal, shutter, edge, card;
    RecordingBadge badge;
    Vec2 rests;    // the card
    float warned = 0;
};

const DevicePage::Of<DronePage> page("Drone");

}

}
