#pragma once

#include "engine/ui/graphic.h"

namespace KelboGame::Character {

/// A filled circle: the stick's base and its knob.
class TouchDisc final : public Engine::Ui::Graphic {
    void Fill(Engine::Ui::MeshMaker& mesh) override;
};

/// Keeps its box inside the part of the screen that no notch or rounded corner covers.
class TouchSafeArea final : public Engine::Component {
public:
    using Needs = Engine::Types<Engine::Ui::Box>;
    void Enabled() override { Fit(); }
    void Frame() override { Fit(); }

private:
    void Fit();

    Engine::Area previous;
    Engine::Vec2 previousScreen;
};

}
