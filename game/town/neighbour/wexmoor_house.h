#pragma once

#include "engine/core/component.h"

namespace KelboGame::Environment {

/// The villa next door. Its gate opens for whoever walks up to it, and only then its rooms are furnished.
class WexmoorHouse final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> observer;    // none: the player, who lives in another scene
    Engine::Ref<Engine::Object> gate;
    bool exteriorOnly = false;                                   // the gate stays shut, the rooms empty
    float gateTravelDistance = 8;                                // metres
    std::vector<Engine::Ref<Engine::Object>> furnishedFloors;    // the ground floor first

    std::vector<Engine::Ref<Engine::Object>> curtains;    // of each floor, drawn while it is empty

    Engine::Object* Observer() const { return observer.Get(); }
    float Open() const { return open; }    // 0 to 1

    void Created() override;
    void Frame() override;
    void Disabled() override;

private:
    void LookWhoComes();
    void MoveGate();
    void Furnish(std::size_t floor, bool on);

    Engine::Vec3 closedGate;    // where its object has it
    double nextCheck = -1;      // unscaled
    float open = 0;
    bool targetOpen = false;

public:
    FIELDS(WexmoorHouse, observer, gate, exteriorOnly, gateTravelDistance, furnishedFloors, curtains, Open)
};

}
