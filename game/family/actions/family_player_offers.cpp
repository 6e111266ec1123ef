#include "engine/animation/figure.h"
#include "engine/core/log.h"
#include "engine/maths/ground.h"
#include "game/character/phone_performance.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/actions/passed_on.h"
#include "game/family/actions/switched_off.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

/// The player takes a cup or a thing that is held out to him, and shakes hands.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr const char* Kinds[] = {"None", "Water", "Coffee", "Tea", "Item"};
constexpr double Reaches = 0.5, Looks = 2.2, Lowers = 0.55;    // seconds
constexpr double Waits = 1.5;                                  // seconds until somebody has his cup
constexpr float TurnSpeed = 300;                               // degrees a second
constexpr float Blend = 0.4f;                                  // seconds
constexpr float LooksDown = -10, Leans = 110;                  // degrees: of his head; of a thing that he looks at
constexpr float ToTheSide = 60;                                // degrees that a hand is given to who stands there
constexpr float HalfWay = 0.45f, BelowChests = 0.14f;          // share of the way to the giver; metres
constexpr Vec3 InHand{0, 0, 0.018f};                           // metres from where things lie in a hand

// Metres ahead, up and to the right.
constexpr float BeforeItem = 0.06f, UnderItem = 0.025f;
constexpr Vec3 AtTable{0.24f, 0.03f, 0.27f};    // towards the giver
constexpr Vec3 BeforeChest{0.05f, -0.22f, 0.3f}, OverTable{0.05f, -0.05f, 0.3f};
constexpr Vec3 AtHip{0.2f, 0.92f, 0.02f}, BesideSeat{0.27f, -0.36f, 0};    // from his feet; from his chest
constexpr Vec3 BesideMiddle{0.022f, 0, -0.055f};

}

void FamilyPlayerActions::Offer(FamilyNpc& member, OfferKind kind)
{
    offer = {kind, member, offer.label, OfferAnswer::Waiting};
    finishedDrink = false;
}

void FamilyPlayerActions::OfferItem(FamilyNpc& member, const std::string& label)
{
    offer = {OfferKind::Item, member, label, OfferAnswer::Waiting};
}

bool FamilyPlayerActions::Reachable() const
{
    return life && life->player && (Seated() || busy || life->player->Live());
}

/// Only what is near counts: he can't take a cup through a car's window.
bool FamilyPlayerActions::OfferOpen() const
{
    return offer.kind != OfferKind::None && offer.answer == OfferAnswer::Waiting && offer.by && Reachable() && !busy &&
           Distance(offer.by->object.Position(), life->player->object.Position()) < OfferReach;
}

void FamilyPlayerActions::AddAnswers()
{
    const std::string accept = offer.kind == OfferKind::Water  ? "Drink water"
                               : offer.kind == OfferKind::Tea  ? "Drink chai"
                               : offer.kind == OfferKind::Item ? "Take " + offer.label
                                                               : "Drink coffee";
    prompts.push_back({accept, [this] { AnswerOffer(OfferAnswer::Accepted); }, true});
    prompts.push_back({"Not now", [this] { AnswerOffer(OfferAnswer::Declined); }});
}

void FamilyPlayerActions::AnswerOffer(OfferAnswer answer)
{
    offer.answer = answer;
    Log::Message(std::string("[FamilyAction] player ") + (answer == OfferAnswer::Accepted ? "accepts " : "declines ") +
                 Kinds[std::size_t(offer.kind)]);
}

Vec3 FamilyPlayerActions::BeforeHim(Vec3 giver) const
{
    const float side = Dot(giver - motor->object.Position(), arms->RightDir()) < 0 ? -1 : 1;
    return arms->ChestPoint() + arms->Upright() * Vec3{AtTable.x * side, AtTable.y, AtTable.z};
}

bool FamilyPlayerActions::TakeAndDrink(Object* cup, OfferKind kind, const Done& onTaken)
{
    if (busy || !cup || !Bind()) return false;
    deed = Start(TakeThenDrink(cup, kind != OfferKind::Water, onTaken));
    return true;
}

bool FamilyPlayerActions::TakeItem(Object* item, const Done& onTaken)
{
    if (busy || !item || !Bind()) return false;
    deed = Start(TakeItemRoutine(item, onTaken));
    return true;
}

void FamilyPlayerActions::ShakeHand(FamilyArmIK::Spot middle, double seconds)
{
    if (Bind() && !busy) deed = Start(ShakeRoutine(std::move(middle), seconds));
}

Sequence FamilyPlayerActions::TakeThenDrink(Ref<Object> cup, bool isMug, Done onTaken)
{
    const Restore taking(busy, true);
    const SwitchedOff stands(motor), handFull(phone);
    Log::Message(std::string("[FamilyAction] player takes the ") + (isMug ? "mug" : "glass"));
    finishedDrink = false;
    drinkTilt = drinkYaw = drunk = 0;
    mugInHand = isMug;
    const Ref self(*this);
    MoveCup(
        [self, cup] {
            return cup ? cup->Position() + cup->Rotation() * Up * FamilyActionLibrary::CupGripHeight
                       : self->arms->ChestPoint();
        },
        Blend);
    const auto giver = Giver();
    co_await TurnTo(giver, Reaches);
    if (cup) {
        PassedOn::From(*cup);
        GripCup(*cup);
    }
    if (onTaken) onTaken();
    co_await Drink();
    finishedDrink = true;
    if (offer.by) co_await AwaitGiver();
}

Sequence FamilyPlayerActions::TurnTo(FamilyArmIK::Spot whom, double seconds)
{
    Object& body = motor->object;
    for (const double until = Clock().Now() + seconds; Clock().Now() < until; co_await NextFrame()) {
        const Vec3 way = Flat(whom() - body.Position());
        if (!Seated() && Length(way) > 0.1f)
            body.SetRotation(TurnTowards(body.Rotation(), Look(way), TurnSpeed * Clock().Delta()));
    }
}

FamilyArmIK::Spot FamilyPlayerActions::Giver() const
{
    return [self = Ref(*this)] { return (self->offer.by ? self->offer.by->object : self->motor->object).Position(); };
}

/// Whoever brought the cup takes it back: he holds it out. If it was called away, the cup goes as things do.
Sequence FamilyPlayerActions::AwaitGiver()
{
    const Ref self(*this);
    MoveCup(
        [self, to = offer.by] {
            if (to && self->Seated()) return self->BeforeHim(to->object.Position());
            const Vec3 chest = self->arms->ChestPoint();
            return (to ? Lerp(chest, FamilyArmIK::On(to->object).ChestPoint(), HalfWay) : self->Lowered()) -
                   Up * BelowChests;
        },
        Blend);
    const double until = Clock().Now() + Waits;
    co_await Until([this, until] { return !HoldingCup() || Clock().Now() >= until; });
    if (!HoldingCup()) co_return;
    ClearOffer();
    co_await Lower();
}

/// Looks at it and puts it into his pocket.
Sequence FamilyPlayerActions::TakeItemRoutine(Ref<Object> item, Done onTaken)
{
    const Restore taking(busy, true);
    const SwitchedOff stands(motor), handFull(phone);
    const Ref self(*this);
    arms->SetHand(FamilyArmIK::Right, HandPose::Pinch,
                  [self] { return self->arms->PalmFrame(FamilyArmIK::Right, self->arms->Forward(), Up); });
    arms->Reach(
        FamilyArmIK::Right,
        [self, item] {
            return item ? item->Position() - self->arms->Forward() * BeforeItem - Up * UnderItem
                        : self->arms->ChestPoint();
        },
        Blend);
    const auto giver = Giver();
    co_await TurnTo(giver, Reaches);
    if (item) {    // it lies in his hand as it lay in the other one
        PassedOn::From(*item);
        arms->Hold(FamilyArmIK::Right, item, InHand,
                   [self] { return self->arms->Upright() * Turn(180, Up) * Turn(Leans, Right); });
    }
    if (onTaken) onTaken();
    ClearOffer();
    co_await PutAway();
}

Sequence FamilyPlayerActions::PutAway()
{
    const Ref self(*this);
    const Vec3 there = Seated() ? OverTable : BeforeChest;
    arms->Reach(
        FamilyArmIK::Right, [self, there] { return self->arms->ChestPoint() + self->arms->Upright() * there; }, 0.45f);
    arms->HeadPitch = LooksDown;
    co_await Seconds(Looks);
    arms->HeadPitch = 0;
    co_await Lower();
}

/// What he holds is gone once it is beside his hip.
Sequence FamilyPlayerActions::Lower()
{
    const Ref self(*this);
    const auto hip = [self] {
        const Quat body = self->arms->Upright();
        return self->Seated() ? self->arms->ChestPoint() + body * BesideSeat
                              : self->motor->object.Position() + body * AtHip;
    };
    arms->Reach(FamilyArmIK::Right, hip, Blend);
    co_await Seconds(Lowers);
    if (Object* thing = arms->Drop(FamilyArmIK::Right)) Destroy(Ref(*thing));
    arms->Release(FamilyArmIK::Right, 0.35f);
}

Sequence FamilyPlayerActions::ShakeRoutine(FamilyArmIK::Spot middle, double seconds)
{
    const Restore shaking(busy, true);
    const SwitchedOff stands(motor), handFull(phone);
    const Ref self(*this);
    const Vec3 way = Inverse(arms->Upright()) * (middle() - arms->ChestPoint());
    const float aside = Seated() ? std::copysign(ToTheSide, way.x) : 0;    // a chair doesn't turn
    const auto hand = [self, aside] { return self->arms->Upright() * Turn(aside, Up); };
    arms->BodyTwist = aside / 2;
    arms->SetHand(FamilyArmIK::Right, HandPose::Pinch, [self, hand] {
        return self->arms->PalmFrame(FamilyArmIK::Right, hand() * Forward, hand() * -Right);
    });
    arms->Reach(
        FamilyArmIK::Right, [hand, middle] { return middle() + hand() * BesideMiddle; }, 0.35f);
    co_await TurnTo(middle, seconds);
    arms->BodyTwist = 0;
    arms->Release(FamilyArmIK::Right, Blend);
}

Object* FamilyPlayerActions::GiveBack()
{
    finishedDrink = false;
    ClearOffer();
    if (!arms) return nullptr;
    Object* cup = arms->Drop(FamilyArmIK::Right);
    arms->Release(FamilyArmIK::Right, Blend);
    return cup;
}

}
