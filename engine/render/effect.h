#pragma once

#include "engine/render/film.h"
#include "engine/render/visible.h"

namespace Engine::Render {

class Sprites;

/// Particles and lines: flat pieces that are laid out anew for whoever looks at them.
class Effect : public Visible {
public:
    Asset<Film> film;        // none: plain and lit by its surroundings
    float sortOffset = 0;    // metres by which it counts as farther off: what is nearer covers it

    virtual void Draw(Sprites& to) const = 0;
};

}
