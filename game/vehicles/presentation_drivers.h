#pragma once

#include "game/character/veil.h"

namespace Engine::Animation {
class Figure;
}

namespace KelboGame::Character {
class PlayerControls;
}

/// For scenes in which pictures of vehicles are taken.
namespace KelboGame::Vehicles {

class CityVehicle;
class VehicleCabin;
class VehicleOccupantPose;

/// On a vehicle: it drives with nobody in it, and its wheels stand still.
class PresentationGhostCar final : public Engine::Component {
public:
    bool freezeWheels = true, hideDriver = true;

    static constexpr int Order = 500;    // after whoever turns the wheels
    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    Engine::Ref<CityVehicle> vehicle;
    std::vector<Engine::Place> wheels;    // as they stood at first
    Engine::Ref<Character::PlayerControls> hidden;
    Character::Veil veil;

public:
    FIELDS(PresentationGhostCar, freezeWheels, hideDriver)
};

/// On somebody's figure: while he drives, his neck is so long that he looks over the roof.
class PresentationRoofDriver final : public Engine::Component {
public:
    float headAboveRoof = 0.45f, minimumStretch = 0.65f, maximumStretch = 1.6f;    // metres

    static constexpr int Order = 510;
    void Created() override;
    void LateFrame() override;

private:
    static float FindRoof(const VehicleCabin& cabin);    // above the vehicle's origin

    Engine::Ref<VehicleOccupantPose> pose;
    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<VehicleCabin> cabin;
    float roofHeight = 0;

public:
    FIELDS(PresentationRoofDriver, headAboveRoof, minimumStretch, maximumStretch)
};

}
