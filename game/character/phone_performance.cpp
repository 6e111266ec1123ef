#include "game/character/phone_performance.h"

#include "engine/data/scene_file.h"
#include "engine/physics/walker.h"
#include "game/character/character_face_controls.h"
#include "game/character/fingers.h"
#include "game/character/player_controls.h"

namespace KelboGame::Character {

using namespace Engine;
using Animation::Role;

COMPONENT(PhonePerformance)

namespace {

constexpr float Raises = 3.5f;    // times a second
constexpr float Raised = 0.999f;
constexpr Box PhoneBody{{0, 0, 0.0005f}, {0.036f, 0.0725f, 0.005f}};    // in its own axes
constexpr float ThumbThickness = 0.008f;                                // metres from its bone to the skin
constexpr float EyesTurn = 14, EyesShare = 0.3f;    // degrees at most; of the way that head and eyes turn

}

void PhonePerformance::SetMode(PhoneMode to)
{
    if (to >= PhoneMode::Hidden && to <= PhoneMode::RearVideo) mode = to;
}

void PhonePerformance::CycleCamera()
{
    SetMode(mode == PhoneMode::SelfieVideo ? PhoneMode::RearVideo
            : mode == PhoneMode::RearVideo ? PhoneMode::UsePhone
                                           : PhoneMode::SelfieVideo);
}

bool PhonePerformance::Busy() const
{
    return SeatedVehicle || std::max(PlacementWeight, weight) > 0.01f || (!WorldMounted && mode != PhoneMode::Hidden);
}

void PhonePerformance::Started()
{
    figure = object.Get<Animation::Figure>();
    const auto* walker = object.Above<Physics::Walker>();
    body = walker ? walker->object : object;
    if (!figure->IsPerson()) return SetEnabled(false);
    face = object.Above<CharacterFaceControls>();
    if (!phone) return;
    phone->SetParent(figure->Bone(Role::RightHand), false);
    phone->SetLocalPlace(grip);
    phone->SetActive(false);
}

void PhonePerformance::Frame()
{
    const auto& input = world.Use<Input>();
    const auto* controls = object.Above<PlayerControls>();
    const bool listens = readKeyboard && controls && controls->readDevices;    // no other screen has them
    if (listens && input.Pressed(Key::P)) TogglePhone();
    if (listens && input.Pressed(Key::C)) CycleCamera();
    const bool up = mode != PhoneMode::Hidden && !WorldMounted;
    weight = Towards(weight, up ? 1 : 0, Raises * Clock().Delta());
    if (phone) phone->SetActive(!WorldMounted && weight >= Raised);
}

void PhonePerformance::Disabled()
{
    weight = leftClearance = 0;
    holds = clears = false;
    if (face) face->eyeLookX = 0;
    if (phone) phone->SetActive(false);
}

void PhonePerformance::Pose(int)
{
    if (!figure) return;
    const bool reaches = PlacementWeight > 0 && !SeatedVehicle;
    if (!reaches && weight <= 0) {
        leftClearance = 0;
        clears = false;
        return;
    }
    if (!SeatedVehicle) ClearLeftArm();
    if (weight > 0) {
        HoldPhone();
        MeetLens();
        CloseHand();
    }
    if (reaches) ReachOut();
}

/// Who films himself looks his viewers in the eye, as far as his head doesn't turn.
void PhonePerformance::MeetLens()
{
    if (!face) return;
    const Vec3 way = object.DirectionToLocal(Held() - figure->Bone(Role::Head)->Position());
    const float looks = mode == PhoneMode::SelfieVideo ? Smooth(weight) : 0;
    face->eyeLookX = Engine::Hold(-Heading(way) * EyesShare / EyesTurn, -1, 1) * looks;
}

float PhonePerformance::ThumbContactError() const
{
    const Object* joint = figure ? figure->Bone(Animation::Finger(Animation::RightSide, 0, 2)) : nullptr;
    if (!phone || !joint || joint->Children().empty()) return 0;
    return std::fabs(Distance(PhoneBody, phone->PointToLocal(joint->Children()[0]->Position())) - ThumbThickness);
}

void PhonePerformance::CloseHand()
{
    const Fingers hand(*figure);
    for (int finger = 0; finger < std::ssize(fingers); finger++) {
        const FingerGrip& closes = fingers[std::size_t(finger)];
        const Vec3 turns[] = {closes.palm, {closes.middle, 0, 0}, {closes.tip, 0, 0}};
        for (int joint = 0; joint < 3; joint++) {
            const Quat closed = Euler(turns[joint].x, turns[joint].y, turns[joint].z);
            hand.Bend(Animation::RightSide, finger, joint, closed, Smooth(weight));
        }
    }
}

}
