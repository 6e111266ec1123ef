#pragma once

#include "engine/ui/box.h"
#include "game/challenges/activity_point.h"

#include <optional>
#include <span>

namespace KelboGame::Character {
class ThirdPersonMotor;
}
namespace KelboGame::Vehicles {
class CityVehicle;
}

namespace KelboGame::Challenges {

class SportsFeedback;

/// A challenge in play, as its rules, the director and the screen see it. Rules write, the others read.
struct Round {
    ActivityPoint& spot;
    Engine::Object& root;    // holds everything made for it, and goes with it
    Character::ThirdPersonMotor& player;
    Engine::Ref<Vehicles::CityVehicle> car;    // that he drives it in; none: on foot
    Engine::Ref<SportsFeedback> feedback;      // sounds, dust, confetti
    Engine::Ref<Engine::Ui::Box> court;        // of the screen, below all cards: for what a sport lays there

    std::string phase;                   // "Countdown", "Race", "Penalties", "Stunt run", "Badminton", "Basketball"
    std::string message;                 // the line with the score
    float aim = 0;                       // -1 to 1, by keys, stick, slider or swipe
    bool due = false;                    // now is the moment for the button
    float elapsed = 0;                   // seconds of play
    std::optional<Engine::Vec3> gate;    // that comes next in a race, once it runs

    struct Result {
        std::string title;
        std::int32_t coins = 0;
    };
    std::optional<Result> result;    // set once: it is over
    bool abandoned = false;          // what it can't do without has gone: it ends, and pays nothing

    struct Word {
        std::string text;
        bool cheerful = false;
    };
    std::vector<Word> words;    // that pop up; the screen takes them
};

/// The rules of one kind, from its start to its end; `Begin` in kinds.cpp makes them. On foot the director has already
/// taken input, camera, motor and capsule of the player, and puts all of it back where it was. What rules take from him
/// besides is given back when they go.
class Challenge {
public:
    virtual ~Challenge() = default;
    virtual void Tick(float seconds) = 0;    // of game time, until there is a result
    virtual void After(float) {}             // after that, and behind the result too: the camera
    virtual bool CanShoot() const { return false; }
    virtual void Shoot() {}    // the button

    // Of a shot as he aims now: where it would end, and as many points of its way. 0: no finger asks for one.
    virtual Engine::Vec3 AimTarget() const { return {}; }
    virtual int CopyShotPreview(std::span<Engine::Vec3>) const { return 0; }
};

}
