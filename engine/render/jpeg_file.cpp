#include "engine/render/jpeg_file.h"

#include "engine/data/json.h"

#include <csetjmp>
#include <cstdio>
#include <jpeglib.h>

namespace Engine::JpegFile {

namespace {

/// The library leaves by a long jump when it gives up, which runs no destructors: what owns memory stays outside of the
/// calls that it can leave.
class Reader {
public:
    explicit Reader(std::string_view file)
    {
        picture.err = jpeg_std_error(&errors);
        errors.error_exit = [](j_common_ptr of) { std::longjmp(static_cast<Reader*>(of->client_data)->stop, 1); };
        errors.output_message = [](j_common_ptr) {};    // damage that it can bridge is no news
        picture.client_data = this;
        if (!Open(file)) GiveUp();
    }
    ~Reader() { jpeg_destroy_decompress(&picture); }
    Reader(const Reader&) = delete;

    std::pair<int, int> Size() const { return {int(picture.image_width), int(picture.image_height)}; }
    std::vector<std::uint8_t> Pixels()
    {
        std::vector<std::uint8_t> pixels(std::size_t(picture.image_width) * picture.image_height * 4);
        if (!Read(pixels.data())) GiveUp();
        return pixels;
    }

private:
    bool Open(std::string_view file)
    {
        if (setjmp(stop)) return false;
        jpeg_create_decompress(&picture);
        jpeg_mem_src(&picture, reinterpret_cast<const unsigned char*>(file.data()), file.size());
        jpeg_read_header(&picture, TRUE);
        picture.out_color_space = JCS_EXT_RGBA;
        return true;
    }

    bool Read(std::uint8_t* to)
    {
        if (setjmp(stop)) return false;
        jpeg_start_decompress(&picture);
        while (picture.output_scanline < picture.output_height) {
            const std::size_t above = picture.output_height - 1 - picture.output_scanline;
            JSAMPROW row = to + above * picture.output_width * 4;
            jpeg_read_scanlines(&picture, &row, 1);
        }
        return true;
    }

    [[noreturn]] void GiveUp()
    {
        char why[JMSG_LENGTH_MAX];
        errors.format_message(reinterpret_cast<j_common_ptr>(&picture), why);
        jpeg_destroy_decompress(&picture);
        throw BadData(std::string("no picture: ") + why);
    }

    jpeg_decompress_struct picture{};
    jpeg_error_mgr errors{};
    std::jmp_buf stop;
};

}

bool Is(std::string_view file) { return file.starts_with("\xff\xd8"); }

std::pair<int, int> SizeOf(std::string_view file) { return Reader(file).Size(); }

Picture Decode(std::string_view file)
{
    Reader reader(file);
    const auto [width, height] = reader.Size();
    if (std::size_t(width) * std::size_t(height) > MostPixels) throw BadData("no picture: it is too large");
    return {width, height, reader.Pixels()};
}

}
