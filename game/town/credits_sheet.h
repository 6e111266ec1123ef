#pragma once

#include "engine/ui/label.h"

namespace KelboGame::Town {

/// Tells a driver what comes from outside. A button opens and closes it.
class CreditsSheet {
public:
    void Build(Engine::Ui::Box& safe);
    void Toggle();
    void Hide() { sheet->object.SetActive(false); }
    bool Shows() const { return sheet->object.IsActive(); }

private:
    Engine::Ref<Engine::Ui::Box> sheet;
    Engine::Ref<Engine::Ui::Label> text;
};

}
