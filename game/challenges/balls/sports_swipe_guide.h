#pragma once

#include "engine/ui/graphic.h"
#include "game/challenges/balls/sports_swipe_path.h"

namespace KelboGame::Challenges {

/// Draws where the finger went: thick at its tip, gone after half a second.
class SportsSwipeGuide final : public Engine::Ui::Graphic {
public:
    void Begin(const SportsSwipePath& drawn);    // which outlives this, or is cleared first
    void Release() { releasedAt = Clock().Unscaled(); }
    void Clear();

    int VisiblePathPoints() const;             // that haven't faded yet
    int PreviewPoints() const { return 0; }    // of the shot: a trail is all that it draws

    void LateFrame() override;
    void Disabled() override;

private:
    void Fill(Engine::Ui::MeshMaker& mesh) override;

    const SportsSwipePath* path = nullptr;
    std::optional<double> releasedAt;    // unscaled; none: the finger is down
};

}
