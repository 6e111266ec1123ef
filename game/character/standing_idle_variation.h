#pragma once

#include "engine/core/component.h"
#include "game/character/talker.h"

namespace Engine::Animation {
class Figure;
}

namespace KelboGame::Character {

class ThirdPersonMotor;

/// Keeps people alive who stand about: small gestures with rests between them. Who speaks does it with his hands too.
class StandingIdleVariation final : public Engine::Component {
public:
    // set in the scene
    float initialPhase = 0;    // 0 to 1: so that not all do the same at once
    float initialStyle = 0;    // of a layer that knows no gestures: 0 or 1
    float playbackRate = 1;

    float IdleRate() const;
    int CurrentGesture() const { return gesture; }    // 0: at rest

    void Enabled() override;
    void Frame() override;
    void Disabled() override;

private:
    bool Standing() const;
    void ChangeStyle(float seconds);
    void Converse();
    void Play(int next, float seconds);
    void Rest();
    int ChooseGesture() const;

    Engine::Ref<ThirdPersonMotor> motor;
    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<Talker> talker;
    int layer = -1, gesture = 0, previousGesture = 0;
    float weight = 0, nextChange = 0;    // seconds
    bool varied = false;                 // the layer has gestures, with a rest between them
    bool wasStanding = false, social = false;

public:
    FIELDS(StandingIdleVariation, initialPhase, initialStyle, playbackRate, CurrentGesture)
};

}
