#pragma once

#include "engine/animation/role.h"
#include "engine/core/component.h"
#include "engine/core/log.h"
#include "engine/render/visible.h"
#include "game/character/busy_hands.h"
#include "game/family/actions/bent_arm.h"
#include "game/family/actions/hand.h"
#include "game/family/actions/hand_pose.h"
#include "game/family/members/family_arm_spacing.h"

#include <functional>

namespace KelboGame::Family::Actions {

/// What the hands of a person do, laid over the animation: they reach, take a shape, hold things and close round cups;
/// upper body and head follow. Callers give functions that are asked in every frame, and never move a bone.
class FamilyArmIK final : public Engine::Component, public Character::BusyHands {
public:
    enum Side { Right, Left };
    using HandPose = Actions::HandPose;
    using Cup = Actions::Cup;
    using Spot = std::function<Engine::Vec3()>;    // in the world; a function that throws is let go
    using Aim = std::function<Engine::Quat()>;
    using Degrees = std::function<float()>;

    static FamilyArmIK& On(Engine::Object& person);    // his only one: it stands beside his figure

    // Arms. A blend is the seconds that it takes.
    void Reach(Side side, Spot where, float blend);
    void Reach(Side side, Engine::Vec3 point, float blend);
    void SetElbow(Side side, Spot hint);    // until the release
    bool HasElbow(Side side) const { return bool(arms[side].pole); }
    void Release(Side side, float blend);
    void ReleaseAll(float blend);    // head and upper body too
    bool Reaching(Side side) const { return arms[side].goal > 0; }
    float Weight(Side side) const { return arms[side].weight; }
    bool Busy() const override { return Reaching(Right) || Reaching(Left); }

    // Degrees that head and upper body ease towards.
    float HeadPitch = 0;    // chin up
    float BodyTwist = 0;    // to the right
    float BodyLean = 0;     // to the right
    float BodyBow = 0;      // ahead

    // Hands. A hand's frame has z along the fingers and y from the little finger to the index.
    void SetHand(Side side, HandPose pose, Aim frame = nullptr);
    void SetHands(HandPose pose);
    Engine::Quat PalmFrame(Side side, Engine::Vec3 fingers, Engine::Vec3 palm) const;

    // Things. They follow the hand and keep their place in the tree.
    void Hold(Side side, Engine::Ref<Engine::Object> prop, Engine::Vec3 gripOffset, Aim rotation = nullptr);
    void HoldCylinder(Side side, Engine::Ref<Engine::Object> prop, Cup cup, Aim rotation = nullptr,
                      Degrees yaw = nullptr);
    void HoldBoth(Engine::Ref<Engine::Object> prop, Engine::Vec3 offset);
    Engine::Object* Drop(Side side);    // it stays where it is
    Engine::Object* DropBoth();
    Engine::Object* Held(Side side) const;
    bool HoldsCylinder(Side side) const { return hands[side].held && hands[side].cup.radius > 0; }
    void DestroyProps();

    /// The hand goes to a cup, turns to its side and closes round it. `axis` is where it is gripped, inside of it.
    void ReachGrip(Side side, Spot axis, Aim rotation, Cup cup, float yaw, float blend);

    // Where the body is now.
    Engine::Vec3 Forward() const;     // level
    Engine::Vec3 RightDir() const;    // level
    Engine::Quat Upright() const { return Engine::Look(Forward()); }
    Engine::Vec3 ChestPoint() const;
    Engine::Vec3 HeadPoint() const;
    Engine::Vec3 MouthPoint() const;
    Engine::Vec3 ShoulderPoint(Side side) const;
    float ArmLength(Side side) const;
    /// For the arm to be long enough, with so much twist. Asked while he stands upright.
    float BowTo(Side side, Engine::Vec3 wrist, float twist) const;
    Engine::Vec3 GripPoint(Side side) const;        // where a thing lies in the hand
    Engine::Vec3 HeldGripPoint(Side side) const;    // where a held cup is gripped
    std::string GripDebug() const;                  // how the last hand that closed round a cup lies on it

    static constexpr int Order = Character::FamilyArmSpacing::Order + 1;    // or a cup would float beside its hand
    static constexpr bool OnePerObject = true;
    void Created() override;
    void LateFrame() override;

private:
    struct Arm {
        Spot target, pole;
        Engine::Vec3 point, start;    // where it reaches, and where it did when it got another target
        float weight = 0, goal = 0, speed = 4;
        float way = 1;         // from the start to the target
        Engine::Vec3 hint;     // where the elbow points: it eases towards what is wanted
        Engine::Quat there;    // the forearm's when it has arrived
    };
    struct Shape {
        HandPose pose = HandPose::Animated;
        Aim frame;
        float weight = 0, goal = 0;
        PoseDef now;            // on its way to the pose
        Engine::Quat turned;    // the hand's, seen from the forearm
        Engine::Quat before;    // the same when it got another shape
        float way = 1;          // from there
    };
    struct Grip {
        Engine::Ref<Engine::Object> held;
        Aim rotation;
        Engine::Vec3 offset;
        Cup cup;    // radius 0: another thing
        Degrees yaw;
    };
    struct Wanted {    // a cup that a hand reaches for
        Spot axis;
        Aim rotation;
        Cup cup;
        float yaw = 0;
    };

    /// What a caller's function says. One that breaks is let go: what it spoke of is gone.
    template<class T> static bool Ask(std::function<T()>& function, T& answer)
    {
        try {
            return answer = function(), true;
        } catch (...) {
            Engine::Log::Fault("what an arm follows", std::current_exception());
            function = nullptr;
            return false;
        }
    }

    bool Ready() const { return animator && animator->IsPerson(); }
    Hand HandOf(Side side) const;
    Engine::Object* Bone(Engine::Animation::Role role) const;
    Engine::Vec3 Outward(Side side) const { return side == Right ? RightDir() : -RightDir(); }

    void TurnBody(float dt);
    void BendHips(float degrees);
    void MoveArm(Side side, float dt);
    Engine::Vec3 OnItsWay(Side side, Engine::Vec3 target) const;
    Engine::Vec3 ElbowWanted(Side side);
    BentArm BendTo(Side side, Engine::Vec3 point);
    void Solve(Side side, Engine::Vec3 target, float weight);
    Engine::Quat Forearm(Side side, const BentArm& bent) const;
    Engine::Quat Forearm(Side side) const;    // as it is, without its own turn
    void TurnHead(float dt);

    void ShapeHand(Side side, float dt);
    const PoseDef& PoseNow(Side side, float dt);
    void MoveProp(Side side);
    void ShowProps();
    Engine::Object* LetGo(Engine::Ref<Engine::Object> prop) const;
    Engine::Quat HeldRotation(Side side);
    void CarryCup(Side side);
    void CloseRound(Side side);
    void Close(Side side, const Cup& cup, Engine::Vec3 point, Engine::Quat rotation, float weight);
    Engine::Quat GripFrame(Side side, const Cup& cup, Engine::Quat rotation, float yaw, Engine::Vec3 forearm) const;
    Engine::Place WristFor(Side side, const Wanted& to, Engine::Vec3 axis, Engine::Quat rotation);
    float WayToCup(Side side) const { return std::min(arms[side].weight, arms[side].way); }
    Engine::Vec3 WayRound(Side side, const Engine::Place& wrist) const;

    Engine::Ref<Engine::Animation::Figure> animator;
    Arm arms[2];
    Shape shapes[2];
    Grip hands[2];
    Wanted wanted[2];
    std::pair<Side, Cylinder> closed;    // the last hand that did, and round what
    Engine::Ref<Engine::Object> twoHanded;
    Engine::Vec3 twoHandedOffset;
    Engine::Ref<Engine::Render::Visible> body;
    bool unseen = false;    // it is hidden, and with it what it holds
    float twistApplied = 0, leanApplied = 0, bowApplied = 0, headPitchApplied = 0;

public:
    FIELDS(FamilyArmIK, HeadPitch, BodyTwist, BodyLean, BodyBow, GripDebug)
};

}
