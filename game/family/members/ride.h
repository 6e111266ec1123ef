#pragma once

#include "engine/core/object.h"
#include "game/family/members/occasion.h"

namespace KelboGame::Family {

/// A member that sits in his car. The town seats it there and poses it.
class Ride final : public Occasion {
public:
    static constexpr Kind Is = Riding;
    explicit Ride(FamilyNpc& member) : Occasion(member, Is) {}

    bool Away() const override { return true; }
    bool Tick(float) override { return true; }
    void End() override;
};

/// One that stands beside the car and watches, while that is repaired or lies on its side.
class ServiceWait final : public Occasion {
public:
    static constexpr Kind Is = Service;
    ServiceWait(FamilyNpc& member, const Engine::Object& car) : Occasion(member, Is), car(car) {}

    bool Away() const override { return true; }
    bool Tick(float dt) override;

private:
    Engine::Ref<const Engine::Object> car;
};

}
