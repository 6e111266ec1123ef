#pragma once

#include "engine/audio/clip.h"
#include "engine/core/component.h"
#include "game/family/speech/family_speech_track.h"

#include <functional>

namespace KelboGame::Family {

/// Gets what was asked for, once; no clip when it failed.
using SpeechDone = std::function<void(Engine::Asset<Engine::Audio::Clip> clip, FamilySpeechTrack track)>;

/// Speaks with a trained voice.
class FamilyNeuralTts : public Engine::Component {
public:
    virtual bool Knows(const std::string& actorId) const = 0;
    virtual bool Request(const std::string& actorId, const std::string& text, float rate, SpeechDone done) = 0;
};

/// Speaks Devanagari texts with the device's voice.
class FamilyHindiTts : public Engine::Component {
public:
    virtual bool Request(const std::string& text, float pitch, float rate, SpeechDone done) = 0;    // false: not now
};

}
