#pragma once

#include <optional>

/// What the device is connected to. It says nothing about whether a server answers.
namespace Engine::Net::Network {

enum class Reachability { None, Carrier, Local };

Reachability Reach();    // cheap enough for every frame

inline std::optional<Reachability> pretended;    // by tests and developers

}
