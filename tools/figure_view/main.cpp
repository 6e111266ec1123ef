#include "engine/animation/figures.h"
#include "tools/figure_view/close_ups.h"
#include "tools/figure_view/watch.h"

#include <cstdio>

using namespace Engine;
using namespace Engine::Animation;

namespace {

constexpr const char* Help = R"(figure-view [options]: shows a person in everyday scenes and says what one would dislike
    --sheet out.png                  a picture of all scenes; without it they are only measured
    --person models/people/dadi
    --motions motions/elder
    --act "sofa"                     only scenes with this in their name; a single one is drawn large. More of it: more of them
    --state "Newspaper"              a state of the motions in place of the scenes
    --hand out.png                   the right hand in the first such scene, large and from three sides
    --step 0.25                      seconds between its pictures
    --from 1 --to 2.5                seconds of it that are drawn
    --cells 2                        so many large pictures of each scene
)";

constexpr double Frame = 1 / 60.;
constexpr int RestFrames = 30;    // between scenes

struct Wish {
    std::string sheet, hand, motions = "motions/person", person = "models/people/tavren_himalayan-tee", state;
    std::vector<std::string> acts;
    float from = 0, to = 1000, step = 0.25f;
    int cells = 0;

    bool Read(int count, char** words)
    {
        for (int i = 1; i < count; i += 2) {
            const std::string word = words[i];
            if (i + 1 == count) return false;
            if (word == "--sheet") sheet = words[i + 1];
            else if (word == "--hand") hand = words[i + 1];
            else if (word == "--person") person = words[i + 1];
            else if (word == "--motions") motions = words[i + 1];
            else if (word == "--act") acts.push_back(words[i + 1]);
            else if (word == "--state") state = words[i + 1];
            else if (word == "--step") step = std::stof(words[i + 1]);
            else if (word == "--from") from = std::stof(words[i + 1]);
            else if (word == "--to") to = std::stof(words[i + 1]);
            else if (word == "--cells") cells = std::stoi(words[i + 1]);
            else return false;
        }
        return true;
    }
    bool Means(const std::string& name) const
    {
        return acts.empty() || std::ranges::any_of(acts, [&](auto& part) { return name.find(part) != name.npos; });
    }
};

/// The picture: a row of cells for each act, or large ones for a single act and on request.
class Sheet {
public:
    Sheet(int acts, int wished)
        : cells(wished      ? wished
                : acts == 1 ? 40
                            : 14),
          columns(wished || acts == 1 ? 10 : 14),
          wide(wished || acts == 1 ? 190 : 130),
          high(wished || acts == 1 ? 300 : 200),
          sketch(columns * wide, (acts * cells + columns - 1) / columns * high)
    {}
    /// The share of an act that a cell shows.
    float Moment(int cell) const { return cells == 1 ? float(cell) + 0.5f : float(cell) / float(cells - 1); }
    bool Save(const std::string& path) const { return sketch.Save(path); }

    void Draw(int act, int cell, const Actor& actor, const Actor::Act& scene, const Flesh& flesh, const Watch& watch)
    {
        const Vec3 centre = (scene.follows ? actor.object.Position() : Vec3{}) + Up * (scene.metresHigh * 0.44f);
        const int at = act * cells + cell, x = at % columns * wide, y = at / columns * high;
        sketch.Aim(x, y, wide, high, centre, scene.heading, 12, scene.metresHigh);
        DrawFloor(centre);
        actor.DrawThings(sketch);
        flesh.Draw(sketch);
        watch.Draw(sketch);
    }

private:
    void DrawFloor(Vec3 centre)
    {
        constexpr float tile = 0.25f, reach = 1;
        for (float z = std::round((centre.z - reach) / tile) * tile; z < centre.z + reach; z += tile)
            for (float x = std::round((centre.x - reach) / tile) * tile; x < centre.x + reach; x += tile) {
                const bool dark = (int(std::round(x / tile)) + int(std::round(z / tile))) & 1;
                const Colour colour = dark ? Colour{0.85f, 0.83f, 0.8f} : Colour{0.95f, 0.94f, 0.92f};
                const Vec3 near{x, -0.003f, z}, far = near + Vec3{tile, 0, tile};
                sketch.Triangle(near, near + Right * tile, far, colour);
                sketch.Triangle(near, far, near + Forward * tile, colour);
            }
    }

    int cells, columns, wide, high;
    Sketch sketch;
};

}

int main(int count, char** words)
{
    Wish wish;
    if (!wish.Read(count, words)) return std::fputs(Help, stderr), 2;
    std::vector<const Actor::Act*> acts;
    for (const Actor::Act& act : Actor::Acts())
        if (wish.Means(act.name)) acts.push_back(&act);
    const Actor::Act single = Actor::Doing(wish.state.c_str());
    if (!wish.state.empty()) acts = {&single};

    World world;
    Object& object = world.Create("Person");
    object.SetActive(false);
    auto& figure = object.Add<Figure>();
    figure.model = wish.person;
    figure.motions = wish.motions;
    auto& actor = object.Add<Actor>();
    object.SetActive(true);
    if (!figure.IsPerson()) return 2;    // the log says why

    Flesh flesh(wish.person, figure);
    CloseUps hand(wish.from, std::min(wish.to, acts.empty() ? 0 : acts[0]->seconds), wish.step);
    Sheet sheet(wish.sheet.empty() ? 0 : int(acts.size()), wish.cells);    // all acts take gigabytes
    int faults = 0;
    std::printf("%-26s%8s%8s%8s%8s%8s%8s\n", wish.person.c_str(), "slid cm", "sunk cm", "knee", "arm", "hand cm",
                "cup cm");
    for (std::size_t row = 0; row < acts.size(); row++) {
        const Actor::Act& act = *acts[row];
        actor.Begin(act);
        Watch watch(figure, flesh, [&](Vec3 point) { return actor.GroundBelow(point); });
        const int last = int(std::min(act.seconds, wish.to) / Frame + 0.5), first = int(wish.from / Frame);
        for (int frame = 0, cell = 0; frame <= last; frame++) {
            world.Step(Frame);
            flesh.seated = actor.Seated();
            flesh.Follow();
            watch.Look(float(Frame));
            if (actor.Thing()) watch.LookAtCup(*actor.Thing(), actor.Cup().radius, actor.Cup().length);
            if (row == 0 && !wish.hand.empty()) hand.Look(float(frame * Frame), actor, flesh);
            if (wish.sheet.empty() || frame < first + int(sheet.Moment(cell) * float(last - first))) continue;
            sheet.Draw(int(row), cell++, actor, act, flesh, watch);
        }
        faults += watch.Tell(act.name.c_str());
        actor.Rest();
        for (int i = 0; i < RestFrames; i++) world.Step(Frame);
    }
    if (!wish.sheet.empty() && !sheet.Save(wish.sheet)) return 2;
    if (!wish.hand.empty() && !hand.Save(wish.hand)) return 2;
    return faults ? 1 : 0;
}
