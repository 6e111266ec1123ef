#pragma once

#include "game/family/tasks/posture.h"

#include <string_view>
#include <vector>

namespace KelboGame::Family {

enum class GestureKind { Wave, Clap, Namaste, HighFive, Cheer, ThumbsUp, Salute, Flex, Laugh, Pranam };

/// A gesture of somebody of the family towards the player.
struct Gesturing {
    GestureKind kind = GestureKind::Wave;
    float seconds = 3;
    bool bothThumbs = false;

    Posture At(float t, Engine::Vec3 playersHead) const;    // t: seconds since it began

    static std::string_view Name(GestureKind kind);    // as tasks are called
    static float Usual(GestureKind kind);              // seconds, when it is asked for
    static std::vector<GestureKind> All();

private:
    Posture Body(float t, Engine::Vec3 playersHead) const;
};

/// An arm's length of pointing. The way is the person's own: x to his right, y up, z ahead.
Posture PointingAlong(Engine::Vec3 way);

/// The hands of two people who stand meet between them, and go up and down.
Engine::Vec3 HandshakeMiddle(Engine::Vec3 feet, Engine::Vec3 others, float t);
float HandshakeRise(float t);    // metres
Posture ShakingHands(Engine::Vec3 middle);

}
