#pragma once

#include "engine/core/job.h"
#include "engine/render/gpu.h"
#include "engine/render/patience.h"
#include "engine/render/pieces.h"

namespace Engine::Render {

/// Pictures of the models. Small tiling ones lie as layers in one texture, so that surfaces with different patterns can
/// share a draw; every other picture has a texture of its own. Those that are part of a model, such as a person's face
/// and clothes, are given back with the last who wears them.
class Tiles {
public:
    explicit Tiles(Gpu& gpu) : gpu(gpu) {}
    ~Tiles();

    std::vector<Layer> Find(const ModelFile& file);    // for each of its images
    F::Texture* Texture(int number) const { return textures[std::size_t(number)]; }
    void Upload(const Patience& patience);    // what workers have decoded meanwhile
    std::size_t Waiting() const { return decoding.size(); }
    int limit = 0;    // so often pictures are halved that are found from now on
    bool Has(const std::vector<Layer>& layers) const;

private:
    struct Decoding {
        Layer to;
        Job<std::shared_ptr<Engine::Texture>> picture;
        int rows = 0;    // that are on their way to the GPU
    };
    void Begin(int size);
    Layer Find(const ModelFile::Image& image);
    F::Texture* Make(int width, int height, int layers);
    int Add(F::Texture* texture);    // gives its number
    void GiveBack();
    bool Write(Decoding& of, int& strips);
    void WriteRows(Layer to, const std::shared_ptr<Engine::Texture>& picture, int from, int rows);

    Gpu& gpu;
    std::vector<F::Texture*> textures;    // the shared one first; none where one was given back
    struct Sheet {
        int texture = 0, size = 0, used = 0;
    };
    Sheet shared;                                    // for all that are found with one limit
    std::unordered_map<std::string, Layer> known;    // by the names of the pictures
    std::vector<Decoding> decoding;
};

}
