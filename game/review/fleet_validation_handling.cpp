/*
 * Measures how long a car takes to 60 and 100 km/h, how far it needs to stop, how wide it slides
 * and how soon it is straight again. MeasureHandling awaits four tests for each car, and all of
 * them write to one shared Handling record, which then becomes a row. Their order matters:
 * StopFromHundred begins where TimeSpeeds left the car, and CatchSlide takes over the slide that
 * Slide started. Times are counted in physics steps, not read from a clock.
 */
#include "game/review/fleet_driving_validation.h"

/// How a car pulls, stops and slides.
namespace KelboGame::Review {

using namespace Engine;
using Vehicles::VehicleDrive;

namespace {

constexpr const char* Header = "car,class,mass_kg,drive,torque_nm,power_kw,gearing_limit_kmh,zero_60_s,zero_100_s,"
                               "speed_at_3s_kmh,stop_100_m,slide_deg,recovery_s,lowest_wheels,recovered,pass";
constexpr float FastMotion = 4;
constexpr Vec3 Begins{-280, 0.15f, -62};
constexpr float Longest = 25, Early = 3;                     // seconds of full throttle: at most, and at least
constexpr float Hundred = 27.777779f, Sixty = 16.666668f;    // m/s
constexpr float Still = 1;                                   // km/h

const char* NameOf(VehicleDrive drive)
{
    return drive == VehicleDrive::Front ? "Front" : drive == VehicleDrive::Rear ? "Rear" : "All";
}

}

struct FleetDrivingValidation::Handling {
    float zero60 = 0, zero100 = 0, at3 = 0;    // seconds, km/h
    float stop = 0;                            // metres
    int lowestWheels = 4;
    bool stopped = false;
    float slide = 0, recovery = 0;    // degrees, seconds
    bool recovered = false;

    // A zero time means that the speed was not reached, so the first two tests also ask for 100
    // km/h. Recovery and the lowest wheel count have their own columns and don't decide here.
    bool Pass(int dents) const
    {
        return zero60 > 0 && zero100 > zero60 && stopped && stop > 10 && slide > 2 && dents == 0;
    }
};

// Takes the speed as rising evenly within the step that ends at time. From 59 to 61 km/h the share
// for 60 is 0.5, so the result lies half a step before time. Equal speeds would divide by zero and
// give the start of the step.
float FleetDrivingValidation::Crossing(float previous, float current, float threshold, float time)
{
    const float share = previous == current ? 0 : Hold01((threshold - previous) / (current - previous));
    return time - Clocks::StepLength + Clocks::StepLength * share;
}

Sequence FleetDrivingValidation::MeasureHandling(int first, int last)
{
    Begin("fleet-handling.csv", Header);
    {
        const Takeover track(*this, FastMotion, Takeover::FreshCar);
        for (int number = first; number <= last; number++) {
            Review().Select(number);
            handling = std::make_shared<Handling>();
            co_await TimeSpeeds();
            co_await StopFromHundred();
            co_await Slide();
            co_await CatchSlide();
            const Handling& its = *handling;
            const Vehicles::VehicleProfile& profile = *Car().profile;
            // Dents are counted after the last test, and a single one fails the car.
            report->Add(Row(Car().object.name, profile.displayName, profile.massKg, NameOf(profile.drive),
                            profile.peakTorqueNm, profile.peakPowerKw, profile.topSpeedKph, its.zero60, its.zero100,
                            its.at3, its.stop, its.slide, its.recovery, its.lowestWheels, its.recovered,
                            its.Pass(Review().damage->DentCount())));
            // CatchSlide leaves steering and throttle applied, which the next car must not
            // inherit.
            Review().Controls->ResetInput();
        }
    }
    Complete("Handling measurements complete", "FLEET_HANDLING_DONE ");
}

Sequence FleetDrivingValidation::TimeSpeeds()
{
    Review().Park({Begins, FleetDrivingReview::LaneRotation()});
    // The brake holds the car while it settles, so that the clock starts from rest.
    Review().SetServiceBrake(true);
    co_await WaitPhysics(0.78f);
    Review().SetServiceBrake(false);
    Review().Controls->TouchMove = {0, 1};
    Handling& its = *handling;
    // Runs on to three seconds even if 100 km/h comes sooner, or at3 would stay empty. A car that
    // doesn't get there gives up after 25 s with zero100 at 0.
    for (float elapsed = 0, previous = Car().SpeedKph(); elapsed < Longest && (elapsed < Early || its.zero100 == 0);) {
        co_await StepEnd();
        elapsed += Clocks::StepLength;
        const float current = Car().SpeedKph();
        if (its.zero60 == 0 && current >= 60) its.zero60 = Crossing(previous, current, 60, elapsed);
        if (its.zero100 == 0 && current >= 100) its.zero100 = Crossing(previous, current, 100, elapsed);
        // The sum of many float steps can end a hair below 3; without the quarter step of slack
        // the reading would come one step late.
        if (its.at3 == 0 && elapsed >= Early - Clocks::StepLength / 4) its.at3 = current;
        previous = current;
    }
}

Sequence FleetDrivingValidation::StopFromHundred()
{
    Review().Controls->ResetInput();
    Review().SetServiceBrake(true);
    // The speed is given, not driven, so slow and quick cars brake from the same 100 km/h. The
    // throttle of TimeSpeeds has to be off by now.
    Body().SetVelocity(Ahead() * Hundred);
    const Vec3 from = Car().object.Position();
    Handling& its = *handling;
    for (int left = Steps(8); left > 0; left--) {
        co_await StepEnd();
        its.lowestWheels = std::min(its.lowestWheels, Car().GroundedWheels());
        if (Car().SpeedKph() < Still) break;
    }
    // The slack of 0.1 km/h is for a car that ran out of steps just above the limit.
    its.stopped = Car().SpeedKph() < Still + 0.1f;
    its.stop = Distance(Car().object.Position(), from);
}

// Angle between where the car points and where it goes, with the sign of the sideways motion.
// Equal speeds ahead and sideways give 45 degrees. The floor of 0.05 keeps the result within 90
// degrees either way, even when the car rolls backwards.
float FleetDrivingValidation::SlideAngle() const
{
    const Vec3 way = Car().object.DirectionToLocal(Body().Velocity());
    return std::atan2(way.x, std::max(way.z, 0.05f)) * DegreesPerRadian;
}

Sequence FleetDrivingValidation::Slide()
{
    constexpr float Slow = 15;    // km/h: below that an angle says nothing
    Review().Park({Begins, FleetDrivingReview::LaneRotation()});
    Review().SetServiceBrake(false);
    co_await WaitPhysics(0.55f);
    Body().SetVelocity(Ahead() * Sixty);
    Review().Controls->TouchMove = {0.56f, 0.4f};
    Review().Controls->TouchVehicleHandbrake = true;
    for (int left = Steps(0.69f); left > 0; left--) {
        co_await StepEnd();
        // Kept without its sign, so a slide to either side counts.
        if (Car().SpeedKph() > Slow) handling->slide = std::max(handling->slide, std::fabs(SlideAngle()));
    }
}

/// As a driver does: he steers to where the car goes.
Sequence FleetDrivingValidation::CatchSlide()
{
    constexpr float Straight = 8, Rolls = 9;    // degrees, km/h
    Review().Controls->TouchVehicleHandbrake = false;
    Handling& its = *handling;
    for (int left = Steps(4), stable = 0; left > 0 && !its.recovered; left--) {
        const float angle = SlideAngle();
        // Steers in proportion to the slide: 10 degrees give 0.25, and from about 21 degrees on
        // the limit of 0.52 holds.
        Review().Controls->TouchMove = {Hold(angle / 40, -0.52f, 0.52f), 0.36f};
        co_await StepEnd();
        its.recovery += Clocks::StepLength;
        // The steps must follow one another: a single one that is too crooked or too slow starts
        // the count again. The time for this proof is part of recovery.
        stable = std::fabs(angle) < Straight && Car().SpeedKph() > Rolls ? stable + 1 : 0;
        its.recovered = stable >= Steps(0.18f);
    }
}

}
