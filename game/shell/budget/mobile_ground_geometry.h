#pragma once

#include "engine/render/model.h"

namespace KelboGame::Shell {

/// Ground that has a simpler shape, too: whoever calls it chooses for all pieces at once.
class MobileGroundGeometry final : public Engine::Component {
public:
    struct Binding {
        Engine::Ref<Engine::Render::Model> filter;
        std::string original, simplified;    // models that it may show

        FIELDS(Binding, filter, original, simplified)
    };

    // set in the scene
    std::vector<Binding> bindings;

    void SetSimplified(bool on);
    bool Simplified() const { return simplified; }

private:
    bool simplified = true;    // as scenes show it

public:
    FIELDS(MobileGroundGeometry, bindings, Simplified)
};

}
