#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Town {

/// Notices who steps up to the counter, looks at him and waves. It stands beside the shopkeeper's figure.
class ShopkeeperGreeting final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> bodyFrame;                   // where the shopkeeper's front is; none: its own
    float greetingDistance = 2.65f, exitDistance = 3.25f;    // metres: nearer he comes, farther away he leaves
    Engine::Vec3 handOffset{0.4f, 1.44f, 0.27f};             // of the waving hand, in that frame
    Engine::Vec3 elbowOffset{0.48f, 1.13f, 0.13f};
    float waveSpeed = 9;    // radians a second

    void SetVisitor(Engine::Object* target);                   // none: nobody is looked at
    static Engine::Object& FaceOf(Engine::Object& visitor);    // what one looks at of him
    bool Greet();                                              // false: nobody is near, or the last time was just now
    bool VisitorNearby() const { return inside; }
    bool IsGreeting() const { return greetingTime > 0; }
    int GreetingCount() const { return greetings; }
    const char* Message() const;    // for the festival's stalls

    using Needs = Engine::Types<Engine::Animation::Figure>;
    void Created() override;
    void Frame() override;
    void Pose(int layer) override;
    void Disabled() override;

private:
    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Engine::Object> visitor;
    bool inside = false;
    int greetings = 0;
    float greetingTime = 0, gestureWeight = 0;    // seconds left; 0 to 1
    double lastGreeting = -10;

public:
    FIELDS(ShopkeeperGreeting, bodyFrame, greetingDistance, exitDistance, handOffset, elbowOffset, waveSpeed,
           VisitorNearby, IsGreeting, GreetingCount)
};

}
