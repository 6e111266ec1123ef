#include "game/family/tasks/offering.h"

#include "engine/maths/ground.h"
#include "game/character/moment.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float Patience = 30, LongestQueue = 120;       // seconds: for him; for others who offer him something
constexpr float FollowsAfter = 2;                        // seconds
constexpr float ComesTo = 0.95f;                         // metres
constexpr float HalfWay = 0.45f, Aside = 0.05f;          // share of the way to him; metres
constexpr float HandsMeet = 1.25f, NearEnough = 0.1f;    // metres
constexpr float Hurries = 6;                             // seconds
constexpr float BowsToTable = 28;                        // degrees

}

bool Offering::Answered(FamilyNpc& member, float dt)
{
    Player* player = Player::Get(member.life.Get());
    if (!player || !player->Reachable()) return true;
    const FamilyNpc* offers = player->OfferedBy();
    const bool talks = Character::Moment::Of(member.world).Is(Character::Busy::Talk | Character::Busy::PetTalk);
    if (offers == &member) {
        if (!talks) asked += dt;
        return player->Answer() != Player::OfferAnswer::Waiting || asked > Patience;
    }
    if (!talks) queued += dt;
    if (offers || player->Busy() || player->HoldingCup()) return queued > LongestQueue;
    if (kind == Player::OfferKind::Item) player->OfferItem(member, label);
    else player->Offer(member, kind);
    return false;
}

bool Offering::Accepted(FamilyNpc& member) const
{
    const Player* player = Player::Get(member.life.Get());
    const float apart = GroundDistance(member.object.Position(), FamilyActionTasks::Player(member));
    if (apart > HandsMeet) return false;    // he has run off with his answer
    return player && player->OfferedBy() == &member && player->Answer() == Player::OfferAnswer::Accepted && thing;
}

void Offering::Withdraw(FamilyNpc& member) const
{
    if (Player* player = Player::Get(member.life.Get()); player && player->OfferedBy() == &member) player->ClearOffer();
}

/// Whoever was called away meanwhile may already hold something else.
void Offering::LetGo(FamilyNpc* giver, const Object* thing)
{
    if (!giver) return;
    FamilyArmIK& arms = FamilyActionTasks::Arms(*giver);
    if (!thing || arms.Held(FamilyArmIK::Right) != thing) return;
    arms.Drop(FamilyArmIK::Right);
    arms.Release(FamilyArmIK::Right, 0.4f);
    Bow(*giver, false);
}

Vec3 Offering::HeldOut(FamilyNpc& member, float belowEyes)
{
    const FamilyArmIK& arms = FamilyActionTasks::Arms(member);
    const auto* player = Player::Get(member.life.Get());
    if (player && player->Seated()) return player->BeforeHim(member.object.Position());
    return Lerp(arms.ChestPoint(), FamilyActionTasks::PlayerHead(member) - Up * belowEyes, HalfWay) +
           arms.RightDir() * Aside;
}

float Offering::Bows(FamilyNpc& member)
{
    const auto* player = Player::Get(member.life.Get());
    return player && player->Seated() ? BowsToTable : 0;
}

void Offering::Bow(FamilyNpc& member, bool down) { FamilyActionTasks::Arms(member).BodyBow = down ? Bows(member) : 0; }

void Offering::Add(FamilyTask& t, const std::shared_ptr<Offering>& offering, const std::string& devanagari,
                   const std::string& romanized, const FamilyActionTasks::During& hold)
{
    using Tasks = FamilyActionTasks;
    Tasks::GoToPlayer(t, ComesTo, 80);
    Tasks::StepIn(t, Arm);
    Tasks::Say(t, devanagari, romanized);
    const auto offer = [&t, offering, hold](FamilyNpc& m, float dt) {
        const Vec3 him = Tasks::Player(m);
        auto& body = FamilyTaskQueue::Of(m);
        const bool far = GroundDistance(m.object.Position(), him) > Player::OfferReach;
        if (far && t.StepTime() > FollowsAfter) {
            bool ignored = false;
            body.TaskGo(Tasks::InFrontOfPlayer(m, ComesTo), dt, ignored, 0.2f);
        } else {
            m.legs.StandStill(dt);
            body.TaskFace(him, dt);
        }
        if (hold) hold(m, t.StepTime());
        Bow(m, true);
        return offering->Answered(m, dt);
    };
    t.Then("offer", offer, nullptr, nullptr, Tasks::LongestTalk);
    const auto closer = [&t](FamilyNpc& m, float dt) {    // he may answer from a few steps away
        const auto* player = Player::Get(m.life.Get());
        const bool wants = player && player->OfferedBy() == &m && player->Answer() == Player::OfferAnswer::Accepted;
        if (!wants || t.StepTime() > Hurries) return true;
        bool ignored = false;
        if (const auto chair = Tasks::BesideHisChair())    // where somebody else may have stood
            return FamilyTaskQueue::Of(m).TaskGo(*chair, dt, ignored, 0.2f);
        if (GroundDistance(m.object.Position(), Tasks::Player(m)) < HandsMeet)
            return Tasks::StepCloser(m, Tasks::Player(m), Arm, dt) < NearEnough;
        FamilyTaskQueue::Of(m).TaskGo(Tasks::InFrontOfPlayer(m, ComesTo), dt, ignored, 0.2f);
        return false;
    };
    t.Then("up to him", closer);
}

}
