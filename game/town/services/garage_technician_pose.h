#pragma once

#include "engine/audio/sound.h"
#include "game/town/services/handle.h"

namespace KelboGame::Town {

/// A mechanic at work on a car's flank: his left hand rests on it, the right one hammers or polishes. It stands beside his
/// figure and runs on real time.
class GarageTechnicianPose final : public Engine::Component {
public:
    enum class Work { Hammering, Polishing };

    // set in the scene
    Work work = Work::Hammering;
    Engine::Ref<Engine::Object> tool;    // in his right hand, as its model stands

    /// He stands where he shall work, and faces it. `on`: the metal, with z into it.
    void Configure(const Engine::Place& on);

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Created() override;
    void Pose(int layer) override;
    void LateFrame() override;

private:
    Engine::Place OnMetal(Engine::Vec3 own, Engine::Vec3 fingers) const;    // a hand that lies flat there
    void Hammer(float time);
    void Polish(float time);

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Engine::Audio::Sound> sound;    // of a blow; none: he works in silence
    int blows = 0;
    Engine::Place metal;
    Engine::Place feet[2];    // by Side
    double started = 0;       // real time
    bool configured = false;
    Handle handle;

public:
    FIELDS(GarageTechnicianPose, work, tool)
};

}
