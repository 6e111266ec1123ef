#include "engine/animation/motion_set.h"

namespace Engine::Animation {

void MotionSet::Check()
{
    if (layers.empty()) throw BadData("a motion set needs a layer");
    for (Layer& layer : layers) {
        if (layer.states.empty()) throw BadData("the layer \"" + layer.name + "\" has no states");
        for (const std::string& role : layer.roles)
            if (RoleNamed(role) == Role::Count) throw BadData("there is no role \"" + role + "\"");
        for (State& state : layer.states) {
            state.plays = clips->Find(state.clip.empty() ? state.name : state.clip);
            if (!state.plays) throw BadData("the state \"" + state.name + "\" has no clip");
            state.slowly = clips->Find(state.slow);
            if (!state.slow.empty() &&
                !(state.slowly && state.slowly->pace > 0 && state.plays->pace > state.slowly->pace))
                throw BadData("the state \"" + state.name + "\" has no slower clip \"" + state.slow + "\"");
            if (state.rate.empty()) continue;
            const auto number = std::find(numbers.begin(), numbers.end(), state.rate);
            if (number == numbers.end()) throw BadData("there is no number \"" + state.rate + "\"");
            state.number = int(number - numbers.begin());
        }
    }
}

}
