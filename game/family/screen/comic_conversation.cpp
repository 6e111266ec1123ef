#include "game/family/screen/comic_conversation.h"

#include "engine/data/text.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"
#include "game/family/screen/comic_motion.h"

namespace KelboGame::Family {

using Engine::Colour;
using Engine::Vec2;

namespace {

constexpr float CompactBelow = 1200, NarrowBelow = 980;    // widths of the safe area
constexpr float Enlarged = 1.1f;
constexpr float ShadeHeight = 320, MemberLeft = 4;
constexpr float LettersPerSecond = 52;
constexpr float Barely = 0.02f;    // of an alpha

// Seconds after its turn begins.
constexpr float Leaves = 0.16f, BubbleComes = 0.17f, LineComes = 0.29f, RepliesCome = 0.3f, PlayerComes = 0.08f;
constexpr float RepliesReadyAfter = 0.45f, ReplyLeaves = 0.38f, Closes = 0.18f;

}

double ComicConversation::Now() const { return safe->world.clock.Unscaled(); }

void ComicConversation::Build(DeviceUI& kit, Ui::Box& safeArea, FamilyPortraits& pictures, Actions actions)
{
    safe = safeArea;
    portraits = &pictures;
    overlay = safeArea.New("Bottom comic conversation").Pin({0, 0}, {}, {1536, 380});
    stageFade = overlay->Add<Ui::Fade>();
    shade = overlay->New("Dialogue legibility shade").Pin({0, 0}, {}, {1536, ShadeHeight});
    shade->Add<ComicBottomShade>().touchable = false;
    shadeFade = shade->Add<Ui::Fade>();
    shadeFade->blocks = false;
    member.Build(*overlay, "Speaking family half-body");
    player.Build(*overlay, "Tavren half-body");
    BuildBubble(kit, actions);
    replies.Build(kit, *overlay, "TAVREN", std::move(actions.choose));
    Layout(1536);
    overlay->object.SetActive(false);
}

void ComicConversation::BuildBubble(DeviceUI& kit, const Actions& actions)
{
    bubbleShadow = kit.Rect(*overlay, "Speech bubble shadow", {0, 0, 600, 132});
    auto& depth = bubbleShadow->Add<ComicSpeechBubble>();
    depth.outlineWidth = 0;
    depth.colour = Colour{0, 0, 0, 0.26f};
    depth.touchable = false;
    shadowFade = bubbleShadow->Add<Ui::Fade>();
    shadowFade->blocks = false;
    bubble = kit.Rect(*overlay, "Comic speech bubble", {0, 0, 600, 132});
    for (const auto& box : {bubbleShadow, bubble}) box->anchorLow = box->anchorHigh = Vec2{0, 0};
    bubble->Add<ComicSpeechBubble>().colour = ComicPaper;
    bubbleFade = bubble->Add<Ui::Fade>();
    bubble->Add<Ui::Button>().clicked = [this] { text->visible = -1; };

    name = kit.Text(*bubble, "", {24, 12, 360, 25}, {16, ComicInk, true, {0, 0.5f}, 14});
    name->wraps = false;
    name->spacing = 6;
    kit.Panel(*bubble, "Speaker accent", {24, 42, 36, 3}, ReplyAccent);
    text = kit.Text(*bubble, "", {24, 57, 550, 48}, {24, ComicInk, false, {0, 1}, 21});
    text->shortens = false;
    close = kit.Symbol(*bubble, "Close conversation", "x", {544, 2, 42, 42}, actions.close, ComicInk);
    replies.drive = kit.Symbol(*bubble, "Go for long drive", "car-front", {500, 2, 42, 42}, actions.drive, ComicInk);
}

void ComicConversation::Present(const FamilyLife& life)
{
    const FamilyNpc& actor = *life.ConversationActor();
    const FamilyQuestion& question = *life.Question();
    open = false;
    Open(actor);
    const int chosen = life.ChosenReply();
    ComicTurn next = ComicTurn::Question;
    std::string line = question.prompt;
    if (life.ClosingConversation()) next = ComicTurn::Farewell, line = life.Farewell();
    else if (life.Responding()) next = ComicTurn::Response, line = question.replies[std::size_t(chosen)].response;
    else if (chosen >= 0) next = ComicTurn::Reply;
    Begin(next, question.id, line, chosen);
    for (int i = 0; i < ComicReplies::Most; i++)
        replies.SetAnswer(i, i < int(question.replies.size()) ? question.replies[std::size_t(i)].answer : "");
    if (!RepliesReady() || chosen >= 0) Offer(0, chosen, -1);
}

void ComicConversation::PresentOpen(const FamilyNpc& actor, const std::string& response,
                                    const std::vector<std::string>& sentences)
{
    open = true;
    Open(actor);
    Begin(ComicTurn::Response, "", response, -1);
    for (int i = 0; i < ComicReplies::Most; i++)
        replies.SetAnswer(i, i < int(sentences.size()) ? sentences[std::size_t(i)] : "");
    Offer(offered, -1, -1);
}

/// Afresh, unless the same member is still on the screen.
void ComicConversation::Open(const FamilyNpc& actor)
{
    const std::string& actorId = actor.profile->actorId;
    name->text = Engine::Text::Upper(actor.profile->displayName);
    if (Shows() && !closing && portraitId == actorId) return;
    closing = false;
    stageFade->alpha = 1;
    stageFade->blocks = true;
    overlay->object.SetActive(true);
    lastWidth = -1;
    turn = ComicTurn::None;
    questionId.clear(), turnLine.clear();
    text->text = "";
    linePending = familyWanted = false;
    repliesDismissed = true;
    selectedReply = -1;
    familyRise = playerRise = speechOffset = 0;
    for (const auto& fade : {shadeFade, shadowFade, bubbleFade, replies.fade, member.fade, player.fade})
        fade->alpha = 0;
    bubbleFade->blocks = replies.fade->blocks = false;
    replies.box->object.SetActive(false);
    portraitId = actorId;
}

void ComicConversation::Begin(ComicTurn next, const std::string& question, const std::string& line, int chosen)
{
    if (turn == next && questionId == question && turnLine == line) return;
    turn = next;
    questionId = question;
    turnLine = line;
    exitFamily = member.fade->alpha;
    exitSpeech = bubbleFade->alpha;
    exitRise = familyRise;
    exitOffset = speechOffset;
    familyExitAt = Now();
    bubbleFade->blocks = false;
    familyWanted = linePending = turn != ComicTurn::Reply;
    if (turn == ComicTurn::Reply) {
        replyExitAt = Now();
        repliesDismissed = false;
        selectedReply = chosen;
        replies.Block();
        return;
    }
    pendingLine = line;
    familyEnterAt = Now() + (std::max(exitFamily, exitSpeech) > Barely ? Leaves : 0);
    if (turn != ComicTurn::Question) return;
    repliesDismissed = false;
    selectedReply = -1;
    replyEnterAt = familyEnterAt + RepliesCome;
    replies.box->object.SetActive(true);
    replies.fade->alpha = player.fade->alpha = 0;
    replies.fade->blocks = false;
}

void ComicConversation::SetLine(const std::string& line)
{
    text->text = line;
    text->visible = 0;
    lastWidth = -1;
    lineStarted = std::max(Now(), familyEnterAt + LineComes);
}

bool ComicConversation::RepliesReady() const
{
    return Shows() && !closing && turn == ComicTurn::Question && !linePending &&
           Since(replyEnterAt) >= RepliesReadyAfter;
}

void ComicConversation::Offer(int mask, int chosen, int suggested)
{
    offered = mask;
    replies.Offer(mask, chosen, suggested);
}

void ComicConversation::MakeRoom(float below)
{
    if (std::exchange(replies.below, below) != below) lastWidth = -1;
}

void ComicConversation::Close()
{
    if (!Shows() || closing) return;
    Offer(0, selectedReply, -1);
    closeFamily = familyRise;
    closePlayer = playerRise;
    closing = true;
    closedAt = Now();
    stageFade->blocks = false;
}

void ComicConversation::Hide()
{
    closing = false;
    if (Shows()) overlay->object.SetActive(false);
}

void ComicConversation::Update()
{
    if (!Shows()) return;
    member.Show(portraits->Of(portraitId));
    player.Show(portraits->OfPlayer());
    Layout(safe->Size().x);
    if (closing) return AnimateClosing();
    if (open) return AnimateOpenTurn();
    AnimateFamily();
    AnimateReplies();
    shadeFade->alpha = std::max({member.fade->alpha(), player.fade->alpha(), replies.fade->alpha()});
}

void ComicConversation::Layout(float width)
{
    const float zoom = replies.Zoom();
    width /= zoom;
    if (width == lastWidth) return;
    lastWidth = width;
    SetScale(*overlay, zoom);
    const bool compact = width < CompactBelow || zoom > Enlarged;    // portraits needn't grow
    narrow = width < NarrowBelow;
    const Vec2 frame = compact ? Vec2{186, 296} : Vec2{264, 366}, other{compact ? 174.f : 244.f, frame.y - 14};
    const float left = frame.x - 8;    // the bubble overlaps the portrait a little
    const float share = zoom > Enlarged ? 0.34f : 0.27f;
    const float replyWidth = narrow ? width - frame.x - 32 : Engine::Hold(share * width, 292, 460);
    const float replyX = narrow ? frame.x + 14 : width - other.x - replyWidth - 24;

    LayoutBubble(left, narrow ? replies.Tall() + 32 : 22, narrow ? width - left - 20 : replyX - left - 24);
    replies.box->position = Vec2{replyX + replyWidth / 2, replies.Tall() / 2 + 18};
    replies.Layout(replyWidth, compact ? 20 : 34);

    shade->extra = Vec2{safe->Outer()->Size().x / zoom, ShadeHeight};    // it goes on beside a notch
    shade->position = safe->Corners()[0] * (-1 / (safe->OnCanvas()->Scale() * zoom));
    overlay->extra = Vec2{width, std::max({frame.y, speechPosition.y + 8, replies.Tall() + 18})};
    member.Resize(frame);
    player.Resize(other);
    player.frame->object.SetActive(!narrow);
    playerLeft = width - other.x - 4;
}

void ComicConversation::LayoutBubble(float left, float bottom, float most)
{
    const float wanted = text->Wanted(std::min(most, 680.f) - 48).x + 52;
    const float width = std::min(most, std::max(std::min(most, 360.f), wanted));
    const float height = Engine::Hold(text->Wanted(width - 48).y + 78, 118, 320);
    speechPosition = {left, bottom + height};
    bubble->extra = bubbleShadow->extra = Vec2{width, height};
    PlaceIn(name->box, 24, 12, replies.PlaceSymbols(*close, width) - 34, 26);
    PlaceIn(text->box, 24, 56, width - 48, height - 72);
}

void ComicConversation::AnimateFamily()
{
    if (familyWanted && Now() >= familyEnterAt) EnterFamily();
    else LeaveFamily();
    bubble->position = speechPosition + Vec2{0, speechOffset};
    bubbleShadow->position = bubble->position() - Vec2{0, 7};
    bubbleShadow->scale = bubble->scale();
    shadowFade->alpha = bubbleFade->alpha();
}

void ComicConversation::LeaveFamily()
{
    const float gone = ComicEase(Since(familyExitAt) / Leaves);
    member.fade->alpha = (1 - gone) * exitFamily;
    bubbleFade->alpha = (1 - gone) * exitSpeech;
    bubbleFade->blocks = false;
    familyRise = exitRise * (1 - gone);
    member.Stand(MemberLeft, familyRise, 1);
    speechOffset = exitOffset + (-24 - exitOffset) * gone;
}

void ComicConversation::EnterFamily()
{
    if (std::exchange(linePending, false)) {
        SetLine(pendingLine);
        Layout(safe->Size().x);
    }
    const float since = Since(familyEnterAt), speaks = since - BubbleComes;
    member.fade->alpha = ComicEase(since / 0.24f);
    familyRise = ComicEase(since / 0.32f);
    member.Stand(MemberLeft, familyRise, ComicPop(since / 0.36f));
    bubbleFade->alpha = ComicEase(speaks / 0.2f);
    bubbleFade->blocks = since > LineComes;
    speechOffset = -14 * (1 - bubbleFade->alpha());
    SetScale(*bubble, ComicPop(speaks / 0.26f));
    if (text->visible < 0) return;
    const int letters = int(std::max(0.f, Since(lineStarted)) * LettersPerSecond);
    text->visible = letters < text->Characters() ? letters : -1;
}

void ComicConversation::AnimateReplies()
{
    if (turn == ComicTurn::Question) return EnterReplies();
    if (!repliesDismissed && selectedReply >= 0) return LeaveReplies();
    player.fade->alpha = replies.fade->alpha = 0;
    replies.fade->blocks = false;
    replies.box->object.SetActive(false);
}

void ComicConversation::EnterReplies()
{
    const float since = Since(replyEnterAt), his = Since(familyEnterAt) - PlayerComes;
    const bool ready = RepliesReady();
    replies.fade->alpha = ComicEase(since / 0.16f);
    replies.fade->blocks = ready;
    SetScale(*replies.box, ComicPop(since / 0.36f));
    player.fade->alpha = ComicEase(his / 0.24f);
    playerRise = ComicEase(his / 0.32f);
    player.Stand(playerLeft, playerRise, ComicPop(his / 0.36f));
    for (int i = 0; i < ComicReplies::Most; i++) {    // one after the other
        const float alpha = ComicEase((since - 0.04f * float(i)) / 0.22f);
        replies.Place(i, alpha, 10 * (1 - alpha), ready);
    }
}

/// The chosen one swells and follows the others.
void ComicConversation::LeaveReplies()
{
    const float since = Since(replyExitAt), share = since / ReplyLeaves, his = since - 0.12f;
    SetScale(*replies.box,
             share < 0.35f ? 1 + 0.05f * ComicEase(share / 0.35f) : 1.05f - 0.09f * ComicEase((share - 0.35f) / 0.65f));
    replies.fade->alpha = 1 - ComicEase((since - 0.14f) / 0.24f);
    player.fade->alpha = 1 - ComicEase(his / 0.24f);
    playerRise = 1 - ComicEase(his / 0.26f);
    player.Stand(playerLeft, playerRise, 1);
    for (int i = 0; i < ComicReplies::Most; i++) {
        const float gone = ComicEase(i == selectedReply ? (since - 0.14f) / 0.24f : since / 0.13f);
        replies.Place(i, 1 - gone, 18 * gone, false);
    }
    if (share < 1) return;
    repliesDismissed = true;
    replies.box->object.SetActive(false);
    player.fade->alpha = 0;
}

/// Everything stands: he may say something at any time.
void ComicConversation::AnimateOpenTurn()
{
    AnimateFamily();
    text->visible = -1;
    if (turnLine.empty()) {
        bubbleFade->alpha = shadowFade->alpha = 0;
        bubbleFade->blocks = false;
    }
    replies.box->object.SetActive(true);
    replies.fade->alpha = 1;
    replies.fade->blocks = true;
    SetScale(*replies.box, 1);
    for (int i = 0; i < ComicReplies::Most; i++) replies.Place(i, 1, 0, offered >> i & 1);
    player.fade->alpha = std::max(player.fade->alpha(), ComicEase(Since(familyEnterAt) / 0.18f));
    playerRise = 1;
    player.Stand(playerLeft, 1, 1);
    shadeFade->alpha = std::max(member.fade->alpha(), player.fade->alpha());
}

void ComicConversation::AnimateClosing()
{
    const float gone = Engine::Hold01(Since(closedAt) / Closes);
    stageFade->alpha = 1 - gone;
    member.Stand(MemberLeft, closeFamily * (1 - gone), 1);
    player.Stand(playerLeft, closePlayer * (1 - gone), 1);
    if (gone >= 1) Hide();
}

}
