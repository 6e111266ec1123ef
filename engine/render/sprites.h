#pragma once

#include "engine/maths/bounds.h"

#include <array>
#include <cstdint>
#include <cstring>
#include <span>
#include <vector>

namespace Engine::Render {

/// What particles and lines add to one picture: flat pieces with four corners each. They are drawn in one go, sorted
/// from far to near, whatever they wear.
class Sprites {
public:
    static constexpr std::size_t Most = 12000;    // pieces; more are left out
    static constexpr float WholePicture = 256;    // in the steps of uv

    using Bytes = std::array<std::uint8_t, 4>;
    struct Corner {
        Vec3 position;    // in the world
        std::array<std::int16_t, 2> uv;
        Bytes colour;    // display values
        Bytes facing;    // the way to the light along the piece, up it and out of it
        Bytes around;    // what arrives from all sides, then the sun's share
        Bytes worn;      // picture, covering, relief, heat
    };

    /// For whom the picture is.
    struct Viewer {
        Place eye;
        float height = 1.15f;    // of what shows a metre ahead
        Vec3 right, up, ahead;

        Viewer() = default;
        Viewer(const Place& eye, float fieldOfView)
            : eye(eye),
              height(2 * std::tan(fieldOfView / DegreesPerRadian / 2)),
              right(eye.rotation * Right),
              up(eye.rotation * Up),
              ahead(eye.rotation * Forward)
        {}
    };

    /// What the pieces that follow wear, and the light they stand in.
    struct Dress {
        Bytes around{128, 128, 128, 0}, worn{0, 255, 0, 0};
        Vec3 toLight = Up;
        int cells = 1;
        float sortOffset = 0;
    };

    Sprites() { depths.reserve(Most), order.resize(Most), other.resize(Most); }
    void Begin(const Viewer& who, std::span<Corner> memory)
    {
        viewer = who, room = memory;
        depths.clear();
    }
    void Wear(const Dress& what) { dress = what; }

    const Viewer& For() const { return viewer; }
    const Dress& Worn() const { return dress; }
    std::size_t Count() const { return depths.size(); }

    /// Four corners of a piece to be filled, first its lower edge, then its upper one. None when it is behind the viewer
    /// or there is no room left.
    Corner* Add(Vec3 middle)
    {
        const float depth = Dot(middle - viewer.eye.position, viewer.ahead);
        if (depth < Closest || (depths.size() + 1) * 4 > room.size()) return nullptr;
        const float counted = std::max(depth + dress.sortOffset, 0.f);
        std::uint32_t bits;
        std::memcpy(&bits, &counted, sizeof bits);    // grow with the number, and their upper half is fine enough
        depths.push_back(std::uint16_t(~(bits >> 15)));
        return &room[(depths.size() - 1) * 4];
    }

    /// `side` and `up` reach from the middle of the piece to its edges.
    void Add(Vec3 middle, Vec3 side, Vec3 up, Bytes colour, Bytes facing, int cell)
    {
        Corner* c = Add(middle);
        if (!c) return;
        const auto size = std::int16_t(WholePicture / float(dress.cells));
        const auto x = std::int16_t(cell % dress.cells * size), y = std::int16_t(cell / dress.cells * size);
        const auto right = std::int16_t(x + size), top = std::int16_t(y + size);
        const Vec3 low = middle - up, high = middle + up;
        c[0] = {low - side, {x, y}, colour, facing, dress.around, dress.worn};
        c[1] = {low + side, {right, y}, colour, facing, dress.around, dress.worn};
        c[2] = {high - side, {x, top}, colour, facing, dress.around, dress.worn};
        c[3] = {high + side, {right, top}, colour, facing, dress.around, dress.worn};
    }

    /// Six for each piece, the farthest one first.
    void Sort(std::span<std::uint16_t> indices);

    static std::uint8_t Byte(float share) { return std::uint8_t(Hold01(share) * 255 + 0.5f); }
    static Bytes Facing(float along, float upwards, float outwards)    // each -1 to 1
    {
        const auto byte = [](float part) { return std::uint8_t(127.5f + 127.f * part); };
        return {byte(along), byte(upwards), byte(outwards), 0};
    }

private:
    static constexpr float Closest = 0.1f;    // metres

    Viewer viewer;
    Dress dress;
    std::span<Corner> room;
    std::vector<std::uint16_t> depths, order, other;
};

}
