#pragma once

#include "engine/core/component.h"

namespace KelboGame::Family::Actions {

/// Off while something else does its work, and on again however that ends. What was off before stays so.
class SwitchedOff {
public:
    explicit SwitchedOff(Engine::Ref<Engine::Component> what) : component(what && what->IsEnabled() ? what : nullptr)
    {
        if (component) component->SetEnabled(false);
    }
    ~SwitchedOff()
    {
        if (component) component->SetEnabled(true);
    }
    SwitchedOff(const SwitchedOff&) = delete;

private:
    Engine::Ref<Engine::Component> component;
};

}
