#include "game/devices/shell/device_page.h"
#include "game/ui/credits.h"

namespace KelboGame::Devices {

namespace {

class CreditsPage final : public DevicePage {
    using DevicePage::DevicePage;

    void Draw(Ui::Box& on, float w, float h) override
    {
        shell.Header(on, "Asset credits", w);
        ui.Text(on, Credits, {20, 100, w - 40, h - 130}, {17, {}, false, {0, 1}});
    }
};

const DevicePage::Of<CreditsPage> page("Credits");

}

}
