#include "game/family/pet/pet_panel.h"

#include "engine/input/input.h"
#include "game/base/phone_notices.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/family/pet/family_pet.h"
#include "game/family/screen/comic_motion.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double ReopenDelay = 12, AwayFor = 1.25, RetryDelay = 1, LingersFor = 0.5;    // seconds
constexpr double OthersGoOn = 1.5, CompanionRests = 180, HearsCall = 15;                // seconds
constexpr float ReentryDistance = 4.5f;                                                 // metres
constexpr float Compact = 1000, Bottom = 18;
constexpr float LettersPerSecond = 48;

// Seconds after it has opened.
constexpr float Comes = 0.15f, TakesTouches = 0.24f, RepliesOpen = 0.48f, Closes = 0.16f;

}

void PetPanel::Build(DeviceUI& kit, Ui::Box& safeArea, FamilyPortraits& pictures)
{
    safe = safeArea;
    portraits = &pictures;
    stage = safeArea.New("Pibo comic conversation").Pin({0.5f, 0}, {0, Bottom}, {1200, 304});
    stageFade = stage->Add<Ui::Fade>();
    dog.Build(*stage, "Pibo portrait");
    player.Build(*stage, "Tavren portrait");
    BuildBubble(kit);
    replies.Build(kit, *stage, "TAVREN", [this](int reply) { Choose(reply); });
    stage->object.SetActive(false);
}

void PetPanel::BuildBubble(DeviceUI& kit)
{
    bubbleShadow = kit.Rect(*stage, "Pibo speech depth", {0, 0, 400, 160});
    auto& depth = bubbleShadow->Add<ComicSpeechBubble>();
    depth.outlineWidth = 0;
    depth.colour = Colour{0, 0, 0, 0.24f};
    depth.touchable = false;
    shadowFade = bubbleShadow->Add<Ui::Fade>();
    shadowFade->blocks = false;
    bubble = kit.Rect(*stage, "Pibo speech", {0, 0, 400, 160});
    auto& paper = bubble->Add<ComicSpeechBubble>();
    paper.colour = ComicPaper;
    paper.touchable = false;
    bubbleFade = bubble->Add<Ui::Fade>();
    name = kit.Text(*bubble, "PIBO", {18, 8, 250, 24}, {16, ComicInk, true, {0, 0.5f}, 12});
    name->wraps = false;
    text = kit.Text(*bubble, "", {18, 38, 350, 80}, {23, ComicInk, false, {0, 1}, 17});
    replies.drive = kit.Symbol(
        *bubble, "Go for long drive with Pibo", "car-front", {306, 2, 42, 42}, [this] { InviteForRide(); }, ComicInk);
    close = kit.Symbol(
        *bubble, "Pibo se baat band karo", "x", {350, 0, 44, 44}, [this] { Dismiss(false); }, ComicInk);
}

void PetPanel::InviteForRide()
{
    if (!pet || !pet->InviteForRide()) return;
    Dismiss(false);
    if (auto* phone = safe->world.First<PhoneNotices>())
        phone->Notify("Pibo is coming. Enter a car with a free passenger seat.");
}

void PetPanel::FindPet()
{
    if (pet || Now() < nextFind) return;
    nextFind = Now() + 1;
    pet = safe->world.First<FamilyPet>();
}

bool PetPanel::Update(bool mayTalk, bool mayOpen)
{
    FindPet();
    const bool there = pet && pet->Live() && !pet->PetModalBlocked() && pet->family->player;
    comesAlong = there && mayTalk && pet->FollowingPlayer() && !pet->Riding();
    if (!comesAlong) calledUntil = 0;
    if (!there) {
        lingersSince = Now() + OthersGoOn;    // who has talked with the player may not be done
        if (wasOpen || Shows()) Dismiss(true);
        return false;
    }
    if (pet->Riding()) return StayOutside(), false;
    WatchDistance();
    // his talk would hide what there is to do; but whoever fetches him wants to talk
    const bool hides = !pet->Stays() && Character::Moment::Of(safe->world).Offering();
    mayOpen = mayOpen && mayTalk && !hides;
    if (pet->ConversationOpen() && !(called ? mayTalk : mayOpen)) Dismiss(false);
    if (!pet->ConversationOpen()) {
        if (wasOpen) Dismiss(false);
        if (!Open(mayOpen)) {
            FadeOut();
            return Shows();
        }
    }
    if (!wasOpen || !Shows() || closingAt >= 0) Begin();
    Refresh();
    Layout();
    Animate();
    UpdateKeys();
    return true;
}

/// In the car his talk goes on as a subtitle.
void PetPanel::StayOutside()
{
    autoArmed = wasOpen = false;
    awaySince = -1;
    nextAutoOpen = Now() + Rest();
    stage->object.SetActive(false);
}

/// After a talk the player must have been away before the next one opens by itself.
void PetPanel::WatchDistance()
{
    const Vec3 there = pet->family->player->object.Position();
    if (Distance(there, pet->object.Position()) <= ReentryDistance) awaySince = -1;
    else if (awaySince < 0) awaySince = Now();
    if (awaySince >= 0 && Now() - awaySince >= AwayFor && Now() >= nextAutoOpen) autoArmed = true;
}

/// On a walk he falls behind and catches up all the time, and wouldn't stop talking.
double PetPanel::Rest() const { return pet && pet->FollowingPlayer() ? CompanionRests : ReopenDelay; }

void PetPanel::Call()
{
    if (comesAlong) calledUntil = Now() + HearsCall;
}

bool PetPanel::HeBegins(bool mayOpen)
{
    if (!mayOpen || !pet->family->PlayerStandsAbout()) lingersSince = std::max(lingersSince, Now());
    return Now() - lingersSince >= LingersFor && autoArmed && Now() >= nextAutoOpen &&
           pet->family->Subtitle().empty() && pet->CanTalk() && !pet->WaitsForCar();
}

bool PetPanel::Open(bool mayOpen)
{
    called = Called();
    if (!called && !HeBegins(mayOpen)) return false;
    const bool opened = pet->BeginConversation();
    if (opened) calledUntil = 0;
    autoArmed = !opened;
    nextAutoOpen = Now() + (opened ? Rest() : RetryDelay);
    return opened;
}

void PetPanel::Dismiss(bool immediate)
{
    autoArmed = wasOpen = called = false;
    awaySince = -1;
    nextAutoOpen = Now() + Rest();
    closingAt = Now();
    closeAlpha = stageFade->alpha;
    stageFade->blocks = false;
    if (pet) pet->ClosePetConversation();
    if (immediate) stage->object.SetActive(false);
}

void PetPanel::FadeOut()
{
    if (!Shows() || closingAt < 0) return;
    const float gone = float(Now() - closingAt) / Closes;
    stageFade->alpha = closeAlpha * (1 - ComicEase(gone));
    if (gone >= 1) stage->object.SetActive(false);
}

void PetPanel::Begin()
{
    closingAt = width = -1;
    openedAt = Now();
    shownLine.clear();
    stageFade->alpha = 0;
    stage->object.SetActive(true);
    wasOpen = true;
}

void PetPanel::Refresh()
{
    dog.Show(portraits->Of("pibo"));
    player.Show(portraits->OfPlayer());
    const bool hisTurn = pet->PlayerSpeaks();
    for (int i = 0; i < ComicReplies::Most; i++)
        if (!hisTurn) replies.SetAnswer(i, pet->ReplyLabel(i));
    if (hisTurn || pet->ConversationLine() == shownLine) return;
    shownLine = pet->ConversationLine();
    text->text = shownLine;
    text->visible = 0;
    width = -1;
    lineAt = std::max(Now() + 0.12, openedAt + Comes + TakesTouches);
}

void PetPanel::Layout()
{
    const float zoom = replies.Zoom(), whole = Hold(safe->Size().x / zoom - 24, 280, 1280);
    if (whole == width) return;
    width = whole;
    SetScale(*stage, zoom);
    const bool compact = width < Compact;
    const float wide = zoom > 1 ? 400 : 314;    // of the answers: on a small phone each fits into a line
    const float most = Hold(width - (compact ? 124.f : wide + 340), 120, 480);
    const float bubbleWidth = std::min(most, std::max(std::min(most, 300.f), text->Wanted(most - 36).x + 40));
    const float bubbleHeight = Hold(text->Wanted(bubbleWidth - 36).y + 52, 92, compact ? 154 : 164);
    const float height = replies.Height() + (compact ? bubbleHeight + 16 : 36);
    stage->extra = Vec2{width, height};

    bubbleAt = {compact ? 112.f : 144.f, compact ? 0.f : height - 24 - bubbleHeight};
    PlaceIn(*bubble, bubbleAt.x, bubbleAt.y, bubbleWidth, bubbleHeight);
    PlaceIn(*bubbleShadow, bubbleAt.x, bubbleAt.y + 5, bubbleWidth, bubbleHeight);
    PlaceIn(name->box, 18, 8, replies.PlaceSymbols(*close, bubbleWidth) - 22, 24);
    PlaceIn(text->box, 18, 38, bubbleWidth - 36, bubbleHeight - 48);

    const Vec2 dogSize = compact ? Vec2{104, 140} : Vec2{138, 190},
               playerSize = compact ? Vec2{126, 204} : Vec2{166, 228};
    dog.Resize(dogSize);
    player.Resize(playerSize);
    dogAt = {0, compact ? height - dogSize.y : 0};
    playerAt = {width - playerSize.x, 0};

    const float repliesWidth = compact ? width - 150 : wide;
    const float top = compact ? bubbleHeight + 12 : 32;
    replies.Layout(repliesWidth, 18);
    replies.box->position =
        Vec2{(compact ? 12 : width - wide - 176) + repliesWidth / 2, height - top - replies.Height() / 2};
}

void PetPanel::Animate()
{
    const float since = float(Now() - openedAt) - Comes;
    const bool hisTurn = pet->PlayerSpeaks();
    stageFade->alpha = ComicEase(since / 0.2f);
    stageFade->blocks = since >= TakesTouches;

    const float his = ComicEase((since - 0.08f) / 0.24f), dogs = ComicEase(since / 0.24f) * (hisTurn ? 0.45f : 1);
    dog.fade->alpha = dogs;
    dog.Stand(dogAt.x, 1, ComicPop(since / 0.36f));
    dog.frame->position = dogAt - Vec2{0, 40 * (1 - dogs)};
    player.fade->alpha = his;
    player.Stand(playerAt.x, 1, ComicPop((since - 0.08f) / 0.36f));
    player.frame->position = playerAt - Vec2{0, 32 * (1 - his)};

    AnimateBubble(hisTurn ? -1 : since);
    replies.drive->SetUsable(since >= TakesTouches && !hisTurn && pet->CanTalk() && pet->CanRequestPetOuting());
    AnimateReplies(since);
}

void PetPanel::AnimateBubble(float since)
{
    const float alpha = ComicEase((since - 0.12f) / 0.2f), down = 12 * (1 - alpha);
    bubbleFade->alpha = shadowFade->alpha = alpha;
    bubbleFade->blocks = since >= 0;
    bubble->position = Vec2{bubbleAt.x, -bubbleAt.y - down};
    bubbleShadow->position = Vec2{bubbleAt.x, -bubbleAt.y - down - 5};
    const int letters = int(std::max(0., Now() - lineAt) * LettersPerSecond);
    text->visible = letters < text->Characters() ? letters : -1;
}

void PetPanel::AnimateReplies(float since)
{
    const bool open = since >= RepliesOpen && pet->RepliesReady() && pet->CanTalk();
    const int chosen = pet->ChosenPetReply();
    replies.fade->alpha = 1;
    replies.fade->blocks = open;
    for (int i = 0; i < ComicReplies::Most; i++) {
        const float alpha = chosen >= 0 ? float(i == chosen) : ComicEase((since - 0.2f - 0.045f * float(i)) / 0.22f);
        replies.Place(i, alpha, 12 * (1 - alpha), open);
    }
    const int suggested = FamilyReleaseFeatures::ReplyHintsEnabled && open ? pet->SuggestedPetReply() : -1;
    replies.Offer(open ? (1 << ComicReplies::Most) - 1 : 0, chosen, suggested);
}

void PetPanel::UpdateKeys()
{
    if (safe->world.clock.scale <= 0) return;    // the settings are in front of it
    auto& input = safe->world.Use<Input>();
    if (input.Take(Key::Escape) || input.Take(Key::PadEast)) return Dismiss(false);
    for (int i = 0; i < ComicReplies::Most; i++)
        if (input.Pressed(Key(int(Key::One) + i))) replies.Press(i);
    replies.MarkFirst();
}

void PetPanel::Choose(int reply)
{
    if (wasOpen && Now() - openedAt >= Comes + RepliesOpen) pet->ChoosePetReply(reply);
}

}
