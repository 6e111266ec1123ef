#pragma once

#include "engine/ui/graphic.h"

namespace KelboGame::Town {

/// The dial of a driven vehicle: ticks, a needle, and the engine's speed as an arc round them. Numbers are its owner's.
class VehicleSpeedometer final : public Engine::Ui::Graphic {
public:
    static constexpr float Centre = 8;                               // units above the middle of its box
    static Engine::Vec2 Point(float radius, float degrees);          // from there; degrees count as in mathematics
    static float Angle(float share) { return 210 - 240 * share; }    // of the whole scale

    void SetValues(float kph, float engineRpm, float redline, float maxSpeed);

    float Speed() const { return speed; }    // shares of the scale
    float Rpm() const { return rpm; }

private:
    void Fill(Engine::Ui::MeshMaker& mesh) override;

    float speed = 0, rpm = 0, limit = 240;
};

}
