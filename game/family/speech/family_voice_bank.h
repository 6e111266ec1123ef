#pragma once

#include "engine/audio/clip.h"
#include "game/family/speech/family_speech_track.h"

#include <map>

namespace KelboGame::Family {

/// A line as it was recorded.
struct FamilyVoiceLine {
    std::string id, subtitle;    // exactly what is said, by which it is found
    Engine::Asset<Engine::Audio::Clip> clip;
    float volume = 1;
    FamilySpeechTrack speech;             // without cues the mouth rests
    bool releaseAfterPlayback = false;    // gives back the memory of its sound
    bool celebrationAside = false;        // fits the festival's gathering too

    FIELDS(FamilyVoiceLine, id, subtitle, clip, volume, speech, releaseAfterPlayback, celebrationAside)
};

/// All recorded lines of one speaker. Assets "voices/<id>", which are made on the player's machine.
struct FamilyVoiceBank {
    std::string actorId, sourceNotes;
    std::vector<FamilyVoiceLine> lines;

    static Engine::Asset<FamilyVoiceBank> Made(const std::string& speakerId);    // none while there are no voices

    const FamilyVoiceLine* Find(std::string_view speakerId, std::string_view subtitle) const;

    /// Which of several lines to say: the next one from the cursor on that has a recording, else the next one at all;
    /// -1 when all are blank. The caller's cursor goes on behind it.
    static int SelectVariant(const FamilyVoiceBank* bank, std::string_view speakerId,
                             const std::vector<std::string>& variants, int cursor);

    void Check();    // when it is loaded

    FIELDS(FamilyVoiceBank, actorId, sourceNotes, lines)

private:
    std::map<std::string, std::size_t, std::less<>> bySubtitle;    // the first of equal ones
};

}
