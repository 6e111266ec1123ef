#pragma once

#include "engine/maths/random.h"

#include <string>
#include <string_view>

/// Hindi as people type it on phones, in one of its many spellings.
std::string Typed(std::string_view sentence, Engine::Random& dice);
