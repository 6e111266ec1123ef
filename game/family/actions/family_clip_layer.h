#pragma once

#include "engine/core/component.h"

namespace Engine::Animation {
class Figure;
struct Clip;
}

namespace KelboGame::Family::Actions {

/// Plays single clips over what a person's body does otherwise: sitting at the table, pressing a button, taking a cup.
class FamilyClipLayer final : public Engine::Component {
public:
    using Clip = Engine::Animation::Clip;

    static FamilyClipLayer& On(Engine::Object& person);    // his only one: it stands beside his figure

    /// From a second of the clip on; `seconds` is for how long when that isn't up to the clip. No clip changes nothing.
    void Play(const Clip* clip, float fade, float speed = 1, float seconds = 0, float startAt = 0);
    void Hold();    // stands still, and never ends by itself
    void Stop(float fade);

    const Clip* Current() const { return current; }
    bool Playing() const { return layerTarget > 0 && current; }
    bool Finished() const;
    float Weight() const { return layerWeight; }
    float ClipTime() const { return active < 0 ? 0 : slots[active].time; }

    static constexpr bool OnePerObject = true;
    void Frame() override;
    void Disabled() override;

private:
    struct Slot {
        const Clip* clip = nullptr;
        float time = 0, speed = 1;
    };
    void Show();

    Engine::Ref<Engine::Animation::Figure> animator;
    const Clip* current = nullptr;
    Slot slots[2];
    int active = -1;
    float layerWeight = 0, layerTarget = 0, layerSpeed = 4;
    float slotBlend = 1, slotSpeed = 4;    // from the clip before
    double clipEndsAt = -1;                // -1: never

public:
    FIELDS(FamilyClipLayer, Playing, Finished, Weight, ClipTime)
};

}
