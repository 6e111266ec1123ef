#include "engine/render/gpu_picture.h"

#include "engine/data/kept_file.h"
#include "engine/render/etc2.h"

namespace Engine::Render {

namespace {

constexpr std::string_view Mark = "Packed for phones\n";

KeptFile KeptFor(std::string_view file, GpuPicture::Use use)
{
    constexpr std::string_view rules = RULES;    // what the sources say that pack it
    return {"pictures", Sum(Sum(std::uint64_t(use), rules), file)};
}

std::string TextOf(const GpuPicture& packed)
{
    std::string text;
    const std::int32_t size[] = {packed.sizes[0].width, packed.sizes[0].height};
    Put(text, size, 2);
    for (const GpuPicture::Size& one : packed.sizes) Put(text, one.bytes.data(), one.bytes.size());
    return text;
}

GpuPicture Unfold(std::string_view text, GpuPicture::Use use, int halvings)
{
    GpuPicture packed{use, true, {}};
    Numbers numbers{text};
    std::int32_t width, height;
    numbers.Take(&width, 1), numbers.Take(&height, 1);
    while (!numbers.left.empty()) {
        std::vector<std::uint8_t> bytes(Etc2Bytes(width, height, use == GpuPicture::Use::Light));
        numbers.Take(bytes.data(), bytes.size());
        if (halvings-- <= 0 || numbers.left.empty()) packed.sizes.push_back({width, height, std::move(bytes)});
        width = std::max(width / 2, 1), height = std::max(height / 2, 1);
    }
    return packed;
}

}

GpuPicture GpuPicture::Of(const Texture& picture, Use use, bool packed)
{
    const int width = picture.Width(), height = picture.Height();
    const auto bytes = std::ptrdiff_t(width) * height * picture.Depth();
    GpuPicture made{use, packed, {}};
    if (!packed) made.sizes.push_back({width, height, {picture.At(0, 0), picture.At(0, 0) + bytes}});
    else made.sizes.push_back({width, height, Etc2(picture, use == Use::Light)});
    if (!packed || use == Use::Light || (width == 1 && height == 1)) return made;
    for (Size& smaller : Of(picture.Halved(), use, true).sizes) made.sizes.push_back(std::move(smaller));
    return made;
}

GpuPicture GpuPicture::Read(const std::string& file, Use use, bool packed, int halvings)
{
    if (IsPacked(file) && !packed) throw BadData("a picture for phones can't be shown here");
    if (IsPacked(file)) return Unfold(std::string_view(file).substr(Mark.size()), use, halvings);
    if (packed) {
        const KeptFile kept = KeptFor(file, use);
        std::optional<std::string> text = kept.Read();
        if (!text) kept.Write(text.emplace(TextOf(Of(Texture::Decode(file), use, true))));
        return Unfold(*text, use, halvings);
    }
    auto picture = std::make_unique<Texture>(Texture::Decode(file));
    for (; halvings > 0; halvings--) picture = std::make_unique<Texture>(picture->Halved());
    return Of(*picture, use, false);
}

bool GpuPicture::IsWorthPacking(std::string_view colours)
{
    if (IsPacked(colours)) return true;
    return Texture::IsOpaque(colours) && Texture::SizeOf(colours) != std::pair(Tile, Tile);
}

GpuPicture GpuPicture::Pack(const Texture& photo)
{
    const std::size_t bytes = std::size_t(photo.Width()) * std::size_t(photo.Height()) * std::size_t(photo.Depth());
    const KeptFile kept = KeptFor({reinterpret_cast<const char*>(photo.At(0, 0)), bytes}, Use::Screens);
    std::optional<std::string> text = kept.Read();
    if (!text) kept.Write(text.emplace(TextOf(Of(photo, Use::Screens, true))));
    return Unfold(*text, Use::Screens, 0);
}

std::string GpuPicture::Packed(const std::string& file, Use use)
{
    return std::string(Mark) + TextOf(Read(file, use, true));
}

bool GpuPicture::IsPacked(std::string_view file) { return file.starts_with(Mark); }

void GpuPicture::Keep(const std::string& file, Use use)
{
    if (!KeptFor(file, use).IsThere()) Read(file, use, true);
}

}
