#include "engine/render/texture.h"

#include "engine/data/named.h"
#include "engine/render/jpeg_file.h"

#include <utility>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>

namespace Engine {

namespace {

const stbi_uc* BytesOf(std::string_view file) { return reinterpret_cast<const stbi_uc*>(file.data()); }

/// What four pixels look like from afar: their light adds up, which is about the square of what is stored.
std::uint8_t OfLight(const std::uint8_t* const (&four)[4], int part)
{
    int light = 0;
    for (const std::uint8_t* pixel : four) light += pixel[part] * pixel[part];
    return std::uint8_t(std::sqrt(float(light) / 4) + 0.5f);
}

}

std::pair<int, int> Texture::SizeOf(std::string_view file)
{
    if (JpegFile::Is(file)) return JpegFile::SizeOf(file);
    int width = 0, height = 0, parts = 0;
    if (!stbi_info_from_memory(BytesOf(file), int(file.size()), &width, &height, &parts))
        throw BadData(std::string("no picture: ") + stbi_failure_reason());
    return {width, height};
}

bool Texture::IsOpaque(std::string_view file)
{
    int width = 0, height = 0, parts = 0;
    return JpegFile::Is(file) ||
           (stbi_info_from_memory(BytesOf(file), int(file.size()), &width, &height, &parts) && parts % 2);
}

Texture Texture::Decode(std::string_view file)
{
    if (JpegFile::Is(file)) {
        JpegFile::Picture picture = JpegFile::Decode(file);
        return {Kind::Colour, picture.width, picture.height, std::move(picture.pixels)};
    }
    int width = 0, height = 0;
    stbi_set_flip_vertically_on_load_thread(true);
    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(BytesOf(file), int(file.size()), &width, &height, nullptr, 4), stbi_image_free);
    if (!pixels) throw BadData(std::string("no picture: ") + stbi_failure_reason());
    return {Kind::Colour, width, height, {pixels.get(), pixels.get() + std::size_t(width) * std::size_t(height) * 4}};
}

TextureRef ReadPhoto(const std::string& path, bool shrinks)
{
    const std::string file = Assets::Find(path, ".jpg");
    if (file.empty()) throw BadData("there is no picture " + path);
    const auto photo =
        Named(path, [&] { return std::make_shared<Texture>(Texture::Decode(Files::Read(file).value_or(""))); });
    photo->shrinks = shrinks;
    photo->onlyShown = true;    // the town's map alone has 17 MB
    return photo;
}

TextureRef TakePhoto(Job<TextureRef>& coming)
{
    try {
        return std::exchange(coming, {}).Wait();
    } catch (const BadData& e) {
        Log::Error(e.what());
        return {};
    }
}

void Texture::Write(int x, int y, int columns, int rows, const std::uint8_t* from)
{
    const std::size_t bytes = std::size_t(columns) * std::size_t(Depth());
    changes++;
    for (int end = y + rows; y < end; y++, from += bytes) {
        std::copy_n(from, bytes, &pixels[Offset(x, y)]);
        rowChanges[std::size_t(y)] = changes;
    }
}

Texture Texture::Halved() const
{
    const int columns = std::max(width / 2, 1), rows = std::max(height / 2, 1), parts = Depth();
    std::vector<std::uint8_t> half;
    half.reserve(std::size_t(columns) * std::size_t(rows) * std::size_t(parts));
    for (int y = 0; y < rows; y++)
        for (int x = 0; x < columns; x++) {
            const int right = std::min(x * 2 + 1, width - 1), above = std::min(y * 2 + 1, height - 1);
            const std::uint8_t* four[] = {At(x * 2, y * 2), At(right, y * 2), At(x * 2, above), At(right, above)};
            for (int i = 0; i < parts; i++)
                half.push_back(i < 3 && parts == 4
                                   ? OfLight(four, i)
                                   : std::uint8_t((four[0][i] + four[1][i] + four[2][i] + four[3][i] + 2) / 4));
        }
    return {kind, columns, rows, std::move(half)};
}

void Texture::Grow(int rows)
{
    height = rows;
    pixels.resize(Offset(0, rows));
    rowChanges.resize(std::size_t(rows), ++changes);
}

}
