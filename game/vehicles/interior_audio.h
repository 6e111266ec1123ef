#pragma once

namespace Engine::Audio {
class Sound;
}

namespace KelboGame::Vehicles {

/// How much of the street's sounds one hears where the player is. A component.
class InteriorAudio {
public:
    virtual ~InteriorAudio() = default;
    virtual float ExteriorGain() const = 0;                        // 1 in the open
    virtual float ExteriorCutoff() const = 0;                      // Hz
    virtual void Filter(Engine::Audio::Sound& sound) const = 0;    // walls swallow the high tones
};

}
