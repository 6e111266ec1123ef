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

    bool Knows(const Asset<ModelFile>& file);                 // its images: else a worker takes a look at them
    std::vector<Layer> Find(const Asset<ModelFile>& file);    // for each of them
    F::Texture* Texture(int number) const { return textures[std::size_t(number)]; }
    void Upload(const Patience& patience);    // what workers have decoded meanwhile
    std::size_t Waiting() const { return decoding.size(); }
    int limit = 0;         // so often pictures are halved that are found from now on
    bool packs = false;    // those that nothing shows through
    bool Has(const std::vector<Layer>& layers) const;

private:
    struct Decoding {
        Layer to;
        Job<GpuPictureRef> picture;
        int rows = 0;    // that are on their way to the GPU
    };
    struct Facts {
        bool isTile = false, worthPacking = false;
        std::string fault;    // it can't be read
    };
    static Facts LookAt(const ModelFile::Image& image);
    void Begin(int size);
    Layer Find(const Asset<ModelFile>& file, std::size_t image);
    int Add();    // a place for a texture
    void GiveBack();
    F::Texture* Make(const GpuPicture::Size& size, int layers, bool packed);
    void WriteWhole(Layer to, const GpuPictureRef& picture);
    bool WriteOn(Decoding& of, const GpuPictureRef& picture, int& strips);

    Gpu& gpu;
    std::vector<F::Texture*> textures;    // the shared one first; none where a picture is still coming, and at `free`
    std::vector<int> free;
    struct Sheet {
        int texture = 0, size = 0, used = 0;
    };
    Sheet shared;                                    // for all that are found with one limit
    std::unordered_map<std::string, Layer> known;    // by the names of the pictures
    std::vector<Decoding> decoding;
    std::unordered_map<std::string, Facts> facts;    // by the same names
    std::unordered_map<std::string, Job<Facts>> looking;
    unsigned uploads = 0;
};

}
