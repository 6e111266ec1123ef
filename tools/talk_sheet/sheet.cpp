#include "tools/talk_sheet/sheet.h"

#include "engine/render/picture_file.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

Shot Shot::Smaller(int times) const
{
    Shot small{width / times, height / times, {}};
    small.pixels.resize(std::size_t(small.width * small.height) * 3);
    for (int y = 0; y < small.height; y++)
        for (int x = 0; x < small.width * 3; x++) {
            int sum = 0;
            for (int i = 0; i < times * times; i++)
                sum +=
                    pixels[std::size_t((y * times + i / times) * width * 3 + (x / 3 * times + i % times) * 3 + x % 3)];
            small.pixels[std::size_t(y * small.width * 3 + x)] = std::uint8_t(sum / (times * times));
        }
    return small;
}

void Sheets::Add(const std::vector<Shot>& series)
{
    all.push_back(series);
    if (all.size() == layout.abreast * layout.rows) Finish();
}

void Sheets::Finish()
{
    if (all.empty()) return;
    std::size_t longest = 0;
    for (const auto& series : all) longest = std::max(longest, series.size());
    const int wide = all[0][0].width, high = all[0][0].height, gap = 8;
    const int columns = int(std::min(layout.abreast, all.size()));
    const int width = columns * (int(longest) * wide + gap) - gap;
    const int height = int((all.size() + layout.abreast - 1) / layout.abreast) * high;
    std::vector<std::uint8_t> sheet(std::size_t(width * height) * 3);
    for (std::size_t t = 0; t < all.size(); t++)
        for (std::size_t i = 0; i < all[t].size(); i++) {
            const int column = int(t % layout.abreast * longest + i) * wide + int(t % layout.abreast) * gap;
            const int row = int(t / layout.abreast) * high;
            for (int y = 0; y < high; y++)
                std::copy_n(&all[t][i].pixels[std::size_t(y * wide) * 3], wide * 3,
                            &sheet[std::size_t((row + y) * width + column) * 3]);
        }
    std::filesystem::create_directories(folder);
    const std::string file = folder + "/" + name + "-" + std::to_string(++written) + ".jpg";
    Engine::Render::SavePicture(file, width, height, sheet);
    std::printf("  -> %s\n", file.c_str());
    all.clear();
}
