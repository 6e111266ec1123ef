#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// RGB, top row first.
struct Shot {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;

    Shot Smaller(int times) const;    // each pixel the mean of so many
};

/// Rows of pictures, two talks in each, on as many files as they need.
class Sheets {
public:
    Sheets(std::string folder, std::string name) : folder(std::move(folder)), name(std::move(name)) {}
    void Add(const std::vector<Shot>& talk);
    void Finish();

private:
    static constexpr std::size_t Abreast = 2, Rows = 7;

    std::string folder, name;
    std::vector<std::vector<Shot>> talks;
    int written = 0;
};
