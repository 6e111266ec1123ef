#include "engine/render/lamp_map.h"

#include <algorithm>

namespace Engine::Render {

namespace {

constexpr int Pixels = 144;         // along its sides
constexpr float Slack = 9;          // metres that the eye may go before it is worth a new one
constexpr float Rim = 12;           // over which it fades
constexpr float Measured = 1.1f;    // metres above the street: there are faces and goods
constexpr float Most = 4;           // light that the surface takes 1 for
constexpr float Highest = 8;        // and metres

float Strength(float3 colour) { return colour.x * 0.3f + colour.y * 0.6f + colour.z * 0.1f; }

struct Sum {
    float3 light{0};
    Vec3 way;
    float height = 0, weight = 0;
};

class Drawing {
public:
    explicit Drawing(Vec2 corner) : corner(corner), sums(std::size_t(Pixels) * Pixels) {}

    void Add(const Burning& lamp)
    {
        const auto [left, right] = Range(lamp.at.x - corner.x, lamp.reach);
        const auto [low, high] = Range(lamp.at.z - corner.y, lamp.reach);
        for (int row = low; row < high; row++)
            for (int column = left; column < right; column++) Add(lamp, row, column);
    }

    /// Light and the height that it comes from; then the way to it.
    GpuPictureRef Done() const
    {
        GpuPicture picture{GpuPicture::Use::Light, false, {{Pixels, Pixels * 2, {}}}};
        std::vector<std::uint8_t>& bytes = picture.sizes[0].bytes;
        const auto put = [&](float share) { bytes.push_back(std::uint8_t(std::lround(Hold01(share) * 255))); };
        for (std::size_t i = 0; i < sums.size(); i++) {
            const float3 light = sums[i].light * (Inside(int(i)) / Most);
            for (const float part : {light.x, light.y, light.z}) put(std::sqrt(part));
            put(sums[i].height / std::max(sums[i].weight, 1e-6f) / Highest);
        }
        for (const Sum& sum : sums) {
            const Vec3 way = sum.way / std::max(sum.weight, 1e-6f);
            for (const float part : {way.x, way.y, way.z}) put(part / 2 + 0.5f);
            put(1);
        }
        return std::make_shared<const GpuPicture>(std::move(picture));
    }

private:
    static constexpr float Metre = LampMap::Width / Pixels;

    static std::pair<int, int> Range(float at, float reach)
    {
        return {std::max(int((at - reach) / Metre), 0), std::min(int((at + reach) / Metre) + 1, Pixels)};
    }

    void Add(const Burning& lamp, int row, int column)
    {
        const Vec3 here{corner.x + (float(column) + 0.5f) * Metre, Measured, corner.y + (float(row) + 0.5f) * Metre};
        const Vec3 way = lamp.at - here;
        const float square = Dot(way, way), fade = 1 - square / (lamp.reach * lamp.reach);
        if (fade <= 0) return;
        const float share = fade * fade / (lamp.size + square), weight = share * Strength(lamp.colour);
        Sum& sum = sums[std::size_t(row * Pixels + column)];
        sum.light += lamp.colour * share;
        sum.way += Normal(way) * weight;
        sum.height += lamp.at.y * weight;
        sum.weight += weight;
    }

    static float Inside(int i)
    {
        const auto away = [](int pixel) { return float(std::min(pixel, Pixels - 1 - pixel)) * Metre; };
        return Hold01(std::min(away(i % Pixels), away(i / Pixels)) / Rim);
    }

    const Vec2 corner;
    std::vector<Sum> sums;
};

}

LampMap::LampMap(Gpu& gpu)
    : gpu(gpu),
      texture(gpu.Build(F::Texture::Builder()
                            .width(Pixels)
                            .height(Pixels * 2)
                            .levels(1)
                            .format(Gpu::FormatOf(GpuPicture::Use::Light, false))))
{}

bool LampMap::IsWanted(Vec3 eye) const { return drawing.Empty() && (stale || Distance(eye, middle) > Slack); }

void LampMap::Draw(Vec3 eye, std::vector<Burning> lamps)
{
    stale = false, middle = eye;
    const Vec2 corner{std::floor(eye.x - Width / 2), std::floor(eye.z - Width / 2)};
    coming = {corner.x, corner.y, 1 / Width, lamps.empty() ? 0.f : 1.f};
    drawing = Background([corner, burning = std::move(lamps)] {
        Drawing sheet(corner);
        for (const Burning& lamp : burning) sheet.Add(lamp);
        return sheet.Done();
    });
}

bool LampMap::Take(bool waits)
{
    if (drawing.Empty() || !(waits || drawing.Done())) return false;
    const GpuPictureRef picture = std::exchange(drawing, {}).Wait();
    gpu.Send(picture, 0, 0, Pixels * 2, *texture);
    place = coming;
    return true;
}

}
