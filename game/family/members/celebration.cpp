#include "game/family/members/celebration.h"

#include "engine/animation/figure.h"
#include "engine/maths/random.h"
#include "game/character/character_face_controls.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_activity_point.h"
#include "game/family/members/family_npc.h"
#include "game/family/speech/family_mouth_rig.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr float StillAtSpot = 0.32f;                       // metres
constexpr float Smile = 32;                                // at least, of 100
constexpr float Apart = 1.71f;                             // seconds between the waves of two
constexpr float Hesitates = 0.7f, Cheers[] = {2.2f, 4};    // seconds

}

Celebration::Celebration(FamilyNpc& member, FamilyActivityPoint& place)
    : Occasion(member, Is), place(place), figure(member.object.Below<Animation::Figure>(true))
{}

bool Celebration::Join(FamilyNpc& member, FamilyActivityPoint& place)
{
    if (member.Talking() || member.WaitsOutside() || !member.Begin<Celebration>(place)) return false;
    if (member.GoTo(&place)) return true;
    member.EndOccasion();
    return false;
}

bool Celebration::Tick(float dt)
{
    npc.LiveOn(dt);
    return npc.Celebrating();
}

void Celebration::End() { Beam(false); }

bool Celebration::Resumed() { return place && npc.GoTo(place.Get()); }

void Celebration::PlaceMoved()
{
    if (!place || npc.Point() != place.Get()) return;
    npc.firework.Stop();
    if (npc.Phase() != FamilyPhase::Leaving) npc.SetOut();
}

void Celebration::Settle()
{
    if (!place || npc.Point() != place.Get() || npc.Phase() == FamilyPhase::Leaving) return;
    npc.firework.Stop();
    npc.BeginInteraction();
}

void Celebration::Cheer(float after)
{
    const double from = npc.Clock().Now() + after + Dice.Between(0, Hesitates);
    gestures.Cheer(from, from + Dice.Between(Cheers[0], Cheers[1]));
}

void Celebration::Pose()
{
    const bool there = npc.AtCelebrationSpot();
    Beam(there);
    if (!there || !figure || !npc.Head()) return;
    gestures.Pose(*figure,
                  {.feet = npc.object.WorldPlace(),
                   .head = npc.Head()->Position().y - npc.object.Position().y,
                   .offset = Apart * float(npc.life->IndexOf(npc) + 1),
                   .child = npc.profile->child,
                   .speaks = npc.Speaking()},
                  npc.Clock().Now());
}

/// Where no face can smile, the mouth does.
void Celebration::Beam(bool on)
{
    if (std::exchange(beams, on) == on) return;
    if (auto* face = npc.object.Get<Character::CharacterFaceControls>()) {
        if (on) smileBefore = std::exchange(face->smile, std::max(face->smile, Smile));
        else face->smile = smileBefore;
    } else if (auto* mouth = npc.object.Below<FamilyMouthRig>(true)) mouth->SetCelebrationSmile(on);
}

bool FamilyNpc::Celebrating() const
{
    const auto* party = On<Celebration>();
    const FamilyActivityPoint* place = party ? party->Place() : nullptr;
    return place && (place == point.Get() || place == pending.Get());
}

bool FamilyNpc::AtCelebrationSpot() const
{
    if (!Celebrating()) return false;
    return firework.On() ? Distance(object.Position(), firework.Spot()) <= StillAtSpot : phase == FamilyPhase::Active;
}

}
