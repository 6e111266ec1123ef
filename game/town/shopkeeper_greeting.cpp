#include "game/town/shopkeeper_greeting.h"

#include "engine/data/scene_file.h"
#include "engine/maths/ground.h"

namespace KelboGame::Town {

using namespace Engine;
using Animation::RightSide;

COMPONENT(ShopkeeperGreeting)

namespace {

constexpr float InFront = 0.15f;                    // of the way to somebody along the shopkeeper's own
constexpr double Wave = 2.4, BetweenWaves = 2.8;    // seconds
constexpr float Raises = 3.2f;                      // share of the arm's way in a second
constexpr float HandTurns = 14;                     // degrees to each side

}

void ShopkeeperGreeting::Created()
{
    animator = object.Get<Animation::Figure>();
    if (!bodyFrame) bodyFrame = object;
}

void ShopkeeperGreeting::SetVisitor(Object* target)
{
    visitor = target;
    inside = false;
}

Object& ShopkeeperGreeting::FaceOf(Object& visitor)
{
    const auto* body = visitor.Below<Animation::Figure>();
    Object* head = body && body->IsPerson() ? body->Bone(Animation::Role::Head) : nullptr;
    return head ? *head : visitor;
}

bool ShopkeeperGreeting::Greet()
{
    if (!visitor || !inside || Clock().Now() - lastGreeting < BetweenWaves) return false;
    greetingTime = float(Wave);
    lastGreeting = Clock().Now();
    greetings++;
    return true;
}

const char* ShopkeeperGreeting::Message() const
{
    return IsGreeting() ? "Welcome! Take a look at our Radodo crackers."
           : inside     ? "The shopkeeper is ready to help."
                        : "Approach the counter to meet the shopkeeper.";
}

void ShopkeeperGreeting::Frame()
{
    const float dt = Clock().Delta();
    if (visitor) {
        const Vec3 way = Flat(visitor->Position() - bodyFrame->Position());
        const bool ahead = Dot(bodyFrame->Rotation() * Forward, Normal(way)) > InFront;
        if (inside) inside = ahead && Length(way) <= exitDistance;
        else if (ahead && Length(way) < greetingDistance) inside = true, Greet();
    }
    greetingTime = std::max(greetingTime - dt, 0.f);
    gestureWeight = Towards(gestureWeight, greetingTime > 0 ? 1 : 0, Raises * dt);
}

void ShopkeeperGreeting::Pose(int)
{
    if (!visitor || !animator->IsPerson()) return;
    auto& goals = animator->goals;
    goals.look = {visitor->Position(), inside ? 0.65f : 0, 0.1f, 0.75f, 0.2f, 0.65f};
    if (gestureWeight <= 0) return;
    const float swing = std::sin(float(Clock().Now() - lastGreeting) * waveSpeed);
    const Quat facing = bodyFrame->Rotation();
    const Vec3 from = bodyFrame->Position(), hand = handOffset + Vec3{0.045f, 0.025f, 0} * swing;
    const Quat open = facing * Turn(-HandTurns * swing, Forward) * Turn(-90, Right);    // fingers up, palm ahead
    goals.hand[RightSide] = {from + facing * hand, open, gestureWeight * 0.93f, gestureWeight * 0.93f};
    goals.elbow[RightSide] = {from + facing * elbowOffset, gestureWeight * 0.7f};
}

void ShopkeeperGreeting::Disabled()
{
    inside = false;
    greetingTime = gestureWeight = 0;
}

}
