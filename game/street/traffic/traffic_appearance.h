#pragma once

#include "engine/render/model.h"

namespace KelboGame::Street {

/// The paint of a vehicle of the traffic, and what of it one sees from near alone.
class TrafficAppearance final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<Engine::Render::Model>> details;    // wheels and bars, which the far model has too
    float detailsTo = 16;                                       // metres

    void Apply(int index);    // neighbours in the list differ. The models' picture holds all paints side by side
    int Paint() const { return paint; }
    bool TryColour(const Engine::Render::Model& surface, int material, Engine::Colour& colour) const;    // its paint
    void SeenFrom(float metres);

private:
    int paint = 0;
    bool applied = false;

public:
    FIELDS(TrafficAppearance, details, detailsTo, Paint)
};

}
