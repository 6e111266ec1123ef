#include "engine/data/dates.h"
#include "game/base/day_light.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

using Mode = TimeOfDayMode;

namespace {

constexpr const char *Help = "Auto follows your real device clock.\nDay / Night keeps your chosen time.\n"
                             "Sunrise and sunset use local-time hours.",
                     *Busy = "Please wait for the time change to finish.";
constexpr Colour Dusk{0.055f, 0.09f, 0.17f, 1}, Sky{0.1f, 0.18f, 0.31f, 1}, Bright{0.94f, 0.96f, 1, 1};
constexpr Colour Heading{0.6f, 0.74f, 0.93f, 1}, Soft{0.75f, 0.84f, 0.97f, 1}, Sunny{1, 0.8f, 0.42f, 1};
constexpr Vec2 Middle{0.5f, 0.5f};

std::string Time(int minutes)
{
    return Engine::Dates::Show(std::int64_t(minutes) * 60 * Engine::Dates::Second, "HH:mm");
}

/// The light of the game's world: by the device's clock, or always day or night.
class WeatherPage final : public DevicePage {
    using DevicePage::DevicePage;

    struct Shown {
        int minute = -1;    // of the day
        bool night = false, busy = false;
        Mode mode = Mode::DeviceTime;
        bool operator==(const Shown&) const = default;
    };
    struct Choice {
        Mode mode;
        Ref<Ui::Button> button;
        Colour colour;
    };

    void Draw(Ui::Box& on, float w, float h) override
    {
        shown = {};
        if (w > 600) ui.Panel(on, "Weather background", {0, 0, w, h}, Dusk);    // the phone is dark all over
        ui.Text(on, "WEATHER", {22, 20, w - 44, 26}, {14, Heading, true});
        ui.Text(on, "Kelbo neighbourhood", {22, 53, w - 44, 34}, {24, Bright, true, {0, 0.5f}, 20});

        const float card = w - 36;
        Ui::Box& sky = ui.Panel(on, "Sky conditions", {18, 100, card, 184}, Sky, DeviceShell::Card).box;
        symbol = ui.Icon(sky, "sun", card / 2 - 28, 15, 56, Sunny);
        clock = ui.Text(sky, "", {0, 79, card, 48}, {36, Bright, true, Middle});
        condition = ui.Text(sky, "", {0, 137, card, 30}, {16, Soft, false, Middle});

        ui.Text(on, "TIME OF DAY", {22, 302, w - 44, 26}, {13, Heading, true});
        Choices(on, w);
        ui.Text(on, Help, {8, 482, w - 16, 92}, {13, Colour{0.69f, 0.77f, 0.89f, 1}, false, Middle, 12});
        Waiting(on, w, h);
        Frame();
    }

    Ground On() const override { return Ground::Night; }
    Colour Night() const override { return Dusk; }

    void Choices(Ui::Box& on, float w)
    {
        choices.clear();
        const auto add = [&](const char* name, Mode mode, const DeviceUI::Place& place, const Colour& colour) {
            auto& button = ui.Button(
                on, name, place, [this, mode] { Choose(mode); }, colour);
            choices.push_back({mode, button, colour});
            return Ref(button);
        };
        const float half = (w - 48) / 2;
        add("Auto - Device time", Mode::DeviceTime, {18, 342, w - 36, 58}, {0.14f, 0.43f, 0.4f, 1});
        const auto day = add("Day", Mode::Day, {18, 416, half, 58}, {0.94f, 0.7f, 0.32f, 1});
        const auto night = add("Night", Mode::Night, {half + 30, 416, half, 58}, {0.2f, 0.3f, 0.51f, 1});
        for (const auto& button : {day, night})    // beside its sign
            DeviceUI::LabelOf(*button).box.Pin({0, 1}, {40, 0}, {half - 52, 58});
        ui.Icon(day->box, "sun", 12, 17, 24, Colour{0.17f, 0.15f, 0.12f, 1});
        ui.Icon(night->box, "moon", 12, 17, 24, Bright);
    }

    void Waiting(Ui::Box& on, float w, float h)
    {
        auto& back = ui.Panel(on, "Device clock input shield", {0, 0, w, h}, {0.015f, 0.025f, 0.04f, 0.73f});
        back.touchable = true;
        shield = back.box;
        const float width = w - 36;
        card = ui.Panel(*shield, "Device time sync", {18, 178, width, 198}, {0.1f, 0.17f, 0.27f, 1}, DeviceShell::Card)
                   .box;
        card->MovePivot(Middle);
        ui.Icon(*card, "sun", width / 2 - 20, 19, 40, Sunny);
        ui.Text(*card, "Getting your\ndevice time...", {16, 73, width - 32, 55}, {20, Bright, true, Middle});
        localClock = ui.Text(*card, "Local clock", {16, 143, width - 32, 32},
                             {15, Colour{0.63f, 0.84f, 0.81f, 1}, false, Middle});
    }

    void Choose(Mode mode)
    {
        DayLight* light = DayLight::Instance.Get();
        if (!light || !light->RequestMode(mode)) state.Notify(Busy);
    }

    void Frame() override
    {
        const DayLight* light = DayLight::Instance.Get();
        const bool fetches = light && light->GettingDeviceTime();
        shield->object.SetActive(fetches);
        if (fetches) {
            localClock->text = "Local clock  " + Engine::Dates::Show(Engine::Dates::Local(), "HH:mm");
            const float breath = 0.98f + 0.02f * float(std::sin(7 * life.Clock().Unscaled()));
            card->scale = Vec2{breath, breath};
        }
        const Shown now{light ? int(light->Hour() * 60) : 0, light && light->NightAmount() > 0.5f,
                        !light || !light->Ready() || light->Transitioning(), light ? light->Mode() : Mode::DeviceTime};
        if (now == shown) return;
        shown = now;
        Tell();
    }

    void Tell()
    {
        const int hour = shown.minute / 60;
        const std::string sky = shown.night               ? "Moonlit night"
                                : hour >= 17              ? "Evening"
                                : shown.minute < 6.5 * 60 ? "Sunrise"
                                                          : "Daylight";
        clock->text = Time(shown.minute);
        condition->text =
            shown.busy ? "Changing the sky..." : (shown.mode == Mode::DeviceTime ? "Real time - " : "Manual - ") + sky;
        symbol->sprite = life.art->Icon(shown.night ? "moon" : "sun");
        for (const Choice& choice : choices) {
            choice.button->SetUsable(!shown.busy);
            const float lighter = choice.mode == shown.mode ? 0.2f : 0;
            choice.button->box.Get<Ui::Picture>()->colour = Lerp(choice.colour, White, lighter);
        }
    }

    Shown shown;
    Ref<Ui::Picture> symbol;
    Ref<Ui::Label> clock, condition, localClock;
    Ref<Ui::Box> shield, card;
    std::vector<Choice> choices;
};

const DevicePage::Of<WeatherPage> page("Weather");

}

}
