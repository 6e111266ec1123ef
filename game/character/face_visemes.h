#pragma once

namespace KelboGame::Character {

/// Mouths of speech sounds: how open, how wide, how round, and lips closed; each 0 to 1.
struct FaceVisemes {
    enum Viseme { sil, PP, FF, TH, DD, kk, CH, SS, nn, RR, aa, E, I, O, U };
    struct Pose {
        float x, y, z, w;
    };

    static constexpr Pose Mouth[] = {
        {0, 0, 0, 0},        {0, 0, 0, 1},        {0.08f, 0.1f, 0, 0},   {0.25f, 0.2f, 0, 0}, {0.3f, 0.3f, 0, 0},
        {0.4f, 0.15f, 0, 0}, {0.2f, 0, 0.55f, 0}, {0.1f, 0.6f, 0, 0.2f}, {0.2f, 0.25f, 0, 0}, {0.25f, 0, 0.4f, 0},
        {1, 0.2f, 0, 0},     {0.5f, 0.6f, 0, 0},  {0.3f, 0.8f, 0, 0},    {0.6f, 0, 0.7f, 0},  {0.25f, 0, 1, 0}};

    static constexpr Pose MouthPose(Viseme viseme, float weight)
    {
        const Pose& full = Mouth[viseme];
        return {full.x * weight, full.y * weight, full.z * weight, full.w * weight};
    }
    /// Of the face's "SpeechFV".
    static constexpr float FV(Viseme viseme, float weight) { return viseme == FF ? 100 * weight : 0; }
};

}
