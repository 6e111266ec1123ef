#include "game/family/screen/voice_row.h"

#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/screen/comic_conversation.h"
#include "game/family/screen/comic_motion.h"
#include "game/family/voice/family_hindi_tts.h"
#include "game/family/voice/voice_conversation.h"

namespace KelboGame::Family {

using Engine::Colour;

namespace {

constexpr float Gap = 8, Height = 88;
constexpr Colour OpenerColour{0.12f, 0.38f, 0.33f, 0.94f}, NoticeInk{0.26f, 0.36f, 0.33f, 1};
constexpr Colour On{0.12f, 0.48f, 0.35f, 1}, Off{0.24f, 0.34f, 0.35f, 1};
constexpr double PulseStep = 0.05;            // seconds
constexpr float Quick = 7.5f, Slow = 4.6f;    // radians a second
constexpr float Resting = 0.08f;              // alpha of the halo

constexpr const char* Prompt = "Tap mic to speak Hindi";
const std::vector<std::string> VoiceQuestions = {"Kya kar rahi ho?", "Kahan ja rahi ho?", "Kaisi ho?"};

constexpr const char* Allow = "ALLOW MICROPHONE ACCESS";
constexpr const char* Replying = "MIC ON · REPLY IS PLAYING";
constexpr const char* Finishing = "FINISHING YOUR SENTENCE…";
constexpr const char* Listens = "LISTENING · TAP TO MUTE";
constexpr const char* MicOff = "MIC OFF · TAP TO SPEAK";
constexpr const char* Prepares = "MIC ON · GETTING READY";

Colour Halo(float alpha) { return {0.2f, 0.66f, 0.48f, alpha}; }

}

void VoiceRow::BuildVoiceControls(DeviceUI& kit, Ui::Box& safe, ComicConversation& conversation, FamilyLife& household)
{
    const auto speaks = [](const auto& actor) { return actor && VoiceConversation::HasVoice(*actor); };
    if (!FamilyReleaseFeatures::VoiceInputEnabled || std::ranges::none_of(household.actors, speaks)) return;
    life = household;
    overlay = &conversation;
    talk = VoiceConversation::Of(household);
    input = safe.object.Add<FamilyVoiceInput>();
    input->talk = talk;

    opener = kit.Button(
        safe, "Speak to family", {0, 0, 54, 54}, [this] { OpenVoice(); }, OpenerColour, "mic");
    opener->box.Pin({0, 0}, {86, 32}, {54, 54});
    opener->object.SetActive(false);
    BuildRow(kit, conversation.BelowAnswers());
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
    notice->mostLines = 2;
    row->object.SetActive(false);
}

bool VoiceRow::IsOpen() const { return talk && talk->IsVoiceConversation(); }

void VoiceRow::OpenVoice()
{
    FamilyNpc* member = life->ConversationActor();
    if (!member) member = selected ? selected.Get() : talk->NearbyVoiceActor();
    if (member && talk->BeginVoiceConversation(*member)) input->Toggle();
}

void VoiceRow::AskVoice(const std::string& text)
{
    if (!IsOpen() || talk->VoiceInteractionBlocked() || talk->Answers()) return;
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

void VoiceRow::Cancel()
{
    if (input) input->Cancel();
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
    const auto& dialogue = talk->Partner()->profile->voiceDialogue;
    if (dialogue && !dialogue->transcriptFont.empty()) heard->font = Ui::Font::Packaged(dialogue->transcriptFont);
    overlay->PresentOpen(*talk->Partner(), talk->VoiceResponse(), sentences.empty() ? VoiceQuestions : sentences);
}

void VoiceRow::UpdateVoiceControls(FamilyNpc* whoseCard)
{
    if (!talk) return;
    selected = whoseCard;
    const FamilyNpc* member = life->ConversationActor();
    const bool blocked = talk->VoiceInteractionBlocked();
    opener->object.SetActive(!member && !whoseCard && !blocked && nearby);
    opener->SetUsable(life->Subtitle().empty());
    if (!member) return;    // the row leaves with the rest

    const bool shows = VoiceConversation::HasVoice(*member);
    row->object.SetActive(shows);
    overlay->MakeRoom(shows ? Gap + Height : 0);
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

void VoiceRow::Layout(float wide)
{
    if (wide == width) return;
    width = wide;
    row->Pin({0, 0}, {}, {width, Height});
    PlaceIn(heard->box, 78, 6, width - 120, 44);
    PlaceIn(notice->box, 78, 50, width - 94, 34);
    PlaceIn(close->box, width - 30, 2, 28, 28);
}

void VoiceRow::Tell(bool blocked, bool speaks)
{
    const bool listens = input->Listening() && input->ReadyForSpeech(), isOn = input->InputEnabled();
    heard->text = IsOpen() && !talk->VoiceTranscript().empty() ? talk->VoiceTranscript() : Prompt;
    const char* state = input->PermissionPending()   ? Allow
                        : isOn && speaks             ? Replying
                        : input->FinishingSentence() ? Finishing
                        : listens                    ? Listens
                        : !isOn                      ? MicOff
                                                     : Prepares;
    const bool told = IsOpen() && (!isOn || talk->VoiceInputRejected()) && !talk->VoiceNotice().empty();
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
