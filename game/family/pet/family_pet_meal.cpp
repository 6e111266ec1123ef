#include "engine/maths/ground.h"
#include "game/family/members/family_npc.h"
#include "game/family/pet/family_pet.h"

/// What somebody of the family brings him.
namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float Waits = 1.5f, Eats = 14;    // seconds
constexpr float NearBowl = 0.08f;           // metres
constexpr float TurnSpeed = 200;            // degrees a second
constexpr float OverBones = 0.05f;          // metres of flesh and fur
constexpr const char* Food = "Food";        // a part of the bowl

}

bool FamilyPet::MayEat() const { return ready && !suspended && !outing && !conversationOpen && !BusyPerforming(); }

void FamilyPet::AwaitFood(FamilyNpc& member)
{
    if (!MayEat()) return;
    if (activity != PetActivity::Request || visitor != member.object) SetPause(PetActivity::Request, Waits);
    visitor = member.object, visitingFamily = member;
    activityUntil = Clock().Now() + Waits;
}

void FamilyPet::Eat(Object& from, Vec3 stand)
{
    if (!MayEat()) return;
    SetPause(PetActivity::Eat, Eats);
    bowl = from;
    if (const auto floor = Sample(stand); floor && GroundDistance(*floor, object.Position()) > NearBowl)
        Navigate(*floor, walkSpeed);
}

/// A few steps to it, then his nose is in it until nothing is left.
void FamilyPet::TickMeal()
{
    if (!bowl) return SetPause(PetActivity::Sniff, 3);
    if (agent->HasPath() && agent->Remaining() > NearBowl) return;
    agent->stopped = true;
    const Vec3 way = Flat(bowl->Position() - object.Position());
    object.SetRotation(TurnTowards(object.Rotation(), Look(way), TurnSpeed * Clock().Delta()));
    if (Clock().Now() < activityUntil) return;
    if (Object* food = bowl->Child(Food)) food->SetActive(false);
    SetPause(PetActivity::Rest, 4);
}

Vec3 FamilyPet::OnHisBack(float share) const
{
    const Object *hips = animator->Bone("Hips"), *chest = animator->Bone("Chest");
    if (!hips || !chest) return object.Position() + Up * 0.5f;
    const Vec3 spine = chest->Position() - hips->Position(), right = object.Rotation() * Right;
    return hips->Position() + spine * share + Normal(Cross(spine, right)) * OverBones;
}

}
