#pragma once

#include "engine/maths/random.h"

#include <string>
#include <string_view>
#include <vector>

/// Hindi as people type it on phones, in one of its many spellings.
std::string Typed(std::string_view sentence, Engine::Random& dice);

/// What a verb's stem becomes: "खा" is also "खाएगी". Without the few that go their own ways.
std::vector<std::string> FormsOf(std::string_view stem);
