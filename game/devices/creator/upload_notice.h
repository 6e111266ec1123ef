#pragma once

#include "engine/ui/groups.h"

namespace KelboGame::Devices {

class DeviceShell;

/// Tells on the phone's display that a video is online. It outlives the page under it and goes by itself.
class UploadNotice final : public Engine::Component {
public:
    static void Show(DeviceShell& shell);

    void Started() override { begun = world.clock.Unscaled(); }
    void Frame() override;

private:
    double begun = 0;
};

}
