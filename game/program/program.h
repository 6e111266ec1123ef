#pragma once

#include "engine/core/frame_times.h"
#include "engine/data/files.h"
#include "engine/maths/random.h"
#include "game/program/fake_ads.h"
#include "game/program/fake_phone.h"
#include "game/program/options.h"
#include "game/program/tour.h"

#include "engine/platform/window.h"

#include <fstream>

namespace KelboGame {

/// The game as a whole: a world with all its systems, a window, and the loop that joins them.
class Program {
public:
    explicit Program(const Options& options);
    int Run();    // the status of the process

private:
    struct Listening {    // to the log, for as long as the world lives
        explicit Listening(Program& program);
        ~Listening();
    };
    struct Saves {    // where this run keeps them; a tour without a folder of its own starts without any
        explicit Saves(const Options& options);
        ~Saves();
        std::string folder;
        bool passing = false;
        std::optional<Engine::Files::Claim> claim;
    };

    struct Hour {    // that a developer asked for
        Hour(const Options& options, const Engine::Clocks& clock);
        ~Hour();
    };

    void OpenSound();
    void SaveSound() const;
    void OpenScene();
    void Fit();    // the screens, to the window and its notch
    bool Over() const;
    double FixedStep();
    void Turn(double seconds);    // a frame and what belongs to it
    void Trace();
    void Wait(double& due) const;
    void SavePicture(const std::string& file, std::optional<Engine::Place> from = {});

    const Options options;
    int errors = 0;    // in the log
    Listening listening;
    Saves saves;
    std::unique_ptr<Engine::Platform::Window> window;    // none on a machine without display; outlives the picture
    Engine::World world;
    Engine::Random stalls;    // of their own, so that the game throws what it would without them
    Hour hour;
    std::optional<FakePhone> phone;
    std::optional<FakeAds> ads;
    std::unique_ptr<Tour> tour;
    std::vector<std::int16_t> sound;    // recorded
    std::ofstream trace;
    Engine::FrameTimes times;
    int frames = 0;
};

}
