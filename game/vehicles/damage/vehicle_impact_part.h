#pragma once

#include "engine/core/ref.h"
#include "engine/maths/vector.h"

#include <string>
#include <vector>

namespace KelboGame::Vehicles {

class VehicleLoosePanel;

enum class VehicleImpactKind { Glass, Bonnet, Bumper, Lamp, Door };

/// A pane, lid, bumper, lamp or door that blows can spoil. Its surfaces are nodes of the vehicle's drawing.
struct VehicleImpactPart {
    // set in the scene
    std::string id;
    VehicleImpactKind kind = VehicleImpactKind::Glass;
    std::vector<std::string> surfaces;         // what one sees of it; without the first it takes no damage
    std::string hinge;                         // the node about whose origin it turns; empty: it stays as it is
    Engine::Vec3 hingeAngles;                  // degrees at full damage, of what bends and doesn't swing
    float crackSpeed = 6, breakSpeed = 18;     // m/s: nothing happens below the first, and it is done for at the second
    float influenceRadius = 0.6f;              // metres from which a blow reaches it
    float frontalImpactReach = 0;              // the same for a hard blow on the nose, when that is wider
    bool laminated = false;                    // cracked glass that stays where it is
    Engine::Vec3 hingeAxis = Engine::Right;    // about which it swings when it is loose,
    float openingSign = -1;                    // and which way it opens

    // what has become of it
    float damage = 0;    // 0 to 1
    bool detached = false;
    Engine::Vec3 strike;                          // where it was hit last, in the vehicle's space
    Engine::Ref<VehicleLoosePanel> loosePanel;    // hangs in its place

    bool Swings() const { return kind == VehicleImpactKind::Bonnet || kind == VehicleImpactKind::Door; }
    bool Away() const { return loosePanel || detached; }    // from its place, with all that sits in it

    FIELDS(VehicleImpactPart, id, kind, surfaces, hinge, hingeAngles, crackSpeed, breakSpeed, influenceRadius,
           frontalImpactReach, laminated, hingeAxis, openingSign, damage, detached, strike)
};

}
