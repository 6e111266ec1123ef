#pragma once

#include "tools/house_light/light_map.h"

#include "engine/render/hours.h"

namespace HouseLight {

/// Works out the light of a house: first what sun and lamps give, then, a bounce at a time, what surfaces throw back.
class Baking {
public:
    struct Effort {
        int bounces = 6, rays = 12;    // of each bounce, from every other texel
        int last = 96, step = 1;       // rays of the last one, which is seen
        int lamps = 9;                 // rays to each lamp
    };

    Baking(House& house, std::vector<LightMap>& maps, const Effort& effort);
    void Run();
    void Finish(LightMap& map) const;    // as the game shows it: nothing can be worked out from it any more

    /// What arrives at a point from one direction.
    Light Along(Vec3 from, Vec3 way, bool indoors, Random& dice, bool* behind = nullptr, float* far = nullptr) const;
    /// Straight from the lamps: tells the way to each and its light. A point without a normal gets it from all sides.
    template<class Take> void EachLamp(Vec3 point, Vec3 normal, Random& dice, Take take) const;

private:
    static constexpr float Off = 0.003f;    // metres from a surface to where its rays start
    static constexpr float LampSize = 0.1f, LampBody = 0.28f, LampSoftness = 0.45f;    // metres; metres; square metres
    static constexpr float Faint = 0.04f;                                              // of a lamp's light
    static constexpr Vec3 DayLamp{1.5f, 1.25f, 0.9f};                                  // beside the open sky

    struct Sun {
        Vec3 way, light;
    };
    void Shine(LightMap& map);
    bool GatherAt(const LightMap::Spot& spot, int rays, Random& dice, Light& light,
                  Vec3& from) const;    // false: buried
    void Gather(LightMap& map, int rays, int step, std::vector<Light>& into);
    float DaylightAt(Vec3 point, Random& dice) const;
    void LightDarkRooms();
    Vec3 SunAt(Vec3 point, Vec3 normal, Random& dice) const;
    Light Given(const Hit& hit) const;
    Vec3 Sky(Vec3 way) const;

    House& house;
    std::vector<LightMap>& maps;
    const Effort effort;
    std::vector<Sun> suns;
    Vec3 zenith, horizon;
    std::vector<Vec3> plain;    // light on surfaces without a map
};

template<class Take> void Baking::EachLamp(Vec3 point, Vec3 normal, Random& dice, Take take) const
{
    for (const Lamp& lamp : house.lamps) {
        const Vec3 way = lamp.at + dice.InBall() * LampSize - point;
        const float square = Dot(way, way), far = std::sqrt(square), light = lamp.power / (square + LampSoftness);
        const float facing = normal == Vec3{} ? 1 : Dot(way, normal) / far;
        const float chance = std::min(light / Faint, 1.f);    // of the many far ones a few speak for all
        if (facing <= 0 || dice.Between(0, 1) > chance) continue;
        const float open = house.Open(point + normal * Off, way / far, far - LampBody).x * facing * light / chance;
        if (open > 0) take(way / far, Light{DayLamp * (open * lamp.byDay), open});
    }
}

}
