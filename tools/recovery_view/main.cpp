/*
 * Plans the recovery of stuck cars in the loaded town and draws what the planner found, seen from
 * above. main opens the scenes of Town into one world, takes the planner from it and then goes one
 * of two ways. With a picture's name alone it sets up the cases of All one after another, times
 * TryRecovery for each and draws the plan into a tile of its own. With a distance as well, Survey
 * puts one car on the points of a grid and tries just the crane there.
 */
#include "engine/data/scene_file.h"
#include "engine/physics/body.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/tow_points.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "tools/vehicle_yard/drawing.h"

#include <chrono>
#include <cstdio>

using namespace Engine;
using namespace KelboGame::Vehicles;

namespace {

constexpr const char* Help =
    R"(recovery-view OUT.png: ten cars that are stuck in town, from above, and how a truck would fetch each
    blue: how the car goes, with its landing; orange: the truck, and from where it comes; black: cable or boom
recovery-view OUT.png METRES: a car so far from the next one all over town; red where no crane finds room
)";

struct Stuck {
    const char* name;
    // Degrees: pitch, heading, roll. The car on its roof has a heading of 90 and a roll of 180.
    Vec3 at, turned;    // as Euler takes it
};
constexpr Stuck All[] = {{"on its roof", {60, 1.75f, -18.3f}, {0, 90, 180}},
                         {"on its side", {80, 0.95f, -18.3f}, {0, 90, 90}},
                         {"between two walls", {21.1f, 0.05f, -6}, {}},
                         {"in the mud", {8, 0.1f, -60}, {0, 20, 0}},
                         {"on a garden wall", {6.5f, 1.75f, -14.3f}, {4, 0, 0}},
                         {"on another car", {70, 2, -18.3f}, {0, 80, 0}},
                         {"in a showroom's doorway", {215, 0.05f, 153}, {0, 10, 0}},
                         {"on the cellar ramp", {16.8f, -1.45f, -7}, {12.7f, 0, 0}},
                         {"at the edge of the map", {590, 0.3f, -20}, {0, 60, 0}},
                         {"with a smoking engine", {120, 0.05f, -18.3f}, {0, 90, 0}}};

constexpr float Edge = 470;    // metres from the middle to where the town ends
constexpr const char* Town[] = {"HouseRefinementV9", "Town/Neighbourhood", "Town/Front", "Town/Market", "Town/West",
                                "Town/Centre",       "Town/North",         "Town/South", "Town/East"};

constexpr int Wide = 420, High = 420, Columns = 5;
// A tile of 420 pixels shows this much, about 9 pixels a metre.
constexpr float Metres = 46;

// Draws a closed ring of five corners with a pointed front, so that one sees which way a thing
// faces. The tip lies at 1.2 of the half length: for a truck of 5.5 it is 6.6 metres from the
// middle, 1.1 beyond the front corners. half.y plays no part.
void Outline(Sketch& sketch, const Place& place, Vec3 half, Colour colour, float thick)
{
    const auto corner = [&](float x, float z) {
        return place.position + place.rotation * Vec3{x * half.x, 0, z * half.z};
    };
    constexpr float Above = 20;    // over roofs
    const Vec3 corners[] = {corner(-1, -1), corner(-1, 1), corner(0, 1.2f), corner(1, 1), corner(1, -1)};
    for (int i = 0; i < 5; i++) sketch.Line(corners[i], corners[(i + 1) % 5], colour, thick, Above);
}

void Draw(Sketch& sketch, const CityVehicle& car, const VehicleRecoveryPlan& plan)
{
    constexpr Colour Blue{0.1f, 0.3f, 0.9f, 1}, Orange{0.95f, 0.5f, 0, 1}, Black{0, 0, 0, 1};
    constexpr Vec3 Truck{1.25f, 0, 5.5f};
    Outline(sketch, {plan.truck, plan.truckRotation}, Truck, Orange, 2);
    Outline(sketch, {plan.approach, plan.truckRotation}, Truck, Orange, 1);
    const Vec3 half = car.HullBox().half;
    Outline(sketch, {plan.destination, plan.destinationRotation}, half, Blue, 2);
    // The car's way in steps of a twentieth. Of each pose just the heading is kept: the outline is
    // flat, so with a roll of 90 degrees it would shrink to a line when seen from above.
    for (float share = 0; share <= 1; share += 0.05f) {
        const Place now = plan.AlignmentPose(share);
        Outline(sketch, {now.position, Turn(EulerOf(now.rotation).y, Up)}, half, Blue, 0.5f);
    }
    // The mast is given in the truck's own axes and has to be turned with the truck before it is
    // added. The line ends where the car is now, not at its destination.
    const Vec3 from =
        plan.craneLift ? plan.truck + plan.truckRotation * VehicleRecoveryPlanner::CraneMastLocal : plan.truck;
    sketch.Line(from, car.object.Position(), Black, 1, 20);
}

/// Each stands in another direction than its neighbours.
void Survey(World& world, const VehicleRecoveryPlanner& planner, float apart, Sketch& sheet)
{
    constexpr Colour Red{0.85f, 0.1f, 0.1f, 1}, Green{0.2f, 0.65f, 0.3f, 1};
    CityVehicle& car = Make(world, "family-trekker", {{0, 200, 0}, {}});
    car.object.Get<Physics::Body>()->SetKinematic(true);
    int lifted = 0, stuck = 0, number = 0;
    double longest = 0, all = 0;
    for (float x = -Edge; x <= Edge; x += apart)
        for (float z = -Edge; z <= Edge; z += apart) {
            const auto ground = planner.Ground({x, 0, z}, car);
            // number rises at each grid point, also at those skipped below, so headings run 0, 75,
            // 150, 225, 300, 15 and repeat after 24. Skipped points count neither as lifted nor as
            // stuck.
            const Place place{ground.value_or(Vec3{}), Turn(float(number++ * 75 % 360), Up)};
            if (!ground || !planner.Clear(car, place)) continue;
            car.object.SetPlace(place);
            const auto began = std::chrono::steady_clock::now();
            const bool found = planner.TryCrane(car).has_value();
            const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - began;
            longest = std::max(longest, took.count()), all += took.count();
            found ? lifted++ : stuck++;
            // A radius of 0.35 leaves a gap of 0.3 of the distance between neighbours.
            sheet.Ball(place.position + Up * 20, apart * 0.35f, found ? Green : Red);
            if (!found) std::printf("%.1f %.1f turned by %d\n", x, z, (number - 1) * 75 % 360);
        }
    std::printf("%d lifted, %d not; %.1f ms each, at most %.1f\n", lifted, stuck, all / (lifted + stuck), longest);
}

}

int main(int count, char** words)
{
    // Exit code 2 is for wrong usage, 1 for a scene that doesn't open or a picture that isn't
    // saved.
    if (count < 2 || count > 3 || words[1][0] == '-') return std::fputs(Help, stderr), 2;
    const auto files = std::make_shared<SceneFiles>();
    files->onlyKnown = true;
    World world(files);
    for (const std::string scene : Town) {
        const bool first = scene == Town[0];
        const SceneTask opening = first ? world.scenes.Open(scene) : world.scenes.OpenBeside(scene);
        while (!opening.Done()) world.Step(1 / 60.);
        if (!opening.Error().empty()) return std::fprintf(stderr, "%s\n", opening.Error().c_str()), 1;
    }
    const auto& planner = *world.First<VehicleRecoveryPlanner>();
    if (count == 3) {
        constexpr int Size = 1880;
        Sketch map(Size, Size);
        // 1880 pixels for 2 * 470 = 940 metres make two pixels a metre.
        map.Aim(0, 0, Size, Size, {0, 0, 0}, 180, 90, 2 * Edge, 25);
        Drawing(map).Solids(world);
        // Text that is no number reads as 0 and becomes 1 metre. A step of zero would keep the
        // loops in Survey from ending.
        Survey(world, planner, std::max(std::strtof(words[2], nullptr), 1.f), map);
        return map.Save(words[1]) ? 0 : 1;
    }
    // What the case "on another car" stands on: both have 70 and -18.3 for x and z.
    Make(world, "family-ridgeback", {{70, 0.02f, -18.3f}, Turn(90, Up)});
    // Ten cases in five columns make two rows, 2100 by 840 pixels. Keep the number of cases a
    // multiple of Columns, so that rows stay whole.
    Sketch sheet(Wide * Columns, High * int(std::size(All)) / Columns);
    for (std::size_t i = 0; i < std::size(All); i++) {
        const Stuck& stuck = All[i];
        CityVehicle& car =
            Make(world, "family-trekker", {stuck.at, Euler(stuck.turned.x, stuck.turned.y, stuck.turned.z)});
        // The loop takes no step between Make and this, so the plan is for the pose from All,
        // before physics moves the car.
        const auto began = std::chrono::steady_clock::now();
        const auto plan = planner.TryRecovery(car);
        const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - began;
        std::printf("%-26s %6.1f ms  %s\n", stuck.name, took.count(),
                    !plan             ? "nothing"
                    : plan->craneLift ? "crane"
                                      : "tow");
        // Divided first, then multiplied: case 7 goes to column 2 and row 1, with its corner at
        // 840, 420.
        sheet.Aim(int(i) % Columns * Wide, int(i) / Columns * High, Wide, High, stuck.at, 180, 90, Metres, 25);
        Drawing(sheet).Solids(world);
        if (plan) Draw(sheet, car, *plan);
        Destroy(Ref<Object>(car.object));
        world.Step(1 / 60.);
    }
    return sheet.Save(words[1]) ? 0 : 1;
}
