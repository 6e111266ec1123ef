#pragma once

#include "game/family/screen/comic_portrait.h"
#include "game/family/screen/family_subtitle_panel.h"

namespace KelboGame::Family {

class FamilyPet;

/// What the dog says in the car: a subtitle with his picture. Whoever wants to answer opens the replies below it.
class PetSubtitle {
public:
    void Build(DeviceUI& kit, FamilySubtitlePanel& panel, FamilyPortraits& portraits);

    bool Update(Engine::Ui::Box& safe, FamilyPet* pet);    // in each frame; true while it shows
    void Choose(int reply);

private:
    void Show(bool on);
    void Refresh(Engine::Ui::Box& safe);
    void UpdateKeys();
    bool MayAnswer() const;

    FamilySubtitlePanel* panel = nullptr;
    FamilyPortraits* portraits = nullptr;
    Engine::Ref<FamilyPet> pet;    // while it shows
    ComicPortrait speaker;
    Engine::Ref<Engine::Ui::Button> answer, close;
    bool repliesOpen = false;
};

}
