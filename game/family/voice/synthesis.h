#pragma once

#include "game/family/voice/family_tts.h"
#include "game/spoken/family_brain_asset.h"

namespace KelboGame::Family {

/// A line in the member's own voice: the trained one first, then the device's. The call comes once, with no clip when
/// there is neither.
void Synthesise(Engine::World& world, const FamilyBrainAsset& brain, const std::string& text, const SpeechDone& done);

}
