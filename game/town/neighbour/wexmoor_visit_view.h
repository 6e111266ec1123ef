#pragma once

#include "engine/ui/control.h"
#include "engine/ui/groups.h"
#include "game/ui/device_ui.h"

namespace KelboGame::Environment {

/// The card of a neighbour: it offers a call, and says that he can't be visited yet.
class WexmoorVisitView {
public:
    using Action = std::function<void()>;
    WexmoorVisitView(Engine::Object& owner, const std::string& portrait, Action call, Action dismiss);

    void Present(bool visible, bool notice);
    void Tick(float seconds, bool driving);
    void HideImmediately();
    bool Visible() const { return target; }

private:
    using Box = Engine::Ui::Box;
    using Place = DeviceUI::Place;
    void BuildOffer(const Action& call);
    void BuildNotice(const Action& dismiss);
    Box& Group(const char* name);
    void Tag(Box& parent, const char* text);
    Engine::Ui::Button& Button(Box& parent, const char* name, const Place& place, const Engine::Colour& colour,
                               const Action& click);
    void Fit(bool driving);
    void Catch();    // or let go of the pointer

    DeviceUI kit;
    Engine::Ref<Box> safe, card, offer, development;
    Engine::Ref<Engine::Ui::Fade> appearance;
    Engine::Ref<Engine::Ui::Button> callButton, closeButton, gotIt;
    float reveal = 0, contentTime = 0;    // 0 to 1; seconds
    float horizontalOffset = 0, topOffset = 24;
    bool target = false, isNotice = false;
};

}
