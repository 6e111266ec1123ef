#include "engine/render/tiles.h"

#include "engine/core/log.h"
#include "engine/data/files.h"

#include <limits>
#include <utility>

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
    shared = {Add(Make(size, size, SharedLayers)), size, 1};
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
    if (const auto found = known.find(image.name); found != known.end()) return found->second;
    Layer layer;
    try {
        const std::string bytes = BytesOf(image);
        const auto [width, height] = Engine::Texture::SizeOf(bytes);
        if (width == TileSize && height == TileSize && shared.used < SharedLayers)
            layer = {shared.texture, shared.used++};
        else {
            layer.texture = Add(Make(std::max(width >> limit, 1), std::max(height >> limit, 1), 1));
            if (image.path.empty()) layer.users = std::make_shared<const char>();
        }
        decoding.push_back({layer, Background([bytes, halvings = limit] {
                                auto picture = std::make_shared<Engine::Texture>(Engine::Texture::Decode(bytes));
                                for (int i = 0; i < halvings; i++)
                                    picture = std::make_shared<Engine::Texture>(picture->Halved());
                                return picture;
                            })});
    } catch (const BadData& e) {
        Log::Error(image.name + ": " + e.what());
    }
    return known[image.name] = layer;
}

int Tiles::Add(F::Texture* texture)
{
    const auto free = std::find(textures.begin(), textures.end(), nullptr);
    const auto number = int(free - textures.begin());
    if (free == textures.end()) textures.push_back(texture);
    else *free = texture;
    return number;
}

void Tiles::GiveBack()
{
    std::erase_if(known, [this](const auto& entry) {
        const Layer& layer = entry.second;
        if (layer.users.use_count() != 1) return false;    // the one is `known` itself
        gpu.Release(std::exchange(textures[std::size_t(layer.texture)], nullptr));
        return true;
    });
}

void Tiles::Upload(const Patience& patience)
{
    GiveBack();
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
