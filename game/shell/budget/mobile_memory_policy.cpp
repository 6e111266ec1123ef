#include "game/shell/budget/mobile_memory_policy.h"

#include "engine/render/picture.h"
#include "game/base/mobile_preferences.h"

#include <malloc.h>

namespace KelboGame::Shell {

void MobileMemoryPolicy::ApplyStartupTextureBudget(Engine::World& world)
{
    auto& picture = Engine::Render::Picture::Of(world);
    Engine::Render::RenderProfile profile = picture.Profile();
    profile.textureLimit = MobilePreferences::EffectiveGraphics() == MobileDeviceQuality::Low ? 2 : 1;
    picture.SetProfile(profile);
}

void MobileMemoryPolicy::ReturnUnused()
{
#ifdef M_PURGE    // phones
    mallopt(M_PURGE, 0);
#else
    malloc_trim(0);
#endif
}

MobileMemoryPolicy::Held MobileMemoryPolicy::HeldNow()
{
    constexpr double MiB = 1 << 20;
    const auto heap = mallinfo2();
    return {double(heap.arena + heap.hblkhd) / MiB, double(heap.uordblks + heap.hblkhd) / MiB};
}

}
