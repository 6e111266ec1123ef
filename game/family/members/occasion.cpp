#include "game/family/members/occasion.h"

namespace KelboGame::Family {

namespace {

constexpr std::uint32_t Nobody = 0, Anybody = ~0u;

/// Who may take a member from which occasions. That one ends then; after a talk or a spectacle it goes on, but whoever
/// came for a talk has had it.
constexpr struct {
    Occasion::Kind who;
    std::uint32_t from;
} Table[] = {
    {Occasion::Fireworks, Occasion::Fireworks | Occasion::Camera | Occasion::Task},
    {Occasion::Service, Anybody},    // the town decides that
    {Occasion::Riding, Anybody & ~Occasion::Riding},
    {Occasion::Walk, Occasion::Service | Occasion::Camera | Occasion::Welcoming | Occasion::Task},
    {Occasion::Camera, Nobody},
    {Occasion::Welcoming, Nobody},
    {Occasion::Task, Anybody & ~(Occasion::Riding | Occasion::Boarding | Occasion::Service)},
    // One may talk on a walk and beside a car in the garage, not among fireworks or in the middle of a task.
    {Occasion::Talk, Anybody & ~(Occasion::Fireworks | Occasion::Riding | Occasion::Task)},
    // Who walks with him looks up on the way; who gets into his car doesn't.
    {Occasion::Spectacle, Anybody & ~(Occasion::Riding | Occasion::Boarding | Occasion::Service)},
    // It leaves fireworks for a break, but no walk with him. He may end that, too.
    {Occasion::Break, Anybody & ~(Occasion::Riding | Occasion::Boarding | Occasion::Walk)},
    {Occasion::Dismissal, Anybody & ~(Occasion::Riding | Occasion::Service)},
};

}

bool Occasion::MayTake(Kind who, Kind from)
{
    for (const auto& row : Table)
        if (row.who == who) return row.from & from;
    return false;
}

}
