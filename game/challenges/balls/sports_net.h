#pragma once

#include "engine/render/made_model.h"
#include "engine/render/model.h"

namespace KelboGame::Challenges {

/// A net of cords that ripples where something meets it. It stands on the object whose model shows the net, and shows it
/// as a thin layer instead, which can be bent in every frame.
class SportsNet final : public Engine::Component {
public:
    /// Pushed there along the velocity, m/s; both are the world's. A new touch takes the place of the last one.
    void Touch(Engine::Vec3 point, Engine::Vec3 velocity);

    int Impacts() const { return impacts; }    // touches so far

    using Needs = Engine::Types<Engine::Render::Model>;
    static constexpr bool OnePerObject = true;
    void Coming() override { object.Get<Engine::Render::Model>()->IsRead(); }    // a worker begins with it
    void Created() override;
    void LateFrame() override;
    void Disabled() override;

private:
    void Hang();    // once its model is read, so that no frame waits for the worker
    void Rest();

    bool hung = false;
    Engine::Ref<Engine::Render::MadeModel> cords;
    std::vector<Engine::Vec3> rest;    // its corners when it hangs still
    float lowest = 0, highest = 0;

    Engine::Vec3 impact, direction;    // in its own axes
    float strength = 0;
    float age = 2;    // seconds since the last touch
    double nextFrame = 0;
    int impacts = 0;

public:
    FIELDS(SportsNet, Impacts)
};

}
