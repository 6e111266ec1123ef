#pragma once

namespace KelboGame::Shell {

/// How steadily frames came over a few seconds.
class MobilePerformanceWindow {
public:
    /// One more frame; true when the window is long enough to be judged.
    bool Add(float delta, int frameRate, float duration);
    void Reset() { *this = {}; }

    int Frames() const { return frames; }
    float Seconds() const { return seconds; }
    float Longest() const { return longest; }
    float Mean() const { return frames ? seconds / float(frames) : 0; }
    float LateFraction() const { return frames ? float(late) / float(frames) : 0; }
    bool Overloaded() const;
    bool Stable() const;

private:
    int frames = 0, late = 0, target = 0;    // target: frames a second, 0 while empty
    float seconds = 0, longest = 0;
};

}
