#pragma once

#include "game/family/actions/family_player_actions.h"
#include "game/family/tasks/family_action_tasks.h"

namespace KelboGame::Family::Actions {

/// A thing that a member brings to the player: it offers it, and hands it over once he wants it. Its task's steps share
/// one of these.
struct Offering {
    using Player = FamilyPlayerActions;

    Player::OfferKind kind = Player::OfferKind::Item;
    std::string label;                    // of an item
    Engine::Ref<Engine::Object> thing;    // that it made; it may stand somewhere, or be in a hand
    float asked = 0, queued = 0;          // seconds that he has had to answer; that others have kept it waiting

    static constexpr float Arm = 0.75f;    // metres between two who hand each other something

    /// Whether he has answered, or never will. Of two who offer something the second one waits.
    bool Answered(FamilyNpc& member, float dt);
    bool Accepted(FamilyNpc& member) const;
    void Withdraw(FamilyNpc& member) const;
    static void LetGo(FamilyNpc* giver, const Engine::Object* thing);    // he has it now

    /// Where the hand holds it out to him.
    static Engine::Vec3 HeldOut(FamilyNpc& member, float belowEyes);
    static float Bows(FamilyNpc& member);    // degrees, to whom sits at the table
    static void Bow(FamilyNpc& member, bool down);

    /// The steps from wherever it is to an answer. `hold` is called in each frame of the last one.
    static void Add(FamilyTask& t, const std::shared_ptr<Offering>& offering, const std::string& devanagari,
                    const std::string& romanized, const FamilyActionTasks::During& hold);
};

}
