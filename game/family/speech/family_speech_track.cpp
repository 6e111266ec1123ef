#include "game/family/speech/family_speech_track.h"

#include "engine/maths/scalar.h"

namespace KelboGame::Family {

namespace {

constexpr float LongestBlend = 0.045f;    // seconds to either side of a cue's border

MouthPose Mixed(const MouthPose& from, const MouthPose& to, float share)
{
    MouthPose mixed;
    for (std::size_t i = 0; i < mixed.size(); i++) mixed[i] = from[i] + (to[i] - from[i]) * share;
    return mixed;
}

}

MouthPose FamilySpeechTrack::Pose(std::uint8_t shape)
{
    static constexpr MouthPose shapes[] = {{0, 0, 0, 0.8f},      {0.18f, 0.25f, 0, 0}, {0.58f, 0.32f, 0, 0},
                                           {0.95f, 0.1f, 0, 0},  {0.5f, 0, 0.7f, 0},   {0.17f, 0, 1, 0},
                                           {0.08f, 0, 0, 0.45f}, {0.35f, 0.2f, 0, 0}};
    return shape >= 'A' && shape <= 'H' ? shapes[shape - 'A'] : MouthPose{};
}

MouthPose FamilySpeechTrack::Sample(float t, int& cursor) const
{
    if (cues.empty() || !(t >= 0) || t >= duration) return {};
    const int last = int(cues.size()) - 1;
    int i = std::clamp(cursor, 0, last);
    while (i > 0 && cues[std::size_t(i)].start > t) i--;
    while (i < last && cues[std::size_t(i)].end <= t) i++;
    cursor = i;

    const FamilyMouthCue& cue = cues[std::size_t(i)];
    const float blend = std::min(0.4f * (cue.end - cue.start), LongestBlend);
    const auto across = [&](float border) {
        return blend > 0 ? Engine::Smooth((t - border + blend) / (2 * blend)) : t < border ? 0.f : 1.f;
    };
    MouthPose pose = Pose(cue.shape);
    if (t < cue.start + blend)
        pose = Mixed(i > 0 ? Pose(cues[std::size_t(i - 1)].shape) : MouthPose{}, pose, across(cue.start));
    else if (t > cue.end - blend)
        pose = Mixed(pose, i < last ? Pose(cues[std::size_t(i + 1)].shape) : MouthPose{}, across(cue.end));
    const float loudness = Loudness(t);
    for (float& part : pose) part *= loudness;
    return pose;
}

float FamilySpeechTrack::Loudness(float t) const
{
    if (envelope.empty() || envelopeRate < 1) return 1;
    const float last = float(envelope.size() - 1), at = Engine::Hold(float(envelopeRate) * t, 0, last);
    const auto before = std::size_t(at), after = std::min(before + 1, envelope.size() - 1);
    return Engine::Lerp(envelope[before], envelope[after], at - float(before)) / 255;
}

}
