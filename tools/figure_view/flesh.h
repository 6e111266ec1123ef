#pragma once

#include "engine/animation/figure.h"
#include "engine/render/hinges.h"
#include "engine/render/model_file.h"
#include "tools/figure_view/sketch.h"

/// The meshes of a person, carried by his bones on the processor.
class Flesh {
public:
    Flesh(const std::string& model, Engine::Animation::Figure& figure);

    float seated = 0;    // how much clothes are those of somebody who sits

    void Follow();    // takes the bones as they are now
    void Draw(Sketch& sketch) const;
    const std::vector<Engine::Vec3>& Places() const { return places; }    // of all corners, in the world
    const std::string& BoneOf(std::size_t corner) const;                  // that moves it most

    /// Metres that a point lies below the skin of trunk or legs; 0 outside.
    float Depth(Engine::Vec3 point) const;

    /// Metres that the skin of a hand is inside of a cup that stands on its origin.
    float InCup(const Engine::Object& cup, float radius, float length) const;

private:
    struct Corner {
        Engine::Vec3 place, seated;    // in the file
        std::array<std::uint8_t, 4> joints;
        std::array<float, 4> weights;
        Engine::Colour colour;
        bool trunk = false;    // and legs
        bool hand = false;
    };

    Engine::Animation::Figure& figure;
    std::vector<std::string> bones;
    std::vector<Engine::Render::Hinge> hinges;
    std::vector<Corner> corners;
    std::vector<std::uint32_t> indices;
    std::vector<Engine::Vec3> places;    // in the world
};
