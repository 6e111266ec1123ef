#include "engine/data/scene_file.h"
#include "tools/vehicle_yard/box_car.h"
#include "tools/vehicle_yard/cost.h"
#include "tools/vehicle_yard/drawing.h"
#include "tools/vehicle_yard/falls.h"

#include <cstdio>

using namespace Engine;

namespace {

constexpr const char* Help = R"(vehicle-yard drive [out.png]: a box on four wheels drives through scenes/VehicleYard
    up the road, over to the kerb and the ramp, and against the wall; says what it went through
vehicle-yard fall [out.png]: people fall twenty ways, a row of moments for each; says how deep anybody was in anything
vehicle-yard cost: what a step takes with 30 boxes, with 30 cars that drive, then park, and with ten people who drive,
    ride, stand, and fall
)";

constexpr double Frame = 1 / 60.;

/// The yard from above, and moments from the side.
class Sheet {
public:
    static constexpr int Wide = 1320, Strip = 300, Cell = 220, High = 160, Columns = Wide / Cell, Rows = 3;

    explicit Sheet(int strip) : strip(strip), sketch(Wide, strip + Rows * High) {}
    void Moment(World& world, Vec3 centre, float metresHigh)
    {
        if (count >= Columns * Rows) return;
        sketch.Aim(count % Columns * Cell, strip + count / Columns * High, Cell, High, centre, 115, 8, metresHigh, 12);
        Drawing drawing(sketch);
        drawing.Solids(world), drawing.Wheels(world);
        count++;
    }
    void FromAbove(World& world, const std::vector<Vec3>& way)
    {
        sketch.Aim(0, 0, Wide, strip, {15, 0, 8}, 90, 90, 75);
        Drawing(sketch).Solids(world);
        for (std::size_t i = 1; i < way.size(); i++) sketch.Line(way[i - 1], way[i], {0.9f, 0.1f, 0.1f}, 2, 5);
    }
    bool Save(const char* file) const { return sketch.Save(file); }

private:
    int strip, count = 0;
    Sketch sketch;
};

struct Leg {
    float x, z, kph;    // where to, and how fast
};
constexpr Leg Route[] = {{0, -90, 60}, {17, -48, 35}, {17, -20, 35}, {17, 30, 45},
                         {17, 60, 40}, {0, 105, 40},  {0, 200, 40}};

int Drive(World& world, const char* file)
{
    BoxCar car(world, {{0, 0.02f, -150}, {}});
    Sheet sheet(Sheet::Strip);
    std::vector<Vec3> way;
    const Leg* leg = Route;
    float highest = 0, hardest = 0, steer = 0;
    double next = 0;
    for (double time = 0; time < 45; time += Frame) {
        const Vec3 at = car.body.object.Position(), velocity = car.body.Velocity();
        if (at.z > leg->z - 1) leg++;
        const float aim = Heading(Vec3{leg->x - at.x, 0, leg->z - at.z}) - Heading(car.Ahead());
        steer = Towards(steer, Hold(Wrap(aim) * 0.8f, -25, 25), 60 * float(Frame));
        const float missing = leg->kph / 3.6f - car.Speed();
        car.Drive(Hold01(missing), steer, missing < -1 ? 1500 : 0);
        world.Step(Frame);

        way.push_back(at);
        highest = std::max(highest, at.y), hardest = std::max(hardest, Length(car.body.Velocity() - velocity));
        const bool worthIt = (at.z > -32 && at.z < -21) || (at.z > 15 && at.z < 42) || at.z > 160;
        if (worthIt && time >= next) sheet.Moment(world, car.body.Centre(), 4.5f), next = time + 0.24;
    }
    std::printf("highest %.2f m, hardest hit %.1f m/s, ends at %.1f, %.1f with %.3f m/s, %s\n", double(highest),
                double(hardest), double(way.back().x), double(way.back().z), double(car.Speed()),
                car.body.Asleep() ? "asleep" : "awake");
    sheet.FromAbove(world, way);
    return file && !sheet.Save(file);
}

}

int main(int count, char** words)
{
    const std::string what = count > 1 ? words[1] : "";
    const char* file = count > 2 ? words[2] : nullptr;
    if (what != "drive" && what != "fall" && what != "cost") return std::fputs(Help, stderr), 2;
    World world(std::make_shared<SceneFiles>());
    const SceneTask yard = world.scenes.Open("VehicleYard");
    while (!yard.Done()) world.Step(Frame);
    if (!yard.Error().empty()) return std::fprintf(stderr, "%s\n", yard.Error().c_str()), 1;
    return what == "drive" ? Drive(world, file) : what == "fall" ? Fall(world, file) : (Cost(world), 0);
}
