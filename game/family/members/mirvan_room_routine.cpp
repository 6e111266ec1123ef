#include "game/family/members/mirvan_room_routine.h"

#include "engine/animation/figure.h"
#include "engine/core/log.h"
#include "engine/data/scene_file.h"
#include "engine/maths/noise.h"

namespace KelboGame::Character {

using namespace Engine;

COMPONENT(MirvanHeadphones)
COMPONENT(MirvanRoomRoutine)

namespace {

constexpr float FeetBefore = 0.54f;                                               // metres from the seat
constexpr float LeanSeconds = 4;                                                  // from one lean to the next
constexpr std::array FocusPoses{0.15f, 0.85f, 0.4f, 1.f, 0.25f, 0.55f, 0.15f};    // how far he leans into the game

}

void MirvanHeadphones::Started()
{
    const auto* figure = object.Get<Animation::Figure>();
    Object* head = figure ? figure->Bone(Animation::Role::Head) : nullptr;
    if (head && wornHeadphones) wornHeadphones->SetParent(head, false);
}

void MirvanHeadphones::SetWearing(bool wearing)
{
    if (wornHeadphones) wornHeadphones->SetActive(wearing);
    if (deskHeadphones) deskHeadphones->SetActive(!wearing);
}

void MirvanRoomRoutine::Started()
{
    animator = object.Get<Animation::Figure>();
    if (animator && seat && keyboard && mouse) return;
    Log::Error("Mirvan room routine needs all desk anchors", &object);
    SetEnabled(false);
}

void MirvanRoomRoutine::SetFamilySeat(float weight, bool listening)
{
    seatedWeight = Hold01(weight);
    if (headphones) headphones->SetWearing(seatedWeight > 0.8f && !listening);
    listens = Towards(listens, listening ? 1 : 0, 1.2f * Clock().Delta());
}

void MirvanRoomRoutine::Frame() { gamingTime += Clock().Delta() * gamingMotionSpeed; }

void MirvanRoomRoutine::Pose(int)
{
    const float w = seatedWeight, t = gamingTime;
    if (w <= 0) return;
    const float p = std::fmod(t, LeanSeconds * (FocusPoses.size() - 1)) / LeanSeconds;
    const auto k = std::size_t(p);
    const float focus = Lerp(FocusPoses[k], FocusPoses[k + 1], Smooth(p - float(k)));
    const float drift = 2 * (Noise(0.13f * t, 2.7f) - 0.5f), breath = std::sin(1.65f * t);
    const Quat seated = seat->Rotation();
    const auto bySeat = [seated](Vec3 from, Vec3 offset) { return from + seated * offset; };
    const Vec3 middle = seat->Position(), floor = bySeat(middle, {0, -seatHeight, FeetBefore});

    Animation::Goals& goals = animator->goals;
    const float back = Smooth(listens);    // who is spoken to sits up
    const float ahead = Lerp(0.225f + 0.02f * focus, 0.08f, back), bend = Lerp(28 + 9 * focus, 4, back);
    const Vec3 hips = bySeat(middle, {0.008f * drift, 0.1f + 0.002f * breath, ahead});
    goals.body.position += (hips - goals.body.position) * w;
    const Quat lean = Euler(bend + 0.4f * breath, 3 * drift - 3, -2 - 2.2f * drift);
    goals.body.rotation = Slerp(goals.body.rotation, seated * lean, 0.65f * w);

    const Vec3 hands[] = {bySeat(keyboard->Position(), {0.008f * std::sin(2.2f * t), 0.004f * std::sin(4.3f * t), 0}),
                          bySeat(mouse->Position(), {0.012f * std::sin(0.9f * t), 0, 0})};
    const Vec3 feet[] = {{-0.12f, 0.09f, 0.02f}, {0.12f, 0.09f, -0.03f}};
    for (const int side : {Animation::LeftSide, Animation::RightSide}) {
        const float right = side == Animation::LeftSide ? -0.25f : 0.25f;
        const Vec3 thigh = bySeat(middle, {0.6f * right, 0.15f, 0.33f});
        goals.hand[side] = {Lerp(hands[side], thigh, back), seated, w, w};
        goals.elbow[side] = {bySeat(middle, {right, 0.29f, 0.3f}), 0.8f * w};
        goals.foot[side] = {bySeat(floor, feet[side]), seated, w, w};
    }
}

}
