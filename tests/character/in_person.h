#pragma once

#include "engine/animation/figures.h"
#include "engine/data/asset.h"
#include "tests/character/on_foot.h"

/// The player with his body. Whoever adds to it says `Appear` when that is done.
class InPerson : public OnFoot {
public:
    explicit InPerson(std::shared_ptr<const Engine::SceneSource> source = nullptr) : OnFoot(std::move(source))
    {
        Engine::Animation::Figures::Of(*this);
        figure.model = "models/people/tavren_himalayan-tee";
        figure.motions = "motions/person";
        figure.always = true;
    }
    void Appear()
    {
        model.SetActive(true);
        motor.animator = figure;
    }

    Engine::Object& Model()
    {
        Engine::Object& made = Create("Model", &man);
        made.SetActive(false);    // until it knows what it is
        return made;
    }
    Engine::Object& model = Model();
    Engine::Animation::Figure& figure = model.Add<Engine::Animation::Figure>();
};
