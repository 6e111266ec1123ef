#include "engine/particles/line.h"

#include "engine/data/scene_file.h"
#include "engine/render/sprites.h"

namespace Engine::Particles {

COMPONENT(Line)

using Render::Sprites;

namespace {

constexpr float Sharpest = 0.4f;    // of a bend: beyond it the corner is cut, or it would grow into a spike
constexpr float MostRepeats = 120;

}

Box Line::Bounds() const
{
    if (points.empty()) return {object.Position(), {}};
    Vec3 low = At(0), high = low;
    for (std::size_t i = 1; i < points.size(); i++) low = Least(low, At(i)), high = Most(high, At(i));
    const Vec3 wide = One * std::max(startWidth, endWidth);
    return Between(low - wide, high + wide);
}

void Line::Draw(Sprites& to) const
{
    float whole = 0;
    for (std::size_t i = 1; i < points.size(); i++) whole += Distance(At(i - 1), At(i));
    if (whole <= 0) return;
    const Vec3 eye = to.For().eye.position;
    const auto across = [&](std::size_t from) {    // of a stretch, towards its right
        return Normal(Cross(At(from + 1) - At(from), eye - At(from)));
    };
    Cut last{};
    for (std::size_t i = 0; i < points.size(); i++) {
        const Vec3 here = At(i), before = across(i > 0 ? i - 1 : 0), after = i + 1 < points.size() ? across(i) : before;
        const Vec3 middle = Normal(before + after);
        const float length = i ? last.length + Distance(last.at, here) : 0;
        const float half = Lerp(startWidth, endWidth, length / whole) / 2;
        const Cut cut{here, middle * (half / std::max(Dot(middle, before), Sharpest)), length};
        if (i) Join(to, last, cut, whole);
        if (i == 0) Round(to, cut, Normal(here - At(1)), whole);
        else if (i + 1 == points.size()) Round(to, cut, Normal(here - last.at), whole);
        last = cut;
    }
}

void Line::Join(Sprites& to, const Cut& from, const Cut& end, float whole) const
{
    Sprites::Corner* c = to.Add((from.at + end.at) * 0.5f);
    if (!c) return;
    const Vec3 eye = to.For().eye.position, light = to.Worn().toLight;
    const Vec3 up = Normal(end.at - from.at), side = Normal(from.half + end.half), out = Normal(eye - from.at);
    const Sprites::Bytes facing =
        light == Vec3{} ? Sprites::Facing(0, 0, 1) : Sprites::Facing(Dot(light, side), Dot(light, up), Dot(light, out));
    const float wide = std::max((startWidth + endWidth) / 2, 1e-4f), begins = std::fmod(from.length / wide, 1.f);
    const float ends = begins + std::min((end.length - from.length) / wide, MostRepeats);
    const auto fill = [&](Sprites::Corner* two, const Cut& cut, float repeat) {
        const Sprites::Bytes colour = Lerp(startColour, endColour, cut.length / whole).Bytes();
        const auto y = std::int16_t(repeat * Sprites::WholePicture), x = std::int16_t(Sprites::WholePicture);
        two[0] = {cut.at - cut.half, {0, y}, colour, facing, to.Worn().around, to.Worn().worn};
        two[1] = {cut.at + cut.half, {x, y}, colour, facing, to.Worn().around, to.Worn().worn};
    };
    fill(c, from, begins), fill(c + 2, end, ends);
}

/// Half a disc, in slices.
void Line::Round(Sprites& to, const Cut& from, Vec3 outwards, float whole) const
{
    const int slices = (roundness + 1) / 2;
    const float radius = Length(from.half);
    Cut last = from;
    for (int i = 1; i <= slices; i++) {
        const float angle = 1.5707963f * float(i) / float(slices);
        const Cut next{from.at + outwards * (radius * std::sin(angle)), from.half * std::cos(angle), from.length};
        Join(to, last, next, whole);
        last = next;
    }
}

}
