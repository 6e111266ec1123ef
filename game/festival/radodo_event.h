#pragma once

#include "game/character/moment.h"
#include "game/festival/cracker_app_action_preview.h"
#include "game/festival/cracker_commerce.h"
#include "game/festival/cracker_shop_view.h"
#include "game/festival/fireworks/imported_firework_library.h"
#include "game/festival/radodo_house_lights.h"
#include "game/festival/yard/radodo_gathering.h"
#include "game/town/shopkeeper_greeting.h"

namespace KelboGame::Ads {
class Advertisements;
}
namespace KelboGame {
class PhoneNotices;
}
namespace KelboGame::Family {
class FamilyLife;
}
namespace KelboGame::Town {
class CityCommerce;
}

namespace KelboGame::Festival {

/// The festival: its stalls and who serves there, the shop, and all that the player has of it. It begins once phone,
/// bank and family are ready.
class RadodoEvent final : public Engine::Component {
public:
    // set in the scene
    std::vector<Engine::Ref<Engine::Object>> stalls;    // each with its shopkeeper below it; the first is the main one
    Engine::Asset<ImportedFireworkLibrary> library;
    Engine::Ref<Engine::Object> house;
    std::vector<Engine::Box> indoorBounds;         // of the house, in its space
    Engine::Ref<RadodoHouseLights> houseLights;    // none: it has no festive lamps

    bool Ready() const { return economy.has_value(); }    // else there is none of what follows
    CrackerCommerce& Economy() { return *economy; }
    CrackerAppActionPreview& Actions() { return *actions; }
    Town::ShopkeeperGreeting* Keeper() const { return keeper.Get(); }    // who serves the player
    void Notify(const std::string& message);                             // a word to him
    void Refresh();                                                      // what shows any of this
    Engine::Event<> Changed;                                             // for whoever else does

    bool ShopOpen() const { return visit.has_value(); }
    bool CanBrowse() const;
    bool OpenShop();
    void CloseShop();    // not while an advertisement shows

    // radodo_event_actions.cpp: what he can do away from the stalls
    bool Place(const std::string& product);    // on the ground before him
    bool Light(std::int32_t unit);             // one that stands there
    bool LightsAll() const;                    // for an advertisement: there are some here
    bool CanLightAll() const;                  // now
    bool LightAll();
    void NavigateToShop();    // the map leads him to the nearest one
    void SetHouseLights(bool on, int colour);

    static constexpr bool OnePerObject = true;
    void Started() override;
    void Frame() override;
    void Disabled() override;
    void Paused(bool inBackground) override;

private:
    void Begin();
    void BuildYard();
    bool LowerPhone();
    Engine::Sequence ReturnPhone();
    bool AllStandReady() const;
    void LightTogether();
    void Scan();
    void ChooseKeeper();
    void ReadGreeting();
    void Serve(Town::ShopkeeperGreeting* next);
    void Release();
    void Buy(const CrackerProduct& product);
    void WatchBonus(const CrackerProduct& product);
    bool FinishBonus(PreviewAdResult result);

    Engine::Ref<Town::CityCommerce> town;
    Engine::Ref<PhoneNotices> phone;
    Engine::Ref<Ads::Advertisements> ads;      // none: there are only coins
    Engine::Ref<Family::FamilyLife> family;    // none: nobody celebrates with him
    Engine::Ref<Town::ShopkeeperGreeting> keeper;
    Engine::Ref<PurchasedFireworkWorld> fireworks;
    Engine::Ref<RadodoGathering> gathering;

    int OwnedTypes() const { return economy ? economy->OwnedTypes() : 0; }

    std::optional<WalletStore> store;
    std::optional<CrackerCommerce> economy;
    std::optional<CrackerAppActionPreview> actions;
    std::optional<CrackerShopView> view;

    Engine::Flow phoneReturn;
    std::string bonus;                            // that an advertisement is to bring
    std::optional<Character::TakenOver> visit;    // while the shop is open
    bool near = false;                            // he stands at the keeper
    int greetings = 0;                            // by that one, as far as he has read them
    double nextScan = 0;                          // unscaled time

public:
    FIELDS(RadodoEvent, stalls, library, house, indoorBounds, houseLights, Ready, ShopOpen, CanBrowse, OwnedTypes)
};

}
