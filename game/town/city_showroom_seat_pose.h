#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Town {

/// Keeps somebody who works in a showroom on his chair, and lets him rise while there is a visitor. It stands beside the
/// figure, whose motions have the states below.
class CityShowroomSeatPose final : public Engine::Component {
public:
    // set in the scene
    Engine::Ref<Engine::Object> chair;         // on the floor under it; its parent faces as whoever sits there
    Engine::Ref<Engine::Object> workTablet;    // none: hands rest

    static constexpr const char *Seated = "Seated", *StandUp = "Stand up", *SitDown = "Sit down";
    using Needs = Engine::Types<Engine::Animation::Figure>;
    void Created() override;
    void Frame() override;
    void Pose(int layer) override;

private:
    float Sits() const;    // 0 to 1
    void RestHands(float weight);

    Engine::Ref<Engine::Animation::Figure> animator;

public:
    FIELDS(CityShowroomSeatPose, chair, workTablet)
};

}
