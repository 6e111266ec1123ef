#pragma once

#include <cstdint>

namespace KelboGame::Family {

class FamilyNpc;

/// What takes a member out of its day: fireworks, a drive, a wish of the player. It is at one at a time. Each is a class
/// of its own, like Celebration, with a row in the table of occasion.cpp:
///
///     class Errand final : public Occasion {
///     public:
///         static constexpr Kind Is = Task;
///         Errand(FamilyNpc& member, Vec3 goal) : Occasion(member, Is), goal(goal) {}
///         bool Tick(float dt) override { return !npc.legs.Travel(goal, 0.2f, dt); }
///         ...
///     };
///     if (!member.Begin<Errand>(goal)) return "Not now.";
///
/// Talks, making way, a firework nearby, sitting down and getting up are none: they interrupt any of them.
class Occasion {
public:
    enum Kind : std::uint32_t {
        Fireworks = 1 << 0,
        Walk = 1 << 1,        // with the player
        Boarding = 1 << 2,    // the same, once it has come to his car
        Riding = 1 << 3,
        Service = 1 << 4,    // beside his car while that is repaired
        Camera = 1 << 5,
        Welcoming = 1 << 6,
        Task = 1 << 7,

        // Who else wants it.
        Talk = 1 << 8,          // the player; the occasion goes on afterwards
        Spectacle = 1 << 9,     // a firework nearby; the same
        Break = 1 << 10,        // its own needs
        Dismissal = 1 << 11,    // the player sends it back to its day
    };

    virtual ~Occasion() = default;
    Occasion(const Occasion&) = delete;

    virtual bool Tick(float dt) = 0;            // in each frame that nothing interrupts; false: it is over
    virtual void Interrupted() {}               // a talk or a firework begins
    virtual void End() {}                       // once, however it ended
    virtual bool Resumed() { return false; }    // a wish of his, for which it waited, is fulfilled; false: it is over

    // Most lead their member, which gets up and gives its place back before the first Tick.
    virtual bool Leads() const { return true; }    // false: its day goes on
    virtual bool Away() const { return false; }    // it is out of the household's sight, and its needs rest

    Kind At() const { return kind; }
    static bool MayTake(Kind who, Kind from);

protected:
    Occasion(FamilyNpc& member, Kind kind) : npc(member), kind(kind) {}

    FamilyNpc& npc;
    Kind kind;
};

}
