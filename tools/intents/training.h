#pragma once

#include "tools/intents/patterns.h"

/// Teaches a model what sentences want, and gives the bytes that FamilyBrainModel reads.
std::string Train(const Sentences& sentences);
