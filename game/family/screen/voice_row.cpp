#include "game/family/screen/voice_row.h"

#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/screen/comic_conversation.h"
#include "game/family/screen/comic_motion.h"
#include "game/family/voice/family_hindi_tts.h"
#include "game/family/voice/voice_conversation.h"

#include <cmath>

namespace KelboGame::Family {

using Engine::Colour;

namespace {

constexpr float Gap = 8, UsualHeight = 88, LargeHeight = 134;    // on a small phone two larger lines of each text
constexpr float PreviewWidth = 540, PreviewSeconds = 6;
constexpr Colour PreviewColour{0.075f, 0.12f, 0.13f, 0.97f}, PreviewSign{0.58f, 0.91f, 0.76f, 1};
constexpr Colour OpenerColour{0.12f, 0.38f, 0.33f, 0.94f}, NoticeInk{0.26f, 0.36f, 0.33f, 1};
constexpr Colour On{0.12f, 0.48f, 0.35f, 1}, Off{0.24f, 0.34f, 0.35f, 1};
constexpr double PulseStep = 0.05;            // seconds
constexpr float Quick = 7.5f, Slow = 4.6f;    // radians a second
constexpr float Resting = 0.08f;              // alpha of the halo

constexpr const char* Prompt = "Tap mic to speak Hindi";
constexpr const char* NoEar = "Real voice chat preview";
constexpr const char* TapForDetails = "TAP THE MIC FOR DETAILS";
constexpr const char* InDevelopment =
    "<b>Real voice chat is in development</b>\n<size=86%>Only selected testers have access for now. Wider access is "
    "planned for a future update.</size>";
const std::vector<std::string> VoiceQuestions = {"Kya kar rahi ho?", "Kahan ja rahi ho?", "Kaisi ho?"};

constexpr const char* Allow = "ALLOW MICROPHONE ACCESS";
constexpr const char* Replying = "MIC ON · REPLY IS PLAYING";
constexpr const char* Finishing = "FINISHING YOUR SENTENCE…";
constexpr const char* Listens = "LISTENING · TAP TO MUTE";
constexpr const char* MicOff = "MIC OFF · TAP TO SPEAK";
constexpr const char* Prepares = "MIC ON · GETTING READY";

Colour Halo(float alpha) { return {0.2f, 0.66f, 0.48f, alpha}; }

}

void VoiceRow::BuildVoiceControls(DeviceUI& ui, Ui::Box& edge, ComicConversation& conversation, FamilyLife& household)
{
    const auto speaks = [](const auto& actor) { return actor && VoiceConversation::HasVoice(*actor); };
    if (!FamilyReleaseFeatures::VoiceInputEnabled || std::ranges::none_of(household.actors, speaks)) return;
    life = household;
    kit = &ui, safe = edge;
    overlay = &conversation;
    talk = VoiceConversation::Of(household);
    if (FamilyReleaseFeatures::VoiceInputBuilt) {
        input = safe->object.Add<FamilyVoiceInput>();
        input->talk = talk;
    }

    opener = kit->Button(
        *safe, "Speak to family", {0, 0, 54, 54}, [this] { OpenVoice(); }, OpenerColour, "mic");
    opener->box.Pin({0, 0}, {86, 32}, {54, 54});
    opener->offered = true;
    opener->object.SetActive(false);
    BuildRow(*kit, conversation.BelowAnswers());
}

void VoiceRow::BuildRow(DeviceUI& kit, Ui::Box& parent)
{
    auto& panel = kit.Panel(parent, "Voice input row", {}, ComicPaper, kit.Rounded);
    row = panel.box;
    auto& rim = row->Add<Ui::Outline>();
    rim.colour = ComicInk;
    rim.offset = Engine::Vec2{1.3f, -1.3f};
    auto& shadow = row->Add<Ui::DropShadow>();
    shadow.colour = Colour{0, 0, 0, 0.3f};
    shadow.offset = Engine::Vec2{0, -5};

    halo = kit.Panel(*row, "Mic pulse", {8, 14, 60, 60}, Halo(Resting), 30);
    halo->box.MovePivot({0.5f, 0.5f});
    mic = kit.Button(
        *row, "Toggle voice input", {12, 18, 52, 52}, [this] { OpenVoice(); }, Off, "mic-off");
    mic->box.MovePivot({0.5f, 0.5f});
    mic->offered = true;
    micPanel = mic->box.Get<Ui::Picture>();
    micPanel->radius = 26;
    for (auto* picture : mic->object.AllBelow<Ui::Picture>(true))
        if (picture != micPanel.Get()) micIcon = picture;
    off = *micIcon->sprite();
    on = kit.Art ? kit.Art->Icon("mic") : DeviceArt::Packaged("mic");

    close = kit.Symbol(
        *row, "Close conversation", "x", {350, 2, 28, 28}, [this] { life->CancelConversation(); }, ComicInk);
    heard = kit.Text(*row, Prompt, {78, 6, 262, 44}, {20, ComicInk, false, {0, 0.5f}, 15});
    heard->mostLines = 2;
    notice = kit.Text(*row, MicOff, {78, 50, 286, 34}, {16, NoticeInk, false, {0, 0.5f}, 10});
    row->object.SetActive(false);
}

bool VoiceRow::IsOpen() const { return talk && talk->IsVoiceConversation(); }

void VoiceRow::OpenVoice()
{
    if (!input) return ShowVoicePreview();
    FamilyNpc* member = life->ConversationActor();
    if (!member) member = selected ? selected.Get() : talk->NearbyVoiceActor();
    if (member && talk->BeginVoiceConversation(*member)) input->Toggle();
}

void VoiceRow::AskVoice(const std::string& text)
{
    if (!input || !IsOpen() || talk->VoiceInteractionBlocked() || talk->Answers()) return;
    input->SuspendForReply();
    talk->SubmitVoiceText(text);
}

void VoiceRow::Choose(int index)
{
    const auto suggestions = talk->VoiceSuggestions();
    const auto i = std::size_t(index);
    if (i < suggestions.size()) AskVoice(std::string(suggestions[i].t));
    else if (suggestions.empty() && i < VoiceQuestions.size()) AskVoice(VoiceQuestions[i]);
}

void VoiceRow::ShowVoicePreview()
{
    if (!preview) {
        preview = kit->Panel(*safe, "Voice chat notice", {}, PreviewColour, 16).box;
        kit->Icon(*preview, "mic", 16, 16, 30, PreviewSign);
        previewText = kit->Text(*preview, InDevelopment, {}, {23, Colour{1, 1, 1, 1}, false, {0, 0.5f}});
        previewText->markup = true;
    }
    preview->object.SetActive(true);
    preview->object.SetParent(&safe->object, false);    // over all else
    LayoutVoicePreview();
    previewUntil = life->world.clock.Unscaled() + PreviewSeconds;
}

void VoiceRow::LayoutVoicePreview()
{
    const float wide = std::min(safe->Size().x - 32, PreviewWidth), text = std::max(1.f, wide - 76);
    const float tall = std::ceil(previewText->Wanted(text).y);
    preview->pivot = Engine::Vec2{0.5f, 1};
    preview->Pin({0.5f, 1}, {0, -16}, {wide, tall + 24});
    PlaceIn(previewText->box, 60, 12, text, tall);
}

void VoiceRow::Cancel()
{
    if (input) input->Cancel();
    if (preview) preview->object.SetActive(false);
}

void VoiceRow::Hide()
{
    if (!talk) return;
    opener->object.SetActive(false);
    row->object.SetActive(false);
}

void VoiceRow::Scan()
{
    if (!talk) return;
    nearby = talk->NearbyVoiceActor();
    if (!nearby || !nearby->brain) return;    // what his first answer needs is there before he asks
    nearby->brain->Prepare();
    FamilyHindiTts::Ensure(life->world);
}

void VoiceRow::RefreshVoiceConversation()
{
    std::vector<std::string> sentences;
    for (const auto& suggestion : talk->VoiceSuggestions()) sentences.emplace_back(suggestion.r);
    if (const std::string font = TranscriptFont(*talk->Partner()); !font.empty())
        heard->font = Ui::Font::Packaged(font);
    overlay->PresentOpen(*talk->Partner(), talk->VoiceResponse(), sentences.empty() ? VoiceQuestions : sentences);
}

std::string VoiceRow::TranscriptFont(const FamilyNpc& member)
{
    const auto own = [](const FamilyNpc& one) {
        const auto& dialogue = one.profile->voiceDialogue;
        return dialogue ? dialogue->transcriptFont : std::string();
    };
    if (std::string font = own(member); !font.empty()) return font;
    for (const auto& one : life->actors)
        if (sharedFont.empty() && one && one->profile) sharedFont = own(*one);
    return sharedFont;
}

void VoiceRow::UpdateVoiceControls(FamilyNpc* whoseCard)
{
    if (!talk) return;
    if (preview && life->world.clock.Unscaled() >= previewUntil) preview->object.SetActive(false);
    selected = whoseCard;
    const FamilyNpc* member = life->ConversationActor();
    const bool blocked = talk->VoiceInteractionBlocked();
    opener->object.SetActive(!member && !whoseCard && !blocked && nearby);
    opener->SetUsable(!input || life->Subtitle().empty());
    if (!member) return;    // the row leaves with the rest

    const bool shows = VoiceConversation::HasVoice(*member);
    row->object.SetActive(shows);
    overlay->MakeRoom(shows ? Gap + Height() : 0);
    if (!shows) return;
    Layout(row->Outer()->Size().x);
    close->object.SetActive(IsOpen() && talk->VoiceResponse().empty());
    mic->SetUsable(!blocked);
    if (IsOpen()) {
        const int free = blocked || talk->Answers() ? 0 : (1 << ComicReplies::Most) - 1;
        if (free != overlay->Offered()) overlay->Offer(free, -1, -1);
    }
    Tell(blocked, life->IsSpeaking(*member));
}

/// A state alone stands in the middle of the row; below his own words it is smaller.
void VoiceRow::Layout(float wide)
{
    const bool large = Height() > UsualHeight, alone = heard->text().empty();
    if (wide == width && large == isLarge && alone == isAlone) return;
    width = wide, isLarge = large, isAlone = alone;
    const float tall = Height(), finger = large ? 68 : 52, text = large ? 96 : 78, middle = tall / 2;
    row->Pin({0, 0}, {}, {width, tall});
    PlaceIn(mic->box, 12 + finger / 2, middle, finger, finger);    // their pivots are in the middle
    PlaceIn(halo->box, 12 + finger / 2, middle, finger + 8, finger + 8);
    PlaceIn(micIcon->box, finger / 2 - 12, finger / 2 - 12, 24, 24);
    micPanel->radius = finger / 2, halo->radius = finger / 2 + 4;
    heard->size = large ? 23 : 20, notice->size = large ? 20 : 16;
    heard->least = large ? 19 : 15, notice->least = large ? 18 : 10;
    const float below = width - text - 12, beside = below - (large ? 60 : 36);    // the cross
    PlaceIn(heard->box, text, 6, beside, large ? 60 : 44);
    if (alone) PlaceIn(notice->box, text, 6, beside, tall - 12);
    else PlaceIn(notice->box, text, large ? 68 : 50, below, large ? 60 : 34);
    overlay->Answers().PlaceSymbol(*close, width, 0);
}

float VoiceRow::Height() const { return overlay->Answers().Zoom() > 1 ? LargeHeight : UsualHeight; }

void VoiceRow::Tell(bool blocked, bool speaks)
{
    if (!input) {
        heard->text = NoEar, notice->text = TapForDetails;
        return;
    }
    const bool listens = input->Listening() && input->ReadyForSpeech(), isOn = input->InputEnabled();
    const bool told = IsOpen() && (!isOn || talk->VoiceInputRejected()) && !talk->VoiceNotice().empty();
    heard->text = IsOpen() && !talk->VoiceTranscript().empty() ? talk->VoiceTranscript() : isOn || told ? "" : Prompt;
    const char* state = input->PermissionPending()   ? Allow
                        : isOn && speaks             ? Replying
                        : input->FinishingSentence() ? Finishing
                        : listens                    ? Listens
                        : !isOn                      ? MicOff
                                                     : Prepares;
    notice->text = told ? talk->VoiceNotice() : state;
    micPanel->colour = isOn ? On : Off;
    micIcon->sprite = isOn ? on : off;
    Pulse(blocked || speaks || (isOn && !input->Listening()));
}

void VoiceRow::Pulse(bool rests)
{
    const double now = life->world.clock.Unscaled();
    if (now < nextPulse) return;
    nextPulse = now + PulseStep;
    const float pace = input->Listening() && input->ReadyForSpeech() ? Quick : Slow;
    const float beat = 0.5f + 0.5f * std::sin(pace * float(now));
    SetScale(mic->box, rests ? 1 : 1 + 0.055f * beat);
    SetScale(halo->box, rests ? 1 : 1 + 0.18f * beat);
    halo->colour = Halo(rests ? Resting : 0.1f + 0.2f * beat);
}

}
