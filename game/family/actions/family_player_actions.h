#pragma once

#include "engine/core/component.h"
#include "game/family/actions/family_action_library.h"
#include "game/family/actions/family_arm_ik.h"
#include "game/family/actions/family_clip_layer.h"
#include "game/family/actions/family_dining_table.h"
#include "game/family/actions/to_the_mouth.h"

namespace Engine::Physics {
class Walker;
}
namespace KelboGame::Character {
class CharacterFaceControls;
class PhonePerformance;
class PlayerControls;
class ThirdPersonMotor;
}
namespace KelboGame::Family {
class FamilyLife;
class FamilyNpc;
}

namespace KelboGame::Family::Actions {

/// What the player can do in the house here and now, as prompts for the buttons: sit down, eat, get up, make coffee,
/// drink it, take what he is offered. One deed at a time; however it ends, he can walk again.
class FamilyPlayerActions final : public Engine::Component {
public:
    struct Prompt {
        std::string label;
        std::function<void()> act;
        bool primary = false;
    };

    Engine::Ref<FamilyLife> life;

    static FamilyPlayerActions* Get(FamilyLife* life);    // the only one, beside the household; made by the first call

    const std::vector<Prompt>& Prompts() const { return prompts; }
    int Version() const { return version; }    // another one whenever the labels change
    bool Busy() const { return busy; }
    bool Bind();    // to the player's body; false while there is none
    void BuildPrompts(const FamilyDiningTable* near);

    // At the table: family_player_seat.cpp and family_player_meal.cpp
    static constexpr float SitRange = 1.05f;    // metres
    int Seat() const { return seat; }           // -1: he stands
    bool Seated() const { return seat >= 0; }
    void SitAtNearestSeat();
    void SitDown(FamilyDiningTable* at, int chair);
    void StandUp();
    void StartEat();

    // Cups: family_player_cup.cpp
    bool HoldingCup() const { return HeldCup(); }
    Engine::Object* HeldCup() const { return arms ? arms->Held(FamilyArmIK::Right) : nullptr; }
    void StartDrink();
    void MakeCoffee();

    // What somebody of the family offers him: family_player_offers.cpp. Whoever does waits for his answer, then hands it over.
    enum class OfferKind { None, Water, Coffee, Tea, Item };
    enum class OfferAnswer { Waiting, Accepted, Declined };
    using Done = std::function<void()>;
    void Offer(FamilyNpc& member, OfferKind kind);
    void OfferItem(FamilyNpc& member, const std::string& label);
    void ClearOffer() { offer = {}; }
    static constexpr float OfferReach = 2.6f;    // metres between the two
    bool Reachable() const;                      // he is on foot or at the table
    bool OfferOpen() const;                      // he may answer now
    bool OfferAccepted() const { return offer.by && offer.answer == OfferAnswer::Accepted; }    // until he has it
    OfferAnswer Answer() const { return offer.answer; }
    FamilyNpc* OfferedBy() const { return offer.by.Get(); }
    /// Where both hands meet when he sits at the table: before him, on the side of whoever stands beside him.
    Engine::Vec3 BeforeHim(Engine::Vec3 giver) const;
    /// False when he can't now: then the giver keeps it. Else `onTaken` comes once it is in his hand.
    bool TakeAndDrink(Engine::Object* cup, OfferKind kind, const Done& onTaken);
    bool TakeItem(Engine::Object* item, const Done& onTaken);
    void ShakeHand(FamilyArmIK::Spot middle, double seconds);    // where both hands meet
    bool FinishedDrink() const { return finishedDrink; }
    Engine::Object* GiveBack();    // the empty cup; none when he holds nothing

    FamilyClipLayer* Clips() const { return clips.Get(); }
    FamilyArmIK* Arms() const { return arms.Get(); }

    static constexpr bool OnePerObject = true;
    void Frame() override;
    void LateFrame() override;
    void Disabled() override;

private:
    void AddSeatedPrompts();
    void AddStandingPrompts(const FamilyDiningTable* near);
    void LetGo();    // of all that a deed has begun

    void LeaveGliding(Engine::Vec3 past, float bends);
    void PinToSeat();
    void ShowGlide();

    Engine::Sequence Eat();
    Engine::Sequence EatUp();
    void ReachBesidePlate();
    Engine::Object* TakeSpoon();
    void MoveSpoon(float t);
    static float Chewing(float t, float phase);
    void TakeBite();
    void FinishPlate();

    void AddAnswers();
    Engine::Sequence TurnTo(FamilyArmIK::Spot whom, double seconds);
    FamilyArmIK::Spot Giver() const;
    Engine::Sequence AwaitGiver();
    void AnswerOffer(OfferAnswer answer);
    Engine::Sequence TakeThenDrink(Engine::Ref<Engine::Object> cup, bool isMug, Done onTaken);
    Engine::Sequence TakeItemRoutine(Engine::Ref<Engine::Object> item, Done onTaken);
    Engine::Sequence PutAway();
    Engine::Sequence Lower();
    Engine::Sequence ShakeRoutine(FamilyArmIK::Spot middle, double seconds);

    Engine::Sequence Drink();
    Engine::Sequence MakeCoffeeRoutine();
    Engine::Sequence StepToMachine();
    Engine::Sequence FillMug();
    Engine::Sequence PutCupBack();
    void LeaveEmpty(Engine::Object& cup);
    void MoveCup(FamilyArmIK::Spot where, float blend);
    void GripCup(Engine::Object& cup);
    Engine::Vec3 Lowered() const;    // a cup between two sips
    void ShowDrink(Engine::Object& cup) const;
    FamilyArmIK::Cup Cup() const;
    Engine::Quat CupRot() const;

    std::vector<Prompt> prompts;
    int version = 0;
    std::string lastKey;

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Character::ThirdPersonMotor> motor;
    Engine::Ref<Engine::Physics::Walker> capsule;
    Engine::Ref<Character::PlayerControls> controls;
    Engine::Ref<Character::CharacterFaceControls> face;
    Engine::Ref<Character::PhonePerformance> phone;    // wants the same hand, may be none
    Engine::Ref<FamilyClipLayer> clips;
    Engine::Ref<FamilyArmIK> arms;

    Engine::Flow deed, coffee;    // the second one goes on beside a drink, and puts the mug back
    bool busy = false;

    Engine::Ref<FamilyDiningTable> table;    // where he sits
    int seat = -1;
    float seatSettle = 0;    // seconds since he sat down
    Engine::Vec3 seatExit;
    bool previousMotor = false, previousCapsule = false;

    struct Glide {
        Engine::Vec3 from, past;    // of the hips
        float yaw = 0;              // of the body, at first
        float bends = 1;            // seconds in which its knees do
        float time = 1e9f;          // seconds since he left
    };
    Glide glide;    // he is already there; his body is seen to follow

    struct Offered {
        OfferKind kind = OfferKind::None;
        Engine::Ref<FamilyNpc> by;
        std::string label;    // of an item
        OfferAnswer answer = OfferAnswer::Waiting;
    };
    Offered offer;
    bool finishedDrink = false;

    Engine::Ref<Engine::Object> plate;    // that he eats from, whatever else is put before him
    Engine::Vec3 food;                    // on it
    Spoon spoon;                          // in his hand

    Engine::Ref<Engine::Object> mug;      // the last one that he made
    bool mugInHand = false;               // no glass
    float drinkTilt = 0, drinkYaw = 0;    // degrees, of the held cup
    float drunk = 0;                      // share of what was in it
    Engine::Vec3 cupAt;                   // where the hand holds it

public:
    FIELDS(FamilyPlayerActions, life, Busy, Seat, HoldingCup, Version)
};

}
