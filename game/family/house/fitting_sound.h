#pragma once

#include "engine/audio/sound.h"
#include "engine/maths/rotation.h"

namespace KelboGame::House {

/// The sound beside it is heard while something moves: a lift, curtains, a door.
class FittingSound final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> part;            // moves in its parent
    Engine::Asset<Engine::Audio::Clip> stops;    // when it comes to rest; may be none

    static constexpr int Order = 150;    // after all fittings
    static constexpr bool OnePerObject = true;
    void Started() override;
    void LateFrame() override;

private:
    bool Moves();

    Engine::Ref<Engine::Audio::Sound> sound;
    Engine::Vec3 position;    // of the part, a frame ago
    Engine::Quat rotation;
    float volume = 0;    // as the scene has it
    float moves = 0;     // share of that

public:
    FIELDS(FittingSound, part, stops)
};

}
