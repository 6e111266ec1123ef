#include "game/family/pet/pet_subtitle.h"

#include "engine/input/input.h"
#include "game/family/pet/family_pet.h"
#include "game/family/screen/comic_motion.h"
#include "game/family/screen/comic_replies.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr Colour White{1, 1, 1, 1};
constexpr Vec2 PictureSize{40, 64};
constexpr float PictureSpace = 46, SymbolsSpace = 84;    // beside the text
constexpr float Symbol = 44, FromBelow = 235;

}

void PetSubtitle::Build(DeviceUI& kit, FamilySubtitlePanel& subtitles, FamilyPortraits& pictures)
{
    panel = &subtitles;
    portraits = &pictures;
    speaker.Build(panel->Box(), "Pibo passenger portrait");
    speaker.Resize(PictureSize);
    speaker.frame->Pin({0, 1}, {12, -8}, PictureSize);
    const auto toggle = [this] {
        repliesOpen = !repliesOpen;
        if (repliesOpen && pet) pet->HoldRideReplies();
    };
    answer = kit.Symbol(panel->Box(), "Reply to Pibo", "message-circle", {480, 2, Symbol, Symbol}, toggle, White);
    const auto end = [this] {
        if (pet) pet->ClosePetConversation();
    };
    close = kit.Symbol(panel->Box(), "Pibo se baat band karo", "x", {522, 2, Symbol, Symbol}, end, White);
    answer->offered = close->offered = true;
    Show(false);
}

void PetSubtitle::Show(bool on)
{
    repliesOpen = false;
    speaker.frame->object.SetActive(on);
    answer->object.SetActive(on);
    close->object.SetActive(on);
    panel->Indent(on ? PictureSpace : 0, on ? SymbolsSpace : 0);
    panel->Suggest(-1);
}

bool PetSubtitle::Update(Ui::Box& safe, FamilyPet* dog)
{
    const bool talks = dog && dog->Riding() && dog->ConversationOpen() && !dog->PetModalBlocked();
    if (talks != bool(pet)) Show(talks);
    pet = talks ? dog : nullptr;
    if (!talks) return false;
    Refresh(safe);
    UpdateKeys();
    return true;
}

bool PetSubtitle::MayAnswer() const { return pet->CanTalk() && pet->RepliesReady(); }

void PetSubtitle::Refresh(Ui::Box& safe)
{
    const bool his = pet->PlayerSpeaks(), open = repliesOpen && MayAnswer();
    const int suggested = FamilyReleaseFeatures::ReplyHintsEnabled && open ? pet->SuggestedPetReply() : -1;
    panel->Show(true);
    panel->Say(ReplyHeading(his ? "TAVREN" : "PIBO", suggested), pet->ConversationLine());
    panel->Suggest(suggested);
    speaker.Show(his ? portraits->OfPlayer() : portraits->Of("pibo"));
    const float width = panel->Layout(safe);
    panel->Stand(open ? 150 : 90, FromBelow);
    panel->LayoutReplies(width, open, FamilySubtitlePanel::MostReplies);
    for (int i = 0; open && i < FamilySubtitlePanel::MostReplies; i++) {
        const std::string_view label = pet->ReplyLabel(i);
        panel->replyLabels[std::size_t(i)]->text = label;
        panel->replies[std::size_t(i)]->SetUsable(!label.empty());
    }
    PlaceIn(answer->box, width - 92, 2, Symbol, Symbol);
    PlaceIn(close->box, width - 48, 2, Symbol, Symbol);
    answer->SetUsable(MayAnswer());
}

void PetSubtitle::UpdateKeys()
{
    if (pet->Clock().scale <= 0) return;
    auto& input = pet->world.Use<Input>();
    if (input.Take(Key::Escape)) return pet->ClosePetConversation();
    panel->PressByKeys(FamilySubtitlePanel::MostReplies);
}

void PetSubtitle::Choose(int reply)
{
    if (pet && pet->ChoosePetReply(reply)) repliesOpen = false;
}

}
