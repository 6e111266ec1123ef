#pragma once

#include "engine/animation/figure.h"
#include "engine/audio/sound.h"
#include "engine/particles/line.h"
#include "engine/render/light.h"

namespace KelboGame::Festival {

/// A lighter with a long nozzle. While somebody has it in hand, his right one closes round it. Its origin is the middle of
/// the grip, z the nozzle's way.
class HeldLighter final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Particles::Line> flame;    // below it, as is its light
    Engine::Ref<Engine::Render::Light> shine;
    Engine::Ref<Engine::Audio::Sound> click;

    void Take(Engine::Animation::Figure& figure);
    void PutAway();

    /// Where it is when its flame touches this point: the nozzle leads that way, the button looks up.
    Engine::Place Touching(Engine::Vec3 point, Engine::Vec3 way, Engine::Vec3 up) const;
    Engine::Animation::Reach Wrist(const Engine::Place& lighter, float weight) const;    // for the Pose hook
    void Close(float weight) const;                                                      // after the animation

    void Burn(Engine::Vec3 towards);    // in each frame in which it burns
    void GoOut();
    Engine::Vec3 FlameTip() const { return flame->points.back(); }

private:
    Engine::Place InHand() const;    // seen from the bone

    Engine::Ref<Engine::Animation::Figure> holder;

public:
    FIELDS(HeldLighter, flame, shine, click)
};

}
