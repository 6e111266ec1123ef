#pragma once

#include "engine/render/texture.h"
#include "game/character/moment.h"
#include "game/town/world/city_guidance.h"
#include "game/ui/device_art.h"
#include "game/vehicles/brake_hold.h"

namespace KelboGame {
class PhoneNotices;
}
namespace KelboGame::Character {
class ThirdPersonMotor;
}
namespace KelboGame::Family {
class FamilyInteractionUI;
class FamilyLife;
}

namespace KelboGame::Town {

class CityMapView;
class CityRadar;
class Errands;

/// Leads the player to the place that he chose, on foot and in vehicles. Each start of the game begins without one.
class CityNavigation final : public Engine::Component {
public:
    // set in the scene
    Engine::Asset<CityMapData> data;
    Engine::Ref<Character::ThirdPersonMotor> player;
    Engine::Ref<Family::FamilyLife> family;    // none: he has no house, and is never under its roof
    Engine::Ref<DeviceArt> art;

    // where he wants to go
    void SetDestination(const CityMapLocation& place);
    void SetWaypoint(Engine::Vec2 at);
    void ClearRoute();
    const CityMapLocation* Destination() const { return destination ? &*destination : nullptr; }
    bool Arrived() const { return arrived; }    // there; it stays the destination

    // how he gets there
    const std::vector<Engine::Vec2>& Route() const { return route; }    // along the roads
    bool HasRoute() const { return !route.empty(); }
    int RouteRevision() const { return revision; }           // another one each time it may have changed
    float RemainingDistance() const { return remaining; }    // metres
    const CityGuidance& Guidance() const { return guidance; }

    // where he is
    Engine::Vec2 Position() const;    // on the map
    float Heading() const;            // degrees
    float Speed() const;              // km/h; 0 on foot
    const std::string& Street() const { return street; }
    bool Indoors() const { return indoors; }    // under a roof of the family's house

    // the large map
    bool OpenMap();    // false while something else has the player
    void CloseMap();
    bool MapOpen() const { return taken.has_value(); }
    bool Suppressed() const;         // neither map nor radar
    Engine::TextureRef Picture();    // none yet: it is being read

    CityNavigation();
    ~CityNavigation() override;
    static constexpr int Order = 120;    // takes Escape before the settings do
    static constexpr bool OnePerObject = true;
    void Started() override;
    void Enabled() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;

private:
    const Engine::Object& Moving() const;    // he, or what he drives
    Vehicles::CityVehicle* Vehicle() const;
    void Recalculate();
    void Arrive();
    bool UnderRoof() const;
    void RefreshLabels();

    std::optional<CityRoadRouter> router;
    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<Errands> errands;                       // none: he always walks
    Engine::Ref<PhoneNotices> notices;                  // none: he arrives without a word
    Engine::Ref<Family::FamilyInteractionUI> people;    // whose card may lie over the town
    Engine::Ref<CityMapView> map;
    Engine::Ref<CityRadar> radar;

    std::optional<CityMapLocation> destination;
    bool arrived = false;
    std::vector<Engine::Vec2> route;
    int revision = 0;
    float remaining = 0;
    CityGuidance guidance;
    std::string street = "Kelbo neighbourhood";
    bool indoors = false;
    double nextRefresh = 0, nextRoute = 0;    // unscaled time
    Engine::Vec2 routedFrom;

    std::optional<Character::TakenOver> taken;    // while the map is open
    std::optional<Vehicles::BrakeHold> parked;

    bool asked = false;    // for the picture, which takes 17 MB until it is on the GPU
    Engine::Job<Engine::TextureRef> coming;
    Engine::TextureRef picture;

    std::string DestinationTitle() const { return destination ? destination->title : ""; }
    const std::string& Instruction() const { return guidance.instruction; }

public:
    FIELDS(CityNavigation, data, player, family, art, DestinationTitle, Arrived, HasRoute, RemainingDistance,
           Instruction, Street, Indoors, MapOpen)
};

}
