#pragma once

#include "engine/input/input.h"

#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace Engine::Ui {
class Label;
}

namespace KelboGame {

/// A small text that plays the real game through the real input:
///     with --hour 17.5
///     at 2.0 wait 60 Tavren ThirdPersonMotor.Grounded = true
///     at 3.0 hold W 1.5
///     at 4.2 expect Tavren ThirdPersonMotor.Motion = Run
///     at 6 shot kitchen.png
/// Times count from the start, after a `wait` or `go` from its end; without one a line follows the line before at once.
class Tour {
public:
    struct Failed : std::runtime_error {    // says file and line
        using runtime_error::runtime_error;
    };

    Tour(Engine::World& world, const std::string& text, std::string file);

    void Play();                                       // what is due, before each frame
    void Wait(double seconds) { start += seconds; }    // while the picture stands still, nobody does anything
    bool Over() const { return next == lines.size() && held.empty() && !waiting; }
    struct Shot {
        std::string file;
        std::optional<Engine::Place> from;    // another place than the game's camera
    };
    std::optional<Shot> TakeShot();    // that this frame fills

    /// Options that it starts the game with, from a line such as "with --phone --size 2400x1080".
    static std::vector<std::string> Options(const std::string& text);
    static std::string Help();

private:
    struct Line {
        int number;
        std::optional<double> at;
        std::vector<std::string> words;
    };
    struct Command;
    struct Held {
        double until;
        std::function<void()> release;
        int finger = 0;    // that lies there; 0: something else
    };
    struct Repeated {
        double seconds, due;
        Line line;
    };
    using Test = std::function<std::optional<std::string>()>;    // what is wrong, or nothing

    static const std::vector<Command> own;
    static const std::vector<Command>& Commands();
    void PlayOn();

    double Now() const { return world.clock.Unscaled() - start; }
    [[noreturn]] void Fail(const std::string& what) const;
    const Command& CommandOf(const Line& line) const;
    float Number(const std::string& word) const;
    Engine::Key KeyNamed(const std::string& name) const;
    Test Condition(std::vector<std::string> words) const;
    const Engine::Object* Find(const std::string& path) const;
    std::string FieldOf(const std::string& object, const std::string& field) const;    // Failed when there is none
    struct Gait {
        bool runs = false, straight = false;
    };
    Test Go(std::function<Engine::Vec3()> where, float near, Gait gait);
    void Steer(Engine::Vec2 push, bool runs);
    struct Journey {
        float kph;
        bool keys = false, stops = false;
    };
    Test Drive(Engine::Vec3 goal, Journey journey);    // these two in tour_driving.cpp
    void Pedals(Engine::Vec2 wanted, float wheel, bool keys);
    void Hold(double seconds, std::function<void()> release, int finger = 0);
    void Press(Engine::Vec2 at, double seconds, int finger = 1);
    int FreeFinger() const;
    const Engine::Ui::Label* FindLabel(const std::string& text) const;
    Engine::Vec2 PixelsOf(const std::vector<std::string>& words) const;

    Engine::World& world;
    Engine::Input& input;
    std::string file;
    std::vector<Line> lines;
    std::size_t next = 0;    // line to play
    double start = 0;
    std::vector<Held> held;
    std::vector<Repeated> repeated;    // while it waits
    Test waiting;
    static constexpr int Thumb = 2;    // the finger that steers on foot; in a vehicle there are two more
    bool steers = false;               // it lies on the stick
    int pressed[2] = {};               // what the others hold: -1 left or brake, 1 right or gas
    Engine::Vec2 thumbs[2];
    Engine::Vec3 corner{INFINITY, 0, 0};    // where the last drive ended
    double patience = 0;                    // when it gives up
    struct Side {
        float yaw, metres;
        std::string whom;    // empty: the player
    };
    Engine::Place BesideHim(const Side& from) const;
    std::optional<std::string> shot;
    int counted = 0;             // pictures with a number in their name
    std::optional<Side> side;    // that the picture is taken from
};

}
