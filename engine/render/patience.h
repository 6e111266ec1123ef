#pragma once

#include <chrono>

namespace Engine::Render {

/// How long a picture may be held up by what is new in it.
class Patience {
public:
    Patience() = default;    // as long as it takes, workers included
    explicit Patience(std::chrono::microseconds longest, bool thorough = false)
        : endless(false), thorough(thorough), end(Watch::now() + longest)
    {}

    bool Endless() const { return endless; }
    bool Thorough() const { return thorough; }    // whoever rests is asked, too
    bool Over() const { return !endless && Watch::now() > end; }

private:
    using Watch = std::chrono::steady_clock;
    bool endless = true, thorough = true;
    Watch::time_point end;
};

}
