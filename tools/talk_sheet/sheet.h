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

/// Rows of pictures, several series in each, on as many files as they need.
class Sheets {
public:
    struct Layout {
        std::size_t abreast, rows;
    };
    Sheets(std::string folder, std::string name, Layout layout)
        : folder(std::move(folder)), name(std::move(name)), layout(layout)
    {}
    void Add(const std::vector<Shot>& series);
    void Finish();

private:
    std::string folder, name;
    Layout layout;
    std::vector<std::vector<Shot>> all;
    int written = 0;
};
