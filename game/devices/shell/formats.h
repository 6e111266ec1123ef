#pragma once

#include <cstdint>
#include <string>

/// How phone and laptop write times and numbers.
namespace KelboGame::Devices {

std::string Today();                                           // "Thursday, 31 December"
std::string Count(std::int64_t number);                        // "999", "1.3K", "2.5M"
std::string Count(std::int64_t number, std::string things);    // "1 view", "1.3K views"
std::string Megabytes(std::int64_t bytes);                     // "12.5"
std::string Hours(double seconds);                             // "0.3 h"
std::string CommentAge(std::int64_t postedUtc);                // "5m ago"; 0: nobody knows

}
