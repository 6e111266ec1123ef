#pragma once

namespace KelboGame {

/// The game starts behind its loading screen: whoever plays stands still.
inline bool Loading = false;

}
