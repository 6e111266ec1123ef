#pragma once

#include "engine/maths/random.h"
#include "game/family/tasks/posture.h"

#include <array>
#include <map>
#include <span>
#include <string>

namespace KelboGame::Family {

enum class DanceMove {
    Groove,    // the clip alone
    HandsUp,
    Bhangra,
    Clap,
    FilmiPoint,
    Twirl,
    Disco,
    Lightbulb,
    Shimmy,
    SideClap,
    SnakeArms,
    Thumka,
    Robot
};
const char* NameOf(DanceMove move);

/// What somebody dances, and how fast.
struct DanceStyle {
    std::span<const DanceMove> moves;
    float slowest = 0, fastest = 0;    // beats a minute

    static const DanceStyle& Of(std::string_view actorId);    // nobody's own: all moves
};

/// One dance: moves that follow each other over the clip "dance". Seconds count from its begin.
struct DanceRoutine {
    static constexpr int Moves = 3;

    static constexpr float TurnSpeed = 170;    // degrees a second

    float seconds = 6;
    float tempo = 118;    // beats a minute
    std::array<DanceMove, Moves> moves{};

    float ClipSpeed() const;
    std::string Told() const;    // for the log
    DanceMove MoveAt(float t) const;
    Posture At(float t) const;
    float SwayAt(float t) const;    // degrees that the body wants to be turned off the one it dances for
    float SpinAt(float t) const;    // degrees on top of that, at once

private:
    int IndexAt(float t) const;
    float MoveSeconds() const;
    float SinceMove(float t) const;
    float BeatAt(float t) const;
};

/// Remembers who danced what: nobody repeats himself, and those who begin together share some moves.
class DanceMemory {
public:
    using Moves = std::array<DanceMove, DanceRoutine::Moves>;

    Moves Choose(const std::string& actorId, double now, Engine::Random& dice);

private:
    std::map<std::string, Moves> last;
    Moves group{};    // of who began first
    double groupBegan = -100;
};

}
