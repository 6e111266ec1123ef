#pragma once

#include "game/ui/device_ui.h"

namespace KelboGame::Family {

class FamilyNpc;

/// What the player can ask of a member: to talk, to walk along, to take a break, to go home.
class FamilyMemberCard {
public:
    struct Actions {
        std::function<void()> close, talk, follow, takeBreak, goHome, longDrive;
    };
    void Build(DeviceUI& kit, Engine::Ui::Box& safe, const Actions& actions);

    void Show(const FamilyNpc* member);    // none: hidden
    void Fit(float width, float below);    // shrinks on narrow screens, and leaves free what is below

    Engine::Vec2 Corner() const;    // the upper right one

    struct Offer {
        bool talk = false, follow = false, takeBreak = false, longDrive = false, driving = false;
    };
    void Refresh(const FamilyNpc& member, const Offer& offer);
    void SetHint(std::string_view text) { hint->text = text; }

private:
    Engine::Ref<Engine::Ui::Box> card;
    Engine::Ref<Engine::Ui::Label> name, status, hint, driveLabel;
    Engine::Ref<Engine::Ui::Button> talk, follow, takeBreak, longDrive;
};

}
