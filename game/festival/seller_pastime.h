#pragma once

#include "game/town/services/handle.h"

namespace KelboGame::Town {
class ShopkeeperGreeting;
}

namespace KelboGame::Festival {

/// What a seller does at his counter while nobody comes: he dusts the goods, or does his sums. For a customer he puts his
/// tool down first. It stands beside his figure.
class SellerPastime final : public Engine::Component {
public:
    enum class Work { Dusting, Sums };

    // set in the scene
    Work work = Work::Dusting;
    Engine::Ref<Engine::Object> tool;    // duster or pencil; it lies where he puts it down

    using Needs = Engine::Types<Engine::Animation::Figure>;
    static constexpr bool OnePerObject = true;
    static constexpr int Order = 1;    // after his greeting, which it blends with
    void Created() override;
    void Frame() override;
    void Pose(int layer) override;
    void LateFrame() override;

private:
    Engine::Place AtWork() const;    // the tool
    void PutTool();
    Engine::Vec3 Own(Engine::Vec3 point) const { return object.ToWorld().Point(point); }

    Engine::Ref<Engine::Animation::Figure> animator;
    Engine::Ref<Town::ShopkeeperGreeting> greeting;
    Engine::Place rest;    // of the tool
    Town::Handle handle;
    float busy = 1;    // 0: his hands are free, half: he has the tool, 1: at work
    float time = 0;

public:
    FIELDS(SellerPastime, work, tool)
};

}
