#include "tools/vehicle_yard/falls.h"

#include "engine/physics/collider.h"
#include "game/vehicles/falls/traffic_rider_fall.h"
#include "tools/figure_view/flesh.h"
#include "tools/vehicle_yard/drawing.h"

#include <cstdio>

using namespace Engine;
using KelboGame::Vehicles::TrafficRiderFall;

namespace {

constexpr double Frame = 1 / 60.;
constexpr int Columns = 12, Wide = 200, High = 170, Ways = 20;
constexpr double Shown[Columns] = {0, 0.1, 0.2, 0.3, 0.45, 0.6, 0.8, 1, 1.3, 1.7, 2.5, 6};    // seconds
constexpr double Longest = 8;                                                                 // until he lies still
constexpr float DeepestAtRest = 0.07f;    // m of skin, hair and clothes

struct Spot {
    const char* name;
    Vec3 feet;
    float yaw;    // to where he is thrown
};
constexpr Spot Spots[] = {{"on the road", {0, 0, -100}, 0},    {"at the wall", {0, 0, 161.5f}, 10},
                          {"over the kerb", {17, 0, -32}, 0},  {"up the ramp", {27, 0, 9}, 0},
                          {"off the ramp", {27, 2.6f, 21}, 0}, {"beside the wall", {-3.5f, 0, 164}, 60}};
constexpr const char* People[] = {"fitter", "attendant", "apprentice", "accountant", "grocer"};

/// The deepest corner of his skin in anything solid.
struct Sunk {
    float metres = 0;
    std::string what;    // part of him
};

Sunk Depth(World& world, const Flesh& flesh)
{
    Sunk deepest;
    for (const Physics::Collider* solid : world.All<Physics::Collider>()) {
        if (solid->Form() != Physics::Shape::Box) continue;
        const Vec3 half = solid->Size() * 0.5f;
        for (std::size_t i = 0; i < flesh.Places().size(); i++) {
            const Vec3 at = solid->object.PointToLocal(flesh.Places()[i]) - solid->Centre();
            const float in = std::min({half.x - std::fabs(at.x), half.y - std::fabs(at.y), half.z - std::fabs(at.z)});
            if (in > deepest.metres) deepest = {in, flesh.BoneOf(i)};
        }
    }
    return deepest;
}

/// One of the twenty ways: who it is, what he does, from where he is hit and how hard.
struct Way {
    explicit Way(int number) : spot(Spots[number % std::size(Spots)]), number(number) {}

    const Spot& spot;
    int number;
    bool Rides() const { return number % 2; }
    Vec3 Speed() const
    {
        const float fast = 3 + float(number * 7 % 20);
        return Turn(spot.yaw, Up) * Vec3{0, 1.6f + 0.1f * fast, 0.8f * fast};
    }
    Object& Person(World& world) const
    {
        Object& person = world.Create("Person");
        person.SetActive(false);
        person.SetPlace({spot.feet + Up * (Rides() ? 0.25f : 0.01f), Turn(float(number) * 36 + spot.yaw, Up)});
        auto& figure = person.Add<Animation::Figure>();
        figure.model = std::string("models/street/") + People[std::size_t(number) % std::size(People)];
        figure.motions = Rides() ? "motions/seated" : "motions/person";
        figure.always = true;
        person.SetActive(true);
        figure.Play(Rides() ? "LaptopSit" : number % 4 ? "Walk" : "Idle", 0, float(number) * 0.3f);
        return person;
    }
};

bool Show(World& world, const Way& way, Sketch& sketch)
{
    Object& person = way.Person(world);
    auto& fall = person.Add<TrafficRiderFall>();
    auto& figure = *person.Get<Animation::Figure>();
    Flesh flesh(figure.model, figure);
    world.Step(Frame);
    fall.BeginPedestrian(way.Speed());

    Sunk deepest;
    float trembles = 0;
    double time = 0, lay = 0;
    for (int cell = 0; cell < Columns; time += Frame) {
        flesh.Follow();
        if (const Sunk now = Depth(world, flesh); now.metres > deepest.metres) deepest = now;
        if (fall.Speed() > 0.02f) lay = time;
        if (time > Longest - 2) trembles = std::max(trembles, fall.Speed());
        if (time >= Shown[cell]) {
            sketch.Aim(cell * Wide, way.number * High, Wide, High, fall.Centre(), way.spot.yaw + 115, 14, 2.2f, 12);
            Drawing(sketch).Solids(world);
            flesh.Draw(sketch);
            cell++;
        }
        world.Step(Frame);
    }
    flesh.Follow();
    const Sunk rests = Depth(world, flesh);
    const bool well = rests.metres < DeepestAtRest && lay < Longest && trembles < 0.02f;
    std::printf("%2d %-15s %-9s %4.1f m/s: still after %.1f s, %s %.0f mm deep at most, %s %.0f mm in the end%s\n",
                way.number, way.spot.name, way.Rides() ? "riding" : "on foot", double(Length(way.Speed())), lay,
                deepest.what.c_str(), double(deepest.metres * 1000), rests.what.c_str(), double(rests.metres * 1000),
                well ? "" : "  <--");
    Destroy(person);
    world.Step(Frame);
    return well;
}

}

int Fall(World& world, const char* file)
{
    Sketch sketch(Columns * Wide, Ways * High);
    bool well = true;
    for (int i = 0; i < Ways; i++) well &= Show(world, Way(i), sketch);
    return (file && !sketch.Save(file)) || !well;
}
