#include "engine/render/picture_file.h"
#include "engine/render/texture.h"
#include "game/devices/creator/vlog_archive.h"

#include <cmath>
#include <cstdio>
#include <filesystem>

using namespace Engine;
using KelboGame::Devices::VlogArchive;

namespace {

constexpr int Most = 24, Wide = 6;    // pictures on a sheet, and in a row of it

std::string Sheet(const std::string& clip, const std::string& folder)
{
    VlogArchive archive(clip);
    const int shown = std::min(archive.Count(), Most), columns = std::min(shown, Wide);
    const auto [width, height] = Texture::SizeOf(archive.Read(0));
    const int sheetWidth = columns * width, rows = (shown + columns - 1) / columns;
    std::vector<std::uint8_t> sheet(std::size_t(sheetWidth * rows * height) * 3);
    std::printf("%s: %d pictures, %d x %d\n ", clip.c_str(), archive.Count(), width, height);
    for (int i = 0; i < archive.Count(); i++) std::printf(" %.3f", double(archive.TimeOf(i)));
    std::printf("\n");
    for (int i = 0; i < shown; i++) {
        const int index = shown > 1 ? int(std::lround(double(i) * (archive.Count() - 1) / (shown - 1))) : 0;
        const Texture picture = Texture::Decode(archive.Read(index));
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++) {
                const std::uint8_t* from = picture.At(x, height - 1 - y);
                const int column = i % columns * width + x, row = i / columns * height + y;
                std::copy(from, from + 3, &sheet[std::size_t(row * sheetWidth + column) * 3]);
            }
    }
    const std::string file = folder + "/" + std::filesystem::path(clip).stem().string() + ".png";
    Render::SavePicture(file, sheetWidth, rows * height, sheet);
    return file;
}

}

/// Prints the times of the pictures in clips of the phone's camera, and lays up to 24 of each side by side.
int main(int count, char** words)
{
    if (count < 3) return std::fputs("clip-sheet FOLDER CLIP.tkv...\n", stderr), 2;
    std::filesystem::create_directories(words[1]);
    int status = 0;
    for (int i = 2; i < count; i++) {
        try {
            std::printf("  -> %s\n", Sheet(words[i], words[1]).c_str());
        } catch (const std::exception& e) {
            status = 1;
            std::fprintf(stderr, "%s: %s\n", words[i], e.what());
        }
    }
    return status;
}
