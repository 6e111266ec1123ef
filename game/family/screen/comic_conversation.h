#pragma once

#include "game/family/screen/comic_portrait.h"
#include "game/family/screen/comic_replies.h"

namespace KelboGame::Family {

class FamilyLife;
class FamilyNpc;

/// A conversation as a comic strip along the bottom of the screen: who speaks stands on the left beside the bubble, the
/// player on the right with his answers. Each change of the talk is a turn, which comes in and leaves.
class ComicConversation {
public:
    struct Actions {
        std::function<void(int)> choose;
        std::function<void()> close, drive;
    };
    void Build(DeviceUI& kit, Ui::Box& safeArea, FamilyPortraits& portraits, Actions actions);    // hidden

    void Present(const FamilyLife& life);    // what it has come to
    void PresentOpen(const FamilyNpc& actor, const std::string& response,
                     const std::vector<std::string>& sentences);    // he says what he likes, such as one of these
    void Close();
    void Hide();
    void Update();    // in each frame

    bool Shows() const { return overlay && overlay->object.IsActive(); }
    bool RepliesReady() const;                          // they may be chosen
    void Offer(int mask, int chosen, int suggested);    // bit i: reply i can be chosen
    int Offered() const { return offered; }
    void LetDrive(bool on) { replies.drive->SetUsable(on); }
    void MakeRoom(float below);                         // under the answers
    Ui::Box& BelowAnswers() { return *replies.box; }    // what stands there
    const ComicReplies& Answers() const { return replies; }

private:
    enum class ComicTurn { None, Question, Reply, Response, Farewell };

    void BuildBubble(DeviceUI& kit, const Actions& actions);
    void Open(const FamilyNpc& actor);
    void Begin(ComicTurn next, const std::string& questionId, const std::string& line, int chosen);
    void SetLine(const std::string& line);
    double Now() const;
    float Since(double moment) const { return float(Now() - moment); }

    void Layout(float width);
    void LayoutBubble(float left, float bottom, float most);
    void AnimateFamily();
    void LeaveFamily();
    void EnterFamily();
    void AnimateReplies();
    void EnterReplies();
    void LeaveReplies();
    void AnimateClosing();
    void AnimateOpenTurn();

    Ref<Ui::Box> safe, overlay, shade, bubble, bubbleShadow;
    Ref<Ui::Button> close;
    Ref<Ui::Fade> stageFade, shadeFade, bubbleFade, shadowFade;
    Ref<Ui::Label> name, text;
    ComicPortrait member, player;
    ComicReplies replies;
    FamilyPortraits* portraits = nullptr;
    std::string portraitId;

    ComicTurn turn = ComicTurn::None;
    bool open = false;    // without a question
    std::string questionId, turnLine, pendingLine;
    bool linePending = false;     // not in the bubble yet
    bool familyWanted = false;    // the member and its bubble shall be seen
    bool repliesDismissed = true;
    int selectedReply = -1, offered = 0;
    double lineStarted = 0, familyEnterAt = 0, familyExitAt = 0, replyEnterAt = 0, replyExitAt = 0;
    float exitFamily = 0, exitSpeech = 0, exitRise = 0, exitOffset = 0;    // where leaving begins: alphas and places
    bool closing = false;
    double closedAt = 0;
    float closeFamily = 0, closePlayer = 0;
    float familyRise = 0, playerRise = 0;    // 0 below the edge to 1
    Engine::Vec2 speechPosition;
    float speechOffset = 0;    // above that
    float lastWidth = -1, playerLeft = 0;
    bool narrow = false;
};

}
