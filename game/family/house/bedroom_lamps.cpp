#include "game/family/house/bedroom_lamps.h"

#include "engine/data/scene_file.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

#include <set>

namespace KelboGame::Family {

using namespace Engine;

COMPONENT(BedroomLamps)

namespace {

constexpr double LookPause = 0.5;    // seconds

}

void BedroomLamps::Frame()
{
    if (!life || !interior || !interior->rooms || Clock().Now() < nextLook) return;
    nextLook = Clock().Now() + LookPause;
    std::set<int> dark, awake;
    for (const auto& actor : life->actors)
        if (actor && actor->Live())
            (actor->Asleep() ? dark : awake).insert(interior->rooms->At(actor->object.Position() + Up));
    awake.insert(Render::Rooms::Outdoors);
    std::erase_if(dark, [&](int room) { return awake.contains(room); });
    interior->dark.assign(dark.begin(), dark.end());
}

void BedroomLamps::Disabled()
{
    if (interior) interior->dark.clear();
}

}
