#pragma once

#include "engine/ui/canvas.h"

namespace KelboGame {

/// How much larger a box must be on a small phone for letters of this size in it to be read; 1 at a desk.
float ReadingZoom(const Engine::Ui::Box& box, float letters, float most);

/// The same for what somebody says, in small windows too.
float SubtitleZoom(const Engine::Ui::Box& box);

/// For a canvas that arranges itself for any room: there it has less of it, and all on it is larger.
Engine::Ui::Fit ReadableFit(Engine::World& world, Engine::Ui::Fit usual, float letters, float most);

}
