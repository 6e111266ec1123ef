#pragma once

#include "engine/maths/vector.h"
#include "game/family/speech/family_dialogue.h"
#include "game/spoken/family_brain_asset.h"
#include "game/spoken/family_context_dialogue.h"

namespace KelboGame::Family {

/// A part of the day and what it is for. From 22 to 6 crosses midnight; equal hours never hold.
struct FamilyWindow {
    float startHour = 0, endHour = 0;
    FamilyActivity activity = FamilyActivity::Desk;
    bool weekendOnly = false;

    bool Contains(double scheduleMinutes) const;    // since the start of day 0
    FIELDS(FamilyWindow, startHour, endHour, activity, weekendOnly)
};

/// One member: habits, body and lines. Assets "family/<id>".
struct FamilyProfile {
    std::string actorId, displayName;

    FamilyActivity primary = FamilyActivity::Desk;    // what the day is mostly for
    std::vector<FamilyActivity> interests;            // besides resting and the home point
    std::vector<FamilyWindow> schedule;
    float scheduleOffsetMinutes = 0;          // -45 to 45, so that they don't all move at once
    Engine::Vec2 primaryDuration{95, 150};    // seconds at the home point, from and to
    Engine::Vec2 walkDuration{14, 26};        // seconds at Walk points

    float walkSpeed = 1.1f;         // m/s, 0.5 to 1.8
    float walkClipSpeed = 0;        // m/s that the feet cover at rate 1; 0: as the figure measures
    float followRunSpeed = 4.8f;    // m/s, 0.8 to 5.5
    float runClipSpeed = 0;
    float movementResponsiveness = 1;      // 0.35 to 1.2: how fast they speed up, brake and turn
    float seatTransitionSeconds = 1.4f;    // 1 to 3
    float seatedFootHeight = 0.09f;        // metres from ankle to sole
    float seatedFootPitch = 0;             // degrees
    float followSeconds = 50;              // 30 to 75
    float followDistance = 1.8f;           // metres, 1.4 to 2.2
    bool child = false;
    std::string sits = "RelaxSeated";    // how, where there is nothing to do

    std::vector<std::string> greetings, recordingLines;
    std::vector<FamilyQuestion> questions;
    std::vector<FamilySmallTalk> smallTalk;
    std::vector<FamilyRideLine> rideLines;
    Engine::Asset<FamilyContextDialogue> voiceDialogue;    // what it can say without a brain
    std::string busyLine = "Abhi thoda busy hoon, ek minute.", followLine = "Theek hai, chalte hain.";

    FamilyActivity Scheduled(double scheduleMinutes) const;

    /// The shortest and longest stay in seconds at a point with this activity and stay of its own.
    Engine::Vec2 DurationFor(FamilyActivity activity, Engine::Vec2 ofPoint, bool atHome) const;

    FIELDS(FamilyProfile, actorId, displayName, primary, interests, schedule, scheduleOffsetMinutes, primaryDuration,
           walkDuration, walkSpeed, walkClipSpeed, followRunSpeed, runClipSpeed, movementResponsiveness,
           seatTransitionSeconds, seatedFootHeight, seatedFootPitch, followSeconds, followDistance, child, sits,
           greetings, recordingLines, questions, smallTalk, rideLines, voiceDialogue, busyLine, followLine)
};

/// From start on, before end; a range may cross midnight.
inline bool HoursHold(float start, float end, float hour)
{
    return start <= end ? hour >= start && hour < end : hour >= start || hour < end;
}

}
