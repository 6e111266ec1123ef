#pragma once

#include "engine/maths/plane.h"
#include "engine/platform/device.h"

#include <optional>
#include <stdexcept>

namespace KelboGame {

/// What a developer may ask of the game when he starts it. Players need none of it.
struct Options {
    bool help = false;

    std::string scene;    // empty: where players start
    std::string data;     // empty: the player's own saves, or fresh ones for a tour
    Engine::Vec2 size{1280, 720};
    float notch = 0;       // pixels on the left that the device's camera takes, or below 0 on the right
    bool judge = false;    // tours say what thumbs and eyes can't use
    std::optional<std::uint64_t> seed;

    std::string tour, shots = ".";       // a file, a folder
    std::string sound, trace;            // files for what is heard, and for what chance throws
    bool fixed = false, draw = false;    // equal steps; a picture of each
    int rate = 60;                       // of those steps, a second
    float stall = 0;                     // seconds that one of them takes now and then

    int frames = 0;    // then the game ends and tells what they cost
    bool load = false;
    float slow = 0;    // seconds that each scene takes longer

    std::optional<float> hour;
    int speed = 1;    // world steps for each picture

    Engine::Platform::Facts device;
};

class BadOption : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

/// BadOption names what can't be understood. The device starts as the one that it really is.
Options ReadOptions(const std::vector<std::string>& words, const Engine::Platform::Facts& device);
std::string OptionsHelp();

}
