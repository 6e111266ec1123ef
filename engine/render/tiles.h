#pragma once

#include "engine/core/job.h"
#include "engine/render/gpu.h"
#include "engine/render/pieces.h"

namespace Engine::Render {

/// Pictures of the models. All small tiling ones lie as layers in one texture, so that surfaces with different patterns
/// can share a draw; every other picture has a texture of its own.
class Tiles {
public:
    explicit Tiles(Gpu& gpu);
    ~Tiles();

    std::vector<Layer> Find(const ModelFile& file);    // for each of its images
    F::Texture* Texture(int number) const { return textures[std::size_t(number)]; }
    void Upload(bool wait);    // what workers have decoded meanwhile
    bool Has(const std::vector<Layer>& layers) const;

private:
    struct Decoding {
        Layer to;
        Job<std::shared_ptr<Engine::Texture>> picture;
    };
    Layer Find(const ModelFile::Image& image);
    F::Texture* Make(int width, int height, int layers);
    void Write(Layer to, const Engine::Texture& picture);

    Gpu& gpu;
    std::vector<F::Texture*> textures;    // the shared one first
    int used = 0;
    std::unordered_map<std::string, Layer> known;
    std::vector<Decoding> decoding;
};

}
