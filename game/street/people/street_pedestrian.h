#pragma once

#include "engine/navigation/agent.h"
#include "engine/physics/listener.h"
#include "game/character/pavement_walker.h"
#include "game/street/people/pedestrian_rules.h"
#include "game/street/people/walker_voices.h"

#include <optional>

namespace Engine::Animation {
class Figure;
}
namespace Engine::Render {
class Skin;
}
namespace KelboGame::Character {
class CharacterFaceControls;
}

namespace KelboGame::Vehicles {
class TrafficRiderFall;
}

namespace KelboGame::Street {

class CityPedestrians;
struct PassingVehicle;

enum class PedestrianActivity { None, Talking, Browsing, Buying, Serving };

/// Walks over the pavements to where his group or a stall wants him, and gets out of the way of vehicles. His figure
/// stands below him.
class StreetPedestrian final : public Character::PavementWalker, public Engine::Physics::Listener {
public:
    // set in the scene
    float strideSpeed = 0;         // m/s at which his steps have their usual rate; 0: as his clips say
    std::string voice;             // id in the street's voices; empty: one that fits, always the same
    bool feminineVoice = false;    // then
    bool child = false;            // isn't out alone in the evening

    void Configure(CityPedestrians& owner, int index);                 // once
    void Begin(Engine::Vec3 at, Engine::Vec3 forward, float speed);    // he comes onto the street
    bool Go(Engine::Vec3 target);                                      // false: there is no way, or not now
    bool Reached(Engine::Vec3 place, float within) const;    // metres; more of them where somebody stands already
    float HeldUp() const;                                    // seconds that he has wanted to get on and didn't
    static constexpr float Lags = 5;                         // of them, and he hurries while the others go on
    void Speak(StreetVoiceEvent kind);
    void SeenFrom(float metres);    // by the nearest camera: from afar he costs less
    void Notice(bool on);           // off: nobody sees or hears him, and a few steps a second will do

    // What his group or a stall wants of him.
    bool Rest = false;                     // he stands
    Engine::Ref<Engine::Object> LookAt;    // whom or what he faces meanwhile
    PedestrianActivity Activity = PedestrianActivity::None;
    bool Speaks = false;            // his voice is heard
    Engine::Vec3 ActivityTarget;    // that his hand reaches for

    // How he is.
    bool Fallen() const;    // struck by a vehicle: he stays where he lies until his group comes anew
    Engine::Vec3 WorldPosition() const;
    float LastImpactSpeed() const { return lastImpactSpeed; }    // m/s, of what struck him
    bool Dodging() const;
    bool Busy() const { return Fallen() || Dodging(); }
    bool Yielding() const { return yielding; }    // he can't move just now
    bool NavigationAvailable() const;
    int GroupId() const { return personality / 3; }
    int Personality() const { return personality; }
    const Engine::Navigation::Agent& Agent() const { return *agent; }
    Engine::Object* Head() const;
    Engine::Object* Hips() const;    // where others look when he has fallen

    // For his pose.
    float Alertness() const { return alertness; }
    Engine::Vec3 GazeTarget() const { return gazeTarget; }    // the vehicle that worries him
    PedestrianEvasion Evasion() const { return evasion; }
    float ReactionSide() const { return reactionSide; }    // 1: to his right
    float ReactionProgress() const;                        // 0 to 1, within the same time
    float ReactionWeight() const;                          // up and down again within 0.8 s
    int Dodges() const { return dodges; }

    float HopLift() const override;
    bool OnMesh() const override { return agent && agent->OnMesh(); }
    Engine::Vec3 Velocity() const override { return agent ? agent->Velocity() : Engine::Vec3{}; }

    using Needs = Engine::Types<Engine::Navigation::Agent>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = 30;    // after who leads him
    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Inside(Engine::Physics::Collider& other) override;
    void Disabled() override;

private:
    // street_pedestrian.cpp: where he walks
    void ChoosePace();
    void MindProgress();
    bool Halted() const;
    void Steer(float dt);
    void KeepApart(float dt);
    Engine::Vec3 AlongSide(const PassingVehicle& parked, Engine::Vec3 out) const;
    void Turn(Engine::Vec3 towards, float degrees);
    Engine::Vec3 Ahead() const { return object.Rotation() * Engine::Forward; }
    bool InWorkZone(Engine::Vec3 at) const;

    // street_pedestrian_senses.cpp
    void Sense();
    const PassingVehicle* Threat();
    void MindPlayer();

    // street_pedestrian_evasion.cpp
    bool TryDodge(const PassingVehicle& from);
    bool DodgeTo(Engine::Vec3 place, const PassingVehicle& from);
    bool EscapeTo(Engine::Vec3 place, const PassingVehicle& from);
    std::optional<Engine::Vec3> SafeEscape(Engine::Vec3 from, Engine::Vec3 to) const;    // the ground there
    bool FreeAhead(Engine::Vec3 way, float distance) const;
    void BeginReaction(float speed, Engine::Vec3 way);
    void Lie();
    void GetUp();
    void RememberGoal();
    void WalkOn();
    void StepEscape(float dt);
    bool LostPatience() const;    // with cars that stand or crawl before him
    bool FindBack();              // to where one may walk
    bool Hops() const;

    // street_pedestrian_body.cpp
    void Animate(float dt);
    void Show(const char* state, float seconds, float from = 0);
    void PoseNowAndThen(float dt);

    Engine::Ref<CityPedestrians> owner;
    Engine::Ref<Engine::Navigation::Agent> agent;
    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Character::CharacterFaceControls> face;
    Engine::Ref<Vehicles::TrafficRiderFall> fall;    // none: nothing knocks him down
    Engine::Ref<Engine::Physics::Collider> contact;
    int personality = 0;
    float phase = 0;    // 0 to 1, so that no two do the same at once
    float walkSpeed = 1, pace = 1;
    double nextPace = 0, nextSense = 0;
    bool yielding = false, letsPass = false;    // the latter: a vehicle, before which he would step

    Engine::Navigation::Path path;
    std::optional<Engine::Vec3> acceptedGoal;
    Engine::Vec3 acceptedEndpoint;
    Engine::Vec3 facing;     // that he turns to, without the little ways he makes for others
    bool arrived = false;    // beside whoever stands at his goal
    bool lost = false;       // no way leads to where he should go
    Engine::Vec3 gotTo;      // where he last got on
    double gotThereAt = 0;

    float alertness = 0;
    Engine::Vec3 gazeTarget;
    double alertUntil = 0, nextVoice = 0, blockedSince = -1;
    double heldSince = -1;    // by a player who stays where he is

    PedestrianEvasion evasion = PedestrianEvasion::StepAside;
    float reactionSide = 1;
    double reactionAt = -100, dodgeUntil = 0, nextDodge = 0;
    int encounters = 0, dodges = 0;
    float lastImpactSpeed = 0;
    std::optional<Engine::Vec3> resumeGoal;
    struct Escape {    // where no path leads: out, and back when it is free
        Engine::Vec3 from, to, back;
        float progress = 0, wait = 0, speed = 0;
        bool returning = false;
    };
    std::optional<Escape> escape;

    Engine::Ref<Engine::Render::Skin> skin;
    float unmoved = 0;                     // seconds since his last step
    bool near = true;                      // to the player: he moves
    float posesEvery = 0, unposed = 0;     // seconds; from afar nobody misses the poses in between
    const char* shown = "";                // state of his figure
    float motion = 0, motionChange = 0;    // 0 stands, 1 walks, 2 runs
    int idleStyle = 0;
    double nextIdle = 0;

public:
    FIELDS(StreetPedestrian, strideSpeed, voice, feminineVoice, child, Rest, Yielding, Fallen, Dodging, Dodges,
           LastImpactSpeed, OnMesh)
};

}
