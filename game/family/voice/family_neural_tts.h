#pragma once

#include "game/family/voice/family_hindi_tts.h"

namespace KelboGame::Family {

/// A trained voice for members, tried before the device's. None comes with the game yet.
class FamilyNeuralTts : public Engine::Component {
public:
    static FamilyNeuralTts* ForSpeaker(Engine::World& world, const std::string& actorId);    // none: the device speaks

    virtual bool Has(const std::string& actorId) const = 0;
    virtual bool Request(const std::string& actorId, const std::string& text, float rate, SpeechDone done) = 0;

    // What such voices need before and after.
    static std::string Clean(std::string_view text);    // as they read it best
    static std::vector<float> Polish(const std::vector<float>& samples,
                                     int rate);    // trimmed, quiet in pauses, as loud as others
    static void Brighten(std::vector<float>& samples, int rate, float gainDb);    // above 3 kHz

    static inline float gateFloor = 0, trebleDb = 0;
};

}
