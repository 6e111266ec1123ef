#pragma once

#include "engine/physics/body.h"
#include "game/base/world_edge.h"
#include "game/town/edge_landings.h"

#include <array>

namespace KelboGame {
class PhoneNotices;
}
namespace KelboGame::Character {
class ThirdPersonMotor;
}
namespace KelboGame::Town {
class Errands;
}
namespace KelboGame::Vehicles {
class CityVehicle;
class VehicleLift;
class VehicleRecoveryPlanner;
}

namespace KelboGame::Streaming {

/// The world is a square round its origin. Whoever nears its edge is warned; beyond it he comes back to safe ground.
class WorldEdgeRecovery final : public Engine::Component, public Town::EdgeLandings {
public:
    using Vehicle = Vehicles::CityVehicle;

    // set in the scene; distances in metres from the origin, along x or z
    Engine::Ref<Character::ThirdPersonMotor> player;
    float warningDistance = 617, returnDistance = 658;
    std::vector<Engine::Ref<Engine::Object>> roadsideReturns;    // where vehicles may stand, looking along the road

    Landing TryFindFoothillLanding(const Vehicle& vehicle, const Accepts& accepts = {}) const override;

    const std::string& LastNotice() const { return notice; }    // what the phone showed

    void Started() override;
    void LateFrame() override;

private:
    static constexpr float RoadWarningDistance = 568;
    static constexpr float GroundedRecordingLimit = 574;

    // world_edge_recovery.cpp: when
    void Check();
    void Follow(Vehicle* driven);
    void Warn(float edge, float line);
    bool Return(bool roadVehicle);    // false when there is no place for his vehicle
    void RememberLanding();
    void Notify(const char* text);

    // world_edge_landing.cpp: where
    Landing TryFindReturnLanding(bool roadVehicle) const;
    Landing TryFindNearbyLanding(const Vehicle& vehicle, const Accepts& accepts) const;
    Landing TryFindRoadsideLanding(const Vehicle& vehicle, const Accepts& accepts) const;
    Landing TryGetSupportedLanding(const Vehicle& vehicle, const Engine::Place& seed) const;
    Landing Touchdown(const Vehicle& vehicle, const Engine::Place& above) const;

    Engine::Ref<Town::Errands> errands;
    Engine::Ref<PhoneNotices> phone;
    Engine::Ref<Vehicles::VehicleRecoveryPlanner> planner;

    // of the vehicle that he drives
    Engine::Ref<Vehicle> vehicle;
    Engine::Ref<Engine::Physics::Body> body;
    Engine::Ref<Vehicles::VehicleLift> lift;
    std::array<Engine::Place, 6> recentLandings;    // a ring of places where it stood well
    std::size_t nextLanding = 0, landingCount = 0;

    double nextCheck = 0;    // unscaled time
    bool warned = false;
    std::string notice;

public:
    FIELDS(WorldEdgeRecovery, player, warningDistance, returnDistance, roadsideReturns, LastNotice)
};

}
