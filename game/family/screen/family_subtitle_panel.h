#pragma once

#include "game/ui/device_ui.h"

#include <array>

namespace KelboGame::Family {

/// A line that is said outside of a conversation, and on drives the answers to it.
class FamilySubtitlePanel {
public:
    static constexpr int MostReplies = 3;

    void Build(DeviceUI& kit, Engine::Ui::Box& safe, std::function<void(int)> choose);
    void Say(std::string_view who, std::string_view what);
    void Show(bool on) { panel->object.SetActive(on); }
    bool Shows() const { return panel && panel->object.IsActive(); }

    Engine::Ui::Box& Box() { return *panel; }
    float Layout(Engine::Ui::Box& safe);                           // gives its width
    void Indent(float left, float right);                          // the text, for what stands beside it
    void Stand(float height, float fromBelow, float aside = 0);    // from the middle
    void LayoutReplies(float width, bool show, int count);
    void Suggest(int reply);        // -1: none
    void PressByKeys(int count);    // 1 to 3, as long as one can read what they answer

    std::array<Engine::Ref<Engine::Ui::Button>, MostReplies> replies;
    std::array<Engine::Ref<Engine::Ui::Label>, MostReplies> replyLabels;

private:
    Engine::Ref<Engine::Ui::Box> panel;
    Engine::Ref<Engine::Ui::Label> speaker, line;
    float width = 0, left = 0, right = 0;
};

}
