#pragma once

#include "game/base/preparing.h"
#include "game/character/modular_character.h"
#include "game/character/moment.h"
#include "game/family/house/house_wardrobe_view.h"

namespace KelboGame::Character {
class ThirdPersonMotor;
}

namespace KelboGame::House {

class OwnedClothes;

/// The player's clothes in the dressing alcove. What he tries on he keeps only once he says so.
class HouseWardrobe final : public Engine::Component, public Preparing {
public:
    static constexpr const char* OutfitSaveKey = "KelboGame.TavrenWardrobe.Outfit";
    static constexpr const char* DefaultOutfit = "himalayan-tee";

    // set in the scene
    Engine::Ref<Character::ThirdPersonMotor> motor;
    std::vector<Engine::Ref<Engine::Object>> leaves;    // the odd ones slide; none: the doors stand still

    bool Ready() const override { return ready; }
    bool IsOpen() const { return session.has_value(); }
    float DoorOpening() const { return opening; }    // 0 closed to 1 open
    bool CanOpen() const;
    bool IsNearby() const;

    bool BeginSession();
    bool SelectOutfit(const std::string& id);    // tries it on
    bool SelectEyewear(const std::string& id);
    void ChangeDress();    // wears what was chosen from now on
    void ApplyAndClose();
    void CancelAndClose();
    void RestoreSavedOutfit();

    bool HasDressChange() const;
    std::string SelectedOutfit() const { return character ? character->OutfitId() : ""; }
    std::string SelectedEyewear() const { return character ? character->EyewearId() : ""; }
    const std::vector<std::string>& AvailableOutfits() const { return available; }
    const std::vector<std::string>& AvailableEyewear() const { return availableEyewear; }
    const Character::CharacterOutfit* Outfit(const std::string& id) const { return character->Outfit(id); }
    const Character::CharacterEyewear* Eyewear(const std::string& id) const { return character->Eyewear(id); }
    bool OwnsOutfit(const std::string& id) const;
    bool OwnsEyewear(const std::string& id) const;

    void Started() override;
    void Enabled() override;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;
    void Focused(bool on) override;
    void Paused(bool inBackground) override;

private:
    /// While it stands, the player neither moves nor shows, and the camera rests.
    class Session {
    public:
        explicit Session(HouseWardrobe& wardrobe);
        ~Session();

    private:
        Character::TakenOver player;
        std::vector<std::pair<Engine::Ref<Engine::Render::Drawable>, bool>> hidden;
    };

    void RefreshInventory();
    bool Save();
    void Close();
    void TickDoors(float dt);

    bool ready = false;
    std::optional<Session> session;
    std::string originalOutfit, originalEyewear;    // as the session began
    float opening = 0;
    std::vector<std::string> available, availableEyewear;    // that he owns

    HouseWardrobeView view;
    Engine::Ref<Engine::Ui::Canvas> canvas;
    Engine::Ref<Character::ModularCharacter> character;
    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<OwnedClothes> bought;             // none: only what he always had
    std::vector<Engine::Vec3> closedPositions;    // of all leaves

public:
    FIELDS(HouseWardrobe, motor, leaves, Ready, IsOpen, DoorOpening, CanOpen, SelectedOutfit, SelectedEyewear)
};

}
