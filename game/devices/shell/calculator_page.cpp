#include "game/devices/shell/calculator.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr const char* Keys[] = {"C", "+/-", "%", "/", "7", "8", "9", "*", "4", "5",
                                "6", "-",   "1", "2", "3", "+", "0", ".", "<", "="};
constexpr Colour KeyColour{0.31f, 0.36f, 0.43f, 1};
constexpr float Wide = 274;    // the keys together

class CalculatorPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float) override
    {
        const float left = (w - Wide) / 2;
        shell.Header(on, "Calculator", w);
        display = ui.Text(on, calculator.Display(), {left, 88, Wide, 65}, {38, {}, true, {1, 0.5f}, 30});
        display->wraps = false;
        for (int i = 0; const char* key : Keys) {
            const DeviceUI::Place place{left + 70 * float(i % 4), 174 + 65 * float(i / 4), 64, 56};
            const auto press = [this, key] {
                calculator.Press(key);
                display->text = calculator.Display();
            };
            ui.Button(on, key, place, press, *key == '=' ? ui.Accent : KeyColour);
            i++;
        }
    }

    Calculator calculator;
    Ref<Ui::Label> display;
};

const DevicePage::Of<CalculatorPage> page("Calculator");

}

}
