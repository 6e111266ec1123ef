#include "game/family/screen/family_member_card.h"

#include "game/family/members/family_npc.h"
#include "game/family/screen/comic_motion.h"

namespace KelboGame::Family {

using Engine::Colour;

namespace {

constexpr float Width = 356, Height = 218, Margin = 24;
constexpr float OverOpener = 96;
constexpr Colour Paper{0.08f, 0.1f, 0.11f, 0.95f}, White{1, 1, 1, 1}, Muted{0.72f, 0.77f, 0.77f, 1};
constexpr Colour Green{0.15f, 0.43f, 0.38f, 1}, Grey{0.22f, 0.27f, 0.29f, 1}, HintInk{0.75f, 0.8f, 0.8f, 1};

}

void FamilyMemberCard::Build(DeviceUI& kit, Engine::Ui::Box& safe, const Actions& actions)
{
    auto& panel = kit.Panel(safe, "Family conversation", {0, 0, Width, Height}, Paper, kit.Rounded);
    card = panel.box.Pin({0, 0}, {Margin, OverOpener}, {Width, Height});
    panel.touchable = true;
    name = kit.Text(*card, "", {18, 10, 276, 32}, {22, White, true});
    status = kit.Text(*card, "", {18, 43, 320, 32}, {16, Muted});
    kit.Symbol(*card, "Close", "x", {312, 6, 38, 38}, actions.close, White);
    talk = kit.Button(*card, "Talk", {18, 84, 66, 44}, actions.talk, Green, "message-circle");
    follow = kit.Button(*card, "Walk together", {100, 84, 66, 44}, actions.follow, Green, "users-round");
    takeBreak = kit.Button(*card, "Take a break", {182, 84, 66, 44}, actions.takeBreak, Grey, "pause");
    kit.Button(*card, "Return to routine", {264, 84, 66, 44}, actions.goHome, Grey, "house");
    longDrive = kit.Button(*card, "Go for long drive", {18, 138, 312, 44}, actions.longDrive, Green);
    driveLabel = longDrive->object.Below<Engine::Ui::Label>(true);
    hint = kit.Text(*card, "", {18, 188, 320, 25}, {14, HintInk});
    for (auto* button : card->object.AllBelow<Engine::Ui::Button>()) button->offered = true;
    card->object.SetActive(false);
}

void FamilyMemberCard::Show(const FamilyNpc* member)
{
    card->object.SetActive(member);
    hint->text = "";
    if (!member) return;
    name->text = member->profile->displayName;
    status->text = member->Status();
}

void FamilyMemberCard::Fit(float width, float below)
{
    SetScale(*card, Engine::Hold((width - 2 * Margin) / Width, 0.1f, 1));
    card->position = Engine::Vec2{Margin, std::max(OverOpener, below)};
}

Engine::Vec2 FamilyMemberCard::Corner() const { return card->position() + card->extra() * card->scale(); }

void FamilyMemberCard::Refresh(const FamilyNpc& member, const Offer& offer)
{
    name->text = member.profile->displayName;
    status->text = member.Status();
    talk->SetUsable(offer.talk);
    follow->SetUsable(offer.follow);
    takeBreak->SetUsable(offer.takeBreak);
    longDrive->SetUsable(offer.longDrive);
    driveLabel->text = offer.driving ? "Cancel long drive" : "Go for long drive";
}

}
