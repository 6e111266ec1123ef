#include "engine/animation/figures.h"
#include "engine/core/log.h"
#include "tools/figure_view/acts.h"
#include "tools/figure_view/watch.h"

#include <cstdio>

using namespace Engine;
using namespace Engine::Animation;

namespace {

struct Layout {
    int columns, rows, wide, high;    // of an act; pixels of a cell
};
constexpr Layout Many{14, 1, 130, 200}, Single{10, 4, 190, 300};
constexpr double Frame = 1 / 60.;

void DrawFloor(Sketch& sketch, Vec3 centre, const Actor::Act& act)
{
    constexpr float tile = 0.25f, reach = 1;
    for (float z = std::round((centre.z - reach) / tile) * tile; z < centre.z + reach; z += tile)
        for (float x = std::round((centre.x - reach) / tile) * tile; x < centre.x + reach; x += tile) {
            const bool dark = (int(std::round(x / tile)) + int(std::round(z / tile))) & 1;
            const Colour colour = dark ? Colour{0.85f, 0.83f, 0.8f} : Colour{0.95f, 0.94f, 0.92f};
            const Vec3 a{x, -0.003f, z}, b = a + Vec3{tile, 0, 0}, c = a + Vec3{tile, 0, tile},
                                         d = a + Vec3{0, 0, tile};
            sketch.Triangle(a, b, c, colour);
            sketch.Triangle(a, c, d, colour);
        }
    for (const auto& box : act.things) sketch.Box(box.low, box.high, {0.72f, 0.6f, 0.46f});
}

}

int main(int count, char** words)
{
    float from = 0, to = 1000;    // seconds that are drawn
    std::string sheet, motions = "motions/person", person = "models/people/tavren_himalayan-tee", only;
    for (int i = 1; i + 1 < count; i += 2) {
        const std::string word = words[i], value = words[i + 1];
        if (word == "--sheet") sheet = value;
        else if (word == "--person") person = value;
        else if (word == "--motions") motions = value;
        else if (word == "--act") only = value;
        else if (word == "--from") from = std::stof(value);
        else if (word == "--to") to = std::stof(value);
        else if (word == "--content") Assets::folder = value;
        else
            return std::fprintf(stderr,
                                "figure-view [--sheet out.png] [--person models/people/dadi] [--act part-of-a-name]\n"),
                   2;
    }
    std::vector<const Actor::Act*> acts;
    for (const Actor::Act& act : Actor::Acts())
        if (std::string(act.name).find(only) != std::string::npos) acts.push_back(&act);

    World world;
    Object& object = world.Create("Person");
    object.SetActive(false);
    auto& figure = object.Add<Figure>();
    figure.model = person;
    figure.motions = motions;
    auto& actor = object.Add<Actor>();
    object.SetActive(true);
    if (!figure.IsPerson()) return 1;    // the log says why

    Flesh flesh(person, figure);
    const Layout& format = acts.size() == 1 ? Single : Many;
    const int cells = format.columns * format.rows;
    Sketch sketch(format.columns * format.wide, int(acts.size()) * format.rows * format.high);
    std::printf("%-26s %8s %8s %8s %8s\n", person.c_str(), "slid cm", "sunk cm", "knee", "hand cm");
    for (std::size_t row = 0; row < acts.size(); row++) {
        const Actor::Act& act = *acts[row];
        actor.Begin(act);
        Watch watch(figure, flesh, [&](Vec3 point) { return actor.GroundBelow(point); });
        const int frames = int(std::min(act.seconds, to) / Frame), first = int(from / Frame);
        for (int i = 0, cell = 0; i <= frames; i++) {
            world.Step(Frame);
            flesh.seated = actor.Seated();
            flesh.Follow();
            watch.Look(float(Frame));
            if (i < first + cell * (frames - first) / (cells - 1)) continue;
            const Vec3 centre = (act.follows ? object.Position() : Vec3{}) + Up * (act.metresHigh * 0.44f);
            const int x = cell % format.columns, y = int(row) * format.rows + cell / format.columns;
            sketch.Aim(x * format.wide, y * format.high, format.wide, format.high, centre, act.heading, 12,
                       act.metresHigh);
            DrawFloor(sketch, centre, act);
            flesh.Draw(sketch);
            watch.Draw(sketch);
            cell++;
        }
        std::printf("%-26s %8.1f %8.1f %8.1f %8.1f   at %.2f %.2f %.2f s\n", act.name, watch.slid * 100,
                    watch.sunk * 100, watch.knee, watch.inside * 100, watch.slidAt, watch.kneeAt, watch.insideAt);
    }
    return sheet.empty() || sketch.Save(sheet) ? 0 : 1;
}
