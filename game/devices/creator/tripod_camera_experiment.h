#pragma once

#include "engine/core/component.h"

#include <optional>

namespace Engine::Physics {
class Collider;
struct Hit;
}

namespace KelboGame::Character {
class Stay;
}

namespace KelboGame::Devices {

class DigitalLife;

/// Tavren sets his phone on a small stand, walks about before it, and takes it back.
class TripodCameraExperiment final : public Engine::Component {
public:
    // set in the scene
    bool experimentalEnabled = true;
    Engine::Ref<DigitalLife> life;
    std::string tripodPrefab;           // a scene; with a box around it
    float placementDistance = 0.82f;    // metres before him
    float pickupDistance = 0.95f;       // metres

    TripodCameraExperiment();
    ~TripodCameraExperiment() override;

    bool Available() const;
    bool Mounted() const { return mounted; }    // the phone is on the stand
    bool Busy() const { return busy; }          // he is placing or taking it
    bool CanPickup() const;
    Engine::Object* Mount() const { return lens.Get(); }
    Engine::Object* Stand() const { return stand.Get(); }

    // With the phone at its camera. False when he can't, mostly with a text for him.
    bool TryPlace();
    bool TryPickup();
    void ResetMount();    // at once, whatever goes on

    void Frame() override;
    void Disabled() override { ResetMount(); }
    void Destroyed() override;

private:
    // tripod_placement.cpp: where it can stand
    std::optional<Engine::Place> FindPlacement() const;
    Engine::Physics::Hit Ground(Engine::Vec3 at) const;
    bool Level(const Engine::Physics::Hit& ground) const;
    bool Clear(Engine::Vec3 from, Engine::Vec3 to) const;
    bool IsOwn(const Engine::Object& other) const;

    bool Walking() const;
    void Begin();
    void BuildStand();
    void Reach(float weight);
    void LetGo();    // of the phone, which is on the stand from now on
    void TakeBack();
    void TellItIsPacked();
    Engine::Sequence Place();
    Engine::Sequence Pickup();

    Engine::Ref<Engine::Object> stand, phone, lens;    // made once
    Engine::Ref<Engine::Physics::Collider> solid;      // of the stand
    Engine::Place floor;
    Engine::Vec3 stood;    // he, when he began
    bool mounted = false, busy = false;
    Engine::Flow transition;
    std::unique_ptr<Character::Stay> stays;    // while busy

public:
    FIELDS(TripodCameraExperiment, experimentalEnabled, life, tripodPrefab, placementDistance, pickupDistance, Mounted,
           Busy, CanPickup)
};

}
