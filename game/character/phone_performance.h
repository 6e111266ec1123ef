#pragma once

#include "engine/animation/figure.h"
#include "game/character/busy_hands.h"

namespace KelboGame::Character {

class CharacterFaceControls;

enum class PhoneMode { Hidden, UsePhone, SelfieVideo, RearVideo };

/// How a finger closes round a thing: degrees from the flat hand, at the palm, in the middle and at the tip.
struct FingerGrip {
    Engine::Vec3 palm;
    float middle = 0, tip = 0;

    FIELDS(FingerGrip, palm, middle, tip)
};

/// Tavren's phone in his right hand: low to read, before the face or ahead to film. Arms keep clear of walls. The hand
/// can also reach for a point, to put the phone down or to touch something.
class PhonePerformance final : public Engine::Component, public BusyHands {
public:
    // set in the scene
    Engine::Ref<Engine::Object> phone;    // below the figure; comes into the hand
    Engine::Place grip;                   // of the phone in the hand
    std::vector<FingerGrip> fingers;      // from the thumb on

    // set by whoever owns the moment
    bool readKeyboard = true;                     // P and C switch; off where the phone has screens
    bool landscapeCamera = false;                 // films lying
    float filmsUp = 0;                            // degrees above the horizon, with the rear lens
    Engine::Ref<Engine::Object> SeatedVehicle;    // never in the way of his arms
    bool WorldMounted = false;                    // the phone rests on a stand
    Engine::Vec3 PlacementTarget;                 // what the hand reaches for
    float PlacementWeight = 0;                    // 0 to 1

    void SetMode(PhoneMode to);    // unknown ones change nothing
    void TogglePhone() { SetMode(mode == PhoneMode::Hidden ? PhoneMode::UsePhone : PhoneMode::Hidden); }
    void CycleCamera();
    PhoneMode Mode() const { return mode; }
    float PoseWeight() const { return weight; }    // of the raised arm
    bool Busy() const override;                    // the hand has something to do

    Engine::Vec3 RequestedHandPosition() const { return hand.position; }    // of the wrist, in this frame
    Engine::Quat RequestedHandRotation() const { return hand.rotation; }

    float ThumbContactError() const;    // metres by which its tip misses the phone's face

    /// How far from there a ball comes towards the target before it meets something that isn't his.
    Engine::Vec3 ClearTarget(Engine::Vec3 origin, Engine::Vec3 target, float radius) const;

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    void Started() override;
    void Frame() override;
    void Pose(int) override;
    void Disabled() override;

private:
    Engine::Vec3 BonePoint(Engine::Animation::Role role) const;    // in his own space
    Engine::Vec3 Seat() const;
    Engine::Vec3 InReach(Engine::Vec3 target, float share) const;
    void ClearLeftArm();
    void ReachOut();
    void HoldPhone();
    Engine::Vec3 Held() const { return hand.position + hand.rotation * grip.position; }    // the phone
    Engine::Quat PhoneFrame(Engine::Vec3 facing) const;
    Engine::Vec3 Middle(Engine::Vec3 head) const;
    Engine::Vec3 FindRoom(Engine::Vec3 from, Engine::Vec3 head, Engine::Vec3 off, float nearest);
    bool FindWay(Engine::Vec3 from, Engine::Vec3 wish, float nearest);
    void CloseHand();
    void MeetLens();

    Engine::Ref<Engine::Animation::Figure> figure;
    Engine::Ref<Engine::Object> body;    // whose colliders are his own
    Engine::Ref<CharacterFaceControls> face;
    PhoneMode mode = PhoneMode::Hidden;
    float weight = 0, leftClearance = 0, tucked = 0;    // 0 to 1: raised; the left arm and the elbow before walls
    Engine::Place hand;                                 // the goal, in the world
    Engine::Place held;                                 // in his own space, smoothed: the wish
    Engine::Vec3 clear;                                 // the same, smoothed: what walls leave of it
    bool holds = false, clears = false;                 // off: the next frame jumps there
    std::size_t otherWay = 0;                           // that he last took where a wall was before him

public:
    FIELDS(PhonePerformance, phone, grip, fingers, readKeyboard, landscapeCamera, mode, SeatedVehicle, WorldMounted,
           PlacementTarget, PlacementWeight, PoseWeight, ThumbContactError)
};

}
