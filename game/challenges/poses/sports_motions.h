#pragma once

#include "engine/animation/figure.h"

namespace KelboGame::Challenges {

/// Lends a figure the motions of the town's sports, and gives it back its own.
class SportsMotions {
public:
    SportsMotions() = default;
    SportsMotions(Engine::Animation::Figure& figure, const char* stance)
        : figure(figure), own(std::exchange(figure.motions, "motions/sports"))
    {
        figure.Play(stance);
    }
    SportsMotions(SportsMotions&& other) noexcept : figure(std::exchange(other.figure, {})), own(std::move(other.own))
    {}
    SportsMotions& operator=(SportsMotions&& other) noexcept
    {
        std::swap(figure, other.figure);
        std::swap(own, other.own);
        return *this;
    }
    ~SportsMotions()
    {
        if (figure) figure->motions = own;
    }

private:
    Engine::Ref<Engine::Animation::Figure> figure;
    std::string own;
};

}
