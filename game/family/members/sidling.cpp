#include "game/family/members/sidling.h"

#include "engine/animation/figure.h"
#include "engine/maths/ground.h"
#include "engine/physics/walker.h"
#include "game/character/third_person_motor.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;
using Animation::Role;

namespace {

constexpr float Parted = 1.1f, Beside = 0.3f;    // metres: far enough for collisions; along the way, both side by side
constexpr float SideBySide = 0.42f;              // metres between the two, with turned shoulders
constexpr float TurnsWithin = 0.35f;             // seconds
constexpr float Turns = 70;                      // degrees of the shoulders
constexpr float OfHips = 0.35f, OfSpine = 0.3f, OfChest = 0.35f;    // shares of that
constexpr float Walks = 0.2f;                                       // m/s

/// Chest towards the other, head ahead.
void Squeeze(const Object& person, Vec3 aside, float metres, float share)
{
    const auto* motor = person.Get<Character::ThirdPersonMotor>();
    const auto* figure = motor && motor->animator ? motor->animator.Get() : person.Below<Animation::Figure>();
    if (!figure || !figure->IsPerson()) return;
    const float turn = Hold(Wrap(Heading(-aside) - Heading(person.Rotation() * Forward)), -Turns, Turns) * share;
    const auto by = [&](Role role, float degrees) {
        Object& bone = *figure->Bone(role);
        bone.SetRotation(Turn(degrees, Up) * bone.Rotation());
    };
    Object& hips = *figure->Bone(Role::Hips);
    hips.SetPosition(hips.Position() + aside * (metres * share));
    by(Role::Hips, turn * OfHips);
    by(Role::Spine, turn * OfSpine);
    by(Role::UpperChest, turn * OfChest);
    by(Role::Head, -turn);
}

float Speed(const Object& person)
{
    const auto* motor = person.Get<Character::ThirdPersonMotor>();
    return motor ? motor->GroundSpeed() : 0;
}

/// Who has come to stay stands upright. Whoever is getting into bed or onto a chair hasn't.
float OnTheWay(const Object& person)
{
    const auto* member = person.Get<FamilyNpc>();
    const bool sits = member && member->Point() && member->Point()->seated &&
                      (member->Phase() == FamilyPhase::Travelling || member->Phase() == FamilyPhase::Aligning);
    return sits ? 1 - member->SeatWeight() : Speed(person) / Walks;
}

}

Sidling::Sidling(const Object& self, Physics::Walker& other) : other(other), self(self), since(self.world.clock.Now())
{
    const Object& him = other.object;
    const Object& goes = Speed(him) > std::max(Walks, Speed(self)) ? him : self;
    const Vec3 right = Flat(goes.Rotation() * Right);
    aside = Dot(self.Position() - him.Position(), right) < 0 ? -right : right;
}

bool Sidling::Past(const Object& person) const
{
    return !other || Distance(other->object.Position(), person.Position()) > Parted;
}

void Sidling::Show() const
{
    if (!other || !self) return;
    const Vec3 off = Flat(self->Position() - other->object.Position());
    const float across = Dot(off, aside), along = Length(off - aside * across);
    const float near = Smooth((Parted - along) / (Parted - Beside));
    const float walks = std::max(OnTheWay(*self), OnTheWay(other->object));
    const float share = near * Smooth(float(self->world.clock.Now() - since) / TurnsWithin) * Smooth(walks);
    const float lacks = std::max(SideBySide - across, 0.f);
    if (share <= 0 || lacks <= 0) return;
    Squeeze(*self, aside, lacks / 2, share);
    Squeeze(other->object, -aside, lacks / 2, share);
}

}
