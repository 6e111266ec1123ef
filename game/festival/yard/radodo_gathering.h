#pragma once

#include "game/family/members/family_npc.h"
#include "game/festival/yard/gathering_voices.h"

namespace KelboGame::Family {
class FamilyActivityPoint;
class FamilyLife;
class FamilyPet;
}

namespace KelboGame::Festival {

/// The family at the fireworks. Who is invited comes out and stands in a ring round them, or round the player; everybody
/// near a firework watches it and keeps his distance.
class RadodoGathering final : public Engine::Component, public FireworkSpectators {
public:
    using Unit = PurchasedFireworkWorld::Unit;

    // The festival's hub calls these; Tick every 0.15 s, whether the game's time runs or not.
    void Configure(Family::FamilyLife& household, const Engine::Object& house, std::vector<Engine::Box> interiors,
                   std::shared_ptr<const PurchasedFireworkWorld::UnitList> units);
    void Tick();
    void React(const std::string& product, Engine::Vec3 position);    // to a burst

    int Count() const { return int(guests.size()); }    // of the family
    Family::FamilyNpc* Member(int index) const;         // none when it isn't about
    std::string Toggle(int index);    // invites a member or sends it home; what the player is told of it
    bool Invited(int index) const;
    int Audience() const { return audience; }
    void Remove(int index);
    void Clear();      // everybody goes home
    void Dispose();    // and the gate is shut

    bool ClearToLight(Unit& unit) override;

    static bool OnFrontPlot(Engine::Vec3 point);
    bool Outdoors(Engine::Vec3 feet) const { return outdoors.Outdoors(feet); }
    bool NearHome() const;    // the player

    void Disabled() override { Dispose(); }

private:
    struct Guest {
        Engine::Ref<Family::FamilyActivityPoint> place;    // none: not invited
        double nextSpotSearch = 0;
        Engine::Vec3 lastWatchPosition;
    };
    struct Sight {    // what somebody sees of the fireworks
        const Unit* watched = nullptr;
        const Unit* hazard = nullptr;    // too near to him
    };

    // radodo_gathering.cpp: who comes, and where they stand
    void OpenGate(bool on);
    void ChooseCentre(bool first);
    const Unit* CentreOfAttention() const;
    std::optional<Engine::Vec3> TryViewingPlace(int index) const;
    void KeepPlaces();
    bool Spaced(int index, Engine::Vec3 spot, float room) const;    // from other members' places
    bool Free(Engine::Vec3 spot, const Family::FamilyNpc& member) const;
    bool Over() const;

    // radodo_gathering_spectators.cpp: who watches what, from how far
    void UpdateSpectators();
    Sight Look(int index, const Family::FamilyNpc& member) const;
    const Unit* Better(const Unit* watched, const Unit* other) const;
    void Watch(int index, Family::FamilyNpc& member);
    bool Settle(int index, Family::FamilyNpc& member, const Unit* watched);
    Engine::Vec3 KeepAway(int index, const Family::FamilyNpc& member, const Unit& hazard);
    std::optional<Engine::Vec3> TryRetreat(int index, const Family::FamilyNpc& member, const Unit& hazard) const;
    bool ClearSpot(Engine::Vec3 point, float margin) const;
    bool ClearPath(Engine::Vec3 from, Engine::Vec3 to, float clearance) const;    // past what burns

    Engine::Ref<Family::FamilyLife> family;
    Engine::Ref<Family::FamilyPet> pet;    // none: nobody is frightened
    std::shared_ptr<const PurchasedFireworkWorld::UnitList> fireworks;
    FireworkPlacementPolicy outdoors;
    std::vector<Guest> guests;    // one for each of the family, in its order
    int audience = 0;

    Engine::Ref<Engine::Object> centre;
    std::int32_t centreUnit = 0, lighting = 0;    // ids; 0: none
    float ringRadius = 2.8f;                      // metres
    double nextCentreCheck = 0;
    int nextGuest = 0;
    bool hadFireworks = false;
    double lastFirework = 0;     // that stood or burnt
    bool sawFirework = false;    // since the first was called

    std::optional<GatheringVoices> voices;    // from Configure on

public:
    FIELDS(RadodoGathering, Audience, NearHome)
};

}
