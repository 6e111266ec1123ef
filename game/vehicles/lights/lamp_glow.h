#pragma once

#include "engine/maths/colour.h"
#include "engine/render/effect.h"

namespace KelboGame::Vehicles {

/// The glare of a vehicle's lamps for whoever looks into them. From afar it is all that one sees of them. It is drawn
/// together with all particles.
class LampGlow final : public Engine::Render::Effect {
public:
    struct Spot {
        Engine::Vec3 at;          // in the body's space
        bool front = false;       // shines ahead, else back
        Engine::Colour colour;    // alpha is its strength; 0: dark
    };
    std::vector<Spot> spots;             // one for each lamp
    bool halos = false;                  // round those that light the road
    Engine::Ref<Engine::Object> body;    // that carries the lamps and leans into bends; none: the object

    Engine::Box Bounds() const override;
    void Draw(Engine::Render::Sprites& to) const override;

    FIELDS(LampGlow, hidden, film, halos)
};

}
