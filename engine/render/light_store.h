#pragma once

#include "engine/core/job.h"
#include "engine/render/gpu.h"
#include "engine/render/lightmaps.h"
#include "engine/render/patience.h"

namespace Engine::Render {

/// Brings lightmaps to the GPU: workers decode them, and each picture takes a few rows of them along. They are never
/// halved: their small pieces lie too close together.
class LightStore {
public:
    explicit LightStore(Gpu& gpu) : gpu(gpu) {}
    ~LightStore();

    /// Takes over the scenes' list, as far as there is time. True when one has come or gone.
    bool Follow(const std::vector<Lightmap>& wanted, const Patience& patience);

    struct Map {
        F::Texture *colour = nullptr, *direction = nullptr;
    };
    const Map* Find(int number) const;    // none while it is missing
    bool IsComing(int number) const;
    std::size_t Waiting() const { return coming.size(); }
    bool packs = false;    // those that come from now on

private:
    struct Coming {
        Asset<LightPicture> of;
        Job<GpuPictureRef> decoding;
        F::Texture* texture = nullptr;
        int rows = 0;    // that are on the GPU
    };
    void Begin(const Asset<LightPicture>& picture);
    bool Finish(Coming& one, const Patience& patience);
    F::Texture* Make(const GpuPicture& picture);
    F::Texture* At(const Asset<LightPicture>& picture) const;

    Gpu& gpu;
    std::vector<Lightmap> list;
    std::vector<Map> maps;    // of the list
    std::unordered_map<const LightPicture*, F::Texture*> textures;
    std::vector<Coming> coming;
};

}
