#pragma once

#include "engine/maths/colour.h"
#include "engine/render/effect.h"

namespace KelboGame::Festival {

/// Strings of small lamps that hang from point to point: the bulbs on their cable, or the glow round them. All pieces
/// are drawn together with the particles, so a house full of them costs no draw of its own.
class BulbStrings final : public Engine::Render::Effect {
public:
    struct Run {
        std::vector<Engine::Vec3> points;    // in the object's space
        float sag = 0;                       // share of each stretch that its middle hangs down

        FIELDS(Run, points, sag)
    };

    // set in the scene; metres
    std::vector<Run> runs;
    float spacing = 0.4f, size = 0.035f;    // between bulbs; from the middle of a piece to its edge
    float cable = 0;                        // its thickness; 0: none
    float seenFrom = 120;                   // and nearer

    std::vector<Engine::Colour> colours{{1, 1, 1, 1}};    // of the bulbs in turn
    int Count() const { return int(bulbs.size()); }

    void Created() override;
    Engine::Box Bounds() const override;
    void Draw(Engine::Render::Sprites& to) const override;

private:
    void Hang(const Run& run);
    void DrawCable(Engine::Render::Sprites& to, std::size_t bulb) const;

    struct Bulb {
        Engine::Vec3 at;
        bool first = false;    // of its run: no cable leads to it
    };
    std::vector<Bulb> bulbs;    // in the world, for nobody moves the house
    Engine::Box bounds;

public:
    FIELDS(BulbStrings, hidden, film, runs, spacing, size, cable, seenFrom, Count)
};

}
