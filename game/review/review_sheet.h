#pragma once

#include "game/ui/device_ui.h"

#include <optional>

namespace KelboGame::Review {

/// What the panels of all review scenes are made of: keys to press and plates with a text, beside the notch.
class ReviewSheet {
public:
    using Place = DeviceUI::Place;
    using Key = Engine::Ref<Engine::Ui::Button>;
    struct Plate {
        Engine::Ref<Engine::Ui::Box> box;
        Engine::Ref<Engine::Ui::Label> text;

        void Write(const std::string& shown);    // an empty one hides it
        void Widen(float width);
    };

    void Lay(Engine::Object& on);    // first
    bool Lies() const { return bool(canvas); }
    void Fit(float pixelsPerUnit);    // instead of the usual size

    Key AddKey(const char* name, const Place& place, std::function<void()> does);
    Plate AddPlate(const char* name, const Place& place);
    void ShowKeys(bool on) { keys->object.SetActive(on); }
    static void Name(const Key& key, const char* name) { DeviceUI::LabelOf(*key).text = name; }
    static void Grey(const Key& key, bool grey);

private:
    std::optional<DeviceUI> kit;
    Engine::Ref<Engine::Ui::Canvas> canvas;
    Engine::Ref<Engine::Ui::Box> safe, keys;
};

}
