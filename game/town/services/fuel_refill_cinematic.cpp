#include "game/town/services/fuel_refill_cinematic.h"

#include "engine/audio/sound.h"
#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"
#include "game/character/street_look.h"
#include "game/town/city_commerce.h"
#include "game/town/services/pump_nozzle.h"
#include "game/vehicles/bodywork/vehicle_fuel_port.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::CityVehicle;
using Vehicles::FuelStation;
using Vehicles::VehicleRecoveryPlanner;

COMPONENT(FuelRefillCinematic)
COMPONENT(PumpNozzle)

namespace {

constexpr const char *Attendant = "Fuel129/Station attendant", *Nozzle = "Fuel127/Fuel nozzle";
constexpr float Lasts = 12, LongestStep = 0.1f;    // seconds
constexpr float ZoneRadius = 14;                   // metres
constexpr float Seen = 2.3f;                       // metres of his way to the filler
constexpr float Sets = 0.5f, Stands = 2, Leaves = 10.4f,
                Back = 11.5f;              // seconds: he goes, arrives, goes again, is back
constexpr float Steepest = 0.5f;           // of the way into a filler that looks up: so much leads ahead
constexpr float Flows = 4.7f, Full = 8;    // seconds
constexpr float InFiller = 0.025f;         // metres
constexpr float TurnSpeed = 9;             // share of the way in a second
constexpr float HoseBehind = 0.6f;         // metres
constexpr Vec3 Tip{0, 0.02f, 0.39f}, Grip{0, 0, -0.02f}, HoseEnd{0, -0.06f, -0.135f};    // in the nozzle
constexpr float HandleRadius = 0.02f, HandleLength = 0.14f;
constexpr Vec3 PalmDown{-0.32f, -0.73f, 0.6f};       // way of a thin thing that his left hand holds so
constexpr float Bar = 0.006f, BeforeCap = 0.017f;    // half of what he grips at flap and cap; metres before it

/// 0, then 1 for a while, then 0 again.
float During(float t, float from, float rise, float to, float fall)
{
    return Smooth((t - from) / rise) * (1 - Smooth((t - to) / fall));
}

Place Mix(const Place& a, const Place& b, float share)
{
    return {Lerp(a.position, b.position, share), Slerp(a.rotation, b.rotation, share)};
}

PumpNozzle* PumpOf(const FuelStation& station)
{
    PumpNozzle* nearest = nullptr;
    float best = 1;    // metres
    for (PumpNozzle* pump : station.world.All<PumpNozzle>())
        if (const float way = Distance(pump->object.Position(), station.nozzleHome); way < best)
            best = way, nearest = pump;
    return nearest;
}

}

FuelRefillCinematic::Run::Run(CityVehicle& car, const FuelStation& station, Render::Camera& camera)
    : car(car),
      station(station),
      filler(car.object.Get<Vehicles::VehicleFuelPort>()),
      pump(PumpOf(station)),
      view(camera),
      still(car.object.Get<Physics::Body>()),
      wasHeld(car.recoveryHeld),
      zone(car.world, ZoneRadius, {car.object.Position()})
{
    car.recoveryHeld = true;
    if (!filler) filler = car.object.Add<Vehicles::VehicleFuelPort>();
    if (pump && pump->nozzle) pump->nozzle->SetActive(false);
}

FuelRefillCinematic::Run::~Run()
{
    if (filler) filler->SetPose(0, 0);
    if (pump && pump->nozzle) pump->nozzle->SetActive(true);
    if (car) car->recoveryHeld = wasHeld;
}

bool FuelRefillCinematic::Ready() const
{
    return Live() && world.scenes.CanOpen(Attendant) && world.scenes.CanOpen(Nozzle);
}

float FuelRefillCinematic::Progress() const { return run ? Hold01(run->elapsed / Lasts) : 0; }

std::string FuelRefillCinematic::Stage() const
{
    if (!run) return "";
    static constexpr struct {
        float until;
        const char* text;
    } Stages[] = {{2.25f, "Attendant approaching"}, {3.15f, "Opening fuel flap"}, {3.85f, "Removing cap"},
                  {Flows, "Connecting nozzle"},     {Full, "Filling tank"},       {8.9f, "Removing nozzle"},
                  {9.7f, "Replacing cap"},          {10.4f, "Closing fuel flap"}, {INFINITY, "Returning nozzle"}};
    const auto* now = std::ranges::find_if(Stages, [this](const auto& stage) { return run->elapsed < stage.until; });
    const bool fills = now == &Stages[4];
    return fills && run->car && run->car->Electric() ? "Charging battery" : now->text;
}

bool FuelRefillCinematic::Begin(CityVehicle& car, const FuelStation& station, Render::Camera& camera)
{
    if (run || !Ready() || car.SpeedKph() >= CityCommerce::SlowKph) return false;
    const auto service = station.CanServe(car, car.object.WorldPlace());
    std::vector<Vec3> route = service ? station.Approach(car, service->standing) : std::vector<Vec3>();
    if (route.empty()) return false;
    bool begun = false;
    Log::Guarded("the attendant", [&] {
        Gather();
        run.emplace(car, station, camera);
        run->port = service->port;
        SetWay(std::move(route));
        if (auto* look = cast.worker->Get<Character::StreetLook>()) look->Wear(station.uniform);
        Show(true);
        cast.pose->Arrive();
        ChooseShots();
        Play(0);
        begun = true;
    });
    if (!begun) End();
    return begun;
}

/// One sees him come from a little way off. Where the whole way is no longer, he takes the nozzle from the pump.
void FuelRefillCinematic::SetWay(std::vector<Vec3> route)
{
    const auto length = [&route] {
        float sum = 0;
        for (std::size_t i = 1; i < route.size(); i++) sum += Distance(route[i - 1], route[i]);
        return sum;
    };
    run->fetches = length() <= Seen;
    if (run->fetches)
        if (const auto at = run->station->AtNozzle(*run->car, route.front())) route.insert(route.begin(), *at);
    run->length = length();
    run->entry = run->walked = run->fetches ? 0 : run->length - Seen;
    run->route = std::move(route);
}

void FuelRefillCinematic::Gather()
{
    if (!cast.worker) {
        cast.worker = world.Copy(world.scenes.Template(Attendant), &object);
        cast.pose = cast.worker->Add<FuelAttendantPose>();
    }
    if (!cast.nozzle) cast.nozzle = world.Copy(world.scenes.Template(Nozzle), &object);
    if (!cast.hose) cast.hose.emplace(object);
}

void FuelRefillCinematic::Show(bool on)
{
    for (const Ref<Object>& one : {cast.worker, cast.nozzle})
        if (one) one->SetActive(on);
    if (cast.hose) cast.hose->Show(on);
}

bool FuelRefillCinematic::Tick(float seconds)
{
    if (!run) return false;
    if (!run->car || !run->car->Live() || !run->station || run->view.Lost()) return End(), false;
    seconds = Hold(seconds, 0, LongestStep);
    run->elapsed += seconds;
    Play(seconds);
    return run->elapsed >= Lasts;
}

void FuelRefillCinematic::End()
{
    if (!run) return;
    Show(false);
    run.reset();
}

void FuelRefillCinematic::Destroyed()
{
    End();
    for (const Ref<Object>& one : {cast.worker, cast.nozzle})
        if (one) Destroy(one);
    if (cast.hose) cast.hose->Remove();
}

bool FuelRefillCinematic::Passes(Vec3 feet) const
{
    constexpr float Shoulders = 0.7f;    // metres, of two who pass
    for (float at = run ? run->entry : INFINITY; run && at <= run->length; at += Shoulders / 2)
        if (GroundDistance(RoutePoint(at), feet) < Shoulders) return true;
    return false;
}

void FuelRefillCinematic::Play(float seconds)
{
    const float t = run->elapsed;
    MoveWorker(seconds);
    run->filler->SetPose(During(t, 2.25f, 0.85f, 9.7f, 0.65f), During(t, 3.15f, 0.65f, 8.9f, 0.65f));
    cast.nozzle->SetPlace(NozzlePlace());
    MoveHands();
    LayHose();
    LetFlow();
    ShowShot();
}

Vec3 FuelRefillCinematic::RoutePoint(float metres) const
{
    const std::vector<Vec3>& route = run->route;
    for (std::size_t i = 1; i < route.size(); i++) {
        const float step = std::max(Distance(route[i - 1], route[i]), 0.001f);
        if (metres <= step) return Lerp(route[i - 1], route[i], metres / step);
        metres -= step;
    }
    return route.back();
}

Vec3 FuelRefillCinematic::Facing() const { return Normal(Flat(run->port - run->route.back())); }

Vec3 FuelRefillCinematic::Heading() const
{
    const float t = run->elapsed;
    if (t < Sets || t > Back) return Normal(Flat(Docked().position - RoutePoint(run->entry)));
    if (t >= 1.6f && t <= Leaves + 0.2f) return Facing();
    const float next = Hold(run->walked + (t < Stands ? 0.25f : -0.25f), run->entry, run->length);
    const Vec3 way = Flat(RoutePoint(next) - RoutePoint(run->walked));
    return Dot(way, way) > 0.001f ? Normal(way) : Facing();
}

void FuelRefillCinematic::MoveWorker(float seconds)
{
    const float t = run->elapsed, before = run->walked;
    const float way = t < Leaves ? Smooth((t - Sets) / (Stands - Sets)) : 1 - Smooth((t - Leaves) / (Back - Leaves));
    run->walked = Lerp(run->entry, run->length, way);
    const Vec3 heading = Heading();
    const Quat wanted = heading == Vec3{} ? cast.worker->Rotation() : Look(heading);
    const float turned = t <= 0 ? 1 : Ease(TurnSpeed, seconds);
    cast.worker->SetPlace({RoutePoint(run->walked) - Up * VehicleRecoveryPlanner::Lifted,
                           Slerp(cast.worker->Rotation(), wanted, turned)});
    cast.pose->Walk(seconds > 0 ? std::fabs(run->walked - before) / seconds : 0);
}

/// In his hand on the way, its nose up while he sees to flap and cap.
Place FuelRefillCinematic::Carried() const
{
    const float raised = During(run->elapsed, 1.6f, 0.5f, 3.85f, 0.5f) + During(run->elapsed, 8.3f, 0.5f, 10.2f, 0.5f);
    const Place worker = cast.worker->WorldPlace();
    const Vec3 at = Lerp(Vec3{0.2f, 1.03f, 0.26f}, Vec3{0.34f, 0.98f, 0.24f}, raised);
    return {worker.position + worker.rotation * at, worker.rotation * Turn(-8 - 37 * raised, Right)};
}

Place FuelRefillCinematic::Inserted() const
{
    const Vec3 into = Normal(Facing() * Steepest - run->filler->Outward());
    const Quat turn = Look(into);
    return {run->port + into * InFiller - turn * InNozzle("Tip", Tip), turn};
}

Place FuelRefillCinematic::Docked() const
{
    if (run->pump && run->pump->nozzle) return run->pump->nozzle->WorldPlace();
    return {run->station->nozzleHome, Look(Flat(run->station->nozzleHome - run->route.front()))};
}

/// It goes into the filler from above, round the open flap.
Place FuelRefillCinematic::NozzlePlace() const
{
    const float t = run->elapsed, in = During(t, 3.85f, 0.85f, 8, 0.75f);
    const Place inside = Inserted(), carried = Carried();
    const Place above{inside.position - inside.rotation * Forward * 0.1f + Up * 0.12f,
                      inside.rotation * Turn(15, Right)};
    const Place held = Mix(Mix(carried, above, in), Mix(above, inside, in), in);
    const float docked = !run->fetches ? 0 : t < Sets ? 1 - Smooth(t / Sets) : Smooth((t - Back) / (Lasts - Back));
    return Mix(held, Docked(), docked);
}

Vec3 FuelRefillCinematic::InNozzle(std::string_view part, Vec3 otherwise) const
{
    const Object* found = cast.nozzle->Child(part);
    return found ? found->LocalPosition() : otherwise;
}

void FuelRefillCinematic::MoveHands()
{
    const float t = run->elapsed;
    FuelAttendantPose& pose = *cast.pose;
    const Place nozzle = cast.nozzle->WorldPlace();
    const Object* grip = cast.nozzle->Child("Grip");
    const Quat along = grip ? grip->LocalRotation() : Turn(62, Right);
    pose.nozzle = {HandleRadius,
                   HandleLength,
                   {nozzle.position + nozzle.rotation * InNozzle("Grip", Grip), nozzle.rotation * along},
                   nozzle.rotation * -Right};
    pose.working = pose.gripAmount = 1;
    pose.bending = During(t, Stands, 0.4f, Leaves - 0.3f, 0.3f);
    pose.lookTarget = t < Leaves ? run->port : run->station->nozzleHome;

    const auto while_ = [t](float from, float to) { return During(t, from, 0.22f, to, 0.22f); };
    const float lid = std::max(while_(2.02f, 3.1f), while_(9.55f, 10.2f)),
                cap = std::max(while_(3.05f, 3.82f), while_(8.8f, 9.65f));
    const Vec3 touched =
        cap >= lid ? run->filler->CapTouch() + run->filler->Outward() * BeforeCap : run->filler->LidTouch();
    pose.filler = {Bar, 0.04f, {touched, FromTo(Up, cast.worker->Rotation() * PalmDown)}, {}};
    pose.leftHandWeight = std::max(lid, cap);
    pose.leftGripAmount = pose.leftHandWeight;
}

/// One hears what runs into a tank. A battery is filled in silence.
void FuelRefillCinematic::LetFlow()
{
    auto* sound = cast.nozzle->Get<Audio::Sound>();
    const bool flows = run->elapsed >= Flows && run->elapsed < Full && !run->car->Electric();
    if (sound && flows != sound->Playing()) flows ? sound->Play() : sound->Stop();
}

void FuelRefillCinematic::LayHose()
{
    trail.clear();
    float along = 0;
    for (std::size_t i = 0; i < run->route.size(); i++) {
        if (i > 0) along += Distance(run->route[i - 1], run->route[i]);
        if (along > run->walked - HoseBehind) break;
        trail.push_back(run->route[i]);
    }
    const Vec3 home = run->pump ? run->pump->object.ToWorld().Point(run->pump->hoseHome) : run->station->nozzleHome;
    cast.hose->Lay(home, trail, cast.nozzle->ToWorld().Point(InNozzle("Hose", HoseEnd)),
                   run->route.back().y - VehicleRecoveryPlanner::Lifted);
}

}
