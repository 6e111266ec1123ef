#pragma once

#include "engine/animation/figure.h"

#include <array>

namespace KelboGame::Vehicles {

class VehicleCabin;

/// How a body fits a saddle: where on it he sits, and how far he leans until his hands reach the bars. Measured when he
/// gets on. All points are in the cabin's own space, or in that of his hips.
class RiderPose {
public:
    /// As he sits there by his clip, upright.
    RiderPose(const Engine::Animation::Figure& figure, const VehicleCabin& cabin, const Engine::Object& seat);

    using Wrists = std::array<Engine::Vec3, 2>;    // in the world, that bring his palms onto the grips

    /// False when there is no saddle, or his body lacks what this needs.
    bool Pose(Engine::Animation::Figure& figure, const Wrists& wrists, float dt);

    float FootBall(Engine::Animation::Side side) const { return footBall[side]; }    // metres from the ankle
    float PelvisTilt() const { return saddle.tilt; }                                 // degrees
    float TorsoLean() const { return saddle.tilt + bend; }

private:
    static constexpr int Points = 10, Bones = 3;
    struct Sitting {
        Engine::Place hips;
        float gap = 0;    // metres of air below his rear
    };
    struct Saddle {
        float z = 0, tilt = 0, bend = 0;
    };

    void Measure(const Engine::Animation::Figure& figure, const Engine::Object& seat);
    void MeasureShoulders(const Engine::Animation::Figure& figure, const Engine::Object& seat, Engine::Vec3 joints);
    float Top(float z) const;    // of the saddle
    Sitting Sit(float z, float tilt, Engine::Quat upright) const;
    float FitTilt(float z, Engine::Quat upright) const;    // the steepest that leaves him seated; below 0: none
    Engine::Vec3 Shoulder(const Engine::Place& hips, float bend, Engine::Animation::Side side, float rolled) const;
    float Missing(const Engine::Place& hips, float tilt, float bend, const Wrists& wrists) const;    // metres to a grip
    Saddle Solve(Engine::Quat upright, const Wrists& wrists) const;
    void Bend(Engine::Animation::Figure& figure) const;
    float Share(int bone) const;

    Engine::Ref<const VehicleCabin> cabin;
    Engine::Vec3 seatPoint;
    float seatPitch = 0;
    bool fits = false, solved = false;

    // in the space of his hips
    Engine::Vec3 joints;                            // between those of the legs
    std::array<Engine::Vec3, Points> underside;     // of thighs and buttocks
    Engine::Vec3 shoulder[2], rolledShoulder[2];    // as he sits, and drawn ahead
    std::array<Engine::Vec3, Bones> pivots;         // of the spine
    bool has[Bones] = {};
    Engine::Quat roll[2];    // that draws a clavicle ahead, in its own frame
    bool rolls = false;
    float arm[2] = {}, footBall[2] = {};    // metres

    Saddle saddle;
    float bend = 0;    // degrees of the spine now
};

}
