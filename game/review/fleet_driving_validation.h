#pragma once

#include "game/review/fleet_driving_review.h"
#include "game/review/report.h"

#include <cmath>

namespace KelboGame::Review {

/// How a car's lamps and roof did.
struct EquipmentResult {
    bool night = false, brake = false, left = false, right = false, hazards = false;
    bool roof = true, interlock = true;    // it opens and shuts, and only while the car stands
    bool starter = false;                  // one heard it
    std::string roofType = "Fixed";
    float idlePitch = 1;

    bool Passed() const { return night && brake && left && right && hazards && roof && interlock && starter; }
};

/// So many pixels of the inspection picture change when that part is hidden.
struct CrashPicture {
    std::int32_t glass = 0, coolant = 0, compartment = 0;
};

/// Drives, crashes, lights and times the cars of the FleetDrivingReview beside it, one after the other, and writes down what
/// came out. All its waits are whole steps of the physics.
class FleetDrivingValidation final : public Engine::Component {
public:
    // set in the scene: numbers of cars in the fleet
    std::vector<std::int32_t> pedalCars{8, 17, 19, 26};                 // that also drive into the wall by themselves
    std::int32_t photoCar = 17;                                         // on phones
    std::vector<std::int32_t> compartmentCars{3, 7, 10, 21, 22, 27};    // on phones: what is below their bonnets

    // Nothing happens while one runs, or when there are no such cars.
    void RunCrashChecks(int first, int last);
    void RunHandling(int first, int last);    // last -1: all from the first on
    void RunChecks(int first, int last);      // the life of a car
    void RunBenchmark();

    static int Steps(float seconds) { return int(std::ceil(seconds / Engine::Clocks::StepLength)); }
    static float Crossing(float previous, float current, float threshold, float time);    // when a speed was reached
    static float Percentile95(std::vector<float>& times);                                 // which it sorts

    CrashPicture InspectPicture(Vehicles::VehicleDamage& damage, const Vehicles::VehicleImpactPart& pane);

    // Lamps by what they do; a car has two of each, and two indicators on either side.
    using Group = bool (*)(const Vehicles::VehicleLamp&);
    static bool Heads(const Vehicles::VehicleLamp& lamp);
    static bool Tails(const Vehicles::VehicleLamp& lamp);
    static bool LeftIndicators(const Vehicles::VehicleLamp& lamp) { return lamp.indicator && !lamp.right; }
    static bool RightIndicators(const Vehicles::VehicleLamp& lamp) { return lamp.indicator && lamp.right; }
    static float Emission(const Vehicles::VehicleLamp& lamp);
    static bool LensState(const std::vector<Vehicles::VehicleLamp>& lamps, Group group, bool lit);

private:
    class Takeover;
    using Sequence = Engine::Sequence;

    FleetDrivingReview& Review() const { return *object.Get<FleetDrivingReview>(); }
    Vehicles::CityVehicle& Car() const { return *Review().Car; }
    Engine::Physics::Body& Body() const { return *Car().object.Get<Engine::Physics::Body>(); }
    Engine::Vec3 Ahead() const { return Car().object.Rotation() * Engine::Forward; }
    bool Refuses(int first, int last) const;
    void Begin(const char* file, std::string_view header) { report.emplace(world, file, header); }
    void Complete(const char* status, const char* marker);    // of a run that came to its end
    Sequence WaitPhysics(float seconds);
    Sequence DriveFor(float seconds);     // with all it has
    Sequence BendOut();                   // until the metal has given way
    float BeforeWall(float gap) const;    // metres from the car's middle to the wall's, its nose so far off
    void Push(float speed);               // towards the wall

    // fleet_validation_crash.cpp
    struct Crash;
    Sequence CheckCrashRange(int first, int last);
    Sequence CheckPedalImpacts();
    Sequence PedalToWall(float distance);
    Sequence CrashCar(int number);
    Sequence PhotographSignals();
    Sequence HitGently();
    Sequence HitHard();
    Sequence HitSeverely();
    Sequence CrackLocally();
    bool Repaired();
    Sequence WallHit(float speed);
    Sequence DevicePhoto(std::string name);

    // fleet_validation_equipment.cpp
    Sequence CheckEquipment();    // fills `equipment`, the starter left out
    Sequence CheckBrakeLamps();
    Sequence CheckBlink(Vehicles::VehicleSignal mode);    // fills `blinked`
    Sequence CheckRoof();
    Sequence MoveRoof(bool open);    // fills `roofMoved`
    bool AllTails(bool lit, float least) const;
    Engine::Ref<Engine::Object> RoofPivot() const;
    bool ShowsRoof() const;

    // fleet_validation_life.cpp
    struct Life;
    Sequence CheckFleet(int first, int last);
    Sequence LiveOn();
    Sequence ListenToStart();
    Sequence Accelerate();
    Sequence Brake();
    Sequence Drift();
    Sequence MeetWall();
    Sequence RunDry();
    void Refill();
    Sequence Restart();
    float PanelChange() const;    // millimetres that its metal has moved at most
    bool OwnEngine() const;       // no other car sounds like it

    // fleet_validation_handling.cpp
    struct Handling;
    Sequence MeasureHandling(int first, int last);
    Sequence TimeSpeeds();
    Sequence StopFromHundred();
    Sequence Slide();
    Sequence CatchSlide();
    float SlideAngle() const;    // degrees, to the right above 0

    // fleet_validation_frames.cpp
    struct Frames;
    Sequence Benchmark();
    Sequence TimeFrames(int number, bool night);
    void SampleFrame();

    std::optional<Report> report;    // of this run
    std::string row;                 // of this car
    EquipmentResult equipment;
    bool blinked = false, roofMoved = false;
    std::shared_ptr<Crash> crash;
    std::shared_ptr<Life> life;
    std::shared_ptr<Handling> handling;
    std::shared_ptr<Frames> frames;

public:
    FIELDS(FleetDrivingValidation, pedalCars, photoCar, compartmentCars)
};

/// The car and the clock, while a run has them. However it ends, the reviewer has them back.
class FleetDrivingValidation::Takeover {
public:
    enum End { AsItIs, FreshCar };
    Takeover(FleetDrivingValidation& by, float speed, End end = AsItIs);    // so many times as fast on a computer
    ~Takeover();
    Takeover(const Takeover&) = delete;

private:
    const Engine::Ref<FleetDrivingReview> review;
    Engine::Clocks& clock;
    const float scale;
    const End end;
};

}
