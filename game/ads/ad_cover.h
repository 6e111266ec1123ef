#pragma once

#include "engine/ui/box.h"

namespace KelboGame::Ads {

/// Hides the game while an ad loads that nobody has asked for.
class AdCover {
public:
    AdCover(Engine::Component& owner, const char* title);
    ~AdCover() { Destroy(root); }
    AdCover(const AdCover&) = delete;

    void Frame();    // moves its bar

private:
    Engine::Ref<Engine::Object> root;
    Engine::Ref<Engine::Ui::Box> indicator;
    float travel = 0;    // half of the bar's way
};

}
