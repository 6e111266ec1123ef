#pragma once

#include <string>

namespace KelboGame::Town {

/// The festival's record lies in the wallet's as a text. The festival tells here whether it makes sense.
inline bool (*FirecrackersMakeSense)(const std::string& record) = nullptr;

}
