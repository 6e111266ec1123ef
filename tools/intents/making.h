#pragma once

#include <string>

/// Trains the model that all members share, and gives their books the words that they know. False when something in the
/// books may not be said; it is printed.
bool MakeTalk(const std::string& texts, const std::string& books);
