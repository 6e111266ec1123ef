#include "game/family/tasks/offering.h"

#include "engine/maths/ground.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float Patience = 30, LongestQueue = 120;    // seconds: for him; for others who offer him something
constexpr float FollowsAfter = 2;                     // seconds
constexpr float ComesTo = 0.95f;                      // metres

}

bool Offering::Answered(FamilyNpc& member, float dt)
{
    Player* player = Player::Get(member.life.Get());
    if (!player || !player->Reachable()) return true;
    const FamilyNpc* offers = player->OfferedBy();
    if (offers == &member) {
        asked += dt;
        return player->Answer() != Player::OfferAnswer::Waiting || asked > Patience;
    }
    if (offers || player->Busy() || player->HoldingCup()) return false;
    if (kind == Player::OfferKind::Item) player->OfferItem(member, label);
    else player->Offer(member, kind);
    return false;
}

bool Offering::Accepted(FamilyNpc& member) const
{
    const Player* player = Player::Get(member.life.Get());
    return player && player->OfferedBy() == &member && player->Answer() == Player::OfferAnswer::Accepted && thing;
}

void Offering::Withdraw(FamilyNpc& member) const
{
    if (Player* player = Player::Get(member.life.Get()); player && player->OfferedBy() == &member) player->ClearOffer();
}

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
        return offering->Answered(m, dt) || t.StepTime() > LongestQueue;
    };
    t.Then("offer", offer, nullptr, nullptr, LongestQueue + 2);
}

}
