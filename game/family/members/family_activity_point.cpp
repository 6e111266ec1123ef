#include "game/family/members/family_activity_point.h"

#include "engine/animation/figure.h"
#include "engine/data/scene_file.h"
#include "engine/physics/space.h"
#include "engine/physics/walker.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

COMPONENT(FamilyActivityPoint)

bool FamilyActivityPoint::Supported() const
{
    return approach && look && (!reclined || seated) && (!seated || seat) && activity != FamilyActivity::Meal &&
           activity != FamilyActivity::Drink;
}

bool FamilyActivityPoint::Allows(const FamilyNpc* member) const
{
    return !playerSeated && Live() && Supported() && member && member->profile &&
           (!adultsOnly || !member->profile->child) &&
           (exclusiveActorId.empty() || exclusiveActorId == member->profile->actorId);
}

bool FamilyActivityPoint::AvailableAt(float hour) const
{
    return Alike(availableHours.x, availableHours.y) || HoursHold(availableHours.x, availableHours.y, hour);
}

Quat FamilyActivityPoint::Facing() const
{
    if (!approach) return object.Rotation();
    const Vec3 ahead = look ? OnPlane(look->Position() - approach->Position(), Up) : Vec3{};
    return !seated && Length(ahead) > 0.1f ? Look(ahead) : approach->Rotation();
}

FamilyNpc* FamilyActivityPoint::Owner() const
{
    FamilyNpc* holder = owner.Get();
    return holder && holder->Live() && Clock().Now() < leaseUntil ? holder : nullptr;
}

bool FamilyActivityPoint::Reserve(FamilyNpc& member)
{
    if (!Allows(&member)) return false;
    if (const FamilyNpc* holder = Owner(); holder && holder != &member) return false;
    if (owner != Ref(member)) Vacate();
    owner = member;
    leaseUntil = Clock().Now() + Lease;
    return true;
}

void FamilyActivityPoint::Refresh(const FamilyNpc& member)
{
    if (owner.Get() == &member) leaseUntil = Clock().Now() + Lease;
}

void FamilyActivityPoint::Release(const FamilyNpc& member)
{
    if (owner.Get() == &member) Vacate();
}

void FamilyActivityPoint::Vacate()
{
    if (owner) SetContactCollision(*owner, false);
    owner = nullptr;
    leaseUntil = 0;
    HandOut(nullptr);
}

void FamilyActivityPoint::HandOut(const Animation::Figure* to)
{
    const bool talks = Owner() && Owner()->Phase() == FamilyPhase::Talking;    // the pot stays on the stove
    for (const Thing& thing : things) {
        if (!thing.object) continue;
        Object* bone = to && !thing.bone.empty() ? to->Bone(thing.bone) : nullptr;
        thing.object->SetParent(bone ? bone : &object, false);
        thing.object->SetActive(to || (talks && thing.bone.empty()));
    }
}

bool FamilyActivityPoint::IsContact(const Physics::Collider& collider) const
{
    return std::ranges::any_of(contactColliders, [&](const auto& contact) { return contact.Get() == &collider; });
}

void FamilyActivityPoint::SetContactCollision(const FamilyNpc& member, bool ignore)
{
    auto* capsule = member.object.Get<Physics::Walker>();
    for (const auto& contact : contactColliders)
        if (contact && capsule) Physics::Space::Of(world).Ignore(*capsule, *contact, ignore);
}

bool FamilyActivityPoint::AvailableToPlayer() const { return Live() && seated && !Owner() && !playerSeated; }

bool FamilyActivityPoint::TrySeatPlayer()
{
    if (!AvailableToPlayer()) return false;
    return playerSeated = true;
}

void FamilyActivityPoint::Disabled()
{
    Vacate();
    playerSeated = false;
}

}
