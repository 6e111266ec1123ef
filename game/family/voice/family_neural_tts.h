#pragma once

#include "game/family/voice/family_hindi_tts.h"

#include <map>
#include <optional>
#include <set>

namespace KelboGame::Family {

/// A trained voice for members, tried before the device's. None comes with the game yet.
class FamilyNeuralTts : public Engine::Component {
public:
    static FamilyNeuralTts* ForSpeaker(Engine::World& world, const std::string& actorId);    // none: the device speaks
    static FamilyNeuralTts& Ensure(Engine::World& world);                                    // kept by all scenes

    virtual bool Has(const std::string& actorId) const { return ready && speakers.contains(actorId); }
    virtual bool Request(const std::string&, const std::string&, float, SpeechDone) { return false; }
    /// The same once it is prepared. Called back without a clip when it can't speak.
    Engine::Sequence RequestWhenReady(std::string actorId, std::string text, float rate, SpeechDone done);

    void Started() override { preparing = false; }

    // What such voices need before and after.
    static std::string Clean(std::string_view text);       // as they read it best
    static void ReadPackInfo(const std::string& build);    // what the pack holds; only once
    static std::vector<float> Polish(const std::vector<float>& samples,
                                     int rate);    // trimmed, quiet in pauses, as loud as others
    static void Brighten(std::vector<float>& samples, int rate, float gainDb);    // above 3 kHz

    static inline float gateFloor = 0, trebleDb = 0;
    static inline std::map<std::string, std::string> fixes;    // words that they read wrongly
    static inline std::string packVersion;
    static inline std::optional<std::set<std::string>> packSpeakers;    // in small letters

protected:
    bool ready = false, preparing = true;
    std::set<std::string> speakers;
};

}
