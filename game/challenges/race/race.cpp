/*
 * Runs a race from the grid to the result. The constructor holds the player's car, places both
 * cars, seats a driver in the rival's and puts up the gates. Tick then counts down, lets both go,
 * and from there samples both progresses and judges them; After paints the rival's car once its
 * models are read and moves the camera during the countdown. The grid marks the phase: while it
 * exists nobody races, and its end releases brake, input and camera together. Results go out
 * through the shared round.
 */
#include "game/challenges/race/race.h"

#include "engine/physics/space.h"
#include "engine/render/camera.h"
#include "engine/render/model.h"
#include "game/character/third_person_motor.h"
#include "game/street/traffic/traffic_occupant.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"
#include "game/vehicles/vehicle_cabin.h"

namespace KelboGame::Challenges {

using namespace Engine;
using Vehicles::CityVehicle;

namespace {

// The two stand 3.6 m apart from middle to middle, so boxes 2.2 m wide leave 1.4 m between them.
constexpr Vec3 PlayerAt{-1.8f, 0.1f, 0}, RivalAt{1.8f, 0.1f, 0};    // metres from the middle of the line
constexpr Vec3 CarHalf{1.1f, 0.5f, 2.6f};                           // of the largest one
constexpr const char *Driver = "Traffic/People/collegian", *Gate = "models/town/race-gate";
constexpr Colour Paint{0.02f, 0.2f, 0.6f};        // of the rival's car, so that nobody takes it for his own
constexpr float Wreck = 0.05f;                    // condition, below which a car races no more
constexpr float GridPitch = 8, RacePitch = 12;    // degrees
constexpr Vec3 FirstEye{-2.1f, 0.65f, -4.3f}, LastEye{0, 1.05f, -4.8f};    // of the countdown, from the pivot
constexpr float PivotUp = 1.15f, PivotAhead = 0.2f, EyeRadius = 0.2f, EyeRoom = 0.15f, LeastDistance = 0.5f;
constexpr float FirstView = 54, LastView = 60;    // degrees

Place Line(const ActivityPoint& spot) { return {spot.route[0], Look(spot.route[1] - spot.route[0])}; }

}

bool Race::GridFree(const ActivityPoint& spot, const CityVehicle& car)
{
    const Place line = Line(spot);
    // Only colliders that belong to a car other than his own can make a place taken; kerbs, people
    // and his own car do not.
    const auto parked = [&](const Physics::Collider& c) {
        const auto* other = c.object.Above<CityVehicle>();
        return other && other != &car;
    };
    return std::ranges::all_of(std::array{PlayerAt, RivalAt}, [&](Vec3 at) {
        const Place there{line.position + line.rotation * (at + Up), line.rotation};
        return Physics::Space::Of(car.world).Free(Physics::Volume::Box(there, CarHalf),
                                                  {Physics::AllLayers, false, parked});
    });
}

Race::Race(Round& round) : round(round), line(Line(round.spot))
{
    round.phase = "Countdown";
    // The order matters: the hold must exist before the first ShowGrid, which reads its remaining
    // time, and LineUp creates the rival that SeatRival needs.
    grid.emplace(*round.car, *round.player.object.Get<Character::PlayerControls>());
    LineUp();
    SeatRival();
    SetGates();
    ShowGrid();
}

void Race::LineUp()
{
    const auto at = [this](Vec3 offset) { return Place{line.position + line.rotation * offset, line.rotation}; };
    Vehicles::VehicleRecoveryPlanner::MoveVehicleToLanding(*round.car, at(PlayerAt));
    if (auto* orbit = round.player.orbit.Get()) orbit->SetHeading(Heading(line.rotation * Forward), GridPitch);

    CityVehicle& car = Vehicles::Make(round.root.world, round.spot.opponentPrefab, at(RivalAt));
    car.object.SetParent(&round.root);
    car.offerId = "activity-opponent";
    rival = car.object.Add<CircuitOpponent>();
    rival->maxSpeed = round.spot.opponentKph;
    // Made only after the cars stand on the grid, because a progress starts measuring from the
    // position it is given.
    player.emplace(round.spot.route, round.spot.gateWidth, round.car->object.Position());
    opponent.emplace(round.spot.route, round.spot.gateWidth, car.object.Position());
}

void Race::SeatRival()
{
    World& world = round.root.world;
    Object& seat = world.Create("Driver", &rival->object);
    seat.SetActive(false);    // until he knows where he sits
    auto& driver = *world.Copy(world.scenes.Template(Driver), &seat).Get<Street::TrafficOccupant>();
    driver.cabin = rival->object.Below<Vehicles::VehicleCabin>();
    driver.WearHelmet();
    seat.SetActive(true);
}

void Race::PaintRival()
{
    const std::vector<Render::Model*> parts = rival->object.AllBelow<Render::Model>();
    // Runs again from After until every part is read; before that the materials cannot be searched
    // by name.
    painted = std::ranges::all_of(parts, [](const Render::Model* part) { return part->IsRead(); });
    if (!painted) return;
    for (Render::Model* part : parts) {
        const auto materials = part->Materials();
        // The colour goes into the values of this part, for this slot alone; the material itself
        // is only asked for its name.
        for (std::size_t slot = 0; slot < materials.size(); slot++)
            if (materials[slot]->name == "paint") part->values.Set("_BaseColor", Paint, int(slot));
    }
}

/// One at each point of the route; over the line stands a gantry.
void Race::SetGates()
{
    for (std::size_t i = 1; i < round.spot.route.size(); i++) {
        const std::vector<Vec3>& route = round.spot.route;
        Object& gate = round.root.world.Create("Gate " + std::to_string(i), &round.root);
        // Each gate looks along the line from the point before it to the one after it, so in a
        // bend it stands halfway between both directions. The last one wraps round: of 8 points,
        // gate 7 looks from point 6 to point 0.
        gate.SetPlace({route[i], Look(route[(i + 1) % route.size()] - route[i - 1])});
        gate.Add<Render::Model>().model = Gate;
    }
}

void Race::Tick(float seconds)
{
    // Without the car, its driver or the rival there is nothing to judge, so the round ends
    // without a result, during the countdown as well.
    if (!round.car || !round.car->driver || !rival) {
        round.abandoned = true;
        return;
    }
    if (grid) {
        grid->left -= seconds;
        // Rounded up, so 2.4 s left still shows 3 and each number stays for its whole second.
        round.message = std::to_string(std::max(int(std::ceil(grid->left)), 0));
        if (grid->left > 0) return;
        Go();
    }
    // Both are sampled before judging, so the positions compared belong to the same tick. The tick
    // that ends the countdown comes through here too, and its message replaces the 0.
    player->Sample(round.car->object.Position());
    opponent->Sample(rival->object.Position());
    round.gate = player->Gate();
    Judge();
}

void Race::Go()
{
    // Lets go of the player's brake and controls; the next line frees the rival in the same tick,
    // so neither gets a head start.
    grid.reset();
    rival->Race(*opponent);
    round.phase = "Race";
    if (auto* orbit = round.player.orbit.Get())
        orbit->SetHeading(Heading(round.car->object.Rotation() * Forward), RacePitch);
}

void Race::Judge()
{
    const bool leads = player->Leads(round.car->object.Position(), *opponent, rival->object.Position());
    // Capped, because after the third lap the sum would be 4.
    const int lap = std::min(player->CompletedLaps() + 1, CircuitProgress::Laps);
    round.message = "LAP " + std::to_string(lap) + " / 3     POSITION " + (leads ? "1" : "2") + " / 2";
    // Asked first, so the player wins when both finish in the same tick. A lack of fuel, a wreck
    // or the time limit counts only if neither has finished.
    if (player->Finished()) round.result = {"First place", round.spot.reward};
    else if (opponent->Finished()) round.result = {"Second place", 0};
    else if (round.car->FuelEmpty() || round.car->condition < Wreck || round.elapsed > Longest)
        round.result = {"Race ended", 0};
    // The rival brakes as soon as there is a result, whoever won.
    if (round.result) rival->Stop();
}

void Race::After(float)
{
    if (!painted && rival) PaintRival();
    if (grid) ShowGrid();
}

/// The view swings from the car's corner to behind it, and keeps clear of whatever stands there.
void Race::ShowGrid()
{
    auto* camera = Render::Camera::Main(round.root.world);
    if (!camera) return;
    const Object& car = round.car->object;
    // With 1.5 of the 3 seconds left, 0.5 goes into the smoothing. This needs the grid, so callers
    // must make sure that it exists.
    const float share = Smooth(1 - grid->left / Countdown);
    const Vec3 pivot = car.Position() + Up * PivotUp + car.Rotation() * Forward * PivotAhead;
    const Vec3 way = car.Rotation() * Lerp(FirstEye, LastEye, share), back = Normal(way);
    // His own car and he himself surround the pivot and would otherwise stop the sweep at once.
    const auto other = [&](const Physics::Collider& c) {
        return !c.object.IsUnder(car) && !c.object.IsUnder(round.player.object);
    };
    const Physics::Hit hit = Physics::Space::Of(car.world).Sweep(Physics::Volume::Ball(pivot, EyeRadius), back,
                                                                 Length(way), {Physics::WorldLayers, false, other});
    // An obstacle at 3 m puts the eye at 2.85 m. The lower limit keeps it from falling onto the
    // pivot when something stands right behind.
    const float distance = hit ? std::max(hit.distance - EyeRoom, LeastDistance) : Length(way);
    camera->object.SetPlace({pivot + back * distance, Look(-back)});
    camera->fieldOfView = Lerp(FirstView, LastView, share);
}

}
