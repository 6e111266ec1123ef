#include "engine/render/picture_file.h"
#include "engine/render/texture.h"
#include "game/devices/creator/vlog_archive.h"

#include <cstdio>
#include <filesystem>

using namespace Engine;
using KelboGame::Devices::VlogArchive;

namespace {

constexpr int Most = 24, Wide = 6;    // pictures on a sheet, and in a row of it

/// "clip.tkv", or only some seconds of it: "clip.tkv@8-9.5"
struct Part {
    explicit Part(const std::string& word) : clip(word.substr(0, word.find('@')))
    {
        if (clip != word) std::sscanf(word.c_str() + clip.size(), "@%f-%f", &from, &to);
    }
    std::string clip;
    float from = 0, to = 1e9f;
};

std::string Sheet(const Part& part, const std::string& folder)
{
    VlogArchive archive(part.clip);
    const auto [width, height] = Texture::SizeOf(archive.Read(0));
    std::printf("%s: %d pictures, %d x %d\n ", part.clip.c_str(), archive.Count(), width, height);
    std::vector<int> wanted;
    for (int i = 0; i < archive.Count(); i++) {
        const float time = archive.TimeOf(i);
        std::printf(" %.3f", double(time));
        if (time >= part.from && time <= part.to) wanted.push_back(i);
    }
    std::printf("\n");
    const int count = int(wanted.size()), shown = std::min(count, Most), columns = std::min(shown, Wide);
    if (!shown) throw BadData("nothing was recorded then");

    const int sheetWidth = columns * width, rows = (shown + columns - 1) / columns;
    std::vector<std::uint8_t> sheet(std::size_t(sheetWidth * rows * height) * 3);
    for (int i = 0; i < shown; i++) {
        const int index = shown > 1 ? i * (count - 1) / (shown - 1) : 0;
        const Texture picture = Texture::Decode(archive.Read(wanted[std::size_t(index)]));
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++) {
                const std::uint8_t* from = picture.At(x, height - 1 - y);
                const int column = i % columns * width + x, row = i / columns * height + y;
                std::copy(from, from + 3, &sheet[std::size_t(row * sheetWidth + column) * 3]);
            }
    }
    const std::string file = folder + "/" + std::filesystem::path(part.clip).stem().string() + ".png";
    Render::SavePicture(file, sheetWidth, rows * height, sheet);
    return file;
}

}

/// Prints the times of the pictures in clips of the phone's camera, and lays up to 24 of each side by side. The sheets go into
/// the folder.
int main(int count, char** words)
{
    if (count < 3) return std::fputs("clip-sheet FOLDER CLIP.tkv[@FROM-TO]...\n", stderr), 2;
    std::filesystem::create_directories(words[1]);
    int status = 0;
    for (int i = 2; i < count; i++) {
        try {
            std::printf("  -> %s\n", Sheet(Part(words[i]), words[1]).c_str());
        } catch (const std::exception& e) {
            status = 1;
            std::fprintf(stderr, "%s: %s\n", words[i], e.what());
        }
    }
    return status;
}
