#include "game/family/speech/family_speech_track.h"

#include <gtest/gtest.h>

using KelboGame::Family::FamilySpeechTrack;

TEST(FamilySpeechTrack, BlendsFromShapeToShapeByItsLoudness)
{
    const FamilySpeechTrack track{.duration = 1.2f, .cues = {{0.1f, 0.6f, 'D'}, {0.6f, 1.1f, 'F'}}};
    FamilySpeechTrack quiet = track;
    quiet.envelope.assign(40, 51);
    struct { const char* name; const FamilySpeechTrack& of; float t, open, round; } cases[] = {
        {"before", track, 0.02f, 0, 0}, {"half way in", track, 0.1f, 0.475f, 0}, {"open", track, 0.3f, 0.95f, 0},
        {"half way on", track, 0.6f, 0.56f, 0.5f}, {"round", track, 0.9f, 0.17f, 1}, {"back", track, 0.3f, 0.95f, 0},
        {"over", track, 1.2f, 0, 0}, {"quiet", quiet, 0.3f, 0.19f, 0}};
    int cursor = 0;
    for (const auto& c : cases) {
        const auto [open, wide, round, closed] = c.of.Sample(c.t, cursor);
        EXPECT_NEAR(open, c.open, 0.001f) << c.name;
        EXPECT_NEAR(round, c.round, 0.001f) << c.name;
    }
}
