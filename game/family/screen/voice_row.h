#pragma once

#include "game/family/voice/family_voice_input.h"
#include "game/ui/device_ui.h"

namespace KelboGame::Family {

class ComicConversation;
class FamilyLife;
class FamilyNpc;
class VoiceConversation;

/// What a talk in his own words has on the screen: a button that begins it, and below his answers a row with the
/// microphone and what was heard. None of it is built unless such talks are switched on.
class VoiceRow {
public:
    void BuildVoiceControls(DeviceUI& kit, Ui::Box& safe, ComicConversation& conversation, FamilyLife& life);

    void Scan();                                      // a few times a second: who could be spoken to
    void UpdateVoiceControls(FamilyNpc* selected);    // in each frame; whose card is open
    void Hide();                                      // something else is in front
    void Cancel();                                    // the microphone is off

    bool IsOpen() const;                // he talks in his own words
    void RefreshVoiceConversation();    // what that has come to
    void Choose(int row);               // one of the sentences that he could say

private:
    void BuildRow(DeviceUI& kit, Ui::Box& parent);
    void OpenVoice();
    void AskVoice(const std::string& text);
    std::string TranscriptFont(const FamilyNpc& member);    // empty: as all else
    void ShowVoicePreview();
    void LayoutVoicePreview();
    float Height() const;
    void Layout(float width);
    void Tell(bool blocked, bool speaks);
    void Pulse(bool rests);

    Engine::Ref<FamilyLife> life;
    Engine::Ref<VoiceConversation> talk;
    Engine::Ref<FamilyVoiceInput> input;
    ComicConversation* overlay = nullptr;
    Engine::Ref<FamilyNpc> nearby, selected;

    Engine::Ref<Ui::Button> opener, mic, close;
    Engine::Ref<Ui::Box> row;
    Engine::Ref<Ui::Picture> micPanel, micIcon, halo;
    Engine::Ref<Ui::Label> heard, notice;
    Ui::SpriteRef on, off;
    Engine::Ref<Ui::Box> safe, preview;    // a notice for builds that hear nobody
    Engine::Ref<Ui::Label> previewText;
    double previewUntil = 0;
    DeviceUI* kit = nullptr;
    std::string sharedFont;
    float width = -1;
    bool isLarge = false, isAlone = false;
    double nextPulse = 0;
};

}
