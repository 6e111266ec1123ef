#include "game/family/actions/family_clip_layer.h"

#include "engine/animation/clip.h"
#include "engine/animation/figure.h"
#include "engine/data/scene_file.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

COMPONENT(FamilyClipLayer)

namespace {

constexpr float ShortestFade = 0.05f;    // seconds
constexpr float SlowestEnd = 0.05f;      // of the clip's own speed: a clip that stands still ends after all
constexpr float Down = 0.01f;            // weight below which nobody sees the clip before

}

FamilyClipLayer& FamilyClipLayer::On(Object& person)
{
    const auto* figure = person.Below<Animation::Figure>();
    return (figure ? figure->object : person).Add<FamilyClipLayer>();
}

void FamilyClipLayer::Play(const Clip* clip, float fade, float speed, float seconds, float startAt)
{
    if (!clip) return;
    const float rate = 1 / std::max(fade, ShortestFade);
    const bool follows = active >= 0 && layerWeight >= Down;
    active = active == 0 ? 1 : 0;
    slots[active] = {clip, startAt, speed};
    slotBlend = follows ? 0 : 1;
    slotSpeed = rate;

    current = clip;
    layerTarget = 1;
    layerSpeed = rate;
    if (!clip->loops && seconds <= 0) seconds = (clip->length - startAt) / std::max(speed, SlowestEnd);
    clipEndsAt = seconds > 0 ? Clock().Now() + double(seconds) : -1;
}

void FamilyClipLayer::Hold()
{
    if (active >= 0) slots[active].speed = 0;
    clipEndsAt = -1;
}

void FamilyClipLayer::Stop(float fade)
{
    current = nullptr;
    layerTarget = 0;
    layerSpeed = 1 / std::max(fade, ShortestFade);
    clipEndsAt = -1;
}

bool FamilyClipLayer::Finished() const { return current && clipEndsAt >= 0 && Clock().Now() >= clipEndsAt; }

void FamilyClipLayer::Frame()
{
    if (active < 0) return;
    const float dt = Clock().Delta();
    layerWeight = Towards(layerWeight, layerTarget, layerSpeed * dt);
    slotBlend = Towards(slotBlend, 1, slotSpeed * dt);
    for (Slot& slot : slots) slot.time += slot.speed * dt;
    if (layerWeight <= 0 && layerTarget <= 0) {
        slots[0] = slots[1] = {};
        active = -1;
    }
    Show();
}

void FamilyClipLayer::Disabled()
{
    layerWeight = layerTarget = 0;
    Show();
}

void FamilyClipLayer::Show()
{
    if (!animator) animator = object.Below<Animation::Figure>();
    if (!animator) return;
    Animation::Overlay& overlay = animator->overlay;
    overlay.weight = Smooth(layerWeight);
    for (int i = 0; i < 2; i++)
        overlay.parts[i] = {slots[i].clip, slots[i].time, i == active ? Smooth(slotBlend) : 1 - Smooth(slotBlend)};
}

}
