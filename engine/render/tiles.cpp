#include "engine/render/tiles.h"

#include "engine/core/log.h"
#include "engine/data/files.h"

#include <limits>

namespace Engine::Render {

namespace {

constexpr int TileSize = 256, SharedLayers = 32;
constexpr int StripPixels = 1 << 18, StripsAtOnce = 3;    // a megabyte each: larger pictures come over several frames

std::string BytesOf(const ModelFile::Image& image)
{
    if (!image.bytes.empty()) return image.bytes;
    return Files::Read(Assets::folder + "/" + image.path).value_or("");
}

}

/// The first layer is white, for surfaces without a picture.
void Tiles::Begin(int size)
{
    textures.push_back(Make(size, size, SharedLayers));
    shared = {int(textures.size()) - 1, size, 1};
    const std::vector<std::uint8_t> white(std::size_t(size) * std::size_t(size) * 4, 255);
    WriteRows({shared.texture, 0}, std::make_shared<Engine::Texture>(Engine::Texture::Kind::Colour, size, size, white),
              0, size);
}

Tiles::~Tiles()
{
    for (F::Texture* texture : textures) gpu.Release(texture);
}

std::vector<Layer> Tiles::Find(const ModelFile& file)
{
    if (const int size = TileSize >> limit; size != shared.size) Begin(size);
    std::vector<Layer> layers(file.images.size());
    for (const ModelFile::Material& material : file.materials)    // pictures of roughness and metal are no textures
        if (const int image = material.colourImage; image >= 0)
            layers[std::size_t(image)] = Find(file.images[std::size_t(image)]);
    return layers;
}

Layer Tiles::Find(const ModelFile::Image& image)
{
    const auto found = known.find(image.path);
    if (!image.path.empty() && found != known.end()) return found->second;
    Layer layer;
    try {
        const std::string bytes = BytesOf(image);
        const auto [width, height] = Engine::Texture::SizeOf(bytes);
        if (width == TileSize && height == TileSize && shared.used < SharedLayers)
            layer = {shared.texture, shared.used++};
        else
            textures.push_back(Make(std::max(width >> limit, 1), std::max(height >> limit, 1), 1)),
                layer = {int(textures.size()) - 1, 0};
        decoding.push_back({layer, Background([bytes, halvings = limit] {
                                auto picture = std::make_shared<Engine::Texture>(Engine::Texture::Decode(bytes));
                                for (int i = 0; i < halvings; i++)
                                    picture = std::make_shared<Engine::Texture>(picture->Halved());
                                return picture;
                            })});
    } catch (const BadData& e) {
        Log::Error(image.path + ": " + e.what());
    }
    if (!image.path.empty()) known[image.path] = layer;
    return layer;
}

void Tiles::Upload(const Patience& patience)
{
    std::vector<int> changed;
    int strips = patience.Endless() ? std::numeric_limits<int>::max() : StripsAtOnce;
    std::erase_if(decoding, [&](Decoding& d) {
        if (!patience.Endless() && (!d.picture.Done() || patience.Over())) return false;
        try {
            if (!Write(d, strips)) return false;
        } catch (const BadData& e) {
            Log::Error(e.what());
        }
        if (std::find(changed.begin(), changed.end(), d.to.texture) == changed.end()) changed.push_back(d.to.texture);
        return true;
    });
    for (const int texture : changed) textures[std::size_t(texture)]->generateMipmaps(gpu.engine);
}

bool Tiles::Has(const std::vector<Layer>& layers) const
{
    return std::none_of(decoding.begin(), decoding.end(), [&](const Decoding& d) {
        return std::find(layers.begin(), layers.end(), d.to) != layers.end();
    });
}

F::Texture* Tiles::Make(int width, int height, int layers)
{
    return F::Texture::Builder()
        .width(std::uint32_t(width))
        .height(std::uint32_t(height))
        .depth(std::uint32_t(layers))
        .levels(0xff)
        .sampler(F::Texture::Sampler::SAMPLER_2D_ARRAY)
        .format(F::Texture::InternalFormat::SRGB8_A8)
        .build(gpu.engine);
}

/// True when all of it is there.
bool Tiles::Write(Decoding& of, int& strips)
{
    const std::shared_ptr<Engine::Texture> picture = of.picture.Wait();
    const int step = std::max(StripPixels / picture->Width(), 1);
    for (; of.rows < picture->Height(); of.rows += step) {
        if (strips-- <= 0) return false;
        WriteRows(of.to, picture, of.rows, std::min(step, picture->Height() - of.rows));
    }
    return true;
}

void Tiles::WriteRows(Layer to, const std::shared_ptr<Engine::Texture>& picture, int from, int rows)
{
    using Kept = std::shared_ptr<Engine::Texture>;    // until the GPU has it
    const auto width = std::uint32_t(picture->Width());
    textures[std::size_t(to.texture)]->setImage(
        gpu.engine, 0, 0, std::uint32_t(from), std::uint32_t(to.layer), width, std::uint32_t(rows), 1,
        {picture->At(0, from), std::size_t(width) * std::size_t(rows) * 4, F::Texture::Format::RGBA,
         F::Texture::Type::UBYTE, [](void*, std::size_t, void* kept) { delete static_cast<Kept*>(kept); },
         new Kept(picture)});
}

}
