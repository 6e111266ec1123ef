#include "game/town/services/vehicle_recovery_cinematic.h"

#include "engine/core/marker.h"
#include "engine/data/scene_file.h"
#include "engine/render/reading.h"
#include "game/base/preparing.h"
#include "game/town/city_commerce.h"
#include "game/vehicles/city_vehicle.h"
#include "game/vehicles/services/tow_points.h"
#include "game/vehicles/services/vehicle_recovery_planner.h"

namespace KelboGame::Town {

using namespace Engine;
using Vehicles::CityVehicle;
using Vehicles::VehicleRecoveryPlanner;
namespace TowPoints = Vehicles::TowPoints;

COMPONENT(VehicleRecoveryCinematic)

namespace {

constexpr const char* Template = "Recovery115/Tow truck";
constexpr float ZoneRadius = 22, LongestStep = 0.1f;    // metres; seconds

// seconds of a tow
constexpr float Arrives = 2.2f, Hooked = 3.7f, Winched = 8, Left = 8.8f;
constexpr float Gone = 9.2f, Back = 9.5f, Unloads = 10, Unloaded = 13.4f;
constexpr float Road = 10, Garage = 14, Crane = 2.8f;    // all of it, but for the alignment
constexpr double BeforeStart = 3;

std::vector<Vec3> Centres(const CityVehicle& vehicle, const Vehicles::VehicleRecoveryPlan& plan)
{
    std::vector<Vec3> all{vehicle.object.Position(), plan.alignedPosition, plan.approach, plan.truck, plan.destination};
    if (plan.toGarage) all.push_back(plan.garageTruck);
    return all;
}

}

VehicleRecoveryCinematic::Run::Run(CityVehicle& vehicle, Render::Camera& camera, const VehicleRecoveryPlan& plan,
                                   const VehicleRecoveryPlanner& planner)
    : vehicle(vehicle),
      planner(planner),
      plan(plan),
      view(camera),
      towed(vehicle),
      zone(vehicle.world, ZoneRadius, Centres(vehicle, plan)),
      approach(TowTruck::Standing(planner, vehicle, {plan.approach, plan.truckRotation})),
      stand(TowTruck::Standing(planner, vehicle, {plan.truck, plan.truckRotation})),
      hook(plan.craneLift ? TowPoints::Front(vehicle) : TowPoints::Towards(vehicle, plan.truck))
{}

bool VehicleRecoveryCinematic::Ready() const
{
    return Live() && world.scenes.CanOpen(Template) && world.First<VehicleRecoveryPlanner>();
}

void VehicleRecoveryCinematic::Started()
{
    ground = world.First<Preparing>();
    Start(Prepare());
}

/// While nobody waits for it.
Sequence VehicleRecoveryCinematic::Prepare()
{
    co_await Seconds(BeforeStart);
    if (run || !Ready()) co_return;
    co_await Until([this] { return Render::AreRead(world.scenes.Template(Template)); });
    if (!run && Ready()) Gather();
}

void VehicleRecoveryCinematic::Gather()
{
    if (truck) return;
    Object& made = world.Copy(world.scenes.Template(Template), &object);
    truck = made.Get<TowTruck>();
    crane = made.Below<RecoveryCrane>();
    overlay.Build(object);
    Show(false);
}

void VehicleRecoveryCinematic::Show(bool on)
{
    if (truck) truck->object.SetActive(on);
    if (crane) crane->object.SetActive(on && run && run->plan.craneLift);
    overlay.Show(on);
}

bool VehicleRecoveryCinematic::Begin(CityVehicle& vehicle, Render::Camera& camera,
                                     const std::vector<Render::Drawable*>& hidden, const VehicleRecoveryPlan& plan)
{
    if (run || !Ready() || vehicle.SpeedKph() >= CityCommerce::SlowKph) return false;
    bool begun = false;
    Log::Guarded("the tow truck", [&] {
        Gather();
        run.emplace(vehicle, camera, plan, *world.First<VehicleRecoveryPlanner>());
        run->hidden.Cover(hidden);
        Show(true);
        truck->object.SetPlace(run->approach);
        truck->engine->Play();
        Play(0);
        begun = true;
    });
    if (!begun) End(false);
    return begun;
}

bool VehicleRecoveryCinematic::Tick(float seconds)
{
    const Marker marker("Kelbo.Recovery");
    if (!run) return false;
    if (!run->vehicle || !run->vehicle->Live() || !run->planner || run->view.Lost()) return End(false), false;
    seconds = Hold(seconds, 0, LongestStep);
    run->elapsed += seconds;
    if (run->arrived && Phase() > Back && !BayThere()) run->elapsed -= seconds;
    Play(seconds);
    return run->elapsed >= Duration();
}

void VehicleRecoveryCinematic::End(bool commit)
{
    if (!run) return;
    if (commit) {
        const Place left{run->plan.destination, run->plan.destinationRotation};
        run->towed.LeaveAt({left.position - Up * OverRoad(left), left.rotation});
    }
    Show(false);
    run.reset();
}

void VehicleRecoveryCinematic::Destroyed()
{
    End(false);
    if (truck) Destroy(Ref<Object>(truck->object));
}

float VehicleRecoveryCinematic::Duration() const
{
    if (!run) return Road;
    return (run->plan.toGarage ? Garage : run->plan.craneLift ? Crane : Road) + run->plan.alignmentDuration;
}

float VehicleRecoveryCinematic::Phase() const
{
    const float aligns = run->plan.alignmentDuration;
    return run->plan.craneLift ? run->elapsed - aligns : run->elapsed - Hold(run->elapsed - Hooked, 0, aligns);
}

std::string VehicleRecoveryCinematic::Stage() const
{
    if (!run) return "";
    const VehicleRecoveryPlan& plan = run->plan;
    const float phase = Phase();
    if (plan.craneLift && run->elapsed >= Arrives && phase < Arrives) return RecoveryCrane::Stage(Lift());
    if (plan.craneLift && !plan.toGarage && phase >= Arrives) return "Recovery complete";
    if (run->elapsed < Arrives) return "Recovery arriving";
    if (phase < Hooked) return run->vehicle->bike ? "Strapping the front fork" : "Securing chassis tow hook";
    if (phase < Winched) return "Winching vehicle";
    if (plan.toGarage && phase < Unloads)
        return plan.toFuel ? "Transporting to fuel station" : "Transporting to service centre";
    return "Lowering vehicle";
}

/// Between the two places of a tow across town.
float VehicleRecoveryCinematic::Black() const
{
    const float phase = Phase();
    if (!run->plan.toGarage || phase < Winched) return 0;
    return phase < Winched + 1 ? Smooth(phase - Winched) : 1 - Smooth(phase - Back);
}

void VehicleRecoveryCinematic::Play(float seconds)
{
    MoveTruck();
    MoveVehicle(seconds);
    MoveTackle();
    truck->Flash(run->elapsed);
    Sound();
    ShowShot(seconds);
    overlay.Tell(Stage(), Progress(), Black());
}

/// What stands at the bay comes once the camera looks there. First its walls, then what they hold.
bool VehicleRecoveryCinematic::BayThere()
{
    constexpr std::uint64_t Settles = 30;    // frames
    if (ground && !ground->VisibleReady()) run->cameThere = Clock().Frame();
    return !ground || Clock().Frame() > run->cameThere + Settles;
}

void VehicleRecoveryCinematic::MoveTruck()
{
    constexpr float Footing = 0.1f;    // seconds
    const VehicleRecoveryPlan& plan = run->plan;
    if (plan.toGarage && Phase() >= Gone) {
        if (!std::exchange(run->arrived, true)) {
            run->cameThere = Clock().Frame();
            run->chosen = false;
            run->nextChoice = run->nextFooting = 0;
        }
        run->bay = TowTruck::Standing(*run->planner, *run->vehicle, {plan.garageTruck, plan.destinationRotation});
        truck->DriveTo(run->bay);
    } else {
        const float share = Smooth(run->elapsed / Arrives);
        truck->DriveTo({Lerp(run->approach.position, run->stand.position, share),
                        Slerp(run->approach.rotation, run->stand.rotation, share)});
    }
    if (run->elapsed < run->nextFooting) return;
    run->nextFooting = run->elapsed + Footing;
    truck->FeelGround(*run->planner, *run->vehicle);
}

void VehicleRecoveryCinematic::MoveVehicle(float seconds)
{
    const VehicleRecoveryPlan& plan = run->plan;
    if (run->elapsed < (plan.craneLift ? Arrives : Hooked)) return;
    const bool aligned = plan.craneLift || run->elapsed >= Hooked + plan.alignmentDuration;
    if (plan.toGarage && Phase() >= Hooked && aligned) return run->towed.MoveTo(OnTruck(VehiclePlace()), 0, seconds);
    constexpr float Near = 0.1f, Far = 0.4f;    // plans lie a little over the road; what hangs higher stays there
    const bool rises = plan.craneLift && run->elapsed < Arrives + 5;
    Place place = VehiclePlace();
    const float over = OverRoad(place);
    const float lower = rises || over >= Far ? 0
                        : over <= Near       ? std::max(over, 0.f)
                                             : Near * (Far - over) / (Far - Near);
    place.position.y -= lower;
    run->towed.MoveTo(place, over - lower, seconds);
}

/// Of its origin, in metres.
float VehicleRecoveryCinematic::OverRoad(const Place& place) const
{
    const auto road = run->planner->Ground(place.position, *run->vehicle);
    return road ? place.position.y - (road->y - VehicleRecoveryPlanner::Lifted) : 0;
}

Place VehicleRecoveryCinematic::VehiclePlace() const
{
    constexpr float ArcOnRoad = 0.06f, ArcOnDeck = 0.12f;    // metres
    const VehicleRecoveryPlan& plan = run->plan;
    const float t = run->elapsed, aligns = plan.alignmentDuration, phase = Phase();
    if (plan.craneLift && phase < Arrives) return plan.LiftPose(t - Arrives);
    if (!plan.craneLift && t < Hooked + aligns) return plan.AlignmentPose(Smooth((t - Hooked) / aligns));
    const Vec3 deck = truck->object.ToWorld().Point(TowTruck::OnDeck);
    if (run->arrived)
        return {Lerp(deck, plan.destination, Smooth((phase - Unloads) / (Unloaded - Unloads))),
                plan.destinationRotation};
    const float share = Smooth((phase - Hooked) / (Winched - Hooked));
    const Vec3 arc = Up * (std::sin(share * 180 / DegreesPerRadian) * (plan.toGarage ? ArcOnDeck : ArcOnRoad));
    return {Lerp(plan.alignedPosition, plan.toGarage ? deck : plan.pickup, share) + arc, plan.vehicleRotation};
}

/// On road, ramp or deck, whichever is below its axles.
Place VehicleRecoveryCinematic::OnTruck(Place place) const
{
    const float axle = 0.6f * run->vehicle->HullBox().half.z;
    const Vec3 at = truck->object.PointToLocal(place.position);
    const float front = Surface(at.z + axle, at.x), rear = Surface(at.z - axle, at.x);
    place.position.y = (front + rear) / 2;
    const Quat heading = run->arrived ? run->plan.destinationRotation : run->plan.truckRotation;
    place.rotation = heading * Turn(-std::atan2(front - rear, 2 * axle) * DegreesPerRadian, Right);
    return place;
}

float VehicleRecoveryCinematic::Surface(float along, float aside) const
{
    const Vec3 deck = truck->object.ToWorld().Point({aside, TowTruck::Deck, along});
    const auto found = run->planner->Ground(deck, *run->vehicle);
    const float road = found ? found->y - VehicleRecoveryPlanner::Lifted
                             : (run->arrived ? run->plan.destination : run->plan.alignedPosition).y;
    return Lerp(road, deck.y, (along - TowTruck::RampFoot) / (TowTruck::RampTop - TowTruck::RampFoot));
}

/// Ramps, cable and crane.
void VehicleRecoveryCinematic::MoveTackle()
{
    constexpr float Unfolds = 1.4f, Slack = 0.26f, Tight = 0.035f;
    const VehicleRecoveryPlan& plan = run->plan;
    const float phase = Phase();
    if (plan.toGarage) truck->Unfold((phase - Arrives) / Unfolds, run->vehicle->bike);
    const bool hooked =
        phase > Arrives && phase < (plan.toGarage ? Unloaded : Left) && (!plan.craneLift || plan.toGarage);
    if (hooked)
        truck->Haul(Smooth((phase - Arrives) / (Hooked - Arrives)), run->vehicle->object.ToWorld().Point(run->hook),
                    phase < Hooked ? Slack : Tight);
    else truck->Unhook();
    if (plan.craneLift) crane->Work(Lift());
}

RecoveryCrane::Job VehicleRecoveryCinematic::Lift() const
{
    return {*run->planner, run->plan, *run->vehicle, run->elapsed - Arrives};
}

void VehicleRecoveryCinematic::Sound() const
{
    constexpr float Deployed = 3.4f;
    const float phase = Phase();
    const bool hauls = phase >= Hooked && phase < (run->plan.toGarage ? Unloaded : Winched);
    const bool lifts = run->plan.craneLift && run->elapsed > Deployed && phase < Arrives;
    if (hauls || lifts) {
        if (!truck->winch->Playing()) truck->winch->Play();
    } else truck->winch->Stop();
}

}
