#pragma once

#include "engine/audio/sound.h"
#include "engine/ui/groups.h"
#include "game/challenges/screen/parts.h"

#include <array>

namespace KelboGame::Challenges {

/// 3, 2, 1, GO! with three lights, large enough to be seen while one looks at the road.
class RaceCountdown {
public:
    void Build(Engine::Ui::Box& safe);
    void Follow(const std::string& phase, const std::string& message);    // in each frame of a challenge
    void Animate();
    void Hide();

private:
    void Beat(const std::string& value);
    void Sound(const std::string& value);

    Engine::Ref<Engine::Ui::Box> root, streak;
    Engine::Ref<Engine::Ui::Fade> fade;
    Engine::Ref<Engine::Ui::Label> number, caption;
    std::array<Engine::Ref<Engine::Ui::Picture>, 3> lights;
    Engine::Ref<Engine::Audio::Sound> sound;
    std::string shown;        // none: nothing
    double beatAt = 0;        // unscaled time
    bool counting = false;    // "GO!" is still to come
};

}
