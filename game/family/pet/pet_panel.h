#pragma once

#include "game/family/screen/comic_portrait.h"
#include "game/family/screen/comic_replies.h"

namespace KelboGame::Family {

class FamilyPet;

/// The talk with the dog at the bottom of the screen: he and his bubble on the left, the replies and the player on the
/// right. It opens by itself when the player comes to him. Who comes along is always there: he is called with a button.
class PetPanel {
public:
    void Build(DeviceUI& kit, Ui::Box& safeArea, FamilyPortraits& portraits);    // hidden

    /// In each frame; true while it shows. mayTalk: the player has time for him; mayOpen: and nothing else to choose from.
    bool Update(bool mayTalk, bool mayOpen);
    bool ComesAlong() const { return comesAlong; }    // and may be called
    void Call();                                      // they talk as soon as he is there
    bool Called() const { return Now() < calledUntil; }
    void Dismiss(bool immediate);
    bool Shows() const { return stage && stage->object.IsActive(); }
    FamilyPet* Pet() const { return pet.Get(); }

private:
    void BuildBubble(DeviceUI& kit);
    void InviteForRide();
    void FindPet();
    void WatchDistance();
    bool HeBegins(bool mayOpen);
    bool Open(bool mayOpen);
    double Rest() const;
    void FadeOut();
    void Begin();
    void StayOutside();
    void Refresh();
    void Layout();
    void Animate();
    void AnimateBubble(float since);
    void AnimateReplies(float since);
    void UpdateKeys();
    void Choose(int reply);
    double Now() const { return safe->world.clock.Unscaled(); }

    Ref<FamilyPet> pet;
    FamilyPortraits* portraits = nullptr;
    Ref<Ui::Box> safe, stage, bubble, bubbleShadow;
    Ref<Ui::Fade> stageFade, bubbleFade, shadowFade;
    Ref<Ui::Label> name, text;
    Ref<Ui::Button> close;
    ComicPortrait dog, player;
    ComicReplies replies;

    double nextFind = 0, nextAutoOpen = 0, awaySince = -1;    // the last: -1 while he is near
    double lingersSince = 0;
    double calledUntil = 0;
    bool autoArmed = true, wasOpen = false;
    bool comesAlong = false, called = false;            // the last: the player began this talk
    double openedAt = 0, lineAt = 0, closingAt = -1;    // -1: it stays
    float closeAlpha = 0, width = -1;
    std::string shownLine;
    Engine::Vec2 bubbleAt, dogAt, playerAt;    // lower left corners, the bubble's upper one
};

}
