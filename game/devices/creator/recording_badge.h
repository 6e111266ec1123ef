#pragma once

#include "game/ui/device_ui.h"

namespace KelboGame::Devices {

class VlogCamera;

/// The red light over a live picture, with the time that is recorded.
class RecordingBadge {
public:
    void Build(DeviceUI& ui, Ui::Box& on, float x, float y);
    void Show(const VlogCamera& camera);    // in every frame

    static constexpr float Width = 132;

private:
    Ref<Ui::Picture> badge, light;
    Ref<Ui::Label> time;
};

}
