#pragma once

#include "engine/maths/bounds.h"
#include "engine/render/model.h"

namespace KelboGame::Town {

/// Vehicles in a showroom keep their full detail as long as one is inside, or looks in from near.
class CityShowroomFloorDetail final : public Engine::Component {
public:
    struct Floor {
        std::vector<Engine::Ref<Engine::Render::Model>> cars;    // the coarser forms of those that stand there

        FIELDS(Floor, cars)

    private:
        friend CityShowroomFloorDetail;
        void SetWeight(float weight, float indoors);    // from how the scene has them to full detail

        std::vector<float> authored;    // metres from which on they show
        float lastWeight = -1;
    };

    // set in the scene
    Floor groundFloor, mezzanine;
    Engine::Box footprint{{0, 0, -1.1f}, {15, 0, 11.1f}};    // in this object's space; its height doesn't count
    float indoorWorldSize = 100;                             // metres up to which one sees all of them from inside

    struct Weights {
        float ground = 0, mezzanine = 0;
    };
    Weights FloorWeights(Engine::Vec3 at) const;    // in this object's space, at somebody's feet

    void Enabled() override { nextCheck = 0; }
    void LateFrame() override;
    void Disabled() override;

private:
    double nextCheck = 0;    // unscaled time

public:
    FIELDS(CityShowroomFloorDetail, groundFloor, mezzanine, footprint, indoorWorldSize)
};

}
