#pragma once

#include "engine/core/component.h"
#include "engine/maths/plane.h"
#include "game/base/life_budget.h"
#include "game/shell/budget/mobile_resolution_policy.h"

namespace KelboGame::Shell {

/// Keeps frames short: the world is drawn with as many pixels as the device can take, and a hot one draws half as often.
class MobileFrameBudget final : public Engine::Component, public LifeBudget {
public:
    void Configure(int quality, int requestedFrameRate);    // after each change of the settings
    void ConstrainMemory();                                 // as few pixels as possible, until the scene ends

    int Revision() const { return revision; }    // another one after each change of size or pace
    float RenderScale() const { return resolution.Scale(); }
    int Tier() const override { return Live() ? quality : -1; }
    bool Limited() const { return thermal.Limited(); }    // too hot

    static float MaximumScale(Engine::Vec2 screen);    // about 720 lines
    static float AdaptiveMinimumScale(int quality, Engine::Vec2 screen);
    static float MinimumScale(Engine::Vec2 screen) { return MaximumScale(screen); }    // where no tier may go below it

    /// Into the log, for who measures a phone: how long frames take, which share of them comes late, and all that this
    /// budget has made of it.
    void Report(float frameTime, float lateFraction) const;

    void Enabled() override;
    void Frame() override;
    void Paused(bool) override { Resume(); }
    void Focused(bool) override { Resume(); }
    void Disabled() override;

private:
    void Fit(float start);
    void Resume();
    void PollThermal();
    void ApplyThermalLimit();

    MobileResolutionPolicy resolution;
    MobileThermalPolicy thermal;
    int quality = -1, targetFrameRate = 0, revision = 0;
    Engine::Vec2 screen;
    bool memoryPressure = false;
    double warmup = 0, nextThermalPoll = 0;    // unscaled time; real time

public:
    FIELDS(MobileFrameBudget, Revision, RenderScale, Limited)
};

}
