#pragma once

#include "engine/core/ref.h"
#include "engine/maths/vector.h"

#include <string>
#include <vector>

namespace KelboGame::Vehicles {

class VehicleLoosePanel;

enum class VehicleImpactKind { Glass, Bonnet, Bumper, Lamp, Door };

/// A pane, lid, bumper, lamp or door that blows can spoil. Nodes are those of the vehicle's drawing.
struct VehicleImpactPart {
    // set in the scene
    std::string id;
    VehicleImpactKind kind = VehicleImpactKind::Glass;
    std::vector<std::string> surfaces;         // nodes that one sees; without the first it takes no damage
    std::string hinge;                         // the node about whose origin it turns; none: it has none
    Engine::Vec3 hingeAngles;                  // degrees at full damage, of what bends and doesn't swing
    float crackSpeed = 6, breakSpeed = 18;     // m/s: below the first nothing happens, at the second it is done for
    float influenceRadius = 0.6f;              // metres from which a blow reaches it
    float frontalImpactReach = 0;              // the same for blows on the nose; 0: no wider
    bool laminated = false;                    // cracked glass that stays where it is
    Engine::Vec3 hingeAxis = Engine::Right;    // about which it swings when it is loose
    float openingSign = -1;                    // and which way it opens

    // what has become of it
    float damage = 0;    // 0 to 1
    bool detached = false;
    Engine::Vec3 strike;                          // where it was hit last, in the vehicle's space
    Engine::Ref<VehicleLoosePanel> loosePanel;    // swings in its place

    FIELDS(VehicleImpactPart, id, kind, surfaces, hinge, hingeAngles, crackSpeed, breakSpeed, influenceRadius,
           frontalImpactReach, laminated, hingeAxis, openingSign, damage, detached, strike)
};

}
