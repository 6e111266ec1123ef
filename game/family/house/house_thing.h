#pragma once

#include "engine/core/component.h"
#include "engine/maths/rotation.h"

namespace Engine::Render {
class Model;
}

namespace KelboGame::House {

/// A thing that lies in the house, and is taken from there: a remote, keys. Who takes it gets a copy, since hands do away
/// with what they hold in the end. Until that is gone this one can't be seen, and nobody sees it come back.
class HouseThing final : public Engine::Component {
public:
    // set in the scene
    std::string thing;    // the template of its copies: "Props/remote"

    /// That lies where it belongs; none while somebody has it, or while that part of the house is away.
    static HouseThing* Find(Engine::World& world, const std::string& thing);

    Engine::Object& Take();
    void PutBack();    // the copy lies there again
    bool Lies() const { return !taken; }

    static constexpr bool OnePerObject = true;
    void Started() override;
    void Frame() override;

private:
    void Show(bool lies);

    Engine::Ref<Engine::Render::Model> model;
    Engine::Ref<Engine::Object> copy;
    bool taken = false;

public:
    FIELDS(HouseThing, thing, Lies)
};

}
