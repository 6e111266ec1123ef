#include "engine/data/files.h"
#include "engine/render/picture_file.h"

#include <cstdio>
#include <cstdlib>
#include <jpeglib.h>
#include <memory>

/// A file of its own for a library that is ten times as quick as the one for all other pictures: videos need it.
namespace Engine::Render {

std::string PackPhoto(int width, int height, std::span<const std::uint8_t> pixels, int quality)
{
    if (pixels.empty() || pixels.size() != std::size_t(width) * std::size_t(height) * 3)
        throw IoError("there is no picture");
    jpeg_error_mgr errors;
    jpeg_compress_struct packing;
    packing.err = jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr) { throw IoError("the picture can't be packed"); };
    jpeg_create_compress(&packing);
    unsigned char* bytes = nullptr;
    unsigned long size = 0;
    const auto end = [&](void*) { jpeg_destroy_compress(&packing), std::free(bytes); };
    const std::unique_ptr<void, decltype(end)> ending(&packing, end);

    jpeg_mem_dest(&packing, &bytes, &size);
    packing.image_width = JDIMENSION(width);
    packing.image_height = JDIMENSION(height);
    packing.input_components = 3;
    packing.in_color_space = JCS_RGB;
    jpeg_set_defaults(&packing);
    jpeg_set_quality(&packing, quality, TRUE);
    jpeg_start_compress(&packing, TRUE);
    while (packing.next_scanline < packing.image_height) {
        auto* row = const_cast<JSAMPLE*>(&pixels[std::size_t(packing.next_scanline) * std::size_t(width) * 3]);
        jpeg_write_scanlines(&packing, &row, 1);
    }
    jpeg_finish_compress(&packing);
    return {reinterpret_cast<const char*>(bytes), size};
}

}
