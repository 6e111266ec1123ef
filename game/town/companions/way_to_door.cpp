#include "game/town/companions/way_to_door.h"

#include "engine/maths/ground.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::Bystander;

namespace {

constexpr float OffTheDoor = 0.32f, Closer = 0.3f, OffTheEnds = 0.8f, OffTheBumper = 0.4f;    // metres
constexpr float Above = 1.2f, Below = 2;    // metres round the car's own height in which ground is looked for
constexpr float OffTheGround = 0.02f, OverKerbs = 0.12f, Step = 0.3f;
constexpr float Looks = 0.3f;                  // metres along a way
constexpr float Hidden = 100, Eyes = 0.75f;    // square metres that a way round something counts; metres
constexpr Vec3 UsualCar{1, 0.7f, 2.4f};        // half of it, where it has no box

}

Vec3 BesideCar(const Object& car, Vec3 point, const Bystander& who)
{
    const Vec3 there = car.ToWorld().Point(point);
    const std::optional<Vec3> ground = who.Ground(there, Above, Below);
    return ground ? *ground + Up * OffTheGround : there;
}

std::vector<Vec3> WayToDoor(const Vehicles::VehicleCabin& cabin, const Bystander& who)
{
    const Object& car = cabin.Vehicle()->object;
    const auto [middle, half] = cabin.Vehicle()->Hull() ? cabin.Vehicle()->HullBox() : Box{{}, UsualCar};
    const float front = middle.z + half.z, back = middle.z - half.z, width = std::fabs(middle.x) + half.x;
    const Vec3 seat = car.PointToLocal(cabin.passengerSeat->Position()), from = car.PointToLocal(who.who.Position());
    const auto ground = [&](Vec3 at) { return who.Ground(car.ToWorld().Point(at), Above, Below); };
    const auto stands = [&](Vec3 at) {
        const std::optional<Vec3> feet = ground(at);
        return feet && HeightBetween(*feet, car.ToWorld().Point(at)) < Step && who.Fits(*feet + Up * OverKerbs, &car);
    };
    const auto free = [&](const std::vector<Vec3>& way) {    // from its first point on
        for (std::size_t i = 1; i < way.size(); i++)
            for (float done = 0; done < Distance(way[i - 1], way[i]); done += Looks)
                if (!stands(way[i - 1] + Normal(way[i] - way[i - 1]) * done)) return false;
        return stands(way.back());
    };

    const float side = (cabin.handlebar ? from.x : seat.x) < 0 ? -1.f : 1.f;    // onto a saddle from where he stands
    float aside = width + who.radius + OffTheDoor;
    if (!ground({side * aside, 0, seat.z})) aside -= Closer;
    const Vec3 door{side * aside, 0, seat.z};

    // Round the end that is nearer, unless something stands there.
    const bool beyond = from.z > front || from.z < back;
    const bool ahead = std::fabs(from.z - front) < std::fabs(from.z - back);
    const auto corner = [&](float side, bool nose) {
        return Vec3{side * aside, 0, nose ? front + OffTheEnds : back - OffTheEnds};
    };
    const auto round = [&](bool nose) -> std::vector<Vec3> {
        if (side * from.x > (beyond ? width : 0)) return {door};
        if (!beyond) return {corner(-side, nose), corner(side, nose), door};
        if (nose == ahead) return {corner(side, nose), door};
        return {corner(-side, ahead), corner(-side, nose), corner(side, nose), door};
    };
    for (const bool nose : {ahead, !ahead})
        if (std::vector<Vec3> way = round(nose); free(way)) return way;

    std::optional<Vec3> other;
    float best = INFINITY;
    for (const Vec3 at : {Vec3{-door.x, 0, door.z}, Vec3{0, 0, front + who.radius + OffTheBumper},
                          Vec3{0, 0, back - who.radius - OffTheBumper}}) {
        const Vec3 there = BesideCar(car, at, who), here = who.who.Position();
        const float way =
            Length(there - here) * Length(there - here) + (who.Clear(here, there, Eyes, &car) ? 0 : Hidden);
        if (stands(at) && way < best) best = way, other = at;
    }
    return other ? std::vector{*other} : round(ahead);
}

}
