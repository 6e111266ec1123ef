#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

/// Sentences by what they want.
using Sentences = std::map<std::string, std::vector<std::string>>;

/// Says what the patterns of a folder say, each in about so many ways. (a|b) is a choice and may hold others,
/// $name one that several patterns share. BadData names the line that can't be read, or an intent that no group answers.
Sentences SayPatterns(const std::string& folder, int each, const std::set<std::string>& groups);
