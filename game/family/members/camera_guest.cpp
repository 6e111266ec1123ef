#include "game/family/members/camera_guest.h"

#include "engine/maths/ground.h"
#include "engine/navigation/navigation.h"
#include "engine/render/camera.h"
#include "game/character/filming.h"
#include "game/character/third_person_motor.h"
#include "game/family/household/family_life.h"
#include "game/family/members/family_npc.h"

namespace KelboGame::Family {

using namespace Engine;

namespace {

constexpr double Lasts = 14;                            // seconds
constexpr float StaysWithin = 2.6f, SeenWithin = 6;     // metres
constexpr float Margin = 0.08f, WellIn = 0.25f;         // of the picture: where nobody counts as seen, or stands well
constexpr float BehindSelfie = 1.8f, BeforeLens = 2;    // metres from the player
constexpr float BesideHim = 0.75f, Aside = 0.35f;       // of the way from the middle of the picture to its side

bool InPicture(const Render::Camera& lens, Vec3 head, float margin)
{
    const Vec3 seen = lens.ToView(head);
    return seen.z > 0 && std::min(seen.x, seen.y) >= Margin && std::max(seen.x, seen.y) <= 1 - Margin &&
           seen.x >= margin && seen.x <= 1 - margin && Distance(head, lens.object.Position()) <= SeenWithin;
}

/// On the ground, where the picture shows whoever stands there: beside the player's head, or before him.
Vec3 PlaceInPicture(const Character::Filming& camera, Vec3 player, float side)
{
    const Render::Camera& lens = *camera.Lens();
    const Vec3 eye = lens.object.Position(), ahead = Normal(Flat(lens.object.Rotation() * Forward));
    const float apart = Length(Flat(eye - player)), edge = std::tan(lens.fieldOfView / DegreesPerRadian / 2);
    const float away = camera.Selfie() ? apart + BehindSelfie : std::max(BeforeLens - apart, 1.f);
    const float aside = side * edge * lens.Aspect() * (camera.Selfie() ? BesideHim : Aside);
    return Vec3{eye.x, player.y, eye.z} + (ahead + Cross(Up, ahead) * aside) * away;
}

}

CameraGuest::CameraGuest(FamilyNpc& member, Vec3 goal)
    : Occasion(member, Is), goal(goal), until(member.Clock().Now() + Lasts)
{}

bool CameraGuest::Seen(const Render::Camera& lens, Vec3 head) { return InPicture(lens, head, Margin); }

std::optional<Vec3> CameraGuest::FindPlace(FamilyNpc& member, const Character::Filming& camera)
{
    const Vec3 own = member.object.Position(), player = member.life->player->object.Position();
    const Object* head = member.Head();
    if (head && Distance(own, player) < StaysWithin && InPicture(*camera.Lens(), head->Position(), WellIn)) return own;
    std::optional<Vec3> best;
    for (const float side : {-1.f, 1.f}) {
        const auto floor =
            Navigation::Map::Of(member.world).Nearest(PlaceInPicture(camera, player, side), 0.65f, Navigation::Ways);
        if (!floor || HeightBetween(*floor, own) > 0.5f || !member.legs.Reachable(*floor)) continue;
        if (!best || Distance(*floor, own) < Distance(*best, own)) best = floor;
    }
    return best;
}

bool CameraGuest::Tick(float dt)
{
    const Character::Filming* camera = npc.life->Camera();
    const char* over = nullptr;
    if (!camera || !camera->Recording() || !camera->Lens() || npc.Clock().Now() > until || npc.SleepDue())
        over = "Returning from the vlog";
    else if (spoken && !npc.Speaking()) over = "Vlog greeting finished";
    if (over) {
        npc.Wait(over);
        return false;
    }
    if (!npc.legs.Travel(goal, 0.18f, dt)) return true;
    npc.legs.StandStill(dt);
    Object& lens = camera->Lens()->object;
    npc.Look(&lens, 2);
    npc.Face(Look(Flat(lens.Position() - npc.object.Position())), dt);
    return true;
}

}
