#include "engine/render/tiles.h"

#include "engine/core/log.h"
#include "engine/data/named.h"

#include <limits>
#include <utility>

namespace Engine::Render {

namespace {

constexpr auto Colours = GpuPicture::Use::Colours;
constexpr int SharedLayers = 32;
constexpr unsigned Turns = 32;    // pictures from one look at who has gone to the next
constexpr int StripPixels = 1 << 18, StripsAtOnce = 3,
              StripsUnseen = 30;    // a megabyte each: larger pictures come over several frames

}

/// The first layer is white, for surfaces without a picture.
void Tiles::Begin(int size)
{
    shared = {Add(), size, 1};
    textures[std::size_t(shared.texture)] = Make({size, size, {}}, SharedLayers, false);
    const std::vector<std::uint8_t> white(std::size_t(size) * std::size_t(size) * 4, 255);
    const Engine::Texture picture(Engine::Texture::Kind::Colour, size, size, white);
    gpu.Send(std::make_shared<const GpuPicture>(GpuPicture::Of(picture, Colours, false)), 0, 0, size,
             *textures[std::size_t(shared.texture)]);
    textures[std::size_t(shared.texture)]->generateMipmaps(gpu.engine);
}

Tiles::~Tiles()
{
    for (F::Texture* texture : textures) gpu.Release(texture);
}

Tiles::Facts Tiles::LookAt(const ModelFile::Image& image)
{
    try {
        const std::string bytes = image.Read();
        const bool isTile = !GpuPicture::IsPacked(bytes) &&
                            Engine::Texture::SizeOf(bytes) == std::pair(GpuPicture::Tile, GpuPicture::Tile);
        return {isTile, GpuPicture::IsWorthPacking(bytes), ""};
    } catch (const std::exception& e) {
        return {false, false, e.what()};
    }
}

bool Tiles::Knows(const Asset<ModelFile>& file)
{
    if (!file) return true;
    bool all = true;
    for (const ModelFile::Image& image : file->images) {
        if (facts.contains(image.name)) continue;
        Job<Facts>& look = looking[image.name];
        if (look.Empty()) look = Background([file, &image] { return LookAt(image); });
        if (look.Done()) facts[image.name] = looking.extract(image.name).mapped().Wait();
        else all = false;
    }
    return all;
}

std::vector<Layer> Tiles::Find(const Asset<ModelFile>& file)
{
    if (const int size = GpuPicture::Tile >> limit; size != shared.size) Begin(size);
    std::vector<Layer> layers(file->images.size());
    for (const ModelFile::Material& material : file->materials)    // pictures of roughness and metal are no textures
        if (const int image = material.colourImage; image >= 0)
            layers[std::size_t(image)] = Find(file, std::size_t(image));
    return layers;
}

Layer Tiles::Find(const Asset<ModelFile>& file, std::size_t number)
{
    const ModelFile::Image& image = file->images[number];
    if (const auto found = known.find(image.name); found != known.end()) return found->second;
    const auto [fact, isNew] = facts.try_emplace(image.name);
    if (isNew) fact->second = LookAt(image);
    const Facts& about = fact->second;
    if (!about.fault.empty()) return Log::Error(image.name + ": " + about.fault), known[image.name] = {};
    const bool shares = about.isTile && shared.used < SharedLayers, packed = packs && about.worthPacking;
    Layer layer;
    if (shares) layer = {shared.texture, shared.used++};
    else layer.texture = Add();
    if (!shares && image.path.empty()) layer.users = std::make_shared<const char>();
    decoding.push_back({layer, Background([file, number, packed, halvings = limit] {
                            const ModelFile::Image& from = file->images[number];
                            return Named(from.name, [&] {
                                return std::make_shared<const GpuPicture>(
                                    GpuPicture::Read(from.Read(), Colours, packed, halvings));
                            });
                        })});
    return known[image.name] = layer;
}

int Tiles::Add()
{
    if (free.empty()) free.push_back(int(textures.size())), textures.push_back(nullptr);
    const int number = free.back();
    free.pop_back();
    return number;
}

void Tiles::GiveBack()
{
    std::erase_if(known, [this](const auto& entry) {
        const Layer& layer = entry.second;
        if (layer.users.use_count() != 1) return false;    // the one is `known` itself
        gpu.Release(std::exchange(textures[std::size_t(layer.texture)], nullptr));
        free.push_back(layer.texture);
        return true;
    });
}

void Tiles::Upload(const Patience& patience)
{
    if (patience.Endless() || ++uploads % Turns == 0) GiveBack();
    std::vector<int> changed;
    int strips = patience.Endless()    ? std::numeric_limits<int>::max()
                 : patience.Thorough() ? StripsUnseen
                                       : StripsAtOnce;
    std::erase_if(decoding, [&](Decoding& d) {
        if (!patience.Endless() && (!d.picture.Done() || patience.Over())) return false;
        try {
            const GpuPictureRef picture = d.picture.Wait();
            if (picture->packed) return strips > 0 && (WriteWhole(d.to, picture), strips -= StripsAtOnce, true);
            if (!WriteOn(d, picture, strips)) return false;
        } catch (const BadData& e) {
            Log::Error(e.what());
            return true;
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

F::Texture* Tiles::Make(const GpuPicture::Size& size, int layers, bool packed)
{
    return gpu.Build(F::Texture::Builder()
                         .width(std::uint32_t(size.width))
                         .height(std::uint32_t(size.height))
                         .depth(std::uint32_t(layers))
                         .levels(0xff)
                         .sampler(F::Texture::Sampler::SAMPLER_2D_ARRAY)
                         .format(Gpu::FormatOf(Colours, packed)));
}

/// The library finds a layered texture for packed rows only as long as it has made no other one.
void Tiles::WriteWhole(Layer to, const GpuPictureRef& picture)
{
    F::Texture*& texture = textures[std::size_t(to.texture)] = Make(picture->sizes[0], 1, true);
    for (std::size_t i = 0; i < picture->sizes.size(); i++) gpu.Send(picture, i, 0, picture->sizes[i].height, *texture);
}

/// True when all of it is there.
bool Tiles::WriteOn(Decoding& of, const GpuPictureRef& picture, int& strips)
{
    const GpuPicture::Size& size = picture->sizes[0];
    F::Texture*& texture = textures[std::size_t(of.to.texture)];
    if (!texture) texture = Make(size, 1, false);
    const int step = std::max(StripPixels / size.width, 1);
    for (; of.rows < size.height; of.rows += step) {
        if (strips-- <= 0) return false;
        gpu.Send(picture, 0, of.rows, std::min(step, size.height - of.rows), *texture, of.to.layer);
    }
    return true;
}

}
