#pragma once

#include "game/family/speech/family_speech_track.h"

#include <span>
#include <string_view>

/// What the lips do while a voice made on the spot says a text.
namespace KelboGame::Family::FamilyVisemeTrack {

FamilySpeechTrack Build(std::string_view text, std::span<const float> samples, int rate);

struct Entry {
    std::uint8_t shape = 0;    // 'A' to 'H'; 0: a pause
    float weight = 0;          // share of the time
};
void Classify(char16_t letter, std::vector<Entry>& entries);    // adds none, one or two

}
