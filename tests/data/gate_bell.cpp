#include "tests/data/gate_bell.h"

#include "engine/data/scene_file.h"

namespace KelboGame::Family {

COMPONENT(GateBell)
COMPONENT(FamilyLife)

void GateBell::Started()
{
    if (!family) family = world.First<FamilyLife>();
}

bool GateBell::Ring()
{
    if (waiting) return false;
    Start(Wait());                                // runs up to its first wait before it returns
    return true;
}

Engine::Sequence GateBell::Wait()
{
    Engine::Restore scope(waiting, true);         // false again however this ends
    answered = false;
    const double leaves = Clock().Now() + patienceSeconds;
    co_await Engine::Until([this, leaves] { return answered || Clock().Now() >= leaves; });
    if (family) family->VisitorLeft(answered);
}

}
