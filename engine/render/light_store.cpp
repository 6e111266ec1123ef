#include "engine/render/light_store.h"

#include "engine/core/log.h"
#include "engine/data/files.h"
#include "engine/data/named.h"

namespace Engine::Render {

namespace {

constexpr int PixelsAtOnce = 1 << 18;    // a megabyte

bool Same(const Lightmap& a, const Lightmap& b)
{
    return a.colour.Get() == b.colour.Get() && a.direction.Get() == b.direction.Get();
}

}

LightStore::~LightStore()
{
    for (const auto& [picture, texture] : textures) gpu.Release(texture);
    for (const Coming& one : coming) gpu.Release(one.texture);
}

bool LightStore::Follow(const std::vector<Lightmap>& wanted, const Patience& patience)
{
    bool changed = !std::ranges::equal(list, wanted, Same);
    if (changed) {
        list = wanted;
        const auto isOld = [&](const LightPicture* picture, F::Texture* texture) {
            for (const Lightmap& map : list)
                if (map.colour.Get() == picture || map.direction.Get() == picture) return false;
            gpu.Release(texture);
            return true;
        };
        std::erase_if(textures, [&](const auto& entry) { return isOld(entry.first, entry.second); });
        std::erase_if(coming, [&](const Coming& one) { return isOld(one.of.Get(), one.texture); });
        for (const Lightmap& map : list) Begin(map.colour), Begin(map.direction);
    }
    changed |= std::erase_if(coming, [&](Coming& one) { return !patience.Over() && Finish(one, patience); }) > 0;
    if (!changed) return false;
    maps.clear();
    for (const Lightmap& map : list) maps.push_back({At(map.colour), At(map.direction)});
    return true;
}

void LightStore::Begin(const Asset<LightPicture>& picture)
{
    const auto isComing = [&](const Coming& one) { return one.of.Get() == picture.Get(); };
    if (!picture || textures.contains(picture.Get()) || std::ranges::any_of(coming, isComing)) return;
    coming.push_back({picture, Background([file = picture->file, packed = packs] {
                          return Named(file, [&] {
                              return std::make_shared<const GpuPicture>(
                                  GpuPicture::Read(Files::Read(file).value_or(""), GpuPicture::Use::Light, packed));
                          });
                      })});
}

/// True when there is nothing left to do for it.
bool LightStore::Finish(Coming& one, const Patience& patience)
{
    if (!patience.Endless() && !one.decoding.Done()) return false;
    try {
        const GpuPictureRef picture = one.decoding.Wait();
        const GpuPicture::Size& size = picture->sizes[0];
        if (!one.texture) one.texture = Make(*picture);
        const int step = picture->packed ? size.height : std::max(PixelsAtOnce / size.width, 1);
        for (; one.rows < size.height; one.rows += step) {
            if (patience.Over()) return false;
            gpu.Send(picture, 0, one.rows, std::min(step, size.height - one.rows), *one.texture);
        }
        textures[one.of.Get()] = one.texture;
    } catch (const BadData& e) {
        Log::Error(e.what());
    }
    return true;
}

F::Texture* LightStore::Make(const GpuPicture& picture)
{
    return gpu.Build(F::Texture::Builder()
                         .width(std::uint32_t(picture.sizes[0].width))
                         .height(std::uint32_t(picture.sizes[0].height))
                         .levels(1)
                         .format(Gpu::FormatOf(picture.use, picture.packed)));
}

F::Texture* LightStore::At(const Asset<LightPicture>& picture) const
{
    const auto found = textures.find(picture.Get());
    return found == textures.end() ? nullptr : found->second;
}

const LightStore::Map* LightStore::Find(int number) const
{
    if (number < 0 || number >= std::ssize(maps)) return nullptr;
    const Map& map = maps[std::size_t(number)];
    return map.colour && map.direction ? &map : nullptr;
}

bool LightStore::IsComing(int number) const
{
    if (number < 0 || number >= std::ssize(list)) return false;
    const Lightmap& map = list[std::size_t(number)];
    return std::ranges::any_of(coming, [&](const Coming& one) {
        return one.of.Get() == map.colour.Get() || one.of.Get() == map.direction.Get();
    });
}

}
