#pragma once

#include "engine/maths/bounds.h"
#include "engine/maths/colour.h"

#include <string>
#include <vector>

/// Draws triangles, lines and balls into a picture, without a window or a GPU.
class Sketch {
public:
    Sketch(int width, int height);

    /// What follows is drawn into this part of the picture, seen from `heading` degrees (0: from the front) and `down`.
    /// Things stay away that are more than `before` metres nearer to the eye than the centre.
    void Aim(int x, int y, int width, int height, Engine::Vec3 centre, float heading, float down, float metresHigh,
             float before = 1000);

    void Triangle(Engine::Vec3 a, Engine::Vec3 b, Engine::Vec3 c, Engine::Colour colour);
    void Line(Engine::Vec3 a, Engine::Vec3 b, Engine::Colour colour, float thick = 1, float nearer = 0);
    void Box(Engine::Vec3 low, Engine::Vec3 high, Engine::Colour colour);
    void Ball(Engine::Vec3 centre, float radius, Engine::Colour colour, float nearer = 0);

    bool Save(const std::string& path) const;    // a PNG

private:
    static constexpr int Fine = 2;    // dots across a pixel
    struct Spot {
        Engine::Colour colour{0.94f, 0.93f, 0.91f, 1};
        float depth = 1e9f;
    };

    Engine::Vec3 Project(Engine::Vec3 point) const;    // x and y in dots, z away from the eye in metres
    void Put(int x, int y, float depth, Engine::Colour colour);

    int width, height;    // in dots
    std::vector<Spot> dots;
    int left = 0, top = 0, right = 0, bottom = 0;
    Engine::Vec3 centre;
    Engine::Quat view;
    float scale = 1, nearest = 0;
};
