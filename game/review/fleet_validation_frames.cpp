/*
 * Drives every car of the fleet at full throttle, first all by day and then all by night, and
 * writes one row of frame times and lamp checks for each run. Benchmark orders the runs;
 * TimeFrames sets a car going and then calls SampleFrame once a frame until five seconds have been
 * gathered. The two share the Frames record, which is made anew for each run, so no time or lamp
 * state passes from one car to the next.
 */
#include "game/review/fleet_driving_validation.h"
#include "game/vehicles/vehicle_audio.h"

/// What a frame costs with each car on the road, by day and by night.
namespace KelboGame::Review {

using namespace Engine;
using Vehicles::VehicleSignal;

namespace {

constexpr const char* Header =
    "car,lighting,frames,elapsed_s,fps,p95_frame_ms,worst_frame_ms,end_speed_kmh,headlights_ok,"
    "signals_ok,brake_lamps_ok,engine_playing";
constexpr double Measured = 5;       // seconds
constexpr std::size_t Room = 320;    // frames
constexpr float BrightTail = 2;      // emission

}

struct FleetDrivingValidation::Frames {
    bool night = false;
    std::vector<float> times;          // ms
    double previous = 0, total = 0;    // seconds
    bool left = false, right = false, hazards = false, off = false, switched = false;

    // Lamp states seen before a pause still count, and so does a switch to the right signal: only
    // the timing starts over.
    void Restart(double now)
    {
        times.clear();
        previous = now, total = 0;
    }
    // Lamps that stay lit fail, as they must also have been seen dark.
    bool Signals() const { return off && (night ? hazards : left && right); }
};

// Sorts the caller's own vector, on which TimeFrames relies. Of 30 times it takes ceil(28.5) - 1 =
// 28, the second longest; none at all gives 0.
float FleetDrivingValidation::Percentile95(std::vector<float>& times)
{
    std::ranges::sort(times);
    return times.empty() ? 0 : times[std::size_t(std::ceil(double(times.size()) * 0.95)) - 1];
}

Sequence FleetDrivingValidation::Benchmark()
{
    Begin("fleet-frames.csv", Header);
    {
        const Takeover track(*this, Clock().scale);
        for (const bool night : {false, true})
            for (int number = 0; number < int(Review().cars.size()); number++) co_await TimeFrames(number, night);
    }
    Complete("Benchmark complete", "FLEET_BENCH_DONE ");
}

Sequence FleetDrivingValidation::TimeFrames(int number, bool night)
{
    Review().Select(number);
    Review().ParkForBenchmark();
    Review().SetNight(night);
    Review().Lights->SetSignal(night ? VehicleSignal::Hazard : VehicleSignal::Left);
    Review().Status = "Warming up";
    co_await WaitPhysics(1);
    Review().Controls->TouchMove = {0, 1};
    co_await WaitPhysics(1);

    Review().Status = "Measuring driving frame times";
    frames = std::make_shared<Frames>();
    frames->night = night;
    // Room made beforehand keeps allocation out of the measured frames, up to 320 / 5 = 64 frames
    // a second.
    frames->times.reserve(Room);
    frames->Restart(Clock().Real());
    while (frames->total < Measured) {
        co_await NextFrame();
        SampleFrame();
    }
    const auto& lamps = Review().Lights->lamps;
    // Speed, headlights and engine are read before the input is reset and the brake applied.
    const float speed = Car().SpeedKph(), p95 = Percentile95(frames->times);
    const bool heads = Review().Lights->Headlights == night && LensState(lamps, Heads, night);
    const bool engine = Car().object.Get<Vehicles::VehicleAudio>()->EngineRuns();

    Review().Controls->ResetInput();
    Review().SetServiceBrake(true);
    co_await WaitPhysics(0.16f);
    co_await NextFrame();
    const bool brakes = LensState(lamps, Tails, true) && AllTails(true, BrightTail);
    const Frames& its = *frames;
    // The last time is the worst one because Percentile95 has sorted them. 300 frames in 5 s make
    // 60 fps.
    row = Row(Car().object.name, night ? "night" : "day", int(its.times.size()), float(its.total),
              float(double(its.times.size()) / its.total), p95, its.times.back(), speed, heads, its.Signals(), brakes,
              engine);
    report->Add(row);
    Log::Plain("FLEET_FRAME " + row);
}

/// After a pause it begins anew: only five seconds in one piece count.
void FleetDrivingValidation::SampleFrame()
{
    Frames& its = *frames;
    const double now = Clock().Real();
    if (!world.HasFocus() || Clock().scale <= 0) return its.Restart(now);
    const double passed = now - std::exchange(its.previous, now);
    // No time has passed, so there is no frame to count.
    if (passed <= 0) return;
    its.times.push_back(float(passed * 1000));
    its.total += passed;
    const auto& lamps = Review().Lights->lamps;
    // Both sides are compared, so hazard lights don't pass for a left or right signal.
    const auto shows = [&](bool left, bool right) {
        return LensState(lamps, LeftIndicators, left) && LensState(lamps, RightIndicators, right);
    };
    its.left |= shows(true, false), its.right |= shows(false, true);
    its.hazards |= shows(true, true), its.off |= shows(false, false);
    // By day the signal changes sides after 2.5 s, so that one run shows both.
    if (!its.night && !its.switched && its.total >= Measured / 2) {
        its.switched = true;
        Review().Lights->SetSignal(VehicleSignal::Right);
    }
}

}
