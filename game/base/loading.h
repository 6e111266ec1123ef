#pragma once

namespace KelboGame::Shell {

/// The game starts behind its loading screen: whoever plays stands still.
inline bool Loading = false;

}
