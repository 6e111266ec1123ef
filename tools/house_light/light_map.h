#pragma once

#include "tools/house_light/house.h"

namespace HouseLight {

struct Light {
    Vec3 day;    // 1: as much as the open sky gives to level ground
    float lamps = 0;
    float nearness = 0;    // of the things round about: where they are far, light changes slowly

    Light operator+(const Light& b) const { return {day + b.day, lamps + b.lamps, nearness + b.nearness}; }
    Light operator*(float s) const { return {day * s, lamps * s, nearness * s}; }
};

/// Runs something for every number below count, on all cores.
void ForEach(int count, const std::function<void(int)>& deed);

/// The texels of one model: where they lie and the light that they get.
class LightMap {
public:
    static constexpr int Spots = 4;    // places in each texel, one in each quarter
    struct Spot {
        int surface = -1;
        float u = 0, v = 0;
    };

    explicit LightMap(int size);
    void Lay(const House& house, int model);    // finds what lies where

    int At(Vec2 texel) const
    {
        const auto part = [&](float v) { return std::clamp(int(v), 0, size - 1); };
        return part(texel.y) * size + part(texel.x);
    }
    bool Used(int texel) const { return kinds[std::size_t(texel)] != Kind::Empty; }
    bool Good(int texel) const { return kinds[std::size_t(texel)] == Kind::Good; }
    int Count(int texel) const    // of its spots
    {
        const auto& all = spots[std::size_t(texel)];
        return int(std::count_if(all.begin(), all.end(), [](const Spot& spot) { return spot.surface >= 0; }));
    }
    bool Known(int texel, int step) const { return texel % size % step == 0 && texel / size % step == 0; }
    void Fill(std::vector<Light>& light) const;    // texels inside of solid things take what is beside them
    /// Along surfaces, never across an edge, and the less the nearer other things are. With a step only every so manieth
    /// texel of each row and column is known.
    void Smooth(std::vector<Light>& light, int step) const;
    void SmoothWell(std::vector<Light>& light, int step) const;
    void Write(const std::string& path) const;

    const int size;
    std::vector<std::array<Spot, Spots>> spots;    // the used ones first
    std::vector<Vec3> points, normals;
    enum class Kind : std::uint8_t { Empty, Good, Buried };
    std::vector<Kind> kinds;                // buried: inside of something solid
    std::vector<Vec3> sun;                  // what the sun gives, over the day: for the bounces
    std::vector<Light> direct, gathered;    // from lamps; from everything else
    std::vector<Vec3> from;                 // where daylight comes from, the longer the more of it

private:
    template<class Visit> void Near(int texel, int reach, int stride, Visit visit) const;
    void Spread(std::vector<Light>& light, int stride, int step) const;
    void Draw(const House& house, int surface);
    void DrawRim(const House& house, int surface, std::vector<float>& gaps);
};

}
