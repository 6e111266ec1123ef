#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// What each marked phase of the frame cost, frame by frame.
class FrameTimes {
public:
    void Begin();                 // a frame
    void Add();                   // it has ended, and counts
    std::string Table() const;    // milliseconds: mean, what 95 of 100 frames stay under, worst
    std::string Worst() const;    // the ten longest frames, each with the phases that took more than they usually do

private:
    std::string Reasons(std::size_t frame) const;

    struct Phase {
        double before = 0;    // the marker's total when the frame began
        std::vector<float> frames;
        float Mean() const;
    };
    std::map<std::string_view, Phase> phases;
    std::size_t count = 0;
};

}
