#include "game/character/character_face_controls.h"
#include "game/character/phone_performance.h"
#include "game/family/actions/family_player_actions.h"
#include "game/family/actions/switched_off.h"
#include "game/family/household/family_life.h"

#include <numbers>

/// The player eats: a spoon in the right hand, the left one beside the plate.
namespace KelboGame::Family::Actions {

using namespace Engine;

namespace {

constexpr const char* Delicious = "वाह, मज़ा आ गया!";
constexpr double WaitsToSpeak = 6;    // seconds

constexpr FamilyArmIK::Cup Handle{.radius = 0.006f, .grip = 0.03f, .length = 0.17f};
constexpr float SpoonMiddle = 0.055f;    // metres from its holder
constexpr float FoodHeight = 0.035f;
constexpr float LooksAtPlate = -0.7f;
constexpr float MouthOpens = 70, Chews = 16, ChewsASecond = 1.7f;

constexpr const char* Untouched = "Untouched";    // the part of a plate that stands for all others at first
bool IsPlatter(const Object& part) { return part.name.starts_with("Thali"); }

}

void FamilyPlayerActions::StartEat()
{
    if (!busy && Seated()) deed = Start(Eat());
}

Sequence FamilyPlayerActions::Eat()
{
    co_await EatUp();
    const double until = Clock().Now() + WaitsToSpeak;    // others at the table may have the word
    co_await Until([this, until] { return life->SpeakPlayer(Delicious) || Clock().Now() >= until; });
}

Sequence FamilyPlayerActions::EatUp()
{
    const Restore eating(busy, true);
    const SwitchedOff handFull(phone);
    plate = table->seats[std::size_t(seat)].plate;
    const Ref<Object> held = TakeSpoon();
    ReachBesidePlate();
    int bites = 0;
    for (float t = 0; t < Bite::Seconds * Bite::Count; t += Clock().Delta()) {
        if (!table) co_return;    // it went with its scene
        MoveSpoon(t);
        if (t > (float(bites) + 0.35f) * Bite::Seconds) TakeBite(), bites++;
        co_await NextFrame();
    }
    arms->ReleaseAll(0.4f);
    arms->Drop(FamilyArmIK::Right);
    Destroy(held);
    if (face) face->mouthOpen = face->eyeLookY = 0;
    FinishPlate();
}

/// The wrist lies on the edge of the table, the fingers beside the plate.
void FamilyPlayerActions::ReachBesidePlate()
{
    const Ref self(*this);
    const auto beside = [self] {
        const FamilyArmIK& body = *self->arms;
        return self->food - body.RightDir() * 0.22f - body.Forward() * 0.15f + Up * (0.045f - FoodHeight);
    };
    const auto flat = [self] {
        const FamilyArmIK& body = *self->arms;
        return body.PalmFrame(FamilyArmIK::Left, body.Forward() + body.RightDir() * 0.3f, -Up);
    };
    arms->SetHand(FamilyArmIK::Left, FamilyArmIK::HandPose::Open, flat);
    arms->Reach(FamilyArmIK::Left, beside, 0.5f);
}

/// None without a template: then he eats with an empty hand.
Object* FamilyPlayerActions::TakeSpoon()
{
    const Ref self(*this);
    const auto turned = [self] { return self->spoon.Rotation(); };
    MoveSpoon(0);
    arms->ReachGrip(
        FamilyArmIK::Right, [self] { return self->spoon.Grip(); }, turned, Handle, 0, 0.35f);
    const FamilyActionLibrary* library = FamilyActionLibrary::Get();
    Object* made = library ? FamilyActionLibrary::Spawn(world, library->spoon, {}) : nullptr;
    if (!made) return nullptr;
    Object& holder = world.Create("Spoon in hand");
    holder.SetPlace({spoon.Grip() - spoon.way * Handle.grip, spoon.Rotation()});
    made->SetParent(&holder, false);
    made->SetLocalPlace({Up * SpoonMiddle, Turn(-90, Right)});
    arms->HoldCylinder(FamilyArmIK::Right, holder, Handle, turned);
    return &holder;
}

/// He bends to the plate and looks up again when the spoon comes.
void FamilyPlayerActions::MoveSpoon(float t)
{
    food = (plate ? plate : table->seats[std::size_t(seat)].place)->Position() + Up * FoodHeight;
    spoon = Spoon::At(*arms, food, t);
    const float phase = std::fmod(t, Bite::Seconds) / Bite::Seconds;
    const bool eats = Bite::Raised(phase) > 0.6f;
    arms->HeadPitch = eats ? 3.f : -10.f;
    arms->BodyBow = eats ? 3.f : 8.f;
    if (face) {
        face->mouthOpen = Chewing(t, phase);
        face->eyeLookY = eats ? 0 : LooksAtPlate;
    }
}

/// The mouth opens for the spoon, closes round it and chews until the next one.
float FamilyPlayerActions::Chewing(float t, float phase)
{
    if (phase > 0.45f && phase < 0.75f) return MouthOpens * Smooth((phase - 0.45f) * 8) * Smooth((0.75f - phase) * 12);
    if (t < Bite::Seconds * 0.75f) return 0;
    return Chews * (0.5f - 0.5f * std::cos(t * ChewsASecond * 2 * std::numbers::pi_v<float>));
}

void FamilyPlayerActions::TakeBite()
{
    if (!plate) return;
    if (const Object* whole = plate->Child(Untouched); whole && whole->IsActive())
        for (const auto& part : plate->Children()) part->SetActive(part.get() != whole);
    for (const auto& part : plate->Children())
        if (part->IsActive() && !IsPlatter(*part)) return part->SetActive(false);
}

void FamilyPlayerActions::FinishPlate()
{
    if (!plate) return;
    for (const auto& part : plate->Children())
        if (!IsPlatter(*part)) part->SetActive(false);
    FamilyDiningTable::Seat& chair = table->seats[std::size_t(seat)];
    if (chair.plate == plate) chair.eaten = true;
}

}
