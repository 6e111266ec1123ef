#pragma once

#include "engine/ui/label.h"
#include "engine/ui/picture.h"

namespace KelboGame::Town {

/// What lies over the picture while a truck is at work: black bars, what it does, and how far it is.
class RecoveryOverlay {
public:
    void Build(Engine::Object& owner);
    void Show(bool on) const;
    void Tell(std::string_view stage, float progress, float black) const;    // shares; black: between two places

private:
    Engine::Ref<Engine::Object> sheet;
    Engine::Ref<Engine::Ui::Label> caption;
    Engine::Ref<Engine::Ui::Picture> bar, fade;
};

}
