#pragma once

#include "game/festival/fireworks/imported_firework_library.h"
#include "game/festival/yard/firecracker_panel.h"
#include "game/town/town_prompt.h"

namespace KelboGame {
class PhoneNotices;
}

namespace KelboGame::Family {
class FamilyLife;
}

namespace KelboGame::Festival {

class PurchasedFireworkWorld;
class RadodoEvent;
class RadodoGathering;
struct CrackerProduct;

/// "Firecrackers": a button for whoever is out of doors on foot and has some, and the panel behind it.
class FirecrackerControls final : public Engine::Component {
public:
    bool CanOpen() const;
    bool Open();
    void Close();
    bool IsOpen() const { return panel && panel->Shows(); }

    void Started() override;
    void Frame() override;
    void Disabled() override { Close(); }

private:
    void Build();
    void Refresh() { changed = true; }    // the panel
    FirecrackerPanel::Content Content();
    std::vector<FirecrackerPanel::Guest> Family() const;
    bool HasAny() const;
    int Left(const CrackerProduct& product) const;    // in his bag
    void CallEverybody();
    void CallNext();
    void Act(const std::function<void()>& deed);    // with the panel out of the way
    Engine::Sequence SetDown(std::string product);

    Engine::Ref<RadodoEvent> hub;
    Engine::Ref<PurchasedFireworkWorld> fireworks;    // none: not yet
    Engine::Ref<RadodoGathering> gathering;           // none: nobody to call
    Engine::Ref<Family::FamilyLife> family;
    Engine::Ref<PhoneNotices> phone;
    FireworkThumbnails pictures;
    Town::TownPrompt prompt;
    std::optional<FirecrackerPanel> panel;
    bool offered = false, changed = false;
    std::vector<int> called;    // members of the family who don't know it yet
    int obeyed = 0;             // of those who were called together

public:
    FIELDS(FirecrackerControls, CanOpen, IsOpen)
};

}
