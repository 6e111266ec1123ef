#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {

/// What each marked phase of the frame cost, frame by frame.
class FrameTimes {
public:
    void Add();                   // the frame that has just ended
    std::string Table() const;    // milliseconds: mean, what 95 of 100 frames stay under, worst

private:
    struct Phase {
        double before = 0;    // the marker's total when the frame began
        std::vector<float> frames;
    };
    std::map<std::string_view, Phase> phases;
    std::size_t count = 0;
};

}
