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

void MobileMemoryPolicy::ReturnUnused() { malloc_trim(0); }

}
