#pragma once

#include "engine/ui/graphic.h"
#include "engine/ui/pointers.h"
#include "game/challenges/balls/swipe_path.h"

#include <functional>

namespace KelboGame::Challenges {

/// Draws where the finger went: thick at its tip, gone after half a second.
class SportsSwipeGuide final : public Engine::Ui::Graphic {
public:
    void Begin(const SportsSwipePath& drawn);    // which outlives this, or is cleared first
    void Release() { releasedAt = Clock().Unscaled(); }
    void Clear();

    void LateFrame() override;
    void Disabled() override;

private:
    void Fill(Engine::Ui::MeshMaker& mesh) override;

    const SportsSwipePath* path = nullptr;
    std::optional<double> releasedAt;    // unscaled; none: the finger is down
};

/// The surface on which he swipes: upwards, as slanted as he aims, as long as the shot is strong, bent as it shall
/// swerve.
class ActivitySwipe final : public Engine::Component, public Engine::Ui::PressHandler, public Engine::Ui::DragHandler {
public:
    // set by the game that it is for
    std::function<bool()> mayShoot;
    std::function<void(const Shot&)> aims;      // while the finger moves
    std::function<void(const Shot&)> shoots;    // once it lifts
    Engine::Ref<SportsSwipeGuide> guide;

    void Pressed(const Engine::Ui::Pointer& finger) override;
    void Released(const Engine::Ui::Pointer& finger) override;
    void Cancelled(const Engine::Ui::Pointer& finger) override;
    void MayDrag(Engine::Ui::Pointer& finger) override { finger.threshold = false; }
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

    std::optional<Swipe> swipe;
    SportsSwipePath path;

public:
    FIELDS(ActivitySwipe)
};

}
