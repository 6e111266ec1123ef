#pragma once

#include "game/festival/yard/purchased_firework_world.h"

#include <map>

namespace KelboGame::Family {
class FamilyActivityPoint;
class FamilyLife;
class FamilyNpc;
}

namespace KelboGame::Festival {

/// The family at the fireworks. Who is invited comes out and stands round them; everybody near them watches, keeps his
/// distance and warns.
class RadodoGathering final : public Engine::Component, public FireworkSpectators {
public:
    // The festival's hub calls these. Tick every 0.15 s that pass in the game or beside it.
    void Configure(Family::FamilyLife& household, const Engine::Object& house, std::vector<Engine::Box> interiors,
                   std::shared_ptr<const PurchasedFireworkWorld::UnitList> units);
    void Tick();
    void React(const std::string& product, Engine::Vec3 position);    // to a burst

    std::string Toggle(int index);    // invites a member, or sends it back; tells the player what became of it
    bool Invited(int index) const;
    void Remove(int index);
    void Clear();
    void Dispose();

    bool ClearToLight(PurchasedFireworkWorld::Unit& unit) override;
};

}
