#pragma once

#include "engine/core/component.h"

#include <string>

namespace KelboGame::Vehicles {

class CityVehicle;

/// A roof that opens, beside the CityVehicle that it belongs to. Each kind only says how its parts stand on their way.
class IVehicleRoof : public Engine::Component {
public:
    // set in the scene
    float duration = 9;              // seconds from shut to open
    float operatingSpeedKph = 50;    // it moves up to that
    bool initiallyOpen = false;

    virtual bool Available() const = 0;    // it has its parts
    bool OpenRequested() const { return openRequested; }
    bool Moving() const { return progress != (openRequested ? 1 : 0); }
    float Progress() const { return progress; }    // 0 shut to 1 open
    bool SpeedBlocked() const;
    virtual bool DamageBlocked() const { return false; }

    bool Toggle();              // by who drives; false: not now
    void Restore(bool open);    // at once

    virtual std::string Name() const = 0;       // "Sunroof"
    virtual std::string Refusal() const = 0;    // why it doesn't obey now; empty: it does

    void Created() override;
    void Frame() override;

protected:
    virtual void Learn() = 0;    // how its parts stand while it is shut
    virtual void Arrange(float progress) const = 0;

    static float Stage(float progress, float start, float end);    // 0 to 1, gently, between these two
    std::string SlowDown() const;

    Engine::Ref<CityVehicle> vehicle;

private:
    bool openRequested = false;
    float progress = 0;
};

}
