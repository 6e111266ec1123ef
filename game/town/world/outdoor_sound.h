#pragma once

#include "engine/audio/sound.h"
#include "engine/maths/vector.h"

namespace KelboGame::Vehicles {
class InteriorAudio;
}

namespace KelboGame::Town {

/// The sound beside it belongs to a place outside and to some hours: birds by day, crickets by night. Walls keep it out.
class OutdoorSound final : public Engine::Component {
public:
    Engine::Vec2 hours;    // from and until; may cross midnight; equal ones: always

    static float HeardAt(float hour, Engine::Vec2 hours);    // 0 to 1; it comes and goes within half an hour

    static constexpr int Order = 150;    // after the walls
    static constexpr bool OnePerObject = true;
    void Started() override;
    void LateFrame() override;

private:
    Engine::Ref<Engine::Audio::Sound> sound;
    Engine::Ref<Vehicles::InteriorAudio> walls;
    float volume = 0;    // as the scene has it

public:
    FIELDS(OutdoorSound, hours)
};

}
