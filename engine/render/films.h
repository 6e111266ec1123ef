#pragma once

#include "engine/render/air.h"
#include "engine/render/camera.h"
#include "engine/render/effect.h"
#include "engine/render/loans.h"
#include "engine/render/made_model.h"
#include "engine/render/sprites.h"

namespace Engine::Render {

/// Draws all particles and lines of a picture in one go, and meshes that wear films each by itself.
class Films {
public:
    Films(Gpu& gpu, F::Material& sprite, F::Material& film, F::Scene& scene);
    ~Films();

    /// The light that everything stands in, and how the camera shows it.
    struct Setting {
        const Air& air;
        const Finish& finish;
    };
    /// For each camera, before its picture is made; `picture` is the number of the picture.
    Drawable::Cost Show(const Camera& camera, const Setting& setting, std::uint64_t picture);

private:
    struct Sheet {    // a mesh that wears a film
        Ref<MadeModel> model;
        MeshRef mesh;
        std::uint32_t makes = 0, changes = 0;
        utils::Entity entity{};
        F::VertexBuffer* corners = nullptr;
        F::IndexBuffer* order = nullptr;
        F::MaterialInstance* surface = nullptr;
        bool shown = false;
    };

    void MakeSprites();
    void Lay(const Camera& camera, const Setting& setting, std::uint64_t picture);
    Sprites::Dress DressFor(const Film& worn, int layer, const Setting& setting, const Box& box);
    void Breathe(F::MaterialInstance& surface, const Setting& setting) const;    // fog and colours of the hour
    std::optional<int> LayerOf(const std::string& picture);                      // none while a worker reads it
    void MakeLayers(int count);
    void WriteLayer(int layer);
    void Take(Sheet& sheet, int layer, const Setting& setting);
    void Build(Sheet& sheet);
    void Fill(Sheet& sheet);
    void Drop(const Sheet& sheet);

    Gpu& gpu;
    F::Material& film;
    F::Scene& scene;
    Loans loans;
    Sprites sprites;

    utils::Entity entity;    // of all sprites
    F::VertexBuffer* corners = nullptr;
    F::IndexBuffer* order = nullptr;
    F::MaterialInstance* surface;
    bool shown = false;

    std::vector<std::pair<std::string, Asset<Texture>>> pictures;    // layers of the texture; the first one is white
    F::Texture* layers = nullptr;
    int room = 0;    // of them
    std::unordered_map<const MadeModel*, Sheet> sheets;
};

}
