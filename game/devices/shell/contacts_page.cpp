#include "game/devices/shell/device_page.h"

namespace KelboGame::Devices {

namespace {

class ContactsPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float h) override
    {
        shell.Header(on, "Contacts", w);
        ui.Button(
            on, "Dial pad", {w - 62, 20, 42, 36}, [this] { state.OpenApp("Dialer", true); }, CallGreen, "phone");
        Ui::Box& list = ui.Scroll(on, "Contacts list", {18, 89, w - 36, h - 190});
        Roadside(list, w);
        for (const DeviceContact& contact : data.contacts) Row(list, w, contact);

        if (!data.calls.empty()) {
            const std::string last = "Last call: " + data.calls[0].name + "  " + data.calls[0].result;
            ui.Text(on, last, {20, h - 91, w - 40, 28}, {14, ui.Muted, false, {0, 0.5f}, 11}).wraps = false;
        }
        ui.Button(on, "Add contact", {20, h - 55, w - 40, 40}, [this] { state.OpenApp("Dialer", true); });
    }

    void Roadside(Ui::Box& list, float w)
    {
        Ui::Box& row = ui.Row(list, "Roadside assistance", w - 36, 76);
        ui.Icon(row, "wrench", 8, 22, 28, Legible(ui.Accent));
        ui.Text(row, "Roadside", {52, 8, w - 158, 28}, {18, {}, true});
        ui.Text(row, "Vehicle recovery", {52, 38, w - 158, 22}, {13, ui.Muted});
        ui.Button(
            row, "Call recovery", {w - 94, 17, 44, 42}, [this] { state.OpenApp("Roadside", true); }, CallGreen,
            "phone");
    }

    void Row(Ui::Box& list, float w, const DeviceContact& contact)
    {
        Ui::Box& row = ui.Row(list, contact.name, w - 36, 69);
        ui.Icon(row, "user-round", 8, 18, 30, Legible(ui.Accent));
        ui.Text(row, contact.name, {52, 2, w - 158, 35}, {19, {}, true, {0, 0.5f}, 16}).wraps = false;
        ui.Text(row, contact.number, {52, 35, w - 158, 22}, {14, ui.Muted, false, {0, 0.5f}, 11}).wraps = false;
        ui.Button(
            row, "Call " + contact.name, {w - 94, 13, 44, 42}, [this, name = contact.name] { state.Call(name); },
            CallGreen, "phone");
    }
};

const DevicePage::Of<ContactsPage> page("Contacts");

}

}
