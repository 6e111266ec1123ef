#include "game/devices/shell/device_page.h"
#include "game/ui/credits.h"

namespace KelboGame::Devices {

namespace {

class CreditsPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float h) override
    {
        shell.Header(on, "Asset credits", w);
        Ui::Box& list = ui.Scroll(on, "Works", {20, 90, w - 40, h - 100});
        for (const ForeignWork& work : ForeignWorks) {
            Ui::Box& row = ui.Row(list, work.what, w - 40, 0);
            const float below = Paragraph(row, work.what, 0, w - 40, true);
            DeviceUI::SetHeight(row, Paragraph(row, work.whose, below, w - 40, false) + 12);
        }
    }

    float Paragraph(Ui::Box& on, const char* text, float y, float w, bool bold)
    {
        auto& label = ui.Text(on, text, {0, y, w, 0}, {17, {}, bold, {0, 1}});
        const float high = DeviceShell::HeightFor(label, w);
        label.box.extra = Vec2{w, high};
        return y + high;
    }
};

const DevicePage::Of<CreditsPage> page("Credits");

}

}
