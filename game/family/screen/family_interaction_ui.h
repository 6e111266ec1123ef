#pragma once

#include "game/family/pet/pet_panel.h"
#include "game/family/pet/pet_subtitle.h"
#include "game/family/screen/comic_conversation.h"
#include "game/family/screen/family_action_row.h"
#include "game/family/screen/family_member_card.h"
#include "game/family/screen/family_subtitle_panel.h"
#include "game/family/screen/voice_row.h"
#include "game/ui/device_art.h"

namespace KelboGame {
class PhoneNotices;
}
namespace KelboGame::House {
class HouseWardrobe;
}

namespace KelboGame::Family {

class FamilyLife;
class FamilyNpc;
class Outings;

/// The household on the screen: who can be spoken to, his card, what is said, and the conversation itself.
class FamilyInteractionUI final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<FamilyLife> life;
    Engine::Ref<DeviceArt> art;

    FamilyNpc* Selected() const { return selected.Get(); }    // whose card is open
    void Open();                                              // talks with whoever is there, or opens the card
    void Select(FamilyNpc* actor);                            // none: closes it
    void Close();
    void ToggleFollow();
    void PressAction(int index);
    void ChooseConversationReply(int reply);

    void Started() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;
    void Destroyed() override;

private:
    void BuildCard();
    void Talk();    // with whose card is open
    void FindTouchControls();
    void FadeTouchControls(bool away);
    void RefreshDialogue();
    void RefreshConversation();
    void FitSafeArea();
    bool Busy() const;    // a screen of the town is in front
    bool HandsFull() const;
    bool WantsUp();    // from the table
    bool Driving() const;
    void UpdateSubtitle();
    void StandBesidePhone(float phoneLeft, float width);
    void UpdateCard();
    void UpdateConversation();
    void UpdateKeys();
    void MakeRoomForPet();
    void AnswerPassenger(int reply);
    bool MayDrive(const FamilyNpc& member) const;
    void DriveWith(FamilyNpc* member);

    std::optional<DeviceUI> ui;
    Engine::Ref<Outings> outings;    // none: nobody drives
    Engine::Ref<PhoneNotices> phone;
    Engine::Ref<House::HouseWardrobe> wardrobe;
    Engine::Ref<Actions::FamilyPlayerActions> playerActions;
    Engine::Ref<Ui::Canvas> canvas;
    Engine::Ref<Ui::Box> safe;
    Engine::Ref<Ui::Button> opener, petOpener;
    FamilyMemberCard card;
    FamilySubtitlePanel subtitle;
    FamilyActionRow actions;
    FamilyPortraits portraits;
    ComicConversation conversation;
    VoiceRow voice;
    PetPanel pet;
    PetSubtitle petSubtitle;
    std::vector<Engine::Ref<Ui::Fade>> touchControls;    // that would shine through the conversation

    Engine::Ref<FamilyNpc> selected, nearest;    // the nearest one that he sees
    double nextScan = 0;

public:
    FIELDS(FamilyInteractionUI, life, art)
};

}
