#pragma once

namespace KelboGame::Shell {

struct MobileBoot {
    static inline bool Loading = false;    // the game starts: whoever plays stands still
};

}
