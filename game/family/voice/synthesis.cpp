#include "game/family/voice/synthesis.h"

namespace KelboGame::Family {

using namespace Engine;

void Synthesise(World& world, const FamilyBrainAsset& brain, const std::string& text, const SpeechDone& done)
{
    const auto byDevice = [done, text, pitch = brain.ttsPitch, rate = brain.ttsRate,
                           device = Ref(world.First<FamilyHindiTts>())] {
        if (!device || !device->Request(text, pitch, rate, done)) done({}, {});
    };
    const SpeechDone orByDevice = [done, byDevice](auto clip, auto track) {
        clip ? done(clip, std::move(track)) : byDevice();
    };
    auto* neural = world.First<FamilyNeuralTts>();
    if (!neural || !neural->Knows(brain.actorId) || !neural->Request(brain.actorId, text, 1, orByDevice)) byDevice();
}

}
