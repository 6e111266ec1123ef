#pragma once

#include "engine/core/world.h"

#include <string>

/// What the test track writes about its cars: one file a run, with a row for each.
namespace KelboGame::Review {

std::string F(float value);    // at most three decimals, and no zeros behind them

inline std::string Field(const std::string& text) { return text; }
inline std::string Field(const char* text) { return text; }
inline std::string Field(float value) { return F(value); }
inline std::string Field(int value) { return std::to_string(value); }
inline std::string Field(bool value) { return value ? "True" : "False"; }

/// Nothing is quoted, so names have no commas.
template<class First, class... Others> std::string Row(const First& first, const Others&... others)
{
    return (Field(first) + ... + ("," + Field(others)));
}

class Report {
public:
    Report(Engine::World& world, const std::string& name, std::string_view header);    // instead of an earlier one
    void Add(const std::string& row);    // on the disk when it returns: a run that ends early keeps what it has

    const std::string path;

private:
    std::string text;
};

}
