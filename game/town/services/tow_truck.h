#pragma once

#include "engine/audio/sound.h"
#include "engine/particles/line.h"
#include "engine/render/light.h"
#include "engine/render/model.h"

namespace KelboGame::Vehicles {
class CityVehicle;
class VehicleOccupantPose;
class VehicleRecoveryPlanner;
}

namespace KelboGame::Town {

/// The truck that comes for stranded vehicles: what rolls, folds and flashes on it. Its origin is on the road.
class TowTruck final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<Engine::Object>> wheels;
    Engine::Ref<Vehicles::VehicleOccupantPose> driver;
    std::vector<Engine::Ref<Engine::Render::Model>> beacons, lamps;    // the latter always burn
    Engine::Ref<Engine::Render::Light> flash;                          // that these throw
    std::vector<Engine::Ref<Engine::Object>> ramps;                    // left and right, folded into the deck
    Engine::Ref<Engine::Particles::Line> cable;
    Engine::Ref<Engine::Object> hook;
    Engine::Ref<Engine::Audio::Sound> engine, winch;

    static constexpr float Deck = 1.13f, RampFoot = -8.6f, RampTop = -5.2f;    // metres: height, and along the truck
    static constexpr Engine::Vec3 OnDeck{0, Deck, -1.5f};                      // where a vehicle stands there

    /// Where it stands on a slope, if it came to this place of the planner's.
    static Engine::Place Standing(const Vehicles::VehicleRecoveryPlanner& planner, const Vehicles::CityVehicle& towed,
                                  const Engine::Place& place);

    void DriveTo(const Engine::Place& place);    // a jump doesn't turn its wheels
    void FeelGround(const Vehicles::VehicleRecoveryPlanner& planner, const Vehicles::CityVehicle& towed);
    void Unfold(float share, bool one);    // the ramps; one in the middle for a motorcycle
    void Flash(float seconds);
    void Haul(float share, Engine::Vec3 towPoint, float sag);    // the cable reaches so much of the way there
    void Unhook();

    void Created() override;
    void Frame() override;

private:
    Engine::Vec3 WayOfCable(float share, Engine::Vec3 towPoint, bool overEdge) const;

    struct Rest {
        Engine::Place place;
        float lift = 0;    // metres that the ground pushes it up
    };
    std::vector<Rest> rests;
    float rolled = 0;    // metres

public:
    FIELDS(TowTruck, wheels, driver, beacons, lamps, flash, ramps, cable, hook, engine, winch)
};

}
