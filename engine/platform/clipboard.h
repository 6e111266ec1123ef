#pragma once

#include <optional>
#include <string>

/// What the player has copied, in this program or another.
namespace Engine::Platform::Clipboard {

std::string Text();    // empty when there is none; needs a window

inline std::optional<std::string> pretended;    // by tests and tours

}
