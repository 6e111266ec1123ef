#include "game/festival/bulb_strings.h"

#include "engine/data/scene_file.h"
#include "engine/render/sprites.h"

namespace KelboGame::Festival {

using namespace Engine;
using Render::Sprites;

COMPONENT(BulbStrings)

namespace {

constexpr int BulbPicture = 0, CablePicture = 1;
constexpr float CableSeenFrom = 30;    // metres
constexpr Colour CableColour{0.1f, 0.16f, 0.12f, 1};

}

void BulbStrings::Created()
{
    bulbs.clear();
    for (const Run& run : runs) Hang(run);
    bounds = {object.Position(), {}};
    if (!bulbs.empty()) bounds = {bulbs[0].at, {}};
    for (const Bulb& bulb : bulbs) bounds = Joined(bounds, {bulb.at, One * size});
}

void BulbStrings::Hang(const Run& run)
{
    for (std::size_t i = 1; i < run.points.size(); i++) {
        const Vec3 from = object.ToWorld().Point(run.points[i - 1]), to = object.ToWorld().Point(run.points[i]);
        const float length = Distance(from, to);
        const int count = std::max(1, int(std::lround(length / spacing)));
        for (int n = i == 1 ? 0 : 1; n <= count; n++) {
            const float t = float(n) / float(count);
            bulbs.push_back({Lerp(from, to, t) - Up * (4 * t * (1 - t) * run.sag * length), i == 1 && n == 0});
        }
    }
}

Box BulbStrings::Bounds() const { return bounds; }

void BulbStrings::Draw(Sprites& to) const
{
    const Sprites::Viewer& eye = to.For();
    const float distance = Distance(bounds, eye.eye.position);
    if (distance > seenFrom) return;
    const Sprites::Bytes facing =
        to.Worn().toLight == Vec3{} ? Sprites::Facing(0, 0, 1)
                                    : Sprites::Facing(Dot(to.Worn().toLight, eye.right), Dot(to.Worn().toLight, eye.up),
                                                      -Dot(to.Worn().toLight, eye.ahead));
    for (std::size_t i = 0; i < bulbs.size(); i++) {
        if (cable > 0 && !bulbs[i].first && distance < CableSeenFrom) DrawCable(to, i);
        to.Add(bulbs[i].at, eye.right * size, eye.up * size, colours[i % colours.size()].Bytes(), facing, BulbPicture);
    }
}

void BulbStrings::DrawCable(Sprites& to, std::size_t bulb) const
{
    const Vec3 from = bulbs[bulb - 1].at + Up * size, end = bulbs[bulb].at + Up * size;    // it runs over their tops
    const Vec3 across = Normal(Cross(end - from, to.For().eye.position - from));
    to.Add((from + end) * 0.5f, across * (cable / 2), (end - from) * 0.5f, CableColour.Bytes(),
           Sprites::Facing(0, 0.5f, 0.5f), CablePicture);
}

}
