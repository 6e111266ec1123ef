#pragma once

#include "engine/audio/sound.h"
#include "engine/maths/random.h"
#include "engine/physics/listener.h"
#include "game/street/traffic/city_traffic.h"
#include "game/street/traffic/driver_voices.h"
#include "game/street/traffic/traffic_seating.h"
#include "game/vehicles/brake_hold.h"
#include "game/vehicles/lights/vehicle_lamp.h"

#include <array>
#include <optional>

namespace Engine::Render {
class Model;
}
namespace KelboGame::Vehicles {
class InteriorAudio;
class VehicleLights;
}

namespace KelboGame::Street {

class TrafficOccupant;

enum class TrafficTemperament { Cautious, Regular, Impatient };
enum class TrafficState {
    Cruising,
    Following,
    GivingWay,
    Turning,
    CollisionStop,
    CinematicHold,
    Wrecked,
    Repositioning
};

/// Drives a vehicle through the town as a player would, with steering wheel and pedals alone: along its lane, over
/// junctions when it is its turn, and with a distance to whoever is ahead.
class TrafficAgent final : public Engine::Component, public Engine::Physics::Listener {
public:
    // set in the scene
    float length = 4, width = 1.8f, wheelbase = 2.5f;    // metres
    Engine::Ref<Engine::Object> visual;                  // what leans into bends

    // for CityTraffic
    void Initialize(CityTraffic& owner, int index, std::int32_t seed);    // once
    void InstallOccupants(const std::vector<std::string>& people, int variation);
    bool IsRead();                           // nobody waits for files when it comes into play
    void Begin(int lane, float progress);    // from where it was put
    void SeenFrom(float metres);             // by the nearest camera
    void RefreshCinematicHold();             // work zones have changed
    void Coast(bool on);                     // nobody sees or hears it: it drives on without physics
    bool Shows() const;                      // in the last picture
    void PrepareForPool();                   // it leaves the road, with all who rode on it
    bool AnyFallen(const std::function<bool(Engine::Vec3)>& where) const;    // off it

    /// A two-wheeler's riders, by a blow in m/s that leads there. False: they keep their seats.
    bool KnockOff(Engine::Vec3 direction, float speed);

    TrafficTemperament Temperament() const { return temperament; }
    TrafficState State() const { return state; }
    int LaneIndex() const { return laneIndex; }
    int ExitLane() const { return exitLane; }                                      // that it turns into next; -1: none
    float Progress() const { return progress; }                                    // metres along its lane
    float Clearance() const { return clearance; }                                  // metres that are free ahead
    float Speed() const;                                                           // m/s
    float TargetSpeed() const { return targetSpeed; }                              // m/s
    double JunctionWaitSince() const { return wayOver ? waitSince : INFINITY; }    // while it doesn't wait, or can't go
    bool CrossingJunction() const;
    bool Waits() const
    {
        return !joining && (waitSince < INFINITY || blockedSeconds > 0);
    }    // for its turn, in a queue
    bool CinematicHeld() const { return held; }
    bool Wrecked() const { return wrecked; }
    bool Stranded() const;
    bool SignalsThisTurn() const { return signalsThisTurn; }
    bool Seated() const;    // all who ride in it
    int JunctionsCrossed() const { return junctionsCrossed; }
    int Repositions() const { return repositions; }
    int Collisions() const { return collisions; }
    int HornsPlayed() const { return hornsPlayed; }
    int DriverLinesPlayed() const { return linesPlayed; }
    float DistanceTravelled() const { return travelled; }    // metres
    const TrafficOccupant* Driver() const { return occupants.empty() ? nullptr : occupants[0].Get(); }
    std::uint32_t VoiceIdentity() const { return voiceIdentity; }
    Vehicles::CityVehicle& Vehicle() const { return *vehicle; }

    using Needs = Engine::Types<Vehicles::CityVehicle, TrafficSeating>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = -210;    // before its vehicle
    void PhysicsStep() override;
    void Frame() override;
    void Touched(const Engine::Physics::Contact& contact) override;
    void Disabled() override;
    void Destroyed() override;

private:
    struct Way {
        Engine::Vec3 point, forward;    // where it steers to, and how the road leads on from there
        float off = 0;                  // degrees from where it looks
    };
    struct Manner {
        float pace, headway;           // share of a lane's speed; seconds behind others
        double hornPause, patience;    // seconds; the latter with the player
        float horn;                    // chance of one in a jam
        double signals;                // and that it indicates a turn
        bool takesShoulder;
    };
    const Manner& Nature() const;
    const Town::TrafficLane& Lane() const { return traffic->Lane(laneIndex); }
    Engine::Vec3 Ahead() const { return object.Rotation() * Engine::Forward; }
    float LeftOnLane() const { return Lane().Length() - progress; }
    void Brake(bool on);

    // traffic_agent_driving.cpp
    Way FindWay(float speed);
    Way OnCurve();
    float ChooseSpeed(const Way& way, float speed);
    float ApproachJunction(float left);
    float TakeShoulder(float dt);    // metres to the left
    float SteerTo(const Way& way, float speed, float dt);
    void Pedal(float steer, float speed);
    void Roll(float dt);
    void Lean(float speed, float dt);

    // traffic_agent_signals.cpp
    void PickSignal();
    void UpdateSignal();
    void Signal(Vehicles::VehicleSignal wanted);

    // traffic_agent_senses.cpp
    void Sense(float range);
    bool ShoulderClear() const;
    bool RearClear() const;
    bool Fits(const Engine::Physics::Volume& volume) const;
    bool OnFoot(const Engine::Physics::Collider& what) const;
    bool Rises(const Engine::Physics::Collider& what) const;    // above a kerb
    bool LeftThere(const Engine::Object& what) const;           // a vehicle that nobody will drive away
    bool GivesWayHeadOn() const;
    void BackOut(float steer, const Way& way, float speed);

    // traffic_agent_passing.cpp
    void PassParked();
    bool ClearBeside(float right, float beyond, std::optional<float> elbows = {}) const;

    // traffic_agent_crossing.cpp
    bool WayOver();
    bool BeginJunction();    // false: no way leads over it
    bool FindCurve(Engine::Vec3 rear, Engine::Vec3 forward);
    void DrawCurve(Engine::Vec3 from, Engine::Vec3 forward, int exit, float aside);
    bool CurveClear(bool swings) const;
    void WatchCurve();
    void WatchRoadside(float range);
    void WatchPet(float range);
    std::optional<float> PetAhead(const Engine::Place& bumper, float range) const;    // metres
    void AskPet(const Engine::Place& bumper, float range) const;                      // to let it pass
    void LeaveJunction();
    void LetGoOfJunction();

    // traffic_agent_temper.cpp
    void MindPlayer();
    void TryHorn(bool playerRequest);
    void QueueDriverSpeech(StreetVoiceEvent kind);

    void Wreck();

    Engine::Ref<CityTraffic> traffic;
    Engine::Ref<Vehicles::CityVehicle> vehicle;
    Engine::Ref<Engine::Physics::Body> body;
    Engine::Ref<Vehicles::VehicleLights> lamps;
    std::vector<Engine::Ref<TrafficOccupant>> occupants;    // the driver first
    std::optional<Vehicles::BrakeHold> brake;
    Engine::SeededRandom chance{0};
    TrafficTemperament temperament = TrafficTemperament::Regular;
    TrafficState state = TrafficState::Cruising;
    float pace = 1;    // share of a lane's speed

    int laneIndex = 0, exitLane = -1;
    float progress = 0, targetSpeed = 0;
    int heldJunction = -1;
    double waitSince = INFINITY;
    bool joining = false;    // crossing a junction on the curve
    bool signalsThisTurn = false;
    std::array<Engine::Vec3, 25> curve{};
    std::size_t curvePoint = 0;    // that the rear axle has reached
    double nextCurve = 0;
    bool wayOver = true;     // nothing bars the junction
    float steerAngle = 0;    // degrees that it wants

    float clearance = 1000, obstacleSpeed = 0;    // m, m/s
    bool obstacleVehicle = false, obstaclePlayer = false;
    Engine::Ref<TrafficAgent> blocker;
    Engine::Ref<Engine::Object> parked;    // ahead, with nobody to drive it away
    struct Passed {
        Engine::Ref<Engine::Object> what;
        float right, until;    // metres from its lane; along it
    };
    std::optional<Passed> passed;           // the one that it drives round
    static constexpr float TurnsOut = 2;    // metres before it, at least
    double nextSense = 0;
    double petWalked = -INFINITY;    // when it last saw him do so

    double playerBlockedSince = -1, cutInUntil = 0, nextHorn = 0;
    std::uint32_t voiceIdentity = 0;
    StreetVoiceEvent pendingSpeech{};
    double pendingSpeechUntil = 0, nextDriverVoice = 0;
    Engine::Ref<Engine::Audio::Sound> horn;    // made by the first one
    Engine::Ref<Vehicles::InteriorAudio> environment;

    float shoulderOffset = 0;    // metres to the left
    double shoulderUntil = 0, nextShoulder = 0;
    float blockedSeconds = 0, offRoadSeconds = 0;
    float pushes = 0;    // seconds, against what it doesn't see ahead
    double reverseUntil = 0, nextReposition = 0;
    Engine::Vec3 reverseStart;

    std::vector<Engine::Ref<Engine::Render::Model>> looks;
    bool coasts = false;
    float rolls = 0;    // m/s, meanwhile
    double rolledAt = 0;

    bool read = false, held = false, wrecked = false;
    bool heldKinematic = false, heldRecovery = false;    // before
    double wreckedAt = 0, collisionUntil = 0;
    int junctionsCrossed = 0, repositions = 0, collisions = 0, hornsPlayed = 0, linesPlayed = 0;
    float travelled = 0;

public:
    FIELDS(TrafficAgent, length, width, wheelbase, visual, Temperament, State, LaneIndex, Progress, Clearance,
           TargetSpeed, CinematicHeld, Wrecked, Stranded, SignalsThisTurn, JunctionsCrossed, Repositions, Collisions,
           HornsPlayed)
};

}
