#include "engine/animation/figure.h"
#include "engine/audio/sound.h"
#include "engine/core/log.h"
#include "engine/maths/ground.h"
#include "game/character/phone_performance.h"
#include "game/character/third_person_motor.h"
#include "game/family/actions/family_house.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/actions/switched_off.h"

/// The player makes coffee and drinks from whatever cup he holds.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr float StepsThere = 0.4f, TurnSpeed = 400, Fills = 2.2f;    // seconds, degrees a second, seconds
constexpr double Prepares = 1.2, Takes = 0.35;                       // seconds
constexpr float Reaches = 0.5f;                                      // seconds
constexpr float OverTable = 0.17f;                                   // metres
constexpr float Depth = 0.062f;                                      // metres of coffee in a mug
constexpr float Watches = -14;                                       // degrees that he looks down
constexpr float HeardFrom = 12, FadesOut = 0.3f;                     // the machine: metres, seconds
constexpr double Enjoys = 0.5, PutsBack = 0.55, EmptyStays = 25;

constexpr const char *Drinks[] = {"Coffee", "Crema"}, *InGlass = "Water";       // parts of a mug and of a glass
constexpr float GlassGround = 0.0108f, GlassTapers = 0.13f, LastSip = 0.02f;    // metres; shares of width and height

}

FamilyArmIK::Cup FamilyPlayerActions::Cup() const
{
    return {FamilyActionLibrary::CupRadius(mugInHand), FamilyActionLibrary::CupGripHeight,
            FamilyActionLibrary::CupLength(mugInHand)};
}

Quat FamilyPlayerActions::CupRot() const
{
    return FamilyActionLibrary::CupRotation(TiltedCup(*arms, drinkTilt), mugInHand);
}

/// A function that the arm asks in every frame, for as long as there is somebody to answer.
void FamilyPlayerActions::MoveCup(FamilyArmIK::Spot where, float blend)
{
    const Ref self(*this);
    arms->ReachGrip(
        FamilyArmIK::Right, std::move(where), [self] { return self->CupRot(); }, Cup(), 0, blend);
}

void FamilyPlayerActions::GripCup(Object& cup)
{
    const Ref self(*this);
    arms->HoldCylinder(
        FamilyArmIK::Right, cup, Cup(), [self] { return self->CupRot(); }, [self] { return self->drinkYaw; });
}

Vec3 FamilyPlayerActions::Lowered() const { return LoweredCup(*arms) + Up * (Seated() ? OverTable : 0); }

void FamilyPlayerActions::StartDrink()
{
    if (busy || !Bind()) return;
    Log::Message("[FamilyAction] player drinks");
    deed = Start(Drink());
}

Sequence FamilyPlayerActions::Drink()
{
    const Restore drinking(busy, true);
    const SwitchedOff stands(motor), handFull(phone);
    if (!Seated()) animator->Fade("Idle", 0.2f);
    const Ref self(*this);
    if (Object* cup = HeldCup(); cup && !arms->HoldsCylinder(FamilyArmIK::Right)) GripCup(*cup);
    cupAt = Lowered();
    MoveCup([self] { return self->cupAt; }, Sip::Lifted);
    for (float t = 0; t < Sip::Seconds; t += Clock().Delta()) {
        const Sip sip = Sip::At(t);
        drinkTilt = sip.tilt;
        drinkYaw = sip.yaw;
        arms->HeadPitch = sip.chin;
        const Vec3 lips = CupAtLips(*arms, CupRot(), Cup().radius, Cup().length - Cup().grip);
        drunk = std::max(drunk, t / Sip::Seconds);
        if (Object* cup = HeldCup()) ShowDrink(*cup);
        cupAt = Lerp(Lowered(), lips, sip.raised);
        co_await NextFrame();
    }
    drinkTilt = drinkYaw = arms->HeadPitch = 0;
    const Vec3 from = cupAt;
    for (float t = 0; t < Sip::Lowering; t += Clock().Delta()) {
        cupAt = Lerp(from, Lowered(), t / Sip::Lowering);
        co_await NextFrame();
    }
    if (HoldingCup()) MoveCup([self] { return self->Lowered(); }, 0.3f);
    else arms->Release(FamilyArmIK::Right, 0.3f);
}

void FamilyPlayerActions::MakeCoffee()
{
    if (!busy && !Seated() && Bind()) coffee = Start(MakeCoffeeRoutine());
}

Sequence FamilyPlayerActions::MakeCoffeeRoutine()
{
    {
        const Restore working(busy, true);
        const SwitchedOff stands(motor), handFull(phone);
        animator->Fade("Idle", 0.2f);
        co_await StepToMachine();
        clips->Play(FamilyActionLibrary::Find("interact"), 0.25f);
        co_await Seconds(Prepares);
        co_await FillMug();
        clips->Play(FamilyActionLibrary::Find("pick_up"), 0.2f);
        drinkTilt = drinkYaw = 0;
        mugInHand = true;
        if (mug) MoveCup([cup = mug] { return cup->Position() + Up * FamilyActionLibrary::CupGripHeight; }, Reaches);
        co_await Seconds(Reaches);
        if (mug) GripCup(*mug);
        co_await Seconds(Takes);
        clips->Stop(0.3f);
    }
    if (!mug) co_return;
    StartDrink();
    co_await PutCupBack();
}

/// One stands before the machine, or the hand couldn't reach it.
Sequence FamilyPlayerActions::StepToMachine()
{
    Object& body = motor->object;
    const Vec3 from = body.Position(), way = Flat(FamilyHouse::CoffeeStand - from);
    const Quat facing = Look(Flat(FamilyHouse::CoffeeTray - FamilyHouse::CoffeeStand));
    for (float t = 0; t < StepsThere; t += Clock().Delta()) {
        body.SetPlace(
            {from + way * Smooth(t / StepsThere), TurnTowards(body.Rotation(), facing, TurnSpeed * Clock().Delta())});
        co_await NextFrame();
    }
    body.SetPlace({from + way, facing});
}

Sequence FamilyPlayerActions::FillMug()
{
    Destroy(mug);    // the last one may still stand there
    const FamilyActionLibrary* library = FamilyActionLibrary::Get();
    const Quat facing = Look(Flat(FamilyHouse::CoffeeStand - FamilyHouse::CoffeeTray));
    mug = library ? FamilyActionLibrary::Spawn(world, library->coffeeMug, {FamilyHouse::CoffeeTray, facing}) : nullptr;
    const Ref<Audio::Sound> machine = mug ? &mug->Add<Audio::Sound>() : nullptr;
    if (machine) {
        machine->clip = Load<Audio::Clip>("sounds/house/coffee-machine");
        machine->loop = true;
        machine->max = HeardFrom;
        machine->Play();
    }
    arms->HeadPitch = Watches;
    for (float t = 0; t < Fills; t += Clock().Delta()) {
        drunk = 1 - t / Fills;
        if (machine) machine->volume = Hold01((Fills - t) / FadesOut);
        if (mug) ShowDrink(*mug);
        co_await NextFrame();
    }
    if (machine) machine->Stop();
    arms->HeadPitch = 0;
}

/// Who drinks once more keeps the mug until then. He stays until it stands: his arm can't reach back from elsewhere.
Sequence FamilyPlayerActions::PutCupBack()
{
    const Character::Stay stays(*motor);
    do {
        co_await Until([this] { return !busy; });
        co_await Seconds(Enjoys);
        if (busy) continue;
        clips->Play(FamilyActionLibrary::Find("pick_up"), 0.2f);
        MoveCup([] { return FamilyHouse::CoffeeTray + Up * FamilyActionLibrary::CupGripHeight; }, Reaches);
        const double stands = Clock().Now() + PutsBack;
        co_await Until([this, stands] { return busy || Clock().Now() >= stands; });
    } while (busy);
    Object* cup = arms->Drop(FamilyArmIK::Right);
    arms->Release(FamilyArmIK::Right, 0.6f);
    clips->Stop(0.3f);
    if (cup) LeaveEmpty(*cup);
}

void FamilyPlayerActions::ShowDrink(Object& cup) const
{
    for (const char* drink : Drinks)
        if (Object* surface = cup.Child(drink)) surface->SetLocalPosition(-Up * (Depth * drunk));
    Object* water = cup.Child(InGlass);    // one sees it from the side
    if (!water) return;
    const float wide = 1 - GlassTapers * drunk, high = std::max(1 - drunk, LastSip);
    water->SetLocalScale({wide, high, wide});
    water->SetLocalPosition(Up * (GlassGround * (1 - high)));
}

void FamilyPlayerActions::LeaveEmpty(Object& cup)
{
    cup.SetPlace({FamilyHouse::CoffeeTray, CupRot()});
    for (const char* drink : Drinks)
        if (Object* part = cup.Child(drink)) part->SetActive(false);
    world.DestroyAfter(cup, EmptyStays);
}

}
