#pragma once

#include "engine/fields.h"

#include <array>
#include <cstdint>
#include <vector>

namespace KelboGame::Family {

/// Open, wide, round and closed; each 0 to 1.
using MouthPose = std::array<float, 4>;

/// A shape of the mouth for some time: a letter from 'A' to 'H', or 0 for a pause.
struct FamilyMouthCue {
    float start = 0, end = 0;    // seconds
    std::uint8_t shape = 0;

    FIELDS(FamilyMouthCue, start, end, shape)
};

/// What the lips do while a line is heard.
struct FamilySpeechTrack {
    float duration = 0;    // seconds
    int envelopeRate = 30;
    std::vector<std::uint8_t> envelope;    // loudness
    std::vector<FamilyMouthCue> cues;      // in the order of time

    /// The cursor is the caller's: 0 at the start of a line. It finds the cue again.
    MouthPose Sample(float seconds, int& cursor) const;
    static MouthPose Pose(std::uint8_t shape);

    FIELDS(FamilySpeechTrack, duration, envelopeRate, envelope, cues)

private:
    float Loudness(float seconds) const;
};

}
