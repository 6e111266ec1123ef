#pragma once

#include "engine/ui/pointers.h"
#include "game/challenges/balls/sports_swipe_guide.h"

#include <functional>

namespace KelboGame::Challenges {

/// The surface on which he swipes: upwards, as slanted as he aims, as long as the shot is strong, bent as it shall
/// swerve.
class ActivitySwipe final : public Engine::Component, public Engine::Ui::PressHandler, public Engine::Ui::DragHandler {
public:
    // set by the game that it is for
    std::function<bool()> mayShoot;
    std::function<void(const Shot&)> aims;      // while the finger moves
    std::function<void(const Shot&)> shoots;    // once it lifts
    Engine::Ref<SportsSwipeGuide> guide;
    Engine::Ref<Engine::Object> hint;    // says how to shoot, below the swipe that is shown to him
    bool knows = false;                  // he has done it: neither is shown

    static constexpr Engine::Vec2 ShownFrom{0.75f, 0.2f}, ShownTo{0.75f, 0.504f};    // shares of the screen

    const std::optional<Shot>& Asked() const { return asked; }    // by a finger that is still down

    void Pressed(const Engine::Ui::Pointer& finger) override;
    void Released(const Engine::Ui::Pointer& finger) override;
    void Cancelled(const Engine::Ui::Pointer& finger) override;
    void MayDrag(Engine::Ui::Pointer& finger) override { finger.threshold = false; }
    bool Drags(const Engine::Ui::Pointer&) const override { return swipe.has_value(); }
    void Dragged(const Engine::Ui::Pointer& finger) override;
    void Frame() override;
    void Disabled() override { Drop(); }

private:
    struct Swipe {
        int finger;
        Engine::Vec2 origin, screen;    // pixels
        double began;                   // unscaled
    };
    bool Holds() const;    // it may still become a shot
    std::optional<Shot> Follow(Engine::Vec2 at);
    void Drop();
    void Demonstrate();

    std::optional<Swipe> swipe;
    std::optional<Shot> asked;
    SportsSwipePath path;
    double idleSince = 0;    // unscaled; he could shoot, and doesn't

public:
    FIELDS(ActivitySwipe)
};

}
