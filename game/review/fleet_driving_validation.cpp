/*
 * Starts the test runs and holds what they have in common. The Run methods turn down a bad range
 * of cars or a second run, then start the matching sequence. While a run holds a Takeover, Testing
 * is set, and that flag is what the refusals read. WaitPhysics and DriveFor count physics steps
 * instead of time, so a faster clock does not alter how much of a drive is simulated.
 */
#include "game/review/fleet_driving_validation.h"

#include "engine/data/scene_file.h"
#include "engine/platform/device.h"

/// What all runs share.
namespace KelboGame::Review {

using namespace Engine;
using Vehicles::VehicleLamp;

COMPONENT(FleetDrivingValidation)

FleetDrivingValidation::Takeover::Takeover(FleetDrivingValidation& by, float speed, End end)
    : review(by.Review()), clock(by.world.clock), scale(clock.scale), end(end)
{
    review->Testing = true;
    if (!Platform::Device::Of(by.world).phone) clock.scale = speed;
}

FleetDrivingValidation::Takeover::~Takeover()
{
    // Goes before the return below: the clock is the world's, not the reviewer's, and must not
    // stay fast when the reviewer is gone.
    clock.scale = scale;
    if (!review || review->Leaving() || !review->Live()) return;    // the scene closes: no new car comes into it
    review->Testing = false;
    review->Controls->ResetInput();
    review->SetNight(false);
    // A failed run unwinds through here, and an exception that left a destructor would end the
    // program.
    if (end == FreshCar) Log::Guarded("the test track", [this] { review->Select(0); });
}

bool FleetDrivingValidation::Refuses(int first, int last) const
{
    return first < 0 || last < first || last >= int(Review().cars.size()) || Review().Testing;
}

void FleetDrivingValidation::RunCrashChecks(int first, int last)
{
    if (!Refuses(first, last)) Start(CheckCrashRange(first, last));
}

void FleetDrivingValidation::RunHandling(int first, int last)
{
    // Comes before Refuses, which would turn down -1 as smaller than first. An empty fleet gives
    // -1 again and is then refused.
    if (last < 0) last = int(Review().cars.size()) - 1;
    if (!Refuses(first, last)) Start(MeasureHandling(first, last));
}

void FleetDrivingValidation::RunChecks(int first, int last)
{
    if (!Refuses(first, last)) Start(CheckFleet(first, last));
}

void FleetDrivingValidation::RunBenchmark()
{
    if (Review().Testing) return;
    if (Clock().ReadsMachine()) Start(Benchmark());
    else Review().Status = "Frame times need a real clock";    // here they are made of frames
}

void FleetDrivingValidation::Complete(const char* status, const char* marker)
{
    Review().Select(0);
    Review().Status = status;
    Log::Plain(marker + report->path);
}

Sequence FleetDrivingValidation::WaitPhysics(float seconds)
{
    for (int left = Steps(seconds); left > 0; left--) co_await StepEnd();
}

Sequence FleetDrivingValidation::DriveFor(float seconds)
{
    for (int left = Steps(seconds); left > 0; left--) {
        // Still pressed when the loop ends, so the caller has to let go.
        Review().Controls->TouchMove = {0, 1};
        co_await StepEnd();
    }
}

Sequence FleetDrivingValidation::BendOut()
{
    constexpr int Longest = 120;    // frames
    for (int i = 0; i < Longest && Review().damage->DentsPending(); i++) co_await NextFrame();
}

float FleetDrivingValidation::BeforeWall(float gap) const
{
    const Box hull = Car().HullBox();
    // With the hull's centre at 0.1, its half length 2.2, the wall's half extent 0.5 and a gap of
    // 0.65 this gives 3.45. The wall is measured along x.
    return hull.centre.z + hull.half.z + Review().Wall()->Bounds().half.x + gap;
}

void FleetDrivingValidation::Push(float speed) { Body().SetVelocity(Review().WallAhead() * speed); }

bool FleetDrivingValidation::Heads(const VehicleLamp& lamp)
{
    return lamp.front && !lamp.indicator && !lamp.daytimeRunning && !lamp.brakeOnly;
}

bool FleetDrivingValidation::Tails(const VehicleLamp& lamp)
{
    return !lamp.front && !lamp.indicator && !lamp.reverseOnly && !lamp.brakeOnly;
}

float FleetDrivingValidation::Emission(const VehicleLamp& lamp)
{
    const Render::Value light = lamp.surfaces[0]->values.Get("_EmissionColor").value_or(0);
    // The strongest channel, not the mean: a red lamp of 2.4, 0.1, 0.1 counts as 2.4 and not as
    // 0.87.
    return std::max({light.x, light.y, light.z});
}

bool FleetDrivingValidation::LensState(const std::vector<VehicleLamp>& lamps, Group group, bool lit)
{
    int count = 0;
    for (const VehicleLamp& lamp : lamps) {
        if (!group(lamp)) continue;
        count++;
        if (lamp.Lit != lit || lamp.surfaces[0]->hidden == lit) return false;
    }
    // Without the count a car that has no such lamp would pass.
    return count == 2;
}

}
