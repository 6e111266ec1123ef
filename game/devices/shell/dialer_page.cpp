#include "engine/platform/clipboard.h"
#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr std::string_view Keys = "123456789*0#";
constexpr Colour KeyColour{0.28f, 0.33f, 0.41f, 1};
constexpr std::size_t LongestNumber = 20;    // by keys

class DialerPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float) override
    {
        const float a = std::min(w - 40, 274.f), left = (w - a) / 2;
        shell.Header(on, "Phone", w);
        field = shell.Input(on, "Number", number, {left, 88, a - 54, 46},
                            [this](const std::string& typed) { number = typed; });
        field->wholeNumber = true;
        const DeviceUI::Place paste{left + a - 46, 88, 46, 46};
        ui.Panel(on, "Paste surface", paste, ui.Surface, DeviceUI::Rounded);
        ui.Symbol(
            on, "Paste code", "clipboard-paste", paste, [this] { Paste(); }, ui.Muted);
        Pad(on, left);

        contact = shell.Input(on, "Contact name", "", {left, 458, a, 42});
        ui.Button(on, "Save contact", {left, 514, a, 40}, [this] { state.SaveContact(contact->text(), number); });
    }

    /// By a key. Another thumb may be on the next one: nothing is drawn anew.
    void Dial(std::string dialled)
    {
        number = std::move(dialled);
        field->text = number;
        contact->text = std::string();    // this number is somebody else's
    }

    void Pad(Ui::Box& on, float left)
    {
        for (std::size_t i = 0; i < Keys.size(); i++) {
            const DeviceUI::Place place{left + 91 * float(i % 3), 151 + 60 * float(i / 3), 84, 52};
            const auto press = [this, key = Keys[i]] { Dial(number.size() < LongestNumber ? number + key : number); };
            ui.Button(on, Keys.substr(i, 1), place, press, KeyColour);
        }
        ui.Button(
            on, "Call", {left + 98, 399, 76, 42}, [this] { state.Dial(number); }, CallGreen, "phone");
        const auto erase = [this] { Dial(number.substr(0, number.size() - !number.empty())); };
        ui.Button(on, "Backspace", {left + 210, 399, 62, 42}, erase, {}, "arrow-left");
    }

    void Paste()
    {
        const std::string code = VehicleCodeServer::CodeIn(Engine::Platform::Clipboard::Text());
        if (code.empty()) return state.Notify("Copy an 8-digit code from Codewren first.");
        number = code;
        field->text = code;
        state.Notify("Code pasted.");
    }

    std::string number;    // as typed
    Ref<Ui::Field> field, contact;
};

const DevicePage::Of<DialerPage> page("Dialer");

}

}
