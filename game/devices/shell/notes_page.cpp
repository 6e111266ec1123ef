#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

constexpr const char* Hint = "Write a note...";
constexpr float Wide = 600;

/// One text on the phone, another one on the laptop.
class NotesPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float h) override
    {
        if (w > Wide) return DrawFile(on, w, h);
        shell.Header(on, "Notes", w);
        Write(on, data.notes, {20, 91, w - 40, h - 173});
        ui.Button(on, "Save", {20, h - 63, w - 40, 43}, [this] { Save(); });
    }

    void DrawFile(Ui::Box& on, float w, float h)
    {
        ui.Text(on, "Untitled.txt", {20, 3, w - 90, 42}, {16, ui.Muted});
        ui.Symbol(
            on, "Save note", "save", {w - 58, 3, 40, 38}, [this] { Save(); }, ui.Ink);
        Write(on, data.laptopNotes, {12, 48, w - 24, h - 87});
        ui.Text(on, "Plain text  |  UTF-8", {20, h - 33, w - 40, 28}, {13, ui.Muted});
    }

    void Write(Ui::Box& on, std::string& note, const DeviceUI::Place& place)
    {
        shell.Input(
            on, Hint, note, place, [&note](const std::string& text) { note = text; }, true);
    }

    void Save()
    {
        if (state.SaveSettings()) state.Notify("Note saved");
    }
};

const DevicePage::Of<NotesPage> page("Notes");

}

}
