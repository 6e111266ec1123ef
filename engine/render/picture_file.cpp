#include "engine/render/picture_file.h"

#include "engine/data/files.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic ignored "-Wunused-function"
#include <stb/stb_image_write.h>

namespace Engine::Render {

void SavePicture(const std::string& file, int width, int height, std::span<const std::uint8_t> pixels)
{
    if (file.ends_with(".jpg")) return Files::Replace(file, PackPhoto(width, height, pixels));
    if (pixels.size() != std::size_t(width) * std::size_t(height) * 3) throw IoError(file + ": there is no picture");
    std::string packed;
    const auto append = [](void* to, void* bytes, int count) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), std::size_t(count));
    };
    if (!stbi_write_png_to_func(append, &packed, width, height, 3, pixels.data(), width * 3))
        throw IoError(file + ": the picture can't be packed");
    Files::Replace(file, packed);
}

}
