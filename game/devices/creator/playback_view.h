#pragma once

#include "engine/ui/picture.h"
#include "game/ui/device_ui.h"

namespace KelboGame::Devices {

class ClipPlayer;
class DeviceShell;

/// The clip that is watched, with its slider, time and button. It follows the player of clips by itself.
class PlaybackView final : public Engine::Component {
public:
    struct Places {
        DeviceUI::Place picture, seek, time, button;
    };
    static void Add(Ui::Box& on, DeviceShell& shell, const Places& places);

    void Frame() override;

private:
    ClipPlayer* clips = nullptr;
    DeviceUI* ui = nullptr;
    Ref<Ui::TextureView> picture;
    Ref<Ui::Slider> seek;
    Ref<Ui::Label> time;
    Ref<Ui::Picture> sign;    // of the button
    bool playing = false;     // as the sign tells
};

}
